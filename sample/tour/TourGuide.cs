namespace Trelm.Sample.Tour;

/// <summary>Opens one scene, runs the tour steps that the scene lists, and then quits the program.</summary>
sealed class TourGuide
{
    /// <summary>
    /// Without a window, only one of this many frames is drawn, because the others would not be seen. Screenshots always get a drawn frame.
    /// </summary>
    const int FramesPerDrawnFrame = 10;

    readonly TourFaults faults = new();
    readonly TourCamera camera;

    /// <summary>True when all steps of the scene have run.</summary>
    bool isComplete;

    /// <summary>Starts the tour of a scene. It runs in the following frames.</summary>
    /// <param name="shots">Folder for the screenshots, or null to save none.</param>
    public TourGuide(string scene, string? shots)
    {
        camera = new(shots, faults);
        // Without a window, nobody watches the game. Draw only some of the frames, so that the tour is faster.
        if (Window.Main is { IsOffScreen: true })
            GameLoop.Add(FramePhase.Update, static () => Graphics.IsWatched = Clock.Frame % FramesPerDrawnFrame == 0);
        var loading = SampleScenes.Open(scene);
        Routine.Start(VisitAndQuit());

        IEnumerator<Wait> VisitAndQuit()
        {
            // Run the visit as a routine of its own. An exception in it ends only that routine, so the program still quits below.
            yield return Wait.For(Routine.Start(Visit(scene, loading)));
            App.Quit();
        }
    }

    /// <summary>Prints the faults and the number of screenshots, and returns the exit code of the program.</summary>
    public int Finish()
    {
        if (!isComplete) faults.Add("the program ended before the tour was complete");
        foreach (var fault in faults.Found) Console.WriteLine($"Fault: {fault}");
        Console.WriteLine($"{camera.Count} pictures, {faults.Found.Count} faults");
        return faults.Found.Count == 0 ? 0 : 1;
    }

    /// <summary>Waits until the scene is loaded, and runs its steps one after another.</summary>
    IEnumerator<Wait> Visit(string scene, AsyncOperation loading)
    {
        yield return Wait.For(loading);
        var steps = new TourSteps(camera, faults);
        var lines = Scenes.Find<TourStops>()?.steps ?? ["wait 0.5", $"shot {scene}"];
        foreach (var line in lines) yield return Wait.For(Routine.Start(steps.Run(line)));
        // If a step has expected an error that did not occur, this is a fault, too.
        faults.AddMissingErrors();
        isComplete = true;
    }
}
