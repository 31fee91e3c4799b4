using System.Text;
using Trelm.Foundation;
using Trelm.Tools;

namespace Trelm.Sample.Tour;

/// <summary>Repeats a particle effect, alone or ten at a time, and shows what the effect costs beside the recommended limits.</summary>
sealed class OverdrawStage : DebugGui
{
    /// <summary>Seconds between the end of an effect and its repetition.</summary>
    const float Pause = 0.6f;

    /// <summary>Seconds between two updates of the displayed costs.</summary>
    const float TextInterval = 0.25f;

    readonly StringBuilder text = new();

    /// <summary>The copies of the chosen effect. Only the first of them is profiled.</summary>
    readonly List<GameObject> copies = [];

    /// <summary>Index of the chosen effect, or -1 before the first one is shown.</summary>
    int chosen = -1;

    /// <summary>Seconds since the displayed costs were updated.</summary>
    float secondsSinceText;

    /// <summary>The displayed text with the costs of the effect, such as the number of its particles.</summary>
    string costs = "";

    /// <summary>The effects to choose from.</summary>
    public List<GameObject> effects = [];

    /// <summary>Keeps the overdraw shader loaded, because the viewer looks for that shader by its name.</summary>
    public Material? overdraw;

    /// <summary>Shows how often each pixel is drawn.</summary>
    public ShowOverdraw? viewer;

    /// <summary>True to show ten copies of the effect.</summary>
    public bool isMany;

    /// <summary>True to show and measure the overdraw.</summary>
    public bool isCounted;

    protected override void OnStarted() => Show(0);

    /// <summary>Measures the effect, repeats it when it has ended, and updates the displayed costs from time to time.</summary>
    protected override void OnFrame()
    {
        viewer!.Enabled = isCounted;
        if (FindProfiler() is not { } profiler) return;
        profiler.m_Data.curParticleCount = Profiler.Utility.GetTotalParticleCount(profiler.m_Data.allParticles);
        // Estimate the cost: one draw for each particle system that shows particles, and two triangles for each particle.
        profiler.m_Data.curDrawCall = profiler.m_Data.allParticles.Count(static system => system.Count > 0);
        profiler.m_Data.curTriangles = profiler.m_Data.curParticleCount * 2;
        // This schedules a call of Repeat in each frame of the pause. The first call shows the effect again. While the effect then runs,
        // the other calls do nothing.
        if (profiler.isSimulatedDone && profiler.m_Data.curParticleCount == 0) After(Pause, Repeat);
        secondsSinceText += Clock.Delta;
        if (secondsSinceText < TextInterval) return;
        secondsSinceText = 0f;
        DescribeCosts(profiler.m_Data);
    }

    /// <summary>Shows the switches and the costs, and applies the switches that the user has changed.</summary>
    protected override void Draw()
    {
        const float margin = 16f, padding = 8f, gap = 2f;
        var width = Screen.Width - 2f * margin;
        GuiRows rows = new(new(margin, margin, width, Screen.Height), rowHeight: fontSize * 1.7f);
        // Each row has the switches of three effects.
        for (var i = 0; i < effects.Count; i++)
        {
            var isChosen = i == chosen;
            var isOn = Gui.Toggle(rows.Next(width / 3f - gap), isChosen, effects[i].Name);
            if (isOn != isChosen) Show(i);
            if (i % 3 == 2) rows.Break();
        }
        rows.Break();
        var wantsMany = Gui.Toggle(rows.Next(fontSize * 8f), isMany, "Ten of them");
        isCounted = Gui.Toggle(rows.Next(fontSize * 8f), isCounted, "Overdraw");
        rows.Break();
        var box = rows.Next(height: fontSize * 11f);
        Gui.Box(box);
        Gui.Label(new(box.X + padding, box.Y + padding, box.Width - 2f * padding, box.Height), costs);
        if (wantsMany == isMany) return;
        isMany = wantsMany;
        Show(chosen);
    }

    /// <summary>Returns the profiler of the first copy, or null if no effect is shown.</summary>
    ParticleProfiler? FindProfiler() => copies.Count > 0 ? copies[0].Get<ParticleProfiler>() : null;

    /// <summary>Shows the effect again, unless another effect was started during the pause.</summary>
    void Repeat()
    {
        if (FindProfiler() is { isSimulatedDone: true }) Show(chosen);
    }

    /// <summary>Shows the effect with this index instead of the current one: ten copies with <see cref="isMany"/>, or else one.</summary>
    void Show(int index)
    {
        chosen = index;
        foreach (var effect in copies) Destroy(effect);
        copies.Clear();
        var count = isMany ? 10 : 1;
        for (var i = 0; i < count; i++)
        {
            var effect = GameObject.Copy(effects[index], Transform);
            // All copies are the same, so measure only the first one.
            if (i == 0) effect.Add<ParticleProfiler>();
            copies.Add(effect);
        }
        // Forget how often the previous effect has drawn each pixel.
        viewer!.m_Data.Clear();
    }

    /// <summary>Writes the displayed costs, each with its recommended limit.</summary>
    void DescribeCosts(ParticleProfiler.ProfilerData data)
    {
        text.Clear();
        Line("Parts", data.componentCount, ParticleProfiler.kRecommendParticleCompCount);
        Line("Materials", data.materialCount, ParticleProfiler.kRecommendMaterialCount);
        Line("Pictures", data.allTextures.Count, ParticleProfiler.kRecommendTextureCount);
        Line("Meshes", data.allMeshes.Count, ParticleProfiler.kRecommendMeshCount);
        Line("Most particles", data.maxParticleCount, ParticleProfiler.kRecommendParticleCount);
        Line("Most draws", data.maxDrawCall, ParticleProfiler.kRecommendDrawCallCount);
        if (isCounted)
        {
            var drawsPerPixel = viewer!.m_Data.GetAverageFillrate();
            text.Append($"Each pixel drawn {drawsPerPixel:0.0} times   (up to {ShowOverdraw.kRecommendFillrate:0})\n");
        }
        costs = text.ToString();

        void Line(string name, int value, int limit) =>
            text.Append($"{name}: {value}   (up to {limit}){(value > limit ? "  too many" : "")}\n");
    }
}
