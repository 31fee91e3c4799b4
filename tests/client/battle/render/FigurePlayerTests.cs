using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests.Battle;

/// <summary>How a figure plays its clips: 0 and 1 have ten frames, 2 has thirty, 3 has none.</summary>
public sealed class FigurePlayerTests : RunTest
{
    readonly InstancedThread thread;
    readonly InstancedThread.Character figure = new();

    public FigurePlayerTests()
    {
        EntityAdminUtil.Running = new();
        EntityAdminUtil.Running.Init();
        thread = new();
        AddManifest("Rider\nrider"u8);
        AddMesh("Doll");
        figure.Init(["Nobody", "Doll", "Doll"], Color.White);
        Errors.Clear();
    }

    InstancedSkinnedMesh.Instance Shown => figure.m_meshes![1]!.drawn;

    (int, int, int, int, float) Pose => (Shown.m_idxAnimation0, Shown.m_currentFrame0, Shown.m_idxAnimation1, Shown.m_currentFrame1, MathF.Round(Shown.m_interpulationFactor, 2));

    [Theory]
    [InlineData(true, 1.5f, 1, 2, 0.5f, false)]
    [InlineData(true, 10.25f, 0, 1, 0.25f, false)]
    [InlineData(true, 9.5f, 9, 0, 0.5f, false)]
    [InlineData(false, 7.5f, 7, 8, 0.5f, false)]
    [InlineData(false, 8.4f, 8, 9, 0.4f, true)]     // one frame before the end
    [InlineData(false, 12f, 9, 9, 0f, true)]
    public void A_clip_runs_round_or_stays_at_its_end(bool looping, float frames, int from, int to, float factor, bool finished)
    {
        figure.PlayAnimation(0, looping, 0.2f, 1f);
        Pass(frames);
        Assert.Equal((0, from, 0, to, factor), Pose);
        Assert.Equal(from, figure.m_meshes![2]!.drawn.m_currentFrame0);
        Assert.Equal(finished, figure.animationFinished);
    }

    [Fact]
    public void A_fade_begins_at_a_frozen_frame_and_the_last_request_waits_for_its_end()
    {
        figure.PlayAnimation(1, true, 0.2f, 1f);
        Pass(4f);
        figure.PlayAnimation(2, true, 0.2f, 1f);
        Pass(0.6f);
        Assert.Equal((1, 4, 2, 0, 0.1f), Pose);
        figure.PlayAnimation(1, true, 0.2f, 1f);
        figure.PlayAnimation(0, true, 0.2f, 1f);
        // the fade ends within this step, and the next one begins
        Pass(6f);
        Assert.Equal((2, 0, 0, 0, 0.1f), Pose);
        figure.PlayAnimation(1, true, 0.2f, 1f);
        figure.PlayAnimation(0, true, 0.2f, 1f);
        Pass(6f);
        Assert.Equal((0, 0, 0, 1, 0.6f), Pose);

        figure.PlayAnimation(1, true, 0f, 1f);
        Pass(1f);
        Assert.Equal(1, figure.animationIndex);
    }

    [Fact]
    public void A_jump_goes_to_a_part_of_the_clip()
    {
        figure.PlayAnimationPercent(2, false, 0.5f, 1f);
        Pass(0f);
        Assert.Equal((2, 15, 2, 16, 0f), Pose);
        figure.PlayAnimationPercent(7, false, 0.5f, 1f);
        Assert.Equal(2, figure.animationIndex);
    }

    [Fact]
    public void A_missing_clip_leaves_the_figure_as_it_stands()
    {
        figure.PlayAnimation(7, true, 0.2f, 1f);
        Pass(5f);
        Assert.Equal((0, 0, 0, 0, 0f), Pose);
        Assert.Single(Errors);
        figure.PlayAnimation(0, true, 0.2f, 1f);
        Pass(2f);
        figure.PlayAnimation(-1, true, 0.2f, 1f);
        figure.PlayAnimation(3, true, 0.2f, 1f);
        Pass(1f);
        Assert.Equal((0, figure.animationIndex), (Shown.m_idxAnimation0, 0));
    }

    [Fact]
    public void Who_rests_for_some_frames_catches_up()
    {
        figure.PlayAnimation(0, false, 0.2f, 1f);
        thread.UpdateCharacter(figure, draw: false);
        thread.MainThreadUpdate(0.1f);
        thread.MainThreadUpdate(0f);
        Assert.Equal(0, Shown.m_currentFrame0);
        new InstancedCharacter { m_character = figure }.Update(Clock.Delta + 0.105f, isDraw: true);
        thread.MainThreadUpdate(0.1f);
        thread.MainThreadUpdate(0f);
        Assert.Equal(6, Shown.m_currentFrame0);
    }

    [Fact]
    public void Who_is_released_leaves_the_others_in_place()
    {
        var others = Enumerable.Range(0, 4).Select(_ => new InstancedThread.Character()).ToArray();
        foreach (var other in others)
        {
            other.Init(["Doll"], Color.White);
            other.PlayAnimation(0, false, 0.2f, 1f);
            thread.UpdateCharacter(other, draw: true);
            thread.UpdateCharacter(other, draw: true);
        }
        others[0].OnRecycled();
        others[3].OnRecycled();
        thread.MainThreadUpdate(0.1f);
        others[1].OnRecycled();
        thread.MainThreadUpdate(0.1f);
        Assert.Equal((0, 0, 1), (others[0].meshCount, others[1].meshCount, others[2].meshCount));
        // once, though it was registered twice
        Assert.Equal(3, others[2].m_meshes![0]!.drawn.m_currentFrame0);
        Assert.Empty(Errors);
        others[0].Init(["Doll"], Color.White);
        Assert.Equal(-1, others[0].animationIndex);
        // the next who gets it is seen
        others[0].PlayAnimation(0, false, 0f, 1f);
        thread.UpdateCharacter(others[0], draw: true);
        for (var i = 0; i < 2; i++) thread.MainThreadUpdate(0.1f);
        Assert.Equal(3, others[0].m_meshes![0]!.drawn.m_currentFrame0);
    }

    [Fact]
    public void A_models_content_is_held_until_its_last_figure_has_gone()
    {
        ResourcesMgr.Instance.AddAsset("rider", MakeMesh("Rider").Object);
        var model = ResourcesMgr.Instance.GetAssetProxy("rider")!;
        var spare = model.referCount;
        InstancedThread.Character first = new(), second = new();
        first.Init(["Rider"], Color.White);
        second.Init(["Rider"], Color.White);
        Assert.Equal(spare + 2, model.referCount);
        first.OnRecycled();
        Assert.Equal((spare + 1, 1), (model.referCount, second.meshCount));
        second.OnRecycled();
        Assert.Equal(spare, model.referCount);
    }

    [Fact]
    public void Who_comes_after_a_patch_gets_its_model()
    {
        var old = MakeMesh("Rider");
        ResourcesMgr.Instance.AddAsset("rider", old.Object);
        new InstancedThread.Character().Init(["Rider", "Lancer"], Color.White);
        ResourcesMgr.Instance.UnloadAll();
        EngineObject.DestroyNow(old.Object);

        var template = MakeMesh("Rider").Object;
        Material armour = new(Shader.Find("Lit"));
        template.Add<InstancedSkinnedMesh>(mesh => (mesh.name, mesh.m_animationDataSet, mesh.m_material) = ("Lancer", template.Get<AnimationDataSet>(), armour));
        ResourcesMgr.Instance.AddAsset("riders", template);
        AddManifest("Rider\nriders\nLancer\nriders"u8);
        FactoryInstanced.Instance.Reload();
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.TankNormal, FeatureLevel.Low);
        InstancedThread.Character late = new();
        late.Init(["Lancer", "Rider"], Color.White);
        Assert.True(armour.IsKeywordEnabled(UnitShader.LodLow));
        Assert.Equal([template, template], late.m_meshes!.Select(static mesh => mesh?.m_mesh!.Object));
    }

    [Fact]
    public void A_missing_mesh_is_named_once()
    {
        for (var i = 0; i < 2; i++) new InstancedThread.Character().Init(["Ghost"], Color.White);
        Assert.Contains("Instanced Unit Ghost was not found.", Assert.Single(Errors), StringComparison.Ordinal);
    }

    [Fact]
    public void Meshes_of_other_bones_do_not_go_together()
    {
        AddMesh("Stranger");
        var mixed = new InstancedThread.Character();
        mixed.Init(["Doll", "Stranger"], Color.White);
        Assert.Equal(0, mixed.meshCount);
        Assert.Contains("Instanced character meshes have different animation data set!", Assert.Single(Errors), StringComparison.Ordinal);
    }

    void Pass(float frames) => figure.Advance(frames / AnimationDataSet.AniFramePerSec, []);

    /// <param name="pairs">A mesh in one line, its template in the next.</param>
    static void AddManifest(ReadOnlySpan<byte> pairs) =>
        ResourcesMgr.Instance.AddAsset("assets/trelm/hotfixresources/instancedunits/instancedmeshrecords.txt", new TextAsset(pairs.ToArray()));

    static void AddMesh(string name) => MakeMesh(name).Init();

    static InstancedSkinnedMesh MakeMesh(string name)
    {
        var template = GameObject.Template(name);
        var data = template.Add<AnimationDataSet>();
        data.m_animationData = [.. ((int[])[10, 10, 30, 0]).Select((count, clip) => new AnimationDataSet.AnimationData { m_name = $"{clip}", m_frames = new AnimationDataSet.AnimationData.Frame[count] })];
        var mesh = template.Add<InstancedSkinnedMesh>();
        (mesh.name, mesh.m_animationDataSet) = (name, data);
        return mesh;
    }
}
