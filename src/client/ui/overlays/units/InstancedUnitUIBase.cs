using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Base of the signs over one figure. A sign takes its object from the pool when it is first shown, and returns it only after it was hidden
/// for some time. Otherwise a sign that often appears and disappears would take and return its object each time.
/// </summary>
public abstract class InstancedUnitUIBase
{
    /// <summary>The figure to which the sign belongs.</summary>
    protected InstancedCombatUnit m_unit = null!;

    /// <summary>Transform of the sign's object, or null while the sign has no object.</summary>
    protected Transform? transform;

    /// <summary>Resource id of the sign's template.</summary>
    string _resId = "";

    /// <summary>The sign's object, or null while the sign has none.</summary>
    GameObject? _go;

    /// <summary>Seconds for which the object of a hidden sign is kept.</summary>
    float _survivalTime;

    /// <summary>Seconds that are left until the object of the hidden sign is released.</summary>
    float _inactiveTime;

    /// <summary>True while the sign is visible.</summary>
    bool m_isActive;

    /// <summary>False while the signs of the figure are switched off.</summary>
    public bool m_isEnable;

    /// <summary>Connects the sign with a figure. The sign takes its object from the pool when it is first shown.</summary>
    public virtual void Init(InstancedCombatUnit inUnit, string inResId, float inSurvivalTime)
    {
        m_unit = inUnit;
        _resId = inResId;
        _survivalTime = inSurvivalTime;
        transform = null;
        m_isActive = false;
        m_isEnable = true;
    }

    public void Destroy() => Despawn();

    /// <summary>Finds the widgets of an object that was just taken from the pool, and fills them.</summary>
    protected abstract void OnSpawn(HeadBarDepth inBind);

    /// <summary>Clears the references to the widgets, because the object returns to the pool.</summary>
    protected abstract void OnDespawn();

    /// <summary>Returns true when the sign should be visible. Signs of single figures are visible only at the nearest zoom level.</summary>
    protected virtual bool IsActive() =>
        m_isEnable && CamLayerUtil.CurLayer < CamLayerUtil.Layer2 && m_unit is { isDraw: true, IsAlive: true, Troop: not null };

    /// <summary>Moves the sign to its figure. Called when the figure has moved.</summary>
    public abstract void UpdatePos();

    /// <summary>Shows or hides the sign. Releases its object when it was hidden for long enough.</summary>
    public virtual void Update(float inDt)
    {
        SetActive(IsActive());
        if (m_isActive || _go is null) return;
        _inactiveTime -= inDt;
        if (_inactiveTime < ConstantDefine.kFloatEpsilon) Despawn();
    }

    /// <summary>Shows or hides the sign. A hidden sign keeps its object for some time.</summary>
    void SetActive(bool inIsActive)
    {
        if (m_isActive == inIsActive) return;
        m_isActive = inIsActive;
        // Update() counts this time down while the sign is hidden, and then releases its object.
        if (inIsActive) _inactiveTime = _survivalTime;
        if (_go.IsAlive()) _go.SetActive(inIsActive);
        else if (inIsActive) Spawn();
    }

    /// <summary>Takes an object for the sign from the pool.</summary>
    void Spawn()
    {
        if (UI3DPanelMgr.FindParentForSign(MapMgr.Instance.UI3DArmyHpRoot) is not { } parent) return;
        _go = ResourcesUtil.SpawnFromResId(_resId, parent, default, BattleConst.Default3DRot, Vector3.One);
        if (_go?.Get<HeadBarDepth>() is not { } bind) return;
        transform = bind.Transform;
        OnSpawn(bind);
        UpdatePos();
    }

    /// <summary>Returns the sign's object to the pool.</summary>
    void Despawn()
    {
        if (_go is null) return;
        OnDespawn();
        ResourcesUtil.DespawnFromResId(_resId, _go, moveOutOfCamera: false, reparent: true);
        _go = null;
        transform = null;
    }
}
