using Trelm.UI;

namespace Trelm.Battle;

/// <summary>A building that can be attacked. Its model is an ordinary object; it registers as figure 0 of its unit.</summary>
[Exposed]
public sealed class CombatBuildingIns : InstancedCombatUnit
{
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

    internal CombatBuildingFSM combatBuildingFSM = null!;

    public void OnInit(BaseUnit inBaseUnit, uint inBuildingId, uint inArmyDataId) { }
    public void OnRecycled() { }
    public void OnRestartGame() => OnRecycled();
    public void OnChangeMap() => OnRecycled();

    /// <param name="inIsUpdatePerformLayer">Changes nothing.</param>
    public void OnUpdate(float dt, bool inIsUpdatePerformLayer) { }

    public GameObject? SpawnObj(string inResId) => null;

    /// <summary>Takes over a model that the scripts have made.</summary>
    public void SetObjectFromLua(string inResId, GameObject? inGo) { }
    public void SetActive(bool inActive) { }
    public void SetBuildEnableDraw(bool isEnabled) { }
    public Vector3 GetPosition() => m_position;
    public void SetRot(Quaternion rot) { }

    /// <summary>Turns the first part of the model.</summary>
    public void SetChild0Rot(Quaternion rot) { }
    public void SetScale(Vector3 scale) { }

    public void InitHeadBar(GameObject? inGoHp, UIImage? inSptHp) { }

    /// <inheritdoc cref="BuildingSign.ShowHeadBar"/>
    public void ShowHeadBar(float duration) { }
    public float GetHeadBarHpPer() => headBar?.GetHpPer() ?? 1f;
    public void SetHpActive(bool inActive) => isHpActive = inActive;
    public void SetBuildingExtraRenderCtrl(ProduceBuildingAnimCtrl? ctrl, bool isAdd) { }
    public void ClearExtraRenderCtrl() => extraRenderCtrl.Clear();
    public void RefreshBuildingDestroyFactor() => headBar?.RefreshBuildingDestroyFactor();
    public void AddBuildingDamageNum(int inDamageNum) { }

    /// <summary>It never dies.</summary>
    public bool isVillage() => buildingData is { type: 2 };

    [NotExposed] public CombatUnitDummyPoint? GetDummyPointData(int inSlot) => null;
}
