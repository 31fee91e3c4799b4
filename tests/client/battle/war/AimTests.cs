using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests how figures aim at their target, and which weapon they fire.</summary>
public sealed class AimTests : BattleFixture
{
    /// <summary>Id of the kind of army that is tested, and id of its mesh.</summary>
    const uint Others = 20;
    const int OtherMesh = 5;

    /// <summary>Checks how far the figure has turned to its target when it fires, and that the turn is complete afterwards.</summary>
    /// <param name="enterTime">Seconds for which the figure may not fire yet. In this time, it turns to the target completely.</param>
    /// <param name="minAngle">The smallest angle in degrees between the direction of the shot and the target.</param>
    /// <param name="maxAngle">The largest angle in degrees between the direction of the shot and the target.</param>
    [Theory]
    [InlineData(ECombatUnitType.Tank, 0f, 0f, 6f)]              // A turret fires when it is off by no more than 5 degrees.
    [InlineData(ECombatUnitType.Tank, 5f, 0f, 1f)]
    [InlineData(ECombatUnitType.TankDestroyer, 0f, 40f, 46f)]   // Its gun can aim 45 degrees to either side of the hull.
    [InlineData(ECombatUnitType.TankDestroyer, 5f, 0f, 1f)]
    [InlineData(ECombatUnitType.Artillery, 0f, 0f, 2f)]         // This figure and the following ones have to face the target.
    [InlineData(ECombatUnitType.TowedArtillery, 0f, 0f, 2f)]
    [InlineData(ECombatUnitType.Humanoid, 0f, 0f, 2f)]
    public void Figure_aims_before_it_fires(ECombatUnitType type, float enterTime, float minAngle, float maxAngle)
    {
        // The figure looks forward, and the target is on its right. So it has to turn by 90 degrees, which takes 3 seconds.
        AddKind(Others, OtherMesh, type, Gun);
        var mesh = Admin.dataCacheComp.meshDatas[OtherMesh];
        mesh.FightRotSpeed = 30f;
        mesh.RotSpeed = 30f;
        mesh.AttachedTruckArmyId = Trucks;      // Only the towed gun has a truck.
        var army = AddArmy(Own, Others, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(8f, 0f, 0f));
        var figure = Figures(army)[0];
        StartFight(army, target);
        figure.SetBattleEnterTime(enterTime);
        ReportHit(army, Gun, Foe, targetHp: 40);

        // Wait until the figure fires.
        var time = 0f;
        for (; time < 10f && !figure.animationSys.CheckFireState(isFire: true); time += 0.05f) Pass(0.05f, army, target);
        Assert.InRange(time, enterTime, 9f);
        Assert.InRange(AngleToTarget(), minAngle, maxAngle);

        // The figure continues to turn while it reloads.
        Pass(3f, army, target);
        Assert.InRange(AngleToTarget(), 0f, 2f);

        float AngleToTarget()
        {
            var aim = type == ECombatUnitType.Tank ? figure._turretWorldRot : figure.rotation;
            return Maths.Angle(aim.Forward(), Figures(target)[0].position - figure.position);
        }
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    public void Secondary_weapon_fires_when_the_server_reports_a_hit_of_it(uint kind)
    {
        const uint Second = 102;
        Admin.dataCacheComp.weaponDatas[Second] = new()
        {
            id = Second, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f,
        };
        Admin.dataCacheComp.armyDatas[kind].AddWeaponData(EWeaponDataType.E_SecondaryWeapon, Second);
        var army = AddArmy(Own, kind, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 6f));
        StartFight(army, target);
        // Hits are shown in the order in which they are reported. So the main weapon fires only after the secondary weapon.
        ReportHit(army, Second, Foe, targetHp: 70);
        ReportHit(army, kind == Tanks ? Gun : Rifle, Foe, targetHp: 40);
        Pass(5f, army, target);
        Assert.Equal(40, Figures(target)[0].UIHp);
    }

    [Fact]
    public void Soldier_walks_about_during_a_fight_and_shows_when_it_reloads()
    {
        // A weapon with several shots in its clip fires by itself. The server sends a message only when it is reloaded.
        Admin.dataCacheComp.weaponDatas[Rifle].clipCapacity = 5;
        Admin.dataCacheComp.weaponDatas[Rifle].shootInterval = 0.2f;
        var army = AddArmy(Own, Soldiers, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 6f));
        var soldier = Figures(army)[0];
        StartFight(army, target);
        // The soldier leaves its place, which is at the origin. It may walk about up to 2.4 metres away from there, but its last step can
        // lead a little further.
        const float LeastDistance = 0.2f, LargestDistance = 2.6f;
        Pass(5f, army, target);
        Assert.InRange(soldier.position.Length(), LeastDistance, LargestDistance);

        const int ReloadingBegins = 1, ReloadingEnds = 2;
        foreach (var (reloadingType, isLoading) in ((int, bool)[])[(ReloadingBegins, true), (ReloadingEnds, false)])
        {
            army.AddBattleReloading(attackerUnitId: 1, Rifle, reloadingType);
            Pass(0.5f, army, target);
            Assert.True(soldier.animationSys.CheckIsReloadingState(isLoading));
            Assert.True(soldier.animationSys.CheckAttackingState(isAttacking: true));
        }
        army._bindedCombatTroop!.ChangeStateToIdle();
        Assert.True(soldier.animationSys.CheckAttackingState(isAttacking: false));
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    [InlineData(Guns)]
    public void Figure_that_is_sent_to_a_position_turns_to_the_given_direction_there(uint kind)
    {
        var army = AddArmy(Own, kind, count: 1);
        var figure = Figures(army)[0];
        Pass(0.5f, army);
        Vector3 place = new(2f, 0f, 1f);
        figure.ChangeStateToPerform(place, inTargetRot: -Vector3.UnitZ);
        Pass(8f, army);
        // A towed gun cannot drive. Its truck drives to the position and tows the gun behind it, so check the position of the truck.
        var driver = figure is InstancedTowedArtillery gun ? gun.m_towTruck! : figure;
        // A figure has reached a position when it is closer than 0.1 metres.
        Assert.Equal(0f, Vector3.Distance(place, driver.position), 0.11f);
        Assert.Equal(0f, Maths.Angle(-Vector3.UnitZ, driver.GetForward()), 1f);
    }
}
