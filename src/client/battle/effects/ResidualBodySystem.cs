using Trelm.Content;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Keeps what is left of a fight: dead figures, which sink and go back to their pools, and effects that fade.</summary>
[Exposed]
public sealed class ResidualBodySystem
{
    readonly List<ResidualBody> m_listBody = [];
    readonly List<ResidualFx> m_listFx = [];

    /// <summary>The dead figure is the keeper's from now on. One that it has already stays for the new time.</summary>
    /// <param name="delayRemoveTime">In seconds.</param>
    public void AddBody(InstancedCombatUnit unit, float delayRemoveTime)
    {
        if (GetExistsBody(unit) is { } body) body.RefreshTime(delayRemoveTime);
        else m_listBody.Add(new(unit, delayRemoveTime));
    }

    /// <summary>Null for a figure that is not here.</summary>
    public ResidualBody? GetExistsBody(InstancedCombatUnit unit)
    {
        foreach (var body in m_listBody)
            if (body.unit == unit) return body;
        return null;
    }

    /// <inheritdoc cref="AddBody"/>
    public void AddFx(string resId, GameObject? go, float delayRemoveTime)
    {
        if (go == null) return;
        // given back twice, it would be taken out of its next owner's hands
        m_listFx.RemoveAll(fx => fx.Object == go);
        m_listFx.Add(new(go, delayRemoveTime));
    }

    public void Update()
    {
        UpdateBody(Clock.Delta);
        UpdateFx(Clock.Delta);
    }

    public void UpdateBody(float dt)
    {
        var isNear = CamLayerUtil.CurLayer < CamLayerUtil.Layer3;
        // a body may reach scripts that clear the list
        for (var i = m_listBody.Count - 1; i >= 0; i--)
        {
            if (i >= m_listBody.Count) continue;
            var body = m_listBody[i];
            var unit = body.unit;
            if (unit.IsUnitUpdateResidual)
            {
                body.fDelayRemoveTime -= dt;
                body.fPastTime += dt;
                if (body.fDelayRemoveTime <= 0f)
                {
                    m_listBody.RemoveAt(i);
                    Release(unit);
                    continue;
                }
                unit.TryStartFirstDeadSink(body.fPastTime);
                unit.TryStartDeadSink(body.fDelayRemoveTime);
            }
            var isSeen = isNear && BattleStage.IsInView(new(unit.m_position, new(unit.MeshDataProxy.IdleSize / 2f)));
            if (isSeen && unit.isReady) unit.DrawSelf();
            unit.Update(dt, isSeen);
        }
    }

    public void UpdateFx(float dt)
    {
        for (var i = m_listFx.Count - 1; i >= 0; i--)
        {
            m_listFx[i] = m_listFx[i] with { Left = m_listFx[i].Left - dt };
            if (m_listFx[i].Left > 0f) continue;
            ResourcesUtil.DespawnGameObj(m_listFx[i].Object, moveOutOfCamera: false, reparent: true);
            m_listFx.RemoveAt(i);
        }
    }

    /// <summary>Gives everything back at once.</summary>
    public void Clear()
    {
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

    /// <summary>A dead figure, with the seconds until it goes and since it came.</summary>
    [Exposed]
    public sealed class ResidualBody(InstancedCombatUnit unit, float delayRemoveTime)
    {
        public readonly InstancedCombatUnit unit = unit;
        public float fDelayRemoveTime = delayRemoveTime, fPastTime;

        public void RefreshTime(float delayRemoveTime) => (fDelayRemoveTime, fPastTime) = (delayRemoveTime, 0f);
    }

    readonly record struct ResidualFx(GameObject Object, float Left);
}
