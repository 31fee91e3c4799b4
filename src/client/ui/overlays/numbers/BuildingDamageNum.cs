using Trelm.Battle;

namespace Trelm.UI;

/// <summary>Adds up the damage to a building, and shows the sum as one number per second.</summary>
public sealed class BuildingDamageNum : BuildingNumbers
{
    CombatBuildingIns? building;
    int iDamageNumTotal;

    /// <inheritdoc cref="TroopDamageNum.fDamageRefershTime"/>
    double fDamageRefershTime;

    public override void Init(CombatBuildingIns inBuilding) => (building, iDamageNumTotal, fDamageRefershTime) = (inBuilding, 0, 0d);

    public override void Destroy()
    {
        if (IsEnabled) Show();
        (building, iDamageNumTotal, fDamageRefershTime) = (null, 0, 0d);
    }

    public override void AddDamage(int inDamage) => iDamageNumTotal += inDamage;

    public override void Update()
    {
        if (!IsEnabled) iDamageNumTotal = 0;
        else if (iDamageNumTotal > 0 && Clock.PreciseRealTime - fDamageRefershTime > BattleConst.fBuildingHBDamageInterval) Show();
    }

    bool IsEnabled => building is not null && EntityAdminUtil.MyEntityAdmin.dataCacheComp is var view && view.zoomLv < view.hideBuildingHeadBarZoomLv;

    void Show()
    {
        UIDamageNumberMgr.Existing?.AddBuildingDamageNumber(iDamageNumTotal, building!.GetPosition() + BattleConst.vec3MainBaseCenterOffset);
        (iDamageNumTotal, fDamageRefershTime) = (0, Clock.PreciseRealTime);
    }
}
