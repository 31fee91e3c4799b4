using Trelm.Content;
using Trelm.Foundation;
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
        ResidualBody body = new(unit, delayRemoveTime, 0f);
        var i = IndexOf(unit);
        if (i < 0) m_listBody.Add(body);
        else m_listBody[i] = body;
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
            var (unit, left, past) = m_listBody[i];
            if (unit.IsUnitUpdateResidual)
            {
                (left, past) = (left - dt, past + dt);
                if (left <= 0f)
                {
                    m_listBody.RemoveAt(i);
                    Release(unit);
                    continue;
                }
                m_listBody[i] = new(unit, left, past);
                unit.TryStartFirstDeadSink(past);
                unit.TryStartDeadSink(left);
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
            var unit = m_listBody[^1].Unit;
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

    int IndexOf(InstancedCombatUnit unit)
    {
        for (var i = 0; i < m_listBody.Count; i++)
            if (m_listBody[i].Unit == unit) return i;
        return -1;
    }

    readonly record struct ResidualBody(InstancedCombatUnit Unit, float Left, float Past);
    readonly record struct ResidualFx(GameObject Object, float Left);
}
