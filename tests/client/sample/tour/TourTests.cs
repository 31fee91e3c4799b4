using Trelm.Engine.Tests;
using Trelm.Sample.Tour;

namespace Trelm.Tests;

public sealed class TourTests : DrawingTest
{
    static WindowInput? input;

    readonly TourFaults faults = new();

    public TourTests() => input ??= new(Window.Main!);

    void Do(string line)
    {
        var step = Routine.Start(new TourSteps(new(null, faults), faults).Run(line));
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
        Do("shot empty");
        camera.Background = Color.Red;
        camera.Viewport = new(0f, 0f, 0.5f, 1f);
        Do("shot half");
        Do("expect no such sound");
        Log.Error("There is no such sound here");
        Log.Error("Something broke");
        Do("expect silence");
        faults.Settle();
        Do("dance");
        Errors.Clear();
        Assert.Equal(["the picture 'empty' is blank", "Something broke", "the error 'silence' was expected and did not come",
            "FormatException: The tour has no step 'dance'."], faults.Found);
    }

    [Fact]
    public void A_tap_meets_the_object_where_a_camera_shows_it()
    {
        var camera = AddCamera(size: 2f);
        camera.Viewport = new(0.5f, 0f, 0.5f, 1f);
        new GameObject("button").Transform.Position = new(0f, 1f, 0f);
        var touched = new List<Vector2>();
        void Note()
        {
            if (Input.TouchCount > 0 && Input.GetTouch(0).Phase == TouchPhase.Began) touched.Add(Input.GetTouch(0).Position);
        }
        GameLoop.Add(FramePhase.Update, Note);
        Do("tap button");
        GameLoop.Remove(FramePhase.Update, Note);
        Assert.Equal(new Vector2(Width * 0.75f, Height * 0.75f), Assert.Single(touched));
        Assert.Empty(faults.Found);
    }
}
