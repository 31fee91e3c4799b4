using Trelm.Shell;

namespace Trelm.Tour;

/// <summary>Leads through the scenes of the sample, does in each what its stops ask for, and ends the program.</summary>
sealed class TourGuide
{
    /// <summary>Brings a main loop of its own, which would stay beside the game's: it is visited alone.</summary>
    const string DeveloperScene = "console";

    readonly TourFaults faults = new();
    readonly TourCamera camera;
    readonly TourSteps steps;
    readonly SampleScenes scenes;
    readonly IReadOnlyList<string> route;
    bool arrived;

    /// <param name="only">The one scene to visit, or null for all.</param>
    /// <param name="shots">The folder for the pictures, or null to keep none.</param>
    public TourGuide(SampleScenes scenes, string? only, string? shots)
    {
        this.scenes = scenes;
        // the game comes last: it stays once it runs
        route = only is null ? [.. scenes.Names.Where(name => name != DeveloperScene), StartScenes.First] : [only];
        camera = new(shots, faults);
        steps = new(camera, faults);
        Routine.Start(Lead());
    }

    /// <summary>Tells how it went, and gives the exit code.</summary>
    public int Finish()
    {
        if (!arrived) faults.Add("the tour was broken off");
        foreach (var fault in faults.Found) Console.Error.WriteLine($"Tour: {fault}");
        Console.WriteLine($"The tour took {camera.Count} pictures of {route.Count} scenes and found {faults.Found.Count} faults.");
        return faults.Found.Count == 0 ? 0 : 1;
    }

    IEnumerator<Wait> Lead()
    {
        var (width, height) = (Screen.Width, Screen.Height);
        foreach (var name in route)
        {
            faults.Place = name;
            if ((Screen.Width, Screen.Height) != (width, height)) Window.Main?.Resize(width, height);
            yield return Wait.For(scenes.Open(name));
            var lines = Scenes.FindAll<TourStops>().Find(stops => stops.onDevice == ServiceSettings.Current.DeviceBuild)?.steps ?? ["wait 0.5", $"shot {name}"];
            foreach (var line in lines) yield return Wait.For(Routine.Start(steps.Run(line)));
            faults.Settle();
        }
        arrived = true;
        App.Quit();
    }
}
