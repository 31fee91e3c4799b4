using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Sample.Tour;

/// <summary>
/// A stress test for effects. It starts a hundred effects per second, which are taken from pools and limited by a budget, while the
/// graphics quality changes. After a thousand effects, the test checks that all of them have been released.
/// </summary>
sealed class EffectStage : Component
{
    /// <summary>One kind of effect, with a budget of its own.</summary>
    public sealed class Kind
    {
        public string name = "";
        public GameObject? template;

        /// <summary>Seconds until an effect is released.</summary>
        public float lifeTime = 1f;

        /// <summary>The rule for a full budget: either the oldest effect is replaced, or the new one is refused.</summary>
        public EffectCtrlMgr.ActionType whenFull;

        /// <summary>The share of all effects that may be of this kind, from 0 to 1.</summary>
        public float share = 0.1f;

        /// <summary>Number of effects that were not started in this round of the test, because the budget was used up.</summary>
        internal int refusedCount;
    }

    /// <summary>Number of effects in one round of the test.</summary>
    const int EffectsPerRound = 1000;

    const float EffectsPerSecond = 100f;

    /// <summary>Seconds after which the test changes the graphics quality.</summary>
    const float QualityTime = 3.4f;

    /// <summary>
    /// Length of each of the two pauses at the end of a round, in seconds. In the first pause, the last effects end. Between both pauses,
    /// the test checks that all effects have been released.
    /// </summary>
    const float Pause = 3f;

    /// <summary>Size of the ground in hexagons. Some of its rows lie behind the origin.</summary>
    const int Columns = 15, Rows = 30, RowsBehind = 9;

    /// <summary>Height of the ground. It lies a little below the effects, which would otherwise sink into it.</summary>
    const float GroundHeight = -0.7f;

    /// <summary>The qualities, in the order in which they change.</summary>
    static readonly FeatureLevel[] levels = [FeatureLevel.High, FeatureLevel.Middle, FeatureLevel.Low];

    /// <summary>Positions of the hexagons that the ground consists of.</summary>
    readonly Matrix[] tiles = new Matrix[Columns * Rows];
    readonly PropertyBlock tileColors = new();
    readonly StringBuilder text = new();
    Mesh tile = null!;

    /// <summary>Number of effects that were started in this round of the test. A round ends after <see cref="EffectsPerRound"/>.</summary>
    int spawnedCount;

    public List<Kind> kinds = [];

    /// <summary>Material of the ground.</summary>
    public Material? ground;

    /// <summary>Displays the quality and the number of effects of each kind.</summary>
    public DebugLabel? board;

    /// <summary>
    /// Prepares everything that the test needs: the ground, the quality settings, the measurement of the frame rate and the budget for
    /// effects. Then starts the test.
    /// </summary>
    protected override void OnCreated()
    {
        PaveGround();
        DynamicResolutionCtrl.Instance.SetRenderCamera(Camera.Main);
        var tracker = PerformanceTracker.Instance;
        // Write the frame rate to the log every 30 seconds, which the tracker does when it gets no other reporter. The threshold has no
        // effect on the main tracker.
        tracker?.Init(reportor: null);
        tracker?.StartTracker("MAIN", sampleInterval: 30f, autoReportThreshold: 1f, mainTracker: true);
        // The budget knows the kinds by numbers, which start at 1. The share of a kind is the same at all qualities.
        EffectCtrlMgr.Instance.Init(
            [.. Enumerable.Range(1, kinds.Count)],
            [.. kinds.Select(static kind => kind.whenFull)],
            [.. kinds.Select(static kind => kind.share)],
            [.. kinds.Select(static kind => kind.share)]);
        Run(RunTest());
    }

    protected override void OnDestroyed()
    {
        DynamicResolutionCtrl.Destroy();
        PerformanceTracker.Instance?.Deinit();
    }

    /// <summary>Draws the ground, and updates the text on the board.</summary>
    protected override void OnLateFrame()
    {
        Graphics.DrawInstances(tile, tiles, ground!, tileColors);
        // Change the text only in every sixth frame, so that it can be read.
        if (Clock.Frame % 6 == 0) board?.SetText(Describe());
    }

    /// <summary>Runs one round of the test after another.</summary>
    IEnumerator<Wait> RunTest()
    {
        while (true)
        {
            DebugUtil.LogI($"{EffectsPerSecond} effects per second");
            var start = Clock.GameTime;
            spawnedCount = 0;

            // Usually no whole number of effects is due in a frame, so the rest is kept for the next frame.
            var dueCount = 0f;
            while (spawnedCount < EffectsPerRound)
            {
                var levelIndex = (int)((Clock.GameTime - start) / QualityTime) % levels.Length;
                SetQuality(levels[levelIndex]);
                dueCount += Clock.Delta * EffectsPerSecond;
                while (dueCount >= 1f && spawnedCount < EffectsPerRound)
                {
                    Spawn(spawnedCount);
                    spawnedCount++;
                    dueCount--;
                }
                yield return Wait.Frame;
            }
            yield return Wait.Seconds(Pause);
            CheckReleased();
            yield return Wait.Seconds(Pause);
        }
    }

    /// <summary>Starts an effect at a random position.</summary>
    /// <param name="effectIndex">Index of the effect in this round. It selects the kind, so that the kinds take turns.</param>
    void Spawn(int effectIndex)
    {
        var kindIndex = effectIndex % kinds.Count;
        var kind = kinds[kindIndex];
        Vector3 position = new(RandTool.RandRangeFloat(-5f, 5f), 0f, RandTool.RandRangeFloat(-5f, 5f));
        // The budget knows the kinds by numbers, which start at 1.
        var category = kindIndex + 1;
        var effect = EffectLRUMgr.Instance.Get(
            kind.template!, null, category, position, Quaternion.Identity, Vector3.One, kind.lifeTime);
        if (effect is null) kind.refusedCount++;
    }

    /// <summary>Sets the quality of particles and of the resolution, if it has changed.</summary>
    static void SetQuality(FeatureLevel level)
    {
        if (QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles) == level) return;
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, level);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, level);
        DebugUtil.LogI($"Quality {level}: up to {EffectCtrlMgr.Instance.limitationMax} effects");
    }

    /// <summary>Checks that all effects are back in the pool after the last one has ended, and logs how many the budget refused.</summary>
    void CheckReleased()
    {
        var pool = EffectLRUMgr.Instance;
        var countedByBudget = EffectCtrlMgr.Instance.categories.Values.Sum(static category => category.effects.Count);
        var areAllReleased =
            pool.freeCount == pool.totalCount && countedByBudget == 0 && GameObjMarkerMgr.Instance!.AutoManagedCount == 0;
        if (areAllReleased) DebugUtil.LogI($"All {EffectsPerRound} effects were released. The pool has {pool.totalCount} unused ones");
        else DebugUtil.LogE($"{pool.totalCount - pool.freeCount} effects were not released, and the budget still counts {countedByBudget}");
        foreach (var kind in kinds)
        {
            if (kind.refusedCount > 0) DebugUtil.LogW($"{kind.name}: the budget refused {kind.refusedCount}");
            kind.refusedCount = 0;
        }
    }

    /// <summary>
    /// Returns the text that <see cref="board"/> displays: the number of effects in this round, the quality, the frame rate, and how many
    /// effects of each kind exist.
    /// </summary>
    string Describe()
    {
        var budget = EffectCtrlMgr.Instance;
        var quality = QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles);
        text.Clear().Append($"{spawnedCount} spawned   Quality {quality}   {PerformanceTracker.Instance?.currFPS:0} fps\n");
        for (var i = 0; i < kinds.Count; i++)
        {
            // The budget knows the kinds by numbers, which start at 1.
            var category = budget.categories[i + 1];
            var maxCount = category.GetMaxCount(budget.qualityStatus);
            text.Append($"{kinds[i].name}  {category.effects.Count} of {maxCount}{(i < kinds.Count - 1 ? "   " : "")}");
        }
        return text.ToString();
    }

    /// <summary>Covers the ground with hexagons in slightly different shades.</summary>
    void PaveGround()
    {
        // The distances between the centres of hexagons with the radius 0.74: the square root of 3 times the radius in a row, and 1.5 times
        // the radius between two rows. The mesh is a little smaller, which leaves a gap between them.
        const float radius = 0.72f, width = 1.7320508f * 0.74f, height = 1.5f * 0.74f;
        tile = MiscUtil.CreateHexMesh(radius);
        var colors = new Vector4[tiles.Length];
        for (var i = 0; i < tiles.Length; i++)
        {
            var row = i / Columns;
            var column = i % Columns;

            // Every other row is shifted by half a hexagon.
            var x = (column - Columns / 2 + row % 2 * 0.5f) * width;
            var z = (row - RowsBehind) * height;
            tiles[i] = Matrix.Translate(new(x, GroundHeight, z));
            // The two waves give neighbouring hexagons different shades.
            var brightness = 0.9f + 0.1f * MathF.Sin(row * 2.1f) * MathF.Cos(column * 3.7f);
            colors[i] = new(0.25f * brightness, 0.29f * brightness, 0.22f * brightness, 1f);
        }
        tileColors.SetVectors("_Color", colors);
    }
}
