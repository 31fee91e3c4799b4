using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>
/// The hit point bar above a building in battle. This class also lets a badly damaged building burn, and tells
/// the building's models how damaged to look.
/// </summary>
public sealed class CombatBuildingHeadBar : BuildingSign
{
    /// <summary>The building burns while less than this share of its hit points is left.</summary>
    const float FHalfBlood = 0.5f;

    readonly HPBase color = new();
    CombatBuildingIns? _inst;

    /// <summary>The object that contains the bar.</summary>
    GameObject? _root;

    /// <summary>The fire on the building, or null while it does not burn.</summary>
    GameObject? GoHalfBloodEff;

    /// <summary>The image whose length shows the hit points.</summary>
    UIImage? _sptHp;

    /// <summary>Resource id of the fire.</summary>
    string strGoHalfBlood = "";

    /// <summary>True while the bar is visible.</summary>
    bool _isActive;

    /// <summary>True while the building burns.</summary>
    bool _isGoHalfBloodActive;

    /// <summary>Remaining seconds for which the bar stays visible after a hit.</summary>
    float _hpLifeTime;

    /// <summary>Remaining seconds for which the bar stays visible after <see cref="ShowHeadBar"/>, even from far away.</summary>
    float _ForceShowTimer;

    /// <summary>Connects the sign with a building and its widgets. The bar is hidden at first.</summary>
    public override void Init(CombatBuildingIns inBuilding, GameObject? inRoot, UIImage? inSptHp, int inCurHp, int inMaxHp)
    {
        _inst = inBuilding;
        _root = inRoot;
        _sptHp = inSptHp;
        _hpLifeTime = 0f;
        _ForceShowTimer = 0f;
        color.InitHpColor();
        SetHp(inCurHp, inMaxHp, isActive: false);
        // SetActive() skips a state that is already set. The object may still be visible from its last use, so hide it in any case.
        _isActive = true;
        SetActive(false);
        SetHalfBloodEffActive(false);
    }

    /// <summary>Tells the scripts to remove the bar, and ends the fire.</summary>
    public override void Destroy()
    {
        if (_inst?.baseUnit is { } unit)
            LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncDestroyBuildingHeadBar, unit.ownerId, unit.uniqueId);
        SetHalfBloodEffActive(false);
        _inst = null;
        _root = null;
        _sptHp = null;
        _hpLifeTime = 0f;
        _ForceShowTimer = 0f;
    }

    /// <summary>Shows new hit points in the bar and on the models of the building.</summary>
    /// <param name="isActive">True to keep the bar visible for some seconds, as after a hit.</param>
    public override void SetHp(int inCurHp, int inMaxHp, bool isActive)
    {
        base.SetHp(inCurHp, inMaxHp, isActive);
        if (isActive) _hpLifeTime = BattleConst.fBuildingHpDisappearTime;
        if (_sptHp.IsAlive())
        {
            _sptHp.fillAmount = GetHpPer();
            color.SetHpColor(GetHpPer(), _sptHp);
        }
        RefreshBuildingDestroyFactor();
    }

    /// <summary>Shows or hides the bar and the fire. Called once per frame.</summary>
    public override void Update(float inDt)
    {
        SetActive(IsActive());
        SetHalfBloodEffActive(IsHalfBloodEffActive());
        if (_hpLifeTime > 0f) _hpLifeTime -= inDt;
        if (_ForceShowTimer > 0f) _ForceShowTimer -= inDt;
    }

    public override void ShowHeadBar(float duration) => _ForceShowTimer = duration;

    public void SetPos(Vector3 inVec3)
    {
        if (_root.IsAlive()) _root.Transform.Position = inVec3;
    }

    public override void RefreshBuildingDestroyFactor()
    {
        if (_inst is not { buildingRenderCtrl: { } model }) return;
        var lostShare = Maths.Clamp01(1f - GetHpPer());
        model.SetDestroyFactorByHP(lostShare);
        foreach (var part in _inst.extraRenderCtrl) part.SetDestroyFactorByHP(lostShare);
    }

    /// <summary>Returns true when the bar should be visible: in battle and after a hit, but only when the camera is near enough.</summary>
    bool IsActive()
    {
        if (_inst is not { isEnableDraw: true } building) return false;
        if (_ForceShowTimer > 0f) return true;
        var isAllowed = building.isHpActive && CamLayerUtil.CurLayer < CamLayerUtil.Layer4;
        return isAllowed && (_hpLifeTime > 0f || building.baseUnit is { IsBattle: true });
    }

    void SetActive(bool isWanted)
    {
        if (_inst is null || _isActive == isWanted || !_root.IsAlive()) return;
        _isActive = isWanted;
        _root.SetActive(isWanted);
    }

    /// <summary>Returns true when the building should burn, because it is badly damaged and the camera is near enough.</summary>
    bool IsHalfBloodEffActive()
    {
        if (_inst is null) return false;
        return CamLayerUtil.CurLayer < CamLayerUtil.Layer4 && GetHpPer() < FHalfBlood;
    }

    /// <summary>Starts or ends the fire on the building.</summary>
    void SetHalfBloodEffActive(bool isWanted)
    {
        if (_isGoHalfBloodActive == isWanted) return;
        _isGoHalfBloodActive = isWanted;
        ResourcesUtil.DespawnFromResId(strGoHalfBlood, GoHalfBloodEff, moveOutOfCamera: false, reparent: true);
        GoHalfBloodEff = null;
        if (!isWanted || _inst?.buildingData is not { } data) return;
        strGoHalfBlood = data.damage_eff;
        if (!PerformUtil.IsResIdValid(strGoHalfBlood)) return;
        GoHalfBloodEff = ResourcesUtil.SpawnFromResId(
            strGoHalfBlood, MapMgr.Instance.MapObjRoot, _inst.GetPosition(), Quaternion.Identity, Vector3.One);
        if (GoHalfBloodEff.IsAlive()) GoHalfBloodEff.Transform.LocalRotation = _inst.rotation;
    }
}
