using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Battle;

/// <summary>
/// A building that can be attacked. In contrast to other figures, its model is an ordinary game object. It is registered as figure 0 of its
/// map unit.
/// </summary>
[Exposed]
public sealed partial class CombatBuildingIns : InstancedCombatUnit
{
    /// <summary>Values of <see cref="BuildingData.type"/>.</summary>
    const int MainBase = 1, Village = 2;

    /// <summary>For a main base, <see cref="InstancedCombatUnit.m_position"/> is this far away from the position of the model.</summary>
    static readonly Vector3 mainBaseOffset = new(4f, 0f, 0.88f);

    /// <summary>The map unit to which the building belongs. Null while this object is in its pool.</summary>
    public BaseUnit? baseUnit;
    public uint buildingId;
    public BuildingData? buildingData;

    /// <summary>The resource id of the model.</summary>
    public string? buildingObjPath = "";

    /// <summary>The component of the model that shows damage.</summary>
    public ProduceBuildingAnimCtrl? buildingRenderCtrl;

    /// <summary>Components of other models that show the damage of this building, too.</summary>
    public List<ProduceBuildingAnimCtrl> extraRenderCtrl = [];

    public BuildingSign? headBar;
    public BuildingNumbers? buildingDamageNum;

    /// <summary>True if the health bar may be shown.</summary>
    public bool isHpActive = true;

    /// <summary>Not used by the client itself. Scripts can store a value here.</summary>
    public int HpTimeStamp;

    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal CombatBuildingFSM combatBuildingFSM = null!;

    GameObject? model;

    /// <summary>The points where shots hit the building, and where its own shots start.</summary>
    List<CombatUnitDummyPoint> m_dummyPoints = [];

    /// <summary>Initialises a building from the pool.</summary>
    public void OnInit(BaseUnit inBaseUnit, uint inBuildingId, uint inArmyDataId)
    {
        baseUnit = inBaseUnit;
        buildingId = inBuildingId;
        ownerId = inBaseUnit.ownerId;
        uniqueId = inBaseUnit.uniqueId;
        // A building is the only figure of its map unit, so it always has the figure id 0.
        id = 0;
        areaId = inBaseUnit.AreaId;
        MapUnitUtil.AddInstancedCombatId(ownerId, uniqueId, id, this);
        buildingData = DataCacheUtil.TryGetBuildingData(buildingId);
        m_dummyPoints = DataCacheUtil.GetCacheBuildingHurtPoints((int)buildingId) ?? [];
        _armyDataId = inArmyDataId;
        ArmyDataProxy = DataCacheUtil.TryGetArmyData(inArmyDataId);
        if (ArmyDataProxy is null) DebugUtil.LogE($"CombatBuildingIns OnInit = {inArmyDataId}");
        InitWeapon((int)EWeaponDataType.E_MainWeapon, weaponId: FromArmyConfiguration);
        InitWeapon((int)EWeaponDataType.E_SecondaryWeapon, weaponId: FromArmyConfiguration);

        FxScale = DefaultFxScale;
        _combatUnitType = ECombatUnitType.Building;
        _guildId = inBaseUnit.GetGuild();
        m_isDead = false;
        m_attackTarget = null;
        IsAoe = false;
        isHpActive = true;
        isEnableDraw = true;
        ResetHitPoints();
        SetServerAttackTarget(null);
        extraRenderCtrl.Clear();

        var cache = EntityAdminUtil.Cache;
        m_damageMgr = cache.Get<DamageMgr>();
        m_damageMgr.Init(this);
        buildingDamageNum = cache.Get<BuildingNumbers>();
        buildingDamageNum.Init(this);
        combatBuildingFSM = FSMManager.instance.combatBuildingFSMPools.Get();
        combatBuildingFSM.SetAgent(this);
        combatBuildingFSM.InitState(CombatBuildingFSM.E_State.Idle);
    }

    /// <summary>Releases everything that the building holds. A second call does nothing.</summary>
    public void OnRecycled()
    {
        if (combatBuildingFSM is null) return;
        var cache = EntityAdminUtil.Cache;
        MapUnitUtil.RemoveInstancedCombatId(ownerId, uniqueId, id, this);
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
        headBar = null;
        m_damageMgr = null!;
        buildingDamageNum = null;
        MainWeapon = null!;
        SecondaryWeapon = null!;
        SetServerAttackTarget(null);
        m_isDead = true;
        baseUnit = null;
    }

    public void OnRestartGame() => OnRecycled();
    public void OnChangeMap() => OnRecycled();

    /// <summary>Updates the health bar, the damage numbers, the fight and the hit points.</summary>
    /// <param name="inIsUpdatePerformLayer">Ignored.</param>
    public void OnUpdate(float dt, bool inIsUpdatePerformLayer)
    {
        isDraw = !isZoomHide;
        headBar?.Update(dt);
        buildingDamageNum?.Update();
        combatBuildingFSM?.Update(dt);
        // The state machine can fire a shot, and scripts that react to a death can then release this building.
        if (combatBuildingFSM is not null) RecoverHP();
    }

    /// <summary>Creates the model with the given resource id, unless the building already has it.</summary>
    public GameObject? SpawnObj(string? inResId)
    {
        if (model.IsAlive() && buildingObjPath == inResId) return model;
        DespawnModel();
        SetObjectFromLua(inResId, ResourcesUtil.SpawnFromResId(inResId, MapMgr.Instance.MapObjRoot));
        return model;
    }

    /// <summary>Sets a model that a script has created.</summary>
    public void SetObjectFromLua(string? inResId, GameObject? inGo)
    {
        buildingObjPath = inResId;
        model = inGo;
        if (inGo == null) return;
        buildingRenderCtrl = inGo.Get<ProduceBuildingAnimCtrl>();
        m_rotation = inGo.Transform.Rotation;
    }

    /// <summary>Shows or hides the model. A building that must not be drawn stays hidden.</summary>
    public void SetActive(bool inActive)
    {
        if (model.IsAlive()) model.SetActive(inActive && isEnableDraw);
    }

    public void SetBuildEnableDraw(bool isEnabled)
    {
        isEnableDraw = isEnabled;
        SetActive(isEnabled);
    }

    /// <summary>The position of the model, or that of the building itself if it has no model.</summary>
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

    /// <summary>Rotates the first child object of the model.</summary>
    public void SetChild0Rot(Quaternion rot)
    {
        if (model.IsAlive() && model.Transform.Children is [var first, ..]) first.LocalRotation = rot;
    }

    public void SetScale(Vector3 scale)
    {
        if (model.IsAlive()) model.Transform.LocalScale = scale;
        m_scale = scale;
    }

    public void InitHeadBar(GameObject? inGoHp, UIImage? inSptHp)
    {
        headBar ??= EntityAdminUtil.Cache.Get<BuildingSign>();
        headBar.Init(this, inGoHp, inSptHp, UIHp, MaxHp);
    }

    /// <inheritdoc cref="BuildingSign.ShowHeadBar"/>
    public void ShowHeadBar(float duration) => headBar?.ShowHeadBar(duration);
    public float GetHeadBarHpPer() => headBar?.GetHpPer() ?? 1f;
    public void SetHpActive(bool inActive) => isHpActive = inActive;

    /// <summary>Lets another model show how badly this building is damaged, or ends this.</summary>
    /// <param name="ctrl">The component of the other model that shows damage.</param>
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

    /// <summary>Updates how badly damaged the models of the building look.</summary>
    public void RefreshBuildingDestroyFactor() => headBar?.RefreshBuildingDestroyFactor();

    /// <summary>True for a village. Villages cannot be destroyed.</summary>
    public bool isVillage() => buildingData is { type: Village };

    /// <summary>Sets the hit points to 0. The server sends the real ones after the building was created.</summary>
    void ResetHitPoints()
    {
        MaxHp = 0;
        ServerHp = 0;
        LogicHp = 0;
        UIHp = 0;
        CacheHealHp = 0;
        RecoverSpeed = 0f;
        isDoomed = false;
    }

    void DespawnModel()
    {
        ResourcesUtil.DespawnFromResId(buildingObjPath, model, moveOutOfCamera: false, reparent: true);
        model = null;
        buildingRenderCtrl = null;
    }
}
