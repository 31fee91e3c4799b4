using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Limits how many effects exist at the same time. Counts them by category, and rejects or replaces effects when a category is full.
/// </summary>
public sealed partial class EffectCtrlMgr : SingletonT<EffectCtrlMgr>
{
    /// <summary>Seconds between two updates of <see cref="qualityStatus"/>.</summary>
    const float QualityUpdateInterval = 3f;

    /// <summary>Fraction of the target frame rate up to which the device counts as too slow.</summary>
    const float SlowShare = 0.8f;

    /// <summary>Fraction of the target frame rate from which on the device counts as fast enough.</summary>
    const float FastShare = 0.9f;

    const int MaxTargetFrameRate = 60, DefaultTargetFrameRate = 30;

    readonly Dictionary<int, EffectCategory> m_effectCategory = [];
    int m_limitationMin, m_limitationMax;

    /// <summary>Game time at which <see cref="qualityStatus"/> was last updated.</summary>
    float m_lastSwitchTime;

    public IReadOnlyDictionary<int, EffectCategory> categories => m_effectCategory;

    /// <summary>
    /// Measured speed of the device, from 0 (too slow) to 1 (fast enough). It selects a value between the lowest and highest limit of each
    /// category.
    /// </summary>
    public float qualityStatus { get; set; } = 1f;

    /// <summary>
    /// Number of effects that a category with weight 1 may have at the same time on a slow device. The limits of other categories are
    /// multiplied by their weight.
    /// </summary>
    public int limitationMin
    {
        get => m_limitationMin;
        set
        {
            m_limitationMin = value;
            foreach (var category in m_effectCategory.Values) category.limitationMin = (int)(category.weightMin * value);
        }
    }

    /// <summary>
    /// Number of effects that a category with weight 1 may have at the same time on a fast device. The limits of other categories are
    /// multiplied by their weight.
    /// </summary>
    public int limitationMax
    {
        get => m_limitationMax;
        set
        {
            m_limitationMax = value;
            foreach (var category in m_effectCategory.Values) category.limitationMax = (int)(category.weightMax * value);
        }
    }

    /// <summary>Replaces all categories. Each of the arrays has one entry for each category.</summary>
    /// <param name="categories">Ids of the categories.</param>
    /// <param name="actions">What happens when an effect is requested in a category that is full.</param>
    /// <param name="lowWeights">
    /// Factors for <see cref="limitationMin"/>. If that is 100, a category with the weight 0.2 may have 20 effects on a slow device.
    /// </param>
    /// <param name="highWeights">Factors for <see cref="limitationMax"/>, which is the limit on a fast device.</param>
    public void Init(int[] categories, ActionType[] actions, float[] lowWeights, float[] highWeights)
    {
        // Effects of the old categories continue, but are no longer counted.
        foreach (var category in m_effectCategory.Values) category.Forget();
        m_effectCategory.Clear();
        // The lists of all categories share one pool of nodes.
        ListT<IEffectProxy>.NodePool nodes = new(capacity: 128);
        for (var i = 0; i < categories.Length; i++)
            m_effectCategory[categories[i]] = new(nodes) { action = actions[i], weightMin = lowWeights[i], weightMax = highWeights[i] };

        // RefreshFeature calls OnLevelChanged immediately. This sets the limits of the new categories for the current quality level.
        var quality = QualityCtrlMgr.Instance;
        quality.RegistChangeEvent(FeatureType.Particles, OnLevelChanged);
        quality.RefreshFeature(FeatureType.Particles);
    }

    public void SetLimitation(int min, int max)
    {
        limitationMin = min;
        limitationMax = max;
    }

    /// <summary>Counts an effect as the newest of its category. Does nothing if it is already counted.</summary>
    public void AddUsed(IEffectProxy proxy, int categoryId)
    {
        if (proxy.ctrl is null && m_effectCategory.TryGetValue(categoryId, out var category)) proxy.ctrl = category.effects.Push(proxy);
    }

    /// <summary>Stops counting an effect, because it has ended.</summary>
    public void RemoveUsed(IEffectProxy proxy, int categoryId)
    {
        if (!m_effectCategory.TryGetValue(categoryId, out var category)) return;
        category.effects.Remove(proxy.ctrl);
        proxy.ctrl = null;
    }

    /// <summary>
    /// Decides whether one more effect may be spawned, and makes room for it. Returns false if the new effect is rejected, because its
    /// category is full and does not replace effects. If the category does replace effects, its oldest effect is ended or restarted.
    /// </summary>
    /// <param name="categoryId">Effect category, or 0 for an effect without a limit.</param>
    /// <param name="proxy">
    /// Existing effect of the same template that has to be restarted as the new one. Null if the caller has to create one.
    /// </param>
    public bool CheckEffect<T>(GameObject template, Transform? parent, int categoryId, out T? proxy) where T : IPoolMarker
    {
        proxy = null;
        if (categoryId <= 0 || !m_effectCategory.TryGetValue(categoryId, out var category)) return true;
        var maxCount = category.GetMaxCount(qualityStatus);
        // The limit may be lower than before, so end the effects that are too many.
        for (var excessCount = category.effects.Count - maxCount; excessCount > 0; excessCount--) ReleaseOldest(category);
        if (category.effects.Count < maxCount) return true;
        if (category.action == ActionType.DontSpawn) return false;
        // The category is full, so replace its oldest effect. With a limit of 0, there is none to replace. The new effect is allowed even
        // then, because only a category with the action DontSpawn rejects effects.
        if (category.effects.Head is not { } oldestNode) return true;
        var oldestEffect = oldestNode.value as T;
        if (oldestEffect == null || oldestEffect.GetPrefab() != template)
        {
            ReleaseOldest(category);
            return true;
        }
        // Both effects have the same template, so use the oldest one again. It is now the newest in the list.
        category.effects.MoveNodeToTail(oldestNode);
        oldestEffect.Deactivate(moveOutOfCamera: false);
        oldestEffect.ResetPlacement(parent);
        proxy = oldestEffect;
        return true;
    }

    /// <summary>Every few seconds, updates <see cref="qualityStatus"/> from the measured frame rate.</summary>
    internal void Update()
    {
        if (PerformanceTracker.Instance is not { } tracker || Clock.GameTime - m_lastSwitchTime <= QualityUpdateInterval) return;
        var targetFrameRate = Math.Min(MaxTargetFrameRate, App.TargetFrameRate);
        if (targetFrameRate <= 0) targetFrameRate = DefaultTargetFrameRate;
        var slowFrameRate = SlowShare * targetFrameRate;
        var fastFrameRate = FastShare * targetFrameRate;
        // The status is 0 up to the slow frame rate, 1 from the fast one on, and rises evenly between them.
        qualityStatus = Maths.Clamp01((tracker.currFPS - slowFrameRate) / (fastFrameRate - slowFrameRate));
        m_lastSwitchTime = Clock.GameTime;
    }

    /// <summary>Ends the oldest effect of a category.</summary>
    static void ReleaseOldest(EffectCategory category)
    {
        var oldestNode = category.effects.Head!;
        if (oldestNode.value.IsAlive()) oldestNode.value.Release();
        // Releasing an effect normally removes it from the category. Remove it here if it was already destroyed or could not be released.
        var isStillCounted = category.effects.Head == oldestNode;
        if (isStillCounted && oldestNode.value is { } effect)
        {
            effect.ctrl = null;
            category.effects.Remove(oldestNode);
        }
    }

    /// <summary>Applies the limits of a new quality level.</summary>
    /// <param name="level">Not needed here, because the quality feature already has the new level and returns its limits.</param>
    void OnLevelChanged(FeatureLevel level)
    {
        var feature = QualityCtrlMgr.Instance.GetFeature<FeatureParticles>(FeatureType.Particles)!;
        SetLimitation(feature.effectMinCount, feature.effectMaxCount);
    }
}
