namespace Trelm.Sample.Tour;

/// <summary>Opens a scene, does what its stops ask for, and ends the program.</summary>
sealed class TourGuide
{
    /// <summary>Without a window nobody sees the frames between two pictures: only one of so many is drawn.</summary>
    const int Glimpse = 10;

    readonly TourFaults faults = new();
    readonly TourCamera camera;
    bool arrived;

    /// <param name="shots">The folder for the pictures, or null to keep none.</param>
    public TourGuide(string scene, string? shots)
    {
        camera = new(shots, faults);
        if (Window.Main is { IsOffScreen: true }) GameLoop.Add(FramePhase.Update, static () => Graphics.IsWatched = Clock.Frame % Glimpse == 0);
        var loading = SampleScenes.Open(scene);
        Routine.Start(Accompany());

        IEnumerator<Wait> Accompany()
        {
            // a step that fails ends the visit, not the program's patience
            yield return Wait.For(Routine.Start(Visit(scene, loading)));
            App.Quit();
        }
    }

    /// <summary>Tells how it went, and gives the exit code.</summary>
    public int Finish()
    {
        if (!arrived) faults.Add("the tour was broken off");
        foreach (var fault in faults.Found) Console.WriteLine($"Fault: {fault}");
        Console.WriteLine($"{camera.Count} pictures, {faults.Found.Count} faults");
        return faults.Found.Count == 0 ? 0 : 1;
    }

    IEnumerator<Wait> Visit(string scene, AsyncOperation loading)
    {
        yield return Wait.For(loading);
        var steps = new TourSteps(camera, faults);
        foreach (var line in Scenes.Find<TourStops>()?.steps ?? ["wait 0.5", $"shot {scene}"]) yield return Wait.For(Routine.Start(steps.Run(line)));
        faults.Settle();
        arrived = true;
    }
}
