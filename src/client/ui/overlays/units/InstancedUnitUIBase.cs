using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>Something over one figure. Its object comes when it is needed, and goes when it was hidden for long, so that bars which blink don't churn the pools.</summary>
public abstract class InstancedUnitUIBase
{
    protected InstancedCombatUnit m_unit = null!;

    /// <summary>Null without an object.</summary>
    protected Transform? transform;

    string _resId = "";
    GameObject? _go;
    float _survivalTime, _inactiveTime;
    bool m_isActive;

    /// <summary>Switched on by the figure.</summary>
    public bool m_isEnable;

    public virtual void Init(InstancedCombatUnit inUnit, string inResId, float inSurvivalTime) =>
        (m_unit, _resId, _survivalTime, transform, m_isActive, m_isEnable) = (inUnit, inResId, inSurvivalTime, null, false, true);

    public void Destroy() => Despawn();

    protected abstract void OnSpawn(HeadBarDepth inBind);
    protected abstract void OnDespawn();

    /// <summary>All signs of single figures are seen from the nearest only.</summary>
    protected virtual bool IsActive() =>
        m_isEnable && CamLayerUtil.CurLayer < CamLayerUtil.Layer2 && m_unit is { isDraw: true, IsAlive: true, Troop: not null };

    /// <summary>The figure has moved.</summary>
    public abstract void UpdatePos();

    public virtual void Update(float inDt)
    {
        SetActive(IsActive());
        if (m_isActive || _go is null) return;
        _inactiveTime -= inDt;
        if (_inactiveTime < ConstantDefine.kFloatEpsilon) Despawn();
    }

    void SetActive(bool inIsActive)
    {
        if (m_isActive == inIsActive) return;
        m_isActive = inIsActive;
        if (inIsActive) _inactiveTime = _survivalTime;
        if (_go.IsAlive()) _go.SetActive(inIsActive);
        else if (inIsActive) Spawn();
    }

    void Spawn()
    {
        if (UI3DPanelMgr.PlaceIn(MapMgr.Instance.UI3DArmyHpRoot) is not { } parent) return;
        _go = ResourcesUtil.SpawnFromResId(_resId, parent, default, BattleConst.Default3DRot, Vector3.One);
        if (_go?.Get<HeadBarDepth>() is not { } bind) return;
        transform = bind.Transform;
        OnSpawn(bind);
        UpdatePos();
    }

    void Despawn()
    {
        if (_go is null) return;
        OnDespawn();
        ResourcesUtil.DespawnFromResId(_resId, _go, moveOutOfCamera: false, reparent: true);
        (_go, transform) = (null, null);
    }
}
