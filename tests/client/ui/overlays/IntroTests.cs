using System.Text;

namespace Trelm.Tests;

/// <summary>Tests the clips of the intro's timeline.</summary>
public sealed class IntroTests : RunTest
{
    /// <summary>The calls that the clip below has received.</summary>
    static readonly List<string> trace = [];

    /// <summary>A clip that records its calls.</summary>
    public sealed class Tracer : PlayableAsset
    {
        public override PlayableBehaviour CreatePlayable(TimelinePlayer graph, GameObject owner) => new Behaviour();

        sealed class Behaviour : PlayableBehaviour
        {
            public override void OnGraphStart() => trace.Add("graph start");
            public override void OnGraphStop() => trace.Add("graph stop");
            public override void OnBehaviourPlay() => trace.Add("play");
            public override void OnBehaviourPause() => trace.Add("pause");
            public override void PrepareFrame() => trace.Add("frame");
        }
    }

    const string TimelineText = """
        {
          "type": "Timeline",
          "tracks": [
            { "name": "what goes", "clips": [
              { "start": 0.2, "length": 0.01, "asset": { "type": "ActivityControlPlayableAsset", "obj": "Cloud+False" } },
              { "start": 0.2, "asset": { "type": "ActivityControlPlayableAsset", "obj": "Tank+true" } },
              { "start": 0.2, "asset": { "type": "ActivityControlPlayableAsset", "obj": "Plain" } },
              { "start": 0.2, "asset": { "type": "ActivityControlPlayableAsset", "obj": "Nobody" } }
            ] },
            { "clips": [{ "start": 0.1, "length": 0.1, "asset": { "type": "IntroTests+Tracer" } }, { "start": 1, "length": 1 }] }
          ]
        }
        """;

    readonly Bundle bundle;
    readonly TimelinePlayer player;

    /// <summary>Loads the timeline from a bundle, and creates the objects that its clips look for.</summary>
    public IntroTests()
    {
        trace.Clear();
        var writer = new BundleWriter("film");
        writer.Add("assets/film.asset", Encoding.UTF8.GetBytes(TimelineText));
        writer.Write($"{Folder}/film");
        bundle = Bundle.Open($"{Folder}/film")!;
        player = new GameObject("intro").Add<TimelinePlayer>(added => added.Timeline = bundle.Load<Timeline>("assets/film.asset"));
        // The clips look for these markers below the player. The name of a marker tells its clip what to do: "Tank+true" activates the
        // object "Tank", and "Cloud+False" deactivates the object "Cloud". "Plain" has no "+", so its clip does nothing.
        foreach (var name in (string[])["Cloud+False", "Tank+true", "Plain"]) new GameObject(name).Transform.SetParent(player.Transform);
    }

    public override void Dispose()
    {
        bundle.Unload();
        base.Dispose();
    }

    [Fact]
    public void Clip_deactivates_the_object_that_its_marker_names()
    {
        // The markers of the clips are "Cloud+False", "Tank+true" and "Plain". The first one deactivates the cloud. The second one should
        // activate the tank, but fails, because a clip finds only active objects. The third one has no "+", so its clip does nothing.
        GameObject cloud = new("Cloud"), tank = new("Tank"), plain = new("Plain");
        tank.SetActive(false);
        // The clips begin at 0.2 seconds. The first frame only starts the timeline, so the second one is at 0.1 seconds, and the third one
        // at 0.25.
        GameLoop.Step(0.1f);
        GameLoop.Step(0.1f);
        Assert.True(cloud.ActiveSelf);
        GameLoop.Step(0.15f);
        Assert.Equal((false, false, true), (cloud.ActiveSelf, tank.ActiveSelf, plain.ActiveSelf));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Behaviour_is_notified_of_its_clip_and_of_the_whole_timeline()
    {
        // The clip lasts from 0.1 to 0.2 seconds. The frames are at 0.05, 0.12, 0.14 and 1.14 seconds, so the second one starts the clip.
        // The last one still updates the clip before it ends.
        GameLoop.Step(0f);
        foreach (var delta in (float[])[0.05f, 0.07f, 0.02f, 1f]) GameLoop.Step(delta);
        Assert.Equal(["graph start", "play", "frame", "frame", "frame", "pause"], trace);
        player.Object.SetActive(false);
        Assert.Equal("graph stop", trace[^1]);

        // The timeline is stopped in the middle of the clip.
        trace.Clear();
        player.Object.SetActive(true);
        GameLoop.Step(0f);
        GameLoop.Step(0.15f);
        player.Stop();
        Assert.Equal(["graph start", "play", "frame", "pause", "graph stop"], trace);
    }
}
