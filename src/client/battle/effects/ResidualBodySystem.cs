using Trelm.Content;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Keeps the remains of a battle for some time before they are released: dead figures, which sink into the ground meanwhile, and effects
/// that are fading.
/// </summary>
[Exposed]
public sealed class ResidualBodySystem
{
    readonly List<ResidualBody> m_listBody = [];
    readonly List<ResidualFx> m_listFx = [];

    /// <summary>
    /// Takes over a dead figure and releases it after a delay. If the figure has already been added, the new delay replaces the old one.
    /// </summary>
    /// <param name="delayRemoveTime">Delay in seconds.</param>
    public void AddBody(InstancedCombatUnit unit, float delayRemoveTime)
    {
        if (GetExistsBody(unit) is { } body) body.RefreshTime(delayRemoveTime);
        else m_listBody.Add(new(unit, delayRemoveTime));
    }

    /// <summary>Returns the entry of a dead figure, or null when it has not been added.</summary>
    public ResidualBody? GetExistsBody(InstancedCombatUnit unit)
    {
        foreach (var body in m_listBody)
            if (body.unit == unit) return body;
        return null;
    }

    /// <summary>
    /// Takes over an effect and returns it to its pool after a delay. If the effect has already been added, the new delay replaces the old
    /// one.
    /// </summary>
    /// <param name="resId">Not used.</param>
    /// <param name="delayRemoveTime">Delay in seconds.</param>
    public void AddFx(string? resId, GameObject? go, float delayRemoveTime)
    {
        if (go == null) return;
        // Remove an earlier entry of this object: releasing the same pooled object twice would take it away from its next user.
        m_listFx.RemoveAll(fx => fx.Object == go);
        m_listFx.Add(new(go, delayRemoveTime));
    }

    public void Update()
    {
        UpdateBody(Clock.Delta);
        UpdateFx(Clock.Delta);
    }

    /// <summary>Lets the dead figures sink, draws those in view, and releases those whose delay is over. Called once per frame.</summary>
    public void UpdateBody(float dt)
    {
        // Dead figures are only drawn at the two nearest zoom levels.
        var isNear = CamLayerUtil.CurLayer < CamLayerUtil.Layer3;
        // Updating or releasing a figure can run scripts that clear this list, so check in each step whether the index is still valid.
        for (var i = m_listBody.Count - 1; i >= 0; i--)
        {
            if (i >= m_listBody.Count) continue;
            var body = m_listBody[i];
            var unit = body.unit;
            // The time runs only when the body no longer flies or slides.
            var hasComeToRest = unit.IsUnitUpdateResidual;
            if (hasComeToRest)
            {
                body.fDelayRemoveTime -= dt;
                body.fPastTime += dt;
                if (body.fDelayRemoveTime <= 0f)
                {
                    m_listBody.RemoveAt(i);
                    Release(unit);
                    continue;
                }
                // A body sinks in two steps: a little some time after the death, and completely shortly before it is released.
                unit.TryStartFirstDeadSink(body.fPastTime);
                unit.TryStartDeadSink(body.fDelayRemoveTime);
            }
            var isSeen = isNear && BattleStage.IsInView(new(unit.m_position, new(unit.MeshDataProxy.IdleSize / 2f)));
            if (isSeen && unit.isReady) unit.DrawSelf();
            unit.Update(dt, isSeen);
        }
    }

    /// <summary>Returns the effects whose delay is over to their pools. Called once per frame.</summary>
    public void UpdateFx(float dt)
    {
        for (var i = m_listFx.Count - 1; i >= 0; i--)
        {
            var fx = m_listFx[i];
            var remainingTime = fx.RemainingTime - dt;
            m_listFx[i] = fx with { RemainingTime = remainingTime };
            if (remainingTime > 0f) continue;
            ResourcesUtil.DespawnGameObj(fx.Object, moveOutOfCamera: false, reparent: true);
            m_listFx.RemoveAt(i);
        }
    }

    /// <summary>Releases all figures and effects at once.</summary>
    public void Clear()
    {
        // Releasing a figure can run scripts that change this list, so a foreach loop is not possible.
        while (m_listBody.Count > 0)
        {
            var unit = m_listBody[^1].unit;
            m_listBody.RemoveAt(m_listBody.Count - 1);
            Release(unit);
        }
        foreach (var (fx, _) in m_listFx) ResourcesUtil.DespawnGameObj(fx, moveOutOfCamera: false, reparent: true);
        m_listFx.Clear();
    }

    public void OnRestartGame() => Clear();
    public void OnChangeMap() => Clear();

    public static void LuaCallClear() => EntityAdminUtil.Running?.residualBodySys.Clear();

    static void Release(InstancedCombatUnit unit)
    {
        unit.OnDestroy();
        MapUnitUtil.RecycleInstancedCombatUnit(unit);
    }

    /// <summary>A dead figure, with the time until it is released.</summary>
    [Exposed]
    public sealed class ResidualBody(InstancedCombatUnit unit, float delayRemoveTime)
    {
        public readonly InstancedCombatUnit unit = unit;

        /// <summary>Seconds until the figure is released.</summary>
        public float fDelayRemoveTime = delayRemoveTime;

        /// <summary>Seconds since the figure was added.</summary>
        public float fPastTime;

        /// <summary>Starts the delay again.</summary>
        public void RefreshTime(float delayRemoveTime)
        {
            fDelayRemoveTime = delayRemoveTime;
            fPastTime = 0f;
        }
    }

    /// <summary>An effect, with the seconds until it returns to its pool.</summary>
    readonly record struct ResidualFx(GameObject Object, float RemainingTime);
}
