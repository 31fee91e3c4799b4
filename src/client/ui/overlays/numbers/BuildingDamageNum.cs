using Trelm.Battle;

namespace Trelm.UI;

/// <summary>Adds up the damage to a building, and shows the sum as one number per second.</summary>
public sealed class BuildingDamageNum : BuildingNumbers
{
    CombatBuildingIns? building;

    /// <summary>Damage since the last number was shown.</summary>
    int iDamageNumTotal;

    /// <inheritdoc cref="TroopDamageNum.fDamageRefershTime"/>
    double fDamageRefershTime;

    public override void Init(CombatBuildingIns inBuilding)
    {
        building = inBuilding;
        iDamageNumTotal = 0;
        fDamageRefershTime = 0d;
    }

    /// <summary>Shows the remaining damage, and ends the connection with the building.</summary>
    public override void Destroy()
    {
        if (IsEnabled) Show();
        building = null;
        iDamageNumTotal = 0;
        fDamageRefershTime = 0d;
    }

    public override void AddDamage(int inDamage) => iDamageNumTotal += inDamage;

    /// <summary>
    /// Shows the damage since the last number, when that number is old enough. Damage that happens while numbers are hidden is dropped.
    /// </summary>
    public override void Update()
    {
        if (!IsEnabled)
        {
            iDamageNumTotal = 0;
            return;
        }
        if (iDamageNumTotal <= 0) return;
        if (Clock.PreciseRealTime - fDamageRefershTime > BattleConst.fBuildingHBDamageInterval) Show();
    }

    /// <summary>True while the camera is near enough to show numbers over buildings.</summary>
    bool IsEnabled
    {
        get
        {
            if (building is null) return false;
            var view = EntityAdminUtil.MyEntityAdmin.dataCacheComp;
            return view.zoomLv < view.hideBuildingHeadBarZoomLv;
        }
    }

    /// <summary>Shows the sum of the damage, and starts with a new sum.</summary>
    void Show()
    {
        var position = building!.GetPosition() + BattleConst.vec3MainBaseCenterOffset;
        UIDamageNumberMgr.Existing?.AddBuildingDamageNumber(iDamageNumTotal, position);
        iDamageNumTotal = 0;
        fDamageRefershTime = Clock.PreciseRealTime;
    }
}
