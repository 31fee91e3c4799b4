using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Battle;

/// <summary>A building that can be attacked. Its model is an ordinary object; it registers as figure 0 of its unit.</summary>
[Exposed]
public sealed partial class CombatBuildingIns : InstancedCombatUnit
{
    /// <summary>A building of this kind stands beside the place that it is given.</summary>
    const int MainBase = 1, Village = 2;

    static readonly Vector3 mainBaseOffset = new(4f, 0f, 0.88f);

    public BaseUnit? baseUnit;
    public uint buildingId;
    public BuildingData? buildingData;

    /// <summary>Its model, by this resource id, and what shows on it how damaged the building is.</summary>
    public string buildingObjPath = "";
    public ProduceBuildingAnimCtrl? buildingRenderCtrl;
    public List<ProduceBuildingAnimCtrl> extraRenderCtrl = [];

    public BuildingSign? headBar;
    public BuildingNumbers? buildingDamageNum;

    /// <summary>Its bar may show.</summary>
    public bool isHpActive = true;

    /// <summary>Kept for the scripts.</summary>
    public int HpTimeStamp;

    /// <summary>Lent from set-up to release.</summary>
    internal CombatBuildingFSM combatBuildingFSM = null!;

    GameObject? model;

    /// <summary>Where it is hit, and where it fires.</summary>
    List<CombatUnitDummyPoint> m_dummyPoints = [];

    public void OnInit(BaseUnit inBaseUnit, uint inBuildingId, uint inArmyDataId)
    {
        var cache = EntityAdminUtil.Cache;
        (baseUnit, buildingId, ownerId, uniqueId, id, areaId) = (inBaseUnit, inBuildingId, inBaseUnit.ownerId, inBaseUnit.uniqueId, 0, inBaseUnit.AreaId);
        MapUnitUtil.AddInstancedCombatId(ownerId, uniqueId, 0, this);
        (buildingData, m_dummyPoints) = (DataCacheUtil.TryGetBuildingData(buildingId), DataCacheUtil.GetCacheBuildingHurtPoints((int)buildingId) ?? []);
        (_armyDataId, ArmyDataProxy) = (inArmyDataId, DataCacheUtil.TryGetArmyData(inArmyDataId));
        if (ArmyDataProxy is null) DebugUtil.LogE($"CombatBuildingIns OnInit = {inArmyDataId}");
        InitWeapon((int)EWeaponDataType.E_MainWeapon, 0);
        InitWeapon((int)EWeaponDataType.E_SecondaryWeapon, 0);
        (FxScale, _combatUnitType, _guildId, RecoverSpeed, m_isDead) = (DefaultFxScale, ECombatUnitType.Building, inBaseUnit.GetGuild(), 0f, false);
        (m_attackTarget, IsAoe, isHpActive, isEnableDraw) = (null, false, true, true);
        (MaxHp, ServerHp, LogicHp, UIHp, CacheHealHp, isDoomed) = (0, 0, 0, 0, 0, false);
        SetServerAttackTarget(null);
        extraRenderCtrl.Clear();
        (m_damageMgr = cache.Get<DamageMgr>()).Init(this);
        (buildingDamageNum = cache.Get<BuildingNumbers>()).Init(this);
        combatBuildingFSM = FSMManager.instance.combatBuildingFSMPools.Get();
        combatBuildingFSM.SetAgent(this);
        combatBuildingFSM.InitState(CombatBuildingFSM.E_State.Idle);
    }

    /// <summary>Gives back all that it holds; a second time there is nothing left.</summary>
    public void OnRecycled()
    {
        if (combatBuildingFSM is null) return;
        var cache = EntityAdminUtil.Cache;
        MapUnitUtil.RemoveInstancedCombatId(ownerId, uniqueId, 0, this);
        FSMManager.instance.combatBuildingFSMPools.Release(combatBuildingFSM);
        combatBuildingFSM = null!;
        DespawnModel();
        headBar?.Destroy();
        cache.Push(headBar);
        m_damageMgr.Destroy();
        cache.Push(m_damageMgr);
        buildingDamageNum?.Destroy();
        cache.Push(buildingDamageNum);
        cache.Push(MainWeapon);
        cache.Push(SecondaryWeapon);
        (headBar, m_damageMgr, buildingDamageNum, MainWeapon, SecondaryWeapon) = (null, null!, null, null!, null!);
        SetServerAttackTarget(null);
        m_isDead = true;
        baseUnit = null;
    }

    public void OnRestartGame() => OnRecycled();
    public void OnChangeMap() => OnRecycled();

    /// <param name="inIsUpdatePerformLayer">Changes nothing.</param>
    public void OnUpdate(float dt, bool inIsUpdatePerformLayer)
    {
        isDraw = !isZoomHide;
        headBar?.Update(dt);
        buildingDamageNum?.Update();
        combatBuildingFSM?.Update(dt);
        if (combatBuildingFSM is not null) RecoverHP();
    }

    public GameObject? SpawnObj(string inResId)
    {
        if (model.IsAlive() && buildingObjPath == inResId) return model;
        DespawnModel();
        SetObjectFromLua(inResId, ResourcesUtil.SpawnFromResId(inResId, MapMgr.Instance.MapObjRoot));
        return model;
    }

    /// <summary>Takes over a model that the scripts have made.</summary>
    public void SetObjectFromLua(string inResId, GameObject? inGo)
    {
        (buildingObjPath, model) = (inResId, inGo);
        if (inGo == null) return;
        (buildingRenderCtrl, m_rotation) = (inGo.Get<ProduceBuildingAnimCtrl>(), inGo.Transform.Rotation);
    }

    public void SetActive(bool inActive)
    {
        if (model.IsAlive()) model.SetActive(inActive && isEnableDraw);
    }

    public void SetBuildEnableDraw(bool isEnabled)
    {
        isEnableDraw = isEnabled;
        SetActive(isEnabled);
    }

    public Vector3 GetPosition() => model.IsAlive() ? model.Transform.Position : m_position;
    public override Vector3 GetBasePos() => GetPosition();
    public override Vector3 GetTroopPos() => baseUnit?.GetPos() ?? default;

    public override void SetPosition(Vector3 pos)
    {
        if (model.IsAlive()) model.Transform.Position = pos;
        m_position = buildingData is { type: MainBase } ? pos + mainBaseOffset : pos;
    }

    public void SetRot(Quaternion rot)
    {
        if (model.IsAlive()) model.Transform.LocalRotation = rot;
        m_rotation = rot;
    }

    /// <summary>Turns the first part of the model.</summary>
    public void SetChild0Rot(Quaternion rot)
    {
        if (model.IsAlive() && model.Transform.Children is [var first, ..]) first.LocalRotation = rot;
    }

    public void SetScale(Vector3 scale)
    {
        if (model.IsAlive()) model.Transform.LocalScale = scale;
        m_scale = scale;
    }

    public void InitHeadBar(GameObject? inGoHp, UIImage? inSptHp) => (headBar ??= EntityAdminUtil.Cache.Get<BuildingSign>()).Init(this, inGoHp, inSptHp, UIHp, MaxHp);

    /// <inheritdoc cref="BuildingSign.ShowHeadBar"/>
    public void ShowHeadBar(float duration) => headBar?.ShowHeadBar(duration);
    public float GetHeadBarHpPer() => headBar?.GetHpPer() ?? 1f;
    public void SetHpActive(bool inActive) => isHpActive = inActive;

    public void SetBuildingExtraRenderCtrl(ProduceBuildingAnimCtrl? ctrl, bool isAdd)
    {
        if (ctrl == null) return;
        if (!isAdd)
        {
            extraRenderCtrl.Remove(ctrl);
            return;
        }
        extraRenderCtrl.Add(ctrl);
        RefreshBuildingDestroyFactor();
    }

    public void ClearExtraRenderCtrl() => extraRenderCtrl.Clear();
    public void RefreshBuildingDestroyFactor() => headBar?.RefreshBuildingDestroyFactor();

    /// <summary>It never dies.</summary>
    public bool isVillage() => buildingData is { type: Village };

    void DespawnModel()
    {
        ResourcesUtil.DespawnFromResId(buildingObjPath, model, moveOutOfCamera: false, reparent: true);
        (model, buildingRenderCtrl) = (null, null);
    }
}
