using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests.Battle;

/// <summary>How a figure plays its clips. Clips 0 and 1 have ten frames, clip 2 has thirty, and clip 3 has none.</summary>
public sealed class FigurePlayerTests : RunTest
{
    const int EmptyClip = 3, MissingClip = 7;

    readonly InstancedThread thread;
    readonly InstancedThread.Character figure = new();

    /// <summary>
    /// Creates a figure with three meshes. The first one does not exist. This logs an error, which is deleted so that the tests do not see
    /// it.
    /// </summary>
    public FigurePlayerTests()
    {
        EntityAdminUtil.Running = new();
        EntityAdminUtil.Running.Init();
        thread = new();
        // Some tests load the mesh Rider from the template "rider".
        AddManifest("Rider\nrider"u8);
        AddMesh("Doll");
        figure.Init(["Nobody", "Doll", "Doll"], Color.White);
        Errors.Clear();
    }

    /// <summary>The values with which the figure is drawn. Its first mesh does not exist, so they belong to the second one.</summary>
    InstancedSkinnedMesh.Instance Drawn => figure.m_meshes![1]!.drawn;

    /// <summary>The two frames between which the figure is blended, and the position between them, from 0 to 1.</summary>
    (int FirstClip, int FirstFrame, int SecondClip, int SecondFrame, float Factor) Pose => (
        Drawn.m_idxAnimation0, Drawn.m_currentFrame0, Drawn.m_idxAnimation1, Drawn.m_currentFrame1,
        MathF.Round(Drawn.m_interpulationFactor, 2));

    [Theory]
    [InlineData(true, 1.5f, 1, 2, 0.5f, false)]
    [InlineData(true, 10.25f, 0, 1, 0.25f, false)]  // The clip has ten frames, so it has begun again.
    [InlineData(true, 9.5f, 9, 0, 0.5f, false)]     // The last frame of a loop blends into the first one.
    [InlineData(false, 7.5f, 7, 8, 0.5f, false)]
    [InlineData(false, 8.4f, 8, 9, 0.4f, true)]     // The clip counts as finished when it blends into its last frame.
    [InlineData(false, 12f, 9, 9, 0f, true)]
    public void Clip_starts_again_if_it_loops_and_else_stops_at_its_end(
        bool isLooping, float frames, int firstFrame, int secondFrame, float factor, bool isFinished)
    {
        Play(0, isLooping);
        Pass(frames);
        Assert.Equal((FirstClip: 0, FirstFrame: firstFrame, SecondClip: 0, SecondFrame: secondFrame, Factor: factor), Pose);
        Assert.Equal(firstFrame, figure.m_meshes![2]!.drawn.m_currentFrame0);
        Assert.Equal(isFinished, figure.animationFinished);
    }

    [Fact]
    public void Clip_that_is_requested_during_a_fade_starts_after_it()
    {
        // All times in this test are counted in frames of the clips. A fade takes 0.2 seconds, which are 6 frames.
        const float FadeTime = 6f;
        Play(1);
        Pass(4f);
        Play(2);
        Pass(FadeTime / 10f);
        // A tenth of the fade is over: the figure is drawn between frame 4 of clip 1, which stands still, and the first frame of clip 2.
        Assert.Equal((FirstClip: 1, FirstFrame: 4, SecondClip: 2, SecondFrame: 0, Factor: 0.1f), Pose);

        // The request for clip 0 replaces that for clip 1. First, the remaining nine tenths of the fade to clip 2 pass. Then the fade to
        // clip 0 begins, and a tenth of it passes.
        Play(1);
        Play(0);
        Pass(FadeTime);
        Assert.Equal((FirstClip: 2, FirstFrame: 0, SecondClip: 0, SecondFrame: 0, Factor: 0.1f), Pose);

        // The fade to clip 0 simply continues, because the second request only cancels the first one. After the remaining nine tenths of
        // the fade, clip 0 plays for the rest of the time. This is a tenth of FadeTime, or 0.6 frames.
        Play(1);
        Play(0);
        Pass(FadeTime);
        Assert.Equal((FirstClip: 0, FirstFrame: 0, SecondClip: 0, SecondFrame: 1, Factor: 0.6f), Pose);

        // Without a fade, the next clip plays at once.
        Play(1, fadeTime: 0f);
        Pass(1f);
        Assert.Equal(1, figure.animationIndex);
    }

    [Fact]
    public void Clip_can_start_in_its_middle()
    {
        // Clip 2 has 30 frames, so its middle is frame 15.
        figure.PlayAnimationPercent(2, looping: false, percent: 0.5f, speedScale: 1f);
        // Without any time, this call only computes the first pose.
        Pass(0f);
        Assert.Equal((FirstClip: 2, FirstFrame: 15, SecondClip: 2, SecondFrame: 16, Factor: 0f), Pose);

        // A clip that does not exist changes nothing.
        figure.PlayAnimationPercent(MissingClip, looping: false, percent: 0.5f, speedScale: 1f);
        Assert.Equal(2, figure.animationIndex);
    }

    [Fact]
    public void Figure_keeps_its_pose_when_a_clip_is_missing()
    {
        // The requested clip does not exist, which is logged. The figure keeps the pose in which it was created: frame 0 of clip 0.
        Play(MissingClip);
        Pass(5f);
        Assert.Equal((FirstClip: 0, FirstFrame: 0, SecondClip: 0, SecondFrame: 0, Factor: 0f), Pose);
        Assert.Single(Errors);

        // Neither a clip that does not exist nor one without frames replaces clip 0.
        Play(0);
        Pass(2f);
        Play(-1);
        Play(EmptyClip);
        Pass(1f);
        Assert.Equal((0, 0), (Drawn.m_idxAnimation0, figure.animationIndex));
    }

    [Fact]
    public void Figure_that_was_not_drawn_for_some_frames_catches_up_with_its_clip()
    {
        // The clip stands still while the figure is not drawn.
        Play(0, isLooping: false);
        thread.UpdateCharacter(figure, draw: false);
        Animate(0.1f);
        Assert.Equal(0, Drawn.m_currentFrame0);

        // The figure is drawn again. The clip advances by the time that it has missed and by that of the current frame. Together, these are
        // 6.15 frames of the clip. With a missed time of 0.1, it would be exactly 6, and a rounding error could turn that into 5.
        const float MissedTime = 0.105f, FrameTime = 0.1f;
        // Update expects the whole time since the last update, and subtracts Clock.Delta to get the missed time.
        new InstancedCharacter { m_character = figure }.Update(dt: MissedTime + Clock.Delta, isDraw: true);
        Animate(FrameTime);
        var expectedFrame = (int)((MissedTime + FrameTime) * AnimationDataSet.AniFramePerSec);
        Assert.Equal(expectedFrame, Drawn.m_currentFrame0);
    }

    [Fact]
    public void Released_figures_do_not_stop_the_animation_of_the_others()
    {
        var figures = Enumerable.Range(0, 4).Select(_ => new InstancedThread.Character()).ToArray();
        foreach (var figure in figures)
        {
            figure.Init(["Doll"], Color.White);
            figure.PlayAnimation(0, looping: false, transitionTime: 0.2f, speedScale: 1f);
            // The second call must have no effect.
            thread.UpdateCharacter(figure, draw: true);
            thread.UpdateCharacter(figure, draw: true);
        }

        // Release two figures before the worker thread animates them, and another one while it may be at work. Only figure 2 is left. The
        // first update animates it by 0.1 seconds, which are 3 frames. The second update waits for the worker thread. It animates nothing,
        // because UpdateCharacter was not called again.
        figures[0].OnRecycled();
        figures[3].OnRecycled();
        thread.MainThreadUpdate(0.1f);
        figures[1].OnRecycled();
        thread.MainThreadUpdate(0.1f);
        Assert.Equal((0, 0, 1), (figures[0].meshCount, figures[1].meshCount, figures[2].meshCount));
        Assert.Equal(3, figures[2].m_meshes![0]!.drawn.m_currentFrame0);
        Assert.Empty(Errors);

        // The object of a released figure can be used again, and starts without a clip.
        figures[0].Init(["Doll"], Color.White);
        Assert.Equal(-1, figures[0].animationIndex);
        figures[0].PlayAnimation(0, looping: false, transitionTime: 0f, speedScale: 1f);
        thread.UpdateCharacter(figures[0], draw: true);
        Animate(0.1f);
        Assert.Equal(3, figures[0].m_meshes![0]!.drawn.m_currentFrame0);
    }

    [Fact]
    public void Model_stays_loaded_until_its_last_figure_is_released()
    {
        ResourcesMgr.Instance.AddAsset("rider", MakeMesh("Rider").Object);
        var model = ResourcesMgr.Instance.GetAssetProxy("rider")!;
        var unusedCount = model.referCount;
        InstancedThread.Character first = new(), second = new();
        first.Init(["Rider"], Color.White);
        second.Init(["Rider"], Color.White);
        Assert.Equal(unusedCount + 2, model.referCount);
        first.OnRecycled();
        Assert.Equal((unusedCount + 1, 1), (model.referCount, second.meshCount));
        second.OnRecycled();
        Assert.Equal(unusedCount, model.referCount);
    }

    [Fact]
    public void New_figures_use_the_models_of_a_content_update()
    {
        // Before the update, the mesh Rider has a template of its own, and Lancer does not exist.
        var oldMesh = MakeMesh("Rider");
        ResourcesMgr.Instance.AddAsset("rider", oldMesh.Object);
        new InstancedThread.Character().Init(["Rider", "Lancer"], Color.White);
        ResourcesMgr.Instance.UnloadAll();
        EngineObject.DestroyNow(oldMesh.Object);

        // Simulate a content update that has moved both meshes to a new template.
        var template = MakeMesh("Rider").Object;
        Material material = new(Shader.Find("Lit"));
        template.Add<InstancedSkinnedMesh>(mesh =>
        {
            mesh.name = "Lancer";
            mesh.m_animationDataSet = template.Get<AnimationDataSet>();
            mesh.m_material = material;
        });
        ResourcesMgr.Instance.AddAsset("riders", template);
        AddManifest("Rider\nriders\nLancer\nriders"u8);
        FactoryInstanced.Instance.Reload();

        // New figures use this template, and the quality setting reaches its material.
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.TankNormal, FeatureLevel.Low);
        InstancedThread.Character newFigure = new();
        newFigure.Init(["Lancer", "Rider"], Color.White);
        Assert.True(material.IsKeywordEnabled(UnitShader.LodLow));
        Assert.Equal([template, template], newFigure.m_meshes!.Select(static mesh => mesh?.m_mesh!.Object));
    }

    [Fact]
    public void Missing_mesh_is_logged_only_once()
    {
        for (var i = 0; i < 2; i++) new InstancedThread.Character().Init(["Ghost"], Color.White);
        Assert.Contains("Instanced Unit Ghost was not found.", Assert.Single(Errors), StringComparison.Ordinal);
    }

    [Fact]
    public void Figure_cannot_combine_meshes_with_different_bones()
    {
        AddMesh("OtherDoll");
        var mixedFigure = new InstancedThread.Character();
        mixedFigure.Init(["Doll", "OtherDoll"], Color.White);
        Assert.Equal(0, mixedFigure.meshCount);
        Assert.Contains("Instanced character meshes have different animation data set!", Assert.Single(Errors), StringComparison.Ordinal);
    }

    /// <summary>Starts a clip at its normal speed.</summary>
    /// <param name="fadeTime">Seconds of the fade from the previous clip.</param>
    void Play(int clip, bool isLooping = true, float fadeTime = 0.2f) => figure.PlayAnimation(clip, isLooping, fadeTime, speedScale: 1f);

    /// <summary>Lets the worker thread animate all registered figures, and waits until it has finished.</summary>
    void Animate(float seconds)
    {
        thread.MainThreadUpdate(seconds);
        // The next update begins by waiting for the worker thread.
        thread.MainThreadUpdate(0f);
    }

    /// <summary>Plays the figure's animation for a number of frames of the clip.</summary>
    void Pass(float frames) => figure.Advance(frames / AnimationDataSet.AniFramePerSec, []);

    /// <summary>Adds the file that lists in which template each mesh is.</summary>
    /// <param name="pairs">The name of a mesh in one line, and the path of its template in the next.</param>
    static void AddManifest(ReadOnlySpan<byte> pairs) =>
        ResourcesMgr.Instance.AddAsset(
            "assets/trelm/hotfixresources/instancedunits/instancedmeshrecords.txt", new TextAsset(pairs.ToArray()));

    static void AddMesh(string name) => MakeMesh(name).Init();

    /// <summary>Creates the template of a mesh with four clips.</summary>
    static InstancedSkinnedMesh MakeMesh(string name)
    {
        var template = GameObject.Template(name);
        var data = template.Add<AnimationDataSet>();
        data.m_animationData = [MakeClip("0", 10), MakeClip("1", 10), MakeClip("2", 30), MakeClip("3", 0)];
        var mesh = template.Add<InstancedSkinnedMesh>();
        mesh.name = name;
        mesh.m_animationDataSet = data;
        return mesh;

        static AnimationDataSet.AnimationData MakeClip(string name, int frameCount) =>
            new() { m_name = name, m_frames = new AnimationDataSet.AnimationData.Frame[frameCount] };
    }
}
