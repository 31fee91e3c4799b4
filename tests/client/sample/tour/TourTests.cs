using Trelm.Engine.Tests;
using Trelm.Sample.Tour;

namespace Trelm.Tests;

/// <summary>Tests the steps of the sample's tour, and which faults they report.</summary>
public sealed class TourTests : DrawingTest
{
    /// <summary>Receives the events of the window. All tests use the same window, so it is created only once.</summary>
    static WindowInput? input;

    readonly TourFaults faults = new();

    public TourTests() => input ??= new(Window.Main!);

    /// <summary>Runs a step of the tour to its end, which has to come within 100 frames.</summary>
    void Do(string line)
    {
        // Without a folder, the tour checks its pictures, but does not save them.
        var camera = new TourCamera(folder: null, faults);
        var step = Routine.Start(new TourSteps(camera, faults).Run(line));
        for (var i = 0; i < 100 && !step.IsDone; i++)
        {
            Window.Main!.PumpEvents();
            GameLoop.Step();
        }
        Assert.True(step.IsDone);
    }

    [Fact]
    public void Blank_pictures_and_unexpected_errors_are_faults()
    {
        var camera = AddCamera();

        // The camera first draws a black picture, which counts as blank. In the second picture, one half is red, so it is no fault.
        Do("shot empty");
        camera.Background = Color.Red;
        camera.Viewport = new(0f, 0f, 0.5f, 1f);
        Do("shot half");

        // The step "expect" names a part of an error that has to occur. The first error is expected, and the second one is not. The error
        // "silence" is expected, but never occurs.
        Do("expect no such sound");
        Log.Error("There is no such sound here");
        Log.Error("Something broke");
        Do("expect silence");
        faults.AddMissingErrors();

        // An unknown step is a fault, too.
        Do("dance");
        Errors.Clear();
        Assert.Equal(
        [
            "the picture 'empty' is blank", "Something broke", "the error 'silence' was expected, but did not occur",
            "FormatException: The tour has no step 'dance'.",
        ], faults.Found);
    }

    [Fact]
    public void Tap_hits_an_object_at_the_point_where_a_camera_shows_it()
    {
        // The camera draws on the right half of the window, and sees 2 units above and below its centre. So the button, which is 1 unit
        // above the centre, appears in the middle of this half, at three quarters of the window's height.
        var camera = AddCamera(size: 2f);
        camera.Viewport = new(0.5f, 0f, 0.5f, 1f);
        new GameObject("button").Transform.Position = new(0f, 1f, 0f);
        var touched = new List<Vector2>();
        void RecordTouch()
        {
            if (Input.TouchCount > 0 && Input.GetTouch(0).Phase == TouchPhase.Began) touched.Add(Input.GetTouch(0).Position);
        }
        GameLoop.Add(FramePhase.Update, RecordTouch);
        Do("tap button");
        GameLoop.Remove(FramePhase.Update, RecordTouch);
        Assert.Equal(new Vector2(Width * 0.75f, Height * 0.75f), Assert.Single(touched));
        Assert.Empty(faults.Found);
    }
}
