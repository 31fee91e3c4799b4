using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Sample.Tour;

/// <summary>
/// A stress test for effects. A hundred effects per second go through the pools and the budget while the quality changes. After a thousand
/// effects, the test checks that all of them have been released.
/// </summary>
sealed class EffectStage : Component
{
    /// <summary>One kind of effect, with a budget of its own.</summary>
    public sealed class Kind
    {
        public string name = "";
        public GameObject? template;
        public float lifeTime = 1f;

        /// <summary>What happens when the budget is full: either the oldest effect is replaced, or the new one is refused.</summary>
        public EffectCtrlMgr.ActionType whenFull;

        /// <summary>The share of all effects that may be of this kind, from 0 to 1.</summary>
        public float share = 0.1f;

        internal int refused;
    }

    const int Salvo = 1000, Columns = 15, Rows = 30, RowsBehind = 9;
    const float PerSecond = 100f, LevelTime = 3.4f, Rest = 3f;

    /// <summary>Height of the ground. It lies a little below the effects, which would otherwise sink into it.</summary>
    const float GroundHeight = -0.7f;

    static readonly FeatureLevel[] levels = [FeatureLevel.High, FeatureLevel.Middle, FeatureLevel.Low];

    readonly Matrix[] tiles = new Matrix[Columns * Rows];
    readonly PropertyBlock tileColors = new();
    readonly StringBuilder text = new();
    Mesh tile = null!;
    int spawned;

    public List<Kind> kinds = [];
    public Material? ground;

    /// <summary>Displays the quality and the number of effects of each kind.</summary>
    public DebugLabel? board;

    protected override void OnCreated()
    {
        PaveGround();
        DynamicResolutionCtrl.Instance.SetRenderCamera(Camera.Main);
        var tracker = PerformanceTracker.Instance;
        tracker?.Init(null);
        tracker?.StartTracker("MAIN", 30f, 1f, true);
        EffectCtrlMgr.Instance.Init(
            [.. Enumerable.Range(1, kinds.Count)], [.. kinds.Select(kind => kind.whenFull)], [.. kinds.Select(kind => kind.share)], [.. kinds.Select(kind => kind.share)]);
        Run(Perform());
    }

    protected override void OnDestroyed()
    {
        DynamicResolutionCtrl.Destroy();
        PerformanceTracker.Instance?.Deinit();
    }

    protected override void OnLateFrame()
    {
        Graphics.DrawInstances(tile, tiles, ground!, tileColors);
        if (Clock.Frame % 6 == 0) board?.SetText(Describe());
    }

    IEnumerator<Wait> Perform()
    {
        while (true)
        {
            DebugUtil.LogI($"{PerSecond} effects a second");
            var owed = 0f;
            var start = Clock.GameTime;
            for (spawned = 0; spawned < Salvo;)
            {
                SetLevel(levels[(int)((Clock.GameTime - start) / LevelTime) % levels.Length]);
                for (owed += Clock.Delta * PerSecond; owed >= 1f && spawned < Salvo; owed--) Spawn(spawned++);
                yield return Wait.Frame;
            }
            yield return Wait.Seconds(Rest);
            Settle();
            yield return Wait.Seconds(Rest);
        }
    }

    void Spawn(int number)
    {
        var index = number % kinds.Count;
        var kind = kinds[index];
        Vector3 place = new(RandTool.RandRangeFloat(-5f, 5f), 0f, RandTool.RandRangeFloat(-5f, 5f));
        if (EffectLRUMgr.Instance.Get(kind.template!, null, index + 1, place, Quaternion.Identity, Vector3.One, kind.lifeTime) is null) kind.refused++;
    }

    static void SetLevel(FeatureLevel level)
    {
        if (QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles) == level) return;
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, level);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, level);
        DebugUtil.LogI($"Quality {level}: up to {EffectCtrlMgr.Instance.limitationMax} effects");
    }

    /// <summary>Checks that all effects are back in the pool after the last one has ended, and logs how many the budget refused.</summary>
    void Settle()
    {
        var pool = EffectLRUMgr.Instance;
        var counted = EffectCtrlMgr.Instance.categories.Values.Sum(category => category.effects.Count);
        if (pool.freeCount == pool.totalCount && counted == 0 && GameObjMarkerMgr.Instance!.AutoManagedCount == 0)
            DebugUtil.LogI($"{Salvo} effects later nothing is lost: {pool.totalCount} instances lie free");
        else DebugUtil.LogE($"{pool.totalCount - pool.freeCount} effects never came back, {counted} are still counted");
        foreach (var kind in kinds)
        {
            if (kind.refused > 0) DebugUtil.LogW($"{kind.name}: the budget refused {kind.refused}");
            kind.refused = 0;
        }
    }

    string Describe()
    {
        var budget = EffectCtrlMgr.Instance;
        text.Clear().Append($"{spawned} spawned   Quality {QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles)}   {PerformanceTracker.Instance?.currFPS:0} fps\n");
        for (var i = 0; i < kinds.Count; i++)
        {
            var category = budget.categories[i + 1];
            text.Append($"{kinds[i].name}  {category.effects.Count} of {category.GetMaxCount(budget.qualityStatus)}{(i < kinds.Count - 1 ? "   " : "")}");
        }
        return text.ToString();
    }

    /// <summary>Covers the ground with hexagons in slightly different shades.</summary>
    void PaveGround()
    {
        const float radius = 0.72f, width = 1.7320508f * 0.74f, height = 1.5f * 0.74f;
        tile = MiscUtil.CreateHexMesh(radius);
        var colors = new Vector4[tiles.Length];
        for (var i = 0; i < tiles.Length; i++)
        {
            var (row, column) = (i / Columns, i % Columns);
            tiles[i] = Matrix.Translate(new((column - Columns / 2 + row % 2 * 0.5f) * width, GroundHeight, (row - RowsBehind) * height));
            var light = 0.9f + 0.1f * MathF.Sin(row * 2.1f) * MathF.Cos(column * 3.7f);
            colors[i] = new(0.25f * light, 0.29f * light, 0.22f * light, 1f);
        }
        tileColors.SetVectors("_Color", colors);
    }
}
