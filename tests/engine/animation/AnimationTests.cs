namespace Trelm.Engine.Tests;

public sealed class AnimationTests : ContentFixture
{
    public enum Mood { Calm, Angry }

    /// <summary>A component with members of all types that clips can animate. It records the calls of its methods.</summary>
    public class Face : Component
    {
        public float Smile;
        public Color Tint;
        public Mood Mood;
        [Serialised("mLid")] public Vector2 Lid { get; set; }
        public readonly List<string> Calls = [];

        public Action? WhenBlinking;

        void Blink()
        {
            Calls.Add("blink");
            WhenBlinking?.Invoke();
        }

        void Say(string text) => Calls.Add(text);
    }

    /// <summary>
    /// The component on the test object. The clips name its base class, Face, because they have to work with derived classes as well.
    /// </summary>
    sealed class DerivedFace : Face;

    /// <summary>A clip of one second. Smile rises evenly from 0 to 10, so its value shows the time of the clip.</summary>
    const string Clip = """
        {
          "tracks": {
            ".": {
              "Face.Smile": [[0, 0], [1, 10]],
              "Face.tint": [[0, 0, 0, 0, 1], [1, 1, 0.5, 0, 1]],
              "Face.Mood": [[0, 0], [1, 1]],
              "Face.Lid": [[0, 0, 0], [1, 4, 8]]
            },
            "Hat": { "position": [[0, 0, 0, 0], [1, 0, 2, 0]], "rotation": [[0, 0, 0, 0], [1, 0, 300, 0]] },
            "Nobody": { "position": [[0, 1, 1, 1]] }
          },
          "events": [[0.5, "Say", "hello"], [0, "Blink"]]
        }
        """;

    readonly Animation animation;
    readonly Face face;

    public AnimationTests()
    {
        const string loop = """{ "wrap": "Loop", "length": 1, "events": [[0, "Blink"]] }""";
        var bundle = Open("clips", ("assets/nod.anim", Clip), ("assets/round.anim", loop));
        var target = new GameObject("head");
        face = target.Add<DerivedFace>();
        // The first clip also moves this child.
        new GameObject("Hat").Transform.SetParent(target.Transform, keepWorld: false);
        var nod = bundle.Load<AnimationClip>("assets/nod.anim")!;
        var round = bundle.Load<AnimationClip>("assets/round.anim")!;
        // The clip of a missing file is null in the list.
        animation = target.Add<Animation>(added => added.Clips = [nod, round, null!]);
        Assert.Empty(Errors);
    }

    Transform Hat => face.Transform.Child(0);

    [Fact]
    public void Clip_changes_members_calls_methods_and_ends_in_its_last_pose()
    {
        Assert.False(animation.IsPlaying);
        Assert.True(animation.Play("nod"));

        // The clip lasts for one second. After a quarter of it, each value has risen from 0 to a quarter of its last value in the clip. The
        // mood is rounded, so it has not changed yet.
        GameLoop.Step(0.25f);
        var tint = new Color(1f / 4f, 0.5f / 4f, 0f);
        Assert.Equal((10f / 4f, tint, new Vector2(4f, 8f) / 4f, Mood.Calm), (face.Smile, face.Tint, face.Lid, face.Mood));
        Assert.Equal((2f / 4f, 300f / 4f), (Hat.LocalPosition.Y, MathF.Round(Hat.LocalEuler.Y, 3)));
        Assert.Equal(["blink"], face.Calls);
        GameLoop.Step(0.5f);
        // After three quarters, the mood is rounded to the next value, and the second event was raised.
        Assert.Equal((Mood.Angry, 2), (face.Mood, face.Calls.Count));
        GameLoop.Step(0.5f);
        // The clip has ended. The members keep their last values, and the time is back at the beginning.
        Assert.Equal((10f, 2, false, 0f), (face.Smile, face.Calls.Count, animation.IsPlaying, animation["nod"]!.Time));
        Assert.False(animation.Play("none"));
    }

    [Fact]
    public void Clip_can_play_backwards_and_Sample_shows_a_pose_at_once()
    {
        var state = animation["nod"]!;
        state.Time = state.Length;
        animation.Sample();
        Assert.Equal(10f, face.Smile);
        state.Speed = -1f;
        animation.Play("nod");
        // The clip goes back from 1 second to 0.6 seconds, and Smile is ten times this time.
        GameLoop.Step(0.4f);
        Assert.Equal(6f, face.Smile, 4);
        Assert.Empty(face.Calls);
        // The clip goes back from 0.6 to 0.4 seconds, and passes the event at 0.5 seconds.
        GameLoop.Step(0.2f);
        Assert.Equal(["hello"], face.Calls);
        // A stopped clip keeps its pose, and Sample only shows clips that play or whose time was set.
        animation.Stop();
        GameLoop.Step(0.2f);
        Assert.Equal(4f, face.Smile, 4);
        animation.Sample();
        Assert.Equal(4f, face.Smile, 4);
    }

    [Theory]
    [InlineData(0.25f, 9, 3)]     // 2.25 rounds have three beginnings.
    [InlineData(2.5f, 1, 3)]      // A single long frame contains all three beginnings.
    [InlineData(0.5f, 5, 3)]      // A beginning at the end of a frame counts only once.
    public void Events_of_a_looping_clip_are_raised_in_each_round(float step, int frames, int calls)
    {
        animation.Play("round");
        for (var i = 0; i < frames; i++) GameLoop.Step(step);
        Assert.Equal(calls, face.Calls.Count);
    }

    [Fact]
    public void Event_handler_at_the_end_of_a_clip_can_start_the_clip_again()
    {
        var bundle = Open("wink", ("assets/wink.anim", """{ "events": [[1, "Blink"]] }"""));
        animation.Clips.Add(bundle.Load<AnimationClip>("assets/wink.anim")!);
        face.WhenBlinking = () => animation.Play("wink");
        animation.Play("wink");
        // The clip ends with its event after one second, so it is played three times in three seconds.
        for (var i = 0; i < 6; i++) GameLoop.Step(0.5f);
        Assert.Equal(3, face.Calls.Count);
    }

    [Fact]
    public void Default_clip_starts_again_each_time_the_object_becomes_active()
    {
        animation.DefaultClip = animation.Clips[0];
        animation.PlayAutomatically = true;
        // The object was already active when the default clip was set.
        GameLoop.Step(0.1f);
        Assert.False(animation.IsPlaying);
        for (var i = 0; i < 2; i++)
        {
            animation.Object.SetActive(false);
            GameLoop.Step(0.3f);
            animation.Object.SetActive(true);
            GameLoop.Step(0.3f);
            // The clip has started again, and raises Smile by 10 per second. 0.3 seconds have passed.
            Assert.Equal(3f, face.Smile, 4);
        }
    }

    [Fact]
    public void Animator_plays_one_clip_at_a_time()
    {
        animation.Enabled = false;
        var animator = animation.Object.Add<Animator>(added => added.States = animation.Clips);
        // The first clip of the list starts by itself, and half of it is over.
        GameLoop.Step(0.5f);
        Assert.Equal(5f, face.Smile, 4);
        // The other clip does not change Smile, so the value stays the same when the first clip has stopped.
        Assert.True(animator.Play("round") && !animator.Play("none"));
        GameLoop.Step(0.25f);
        Assert.Equal(("round", 5f), (animator.Current!.Name, face.Smile));
    }

    [Theory]
    [InlineData("""{ "tracks": { ".": { "position":\n [[0, 1], [1, 1, 2]] } } }""", "line 2: each key is a list")]
    [InlineData("""{ "speed": 1 }""", "line 1: a clip has")]
    [InlineData("""{ "events": [[1]] }""", "an event is")]
    public void Error_messages_for_a_clip_file_contain_line_and_reason(string text, string report)
    {
        Assert.Null(Open("broken", ("assets/broken.anim", text.Replace("\\n", "\n"))).Load<AnimationClip>("assets/broken.anim"));
        Assert.Contains(report, Assert.Single(Errors));
    }
}
