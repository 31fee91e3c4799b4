using Trelm.Battle;
using Trelm.Content;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame with 5,000 riflemen. Limits: animated by bones, the frame may take 1.3 times as long as without bones; everything
/// except the drawing may take 1 ms, including the background job.
/// </summary>
public class Crowd
{
    const int Count = 5000, Columns = 95, Batch = InstancedSkinnedMesh.MAX_INSTANCED_COUNT;
    const float Step = 1f / 30f;

    readonly InstancedThread.Character[] figures = new InstancedThread.Character[Count];
    readonly Matrix[] places = new Matrix[Count];
    readonly PropertyBlock block = new();
    SampleGame sample = null!;
    InstancedThread thread = null!;
    Mesh mesh = null!;
    Material boneless = null!;

    /// <summary>Makes the riflemen, who stand in rows and play different clips.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        DrawingScene.Open();
        Log.Output = null;
        sample = new();
        sample.Install();
        EntityAdminUtil.Running = new();
        EntityAdminUtil.Running.Init();
        thread = new();
        for (var i = 0; i < Count; i++)
        {
            figures[i] = new();
            figures[i].Init(["Rifleman"], Color.White);
            figures[i].PlayAnimationPercent(clip: i % 20, looping: true, percent: i % 100 / 100f, speedScale: 1f);
            places[i] = Matrix.Place(new(i % Columns - Columns * 0.5f, 0f, i / Columns - 25f), Rotation.Euler(0f, i, 0f), Vector3.One);
            figures[i].SetMatrix(meshIndex: 0, places[i]);
        }
        mesh = figures[0].Mesh(0)!.m_renderMesh!;
        boneless = new(Shader.Find("Lit"));
        const string ShadowTemplate = "assets/trelm/hotfixresources/instancedunits/original/shadows.prefab";
        GameObject.Copy(ResourcesMgr.Instance.Load<GameObject>(ShadowTemplate, autoRef: true)!);
        block.SetVectors("_Color", Enumerable.Repeat(Vector4.One, Batch).ToArray());
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        foreach (var figure in figures) figure.OnRecycled();
        EntityAdminUtil.Running = null;
        sample.LeaveScene();
    }

    /// <summary>Draws the same meshes without animation, as instances of a simple material.</summary>
    [Benchmark(Baseline = true)]
    public void Without_bones()
    {
        Graphics.IsWatched = true;
        for (var first = 0; first < Count; first += Batch)
        {
            var count = Math.Min(Batch, Count - first);
            Graphics.DrawInstances(mesh, places.AsSpan(first, count), boneless, block);
        }
        GameLoop.Step(Step);
        DrawingScene.Gl.Finish();
    }

    [Benchmark]
    public void With_bones() => Draw(shadows: null);

    [Benchmark]
    public void With_shadows() => Draw(Camera.All[0]);

    [Benchmark]
    public void Without_the_picture()
    {
        Graphics.IsWatched = false;
        RunFrame();
    }

    void Draw(Camera? shadows)
    {
        Graphics.IsWatched = true;
        FastShadowManager.Existing!.SetRenderCamera(shadows);
        RunFrame();
        DrawingScene.Gl.Finish();
    }

    /// <summary>Animates and draws all figures in one frame.</summary>
    void RunFrame()
    {
        foreach (var figure in figures) thread.UpdateCharacter(figure, draw: true);
        thread.MainThreadUpdate(Step);
        GameLoop.Step(Step);
    }
}
