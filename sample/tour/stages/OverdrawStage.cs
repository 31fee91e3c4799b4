using System.Text;
using Trelm.Foundation;
using Trelm.Tools;

namespace Trelm.Sample.Tour;

/// <summary>Repeats a particle effect, alone or ten at a time, and shows what the effect costs beside the recommended limits.</summary>
sealed class OverdrawStage : DebugGui
{
    const float Pause = 0.6f, Interval = 0.25f;

    readonly StringBuilder text = new();
    readonly List<GameObject> shown = [];
    int next = -1;
    float sinceText;
    string figures = "";

    public List<GameObject> effects = [];

    /// <summary>Keeps the overdraw shader loaded, because the viewer looks for that shader by its name.</summary>
    public Material? overdraw;
    public ShowOverdraw? viewer;
    public bool isMany, isCounted;

    protected override void OnStarted() => Show(0);

    protected override void OnFrame()
    {
        viewer!.Enabled = isCounted;
        if (shown is not [var first, ..] || first.Get<ParticleProfiler>() is not { } profiler) return;
        profiler.m_Data.curParticleCount = Profiler.Utility.GetTotalParticleCount(profiler.m_Data.allParticles);
        // Estimate the cost: one draw for each particle system that shows particles, and two triangles for each particle.
        profiler.m_Data.curDrawCall = profiler.m_Data.allParticles.Count(static system => system.Count > 0);
        profiler.m_Data.curTriangles = profiler.m_Data.curParticleCount * 2;
        if (profiler.isSimulatedDone && profiler.m_Data.curParticleCount == 0) After(Pause, Repeat);
        if ((sinceText += Clock.Delta) < Interval) return;
        sinceText = 0f;
        Write(profiler.m_Data);
    }

    protected override void Draw()
    {
        var rowHeight = fontSize * 1.7f;
        GuiRows rows = new(new(16f, 16f, Screen.Width - 32f, Screen.Height), rowHeight);
        for (var i = 0; i < effects.Count; i++)
        {
            if (Gui.Toggle(rows.Next((Screen.Width - 32f) / 3f - 2f), i == next, effects[i].Name) != (i == next)) Show(i);
            if (i % 3 == 2) rows.Break();
        }
        rows.Break();
        var many = Gui.Toggle(rows.Next(fontSize * 8f), isMany, "Ten of them");
        isCounted = Gui.Toggle(rows.Next(fontSize * 8f), isCounted, "Overdraw");
        rows.Break();
        Gui.Box(rows.Next(height: fontSize * 11f));
        Gui.Label(new(24f, rows.Height - fontSize * 11f + 24f, Screen.Width - 48f, fontSize * 11f), figures);
        if (many == isMany) return;
        isMany = many;
        Show(next);
    }

    void Repeat()
    {
        if (shown is [var first, ..] && first.Get<ParticleProfiler>() is { isSimulatedDone: true }) Show(next);
    }

    void Show(int index)
    {
        next = index;
        foreach (var effect in shown) Destroy(effect);
        shown.Clear();
        for (var i = 0; i < (isMany ? 10 : 1); i++)
        {
            var effect = GameObject.Copy(effects[index], Transform);
            if (i == 0) effect.Add<ParticleProfiler>();
            shown.Add(effect);
        }
        viewer!.m_Data.Clear();
    }

    void Write(ParticleProfiler.ProfilerData data)
    {
        text.Clear();
        Line("Parts", data.componentCount, ParticleProfiler.kRecommendParticleCompCount);
        Line("Materials", data.materialCount, ParticleProfiler.kRecommendMaterialCount);
        Line("Pictures", data.allTextures.Count, ParticleProfiler.kRecommendTextureCount);
        Line("Meshes", data.allMeshes.Count, ParticleProfiler.kRecommendMeshCount);
        Line("Most particles", data.maxParticleCount, ParticleProfiler.kRecommendParticleCount);
        Line("Most draws", data.maxDrawCall, ParticleProfiler.kRecommendDrawCallCount);
        if (isCounted) text.Append($"Each pixel drawn {viewer!.m_Data.GetAverageFillrate():0.0} times   (up to {ShowOverdraw.kRecommendFillrate:0})\n");
        figures = text.ToString();

        void Line(string name, int value, int most) => text.Append($"{name}: {value}   (up to {most}){(value > most ? "  too many" : "")}\n");
    }
}
