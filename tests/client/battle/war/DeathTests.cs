using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests what players see of a dead figure until it is removed.</summary>
public sealed class DeathTests : BattleFixture
{
    /// <summary>The first of the three animation clips of a dying tank. The other two have the next numbers.</summary>
    const int FirstTankClip = 20;

    /// <summary>Index of the death animation in which the turret of a tank is blown off.</summary>
    const int TurretBlownOff = 1;

    /// <summary>Used instead of the index of a death animation when a tank explodes and leaves no wreck.</summary>
    const int NoWreck = 3;

    /// <summary>Animation clip of a tank whose turret has landed after it was blown off.</summary>
    const int TurretLandedClip = 23;

    /// <summary>Initial speed and gravity of a turret that is blown off. The turret flies straight up.</summary>
    const float TurretSpeed = 15f, TurretGravity = 15f;

    /// <summary>Animation clips of a soldier that falls to the ground, flies through the air, and slides along the ground.</summary>
    const int FallClip = 30, FlyClip = 31, SlideClip = 32;

    public DeathTests()
    {
        AddFigureMesh();
        string[] effects = ["Fire", "Blast", "Blood", "Stain", "Smoke", "Dust"];
        foreach (var effect in effects) AddTemplate(effect, GameObject.Template(effect));
    }

    /// <summary>A tank has the death animations 0 to 2, and each of them has its own clip.</summary>
    [Theory]
    [InlineData(0, FirstTankClip)]
    [InlineData(TurretBlownOff, FirstTankClip + 1)]
    [InlineData(2, FirstTankClip + 2)]
    public void Destroyed_tank_burns_turns_grey_and_sinks_into_the_ground(int deathAnimation, int clip)
    {
        // The script is notified of the death, and stores the type of the dead figure.
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtTroopUnitDead = function(kind) dead = kind end } }");
        // The wreck turns grey after a second. It then sinks by 0.2 metres within half a second, and by another metre in its last second.
        var mesh = SetTankDeath(deathAnimation);
        // The wreck is removed after a random time between these two, so always after 3 seconds.
        mesh.DeathRemoveDelay = [3f, 3f];
        mesh.DeathFirstSinkTime = 1f;
        mesh.DeathFirstSinkDur = 0.5f;
        mesh.DeathFirstSinkHeight = 0.2f;
        mesh.DeathSecondSinkDur = 1f;
        mesh.DeathSecondSinkHeight = 1f;
        var tank = Kill(Tanks, EKillType.eNormal);
        // The smoke of driving has ended.
        Assert.Null(tank.m_runSmokeFxObj);

        // After 0.9 seconds, the wreck burns, but is not grey yet and has not sunk.
        Pass(0.9f);
        Assert.Equal(
            (clip, true, 0f, 0f),
            (tank.animationSys.GetCurAnimationStateIdx(), IsVisible("Fire"), DrawnMesh(tank).m_gray, Place(tank).Y));
        Assert.Equal((int)ECombatUnitType.Tank, Admin.luaMgr.luaState!.Globals.Get<int>("dead"));

        // After 1.8 seconds, the wreck is grey (with a value of 0.8) and has sunk a little.
        Pass(0.9f);
        Assert.Equal(0.8f, DrawnMesh(tank).m_gray);
        Assert.Equal(-0.2f, Place(tank).Y, 0.03f);
        // The last second of the wreck begins after 2 seconds. So after 2.6 seconds, the wreck has sunk by about 0.2 + 0.6 metres.
        Pass(0.8f);
        Assert.InRange(Place(tank).Y, -0.9f, -0.6f);
        // After 3.2 seconds, the wreck is gone.
        Pass(0.6f);
        Assert.Null(tank.m_character);
    }

    [Fact]
    public void Tank_that_explodes_leaves_no_wreck()
    {
        SetTankDeath(NoWreck);
        var tank = Kill(Tanks, EKillType.eNormal);
        Pass(0.1f);
        Assert.Equal((null, true, false), (tank.m_character, IsVisible("Blast"), IsVisible("Fire")));
    }

    [Fact]
    public void Turret_that_is_blown_off_lands_again()
    {
        var mesh = SetTankDeath(TurretBlownOff);
        mesh.Dead2EndAnimIndex = TurretLandedClip;
        mesh.DeathTurretFxResId = "Smoke";
        var tank = Kill(Tanks, EKillType.eNormal);

        // The height of the turret is speed * time - gravity * time² / 2.
        Pass(1f);
        const float HeightAfterOneSecond = TurretSpeed - TurretGravity / 2f;
        Assert.Equal(HeightAfterOneSecond, DrawnMesh(tank).mainWeaponLocalPosOffset.Y, 0.1f);
        Assert.Equal(HeightAfterOneSecond, Scenes.FindObject("Smoke(Clone)")!.Transform.Position.Y, 0.1f);
        Assert.Equal(mesh.Dead2AnimIndex, tank.animationSys.GetCurAnimationStateIdx());

        // The turret lands after 2 * speed / gravity. As both values are equal, this takes 2 seconds.
        Pass(1.2f);
        Assert.Equal((0f, TurretLandedClip), (DrawnMesh(tank).mainWeaponLocalPosOffset.Y, tank.animationSys.GetCurAnimationStateIdx()));
        // Wait until the smoke on this turret is gone, because the next steps look for that of another one.
        Pass(4f);

        // This wreck is removed after half a second, before its turret has landed. Then the effect on the turret ends, too. The two values
        // are the shortest and the longest time until the removal.
        mesh.DeathRemoveDelay = [0.5f, 0.5f];
        Kill(Tanks, EKillType.eNormal);
        Assert.True(IsVisible("Smoke"));
        Pass(0.7f);
        Assert.False(IsVisible("Smoke"));
    }

    [Fact]
    public void Explosion_throws_a_soldier_that_then_slides_along_the_ground_and_stays_there()
    {
        // The soldier flies to the right with 10 metres per second at an angle of 30 degrees. This is 8.66 forwards and 5 upwards. Gravity
        // is 10, so the flight takes a second. Then the body slides for another second until it stops.
        const float HorizontalSpeed = 8.66f, VerticalSpeed = 5f;
        SetSoldierDeath().DeathRemoveDelay = [1.5f, 1.5f];
        var soldier = Kill(Soldiers, EKillType.eExplode);

        // Half of the flight is over: height = speed * time - gravity * time² / 2.
        Pass(0.5f);
        Vector3 highestPoint = new(HorizontalSpeed * 0.5f, VerticalSpeed * 0.5f - 10f * 0.5f * 0.5f / 2f, 0f);
        Assert.Equal(0f, Vector3.Distance(highestPoint, Place(soldier)), 0.5f);
        Assert.Equal(0f, Maths.Angle(Vector3.UnitX, soldier.GetForward()), 0.1f);
        Assert.Equal(FlyClip, soldier.animationSys.GetCurAnimationStateIdx());

        // The body slides for a second, as long as it has flown. It slows down evenly, so it gets half as far as in the flight.
        Pass(2f);
        Vector3 restingPlace = new(HorizontalSpeed + HorizontalSpeed / 2f, 0f, 0f);
        Assert.Equal(0f, Vector3.Distance(restingPlace, Place(soldier)), 0.5f);
        Assert.Equal(SlideClip, soldier.animationSys.GetCurAnimationStateIdx());

        // The body is removed 1.5 seconds after it has come to rest, which was after 2 seconds. So after 3 seconds, it is still there.
        Pass(0.5f);
        Assert.NotNull(soldier.m_character);
        Pass(1f);
        Assert.Null(soldier.m_character);
    }

    [Fact]
    public void Soldier_that_is_killed_by_a_bullet_falls_where_it_stands()
    {
        SetSoldierDeath();
        var soldier = Kill(Soldiers, EKillType.eNormal);
        Pass(0.5f);
        Assert.Equal((FallClip, default), (soldier.animationSys.GetCurAnimationStateIdx(), Place(soldier)));
        Assert.True(IsVisible("Blood") && IsVisible("Stain"));
    }

    /// <summary>Returns true while an effect is shown.</summary>
    static bool IsVisible(string effect) => Scenes.FindObject($"{effect}(Clone)") is not null;

    /// <summary>Returns the drawn instance of a figure's mesh.</summary>
    static InstancedSkinnedMesh.Instance DrawnMesh(InstancedCombatUnit figure) => figure.m_character!.m_meshes![0]!.m_instance;

    /// <summary>Returns the position at which a figure is drawn.</summary>
    static Vector3 Place(InstancedCombatUnit figure) => figure.m_character!.GetMatrix(0).Translation;

    /// <summary>Creates a figure and kills it.</summary>
    InstancedCombatUnit Kill(uint kind, EKillType killType)
    {
        var army = AddArmy(Own, kind, count: 1);
        Pass(0.1f, army);
        var figure = Figures(army)[0];
        // Soldiers: set the direction in which an explosion throws them, which is called m_shellPos.
        // Vehicles: start the smoke of the engine, because a test checks that this smoke ends.
        if (figure is InstancedInfantry soldier) soldier.m_shellPos = Vector3.UnitX;
        else figure.GenerateStartEngineSmoke();
        figure.ChangeStateToDead(killType);
        return figure;
    }

    /// <summary>Configures how tanks are destroyed.</summary>
    /// <param name="deathAnimation">Index of the death animation from 0 to 2, or <see cref="NoWreck"/>.</param>
    CombatUnitDataProxy SetTankDeath(int deathAnimation)
    {
        var mesh = Admin.dataCacheComp.meshDatas[MeshOfTanks];
        mesh.DeadAnimIndex = FirstTankClip;
        mesh.Dead2AnimIndex = FirstTankClip + 1;
        mesh.Dead3AnimIndex = FirstTankClip + 2;
        // With each of the three animations, the wreck burns at once, and turns grey after a second.
        mesh.DeathFxResId1 = ["Fire"];
        mesh.DarkMoment = [1f, 1f, 1f];
        // A tank that leaves no wreck disappears in a blast instead.
        mesh.DeathFxResId2 = ["Blast"];
        mesh.DicRunSmokeResId = new() { [AreaUtil.Biome] = "Dust" };
        // These weights are running totals of probabilities. With 0 before the animation and 1 from there on, it is always chosen.
        mesh.DeathWeight = [deathAnimation > 0 ? 0f : 1f, deathAnimation > 1 ? 0f : 1f, deathAnimation > 2 ? 0f : 1f];
        // The speed and the angle are chosen between two limits, which are equal here. The turret flies three times as fast as configured.
        mesh.DeathParabolaVelocity = [TurretSpeed / 3f, TurretSpeed / 3f];
        mesh.DeathParabolaAngle = [90f, 90f];
        mesh.DeathParabolaGravity = TurretGravity;
        return mesh;
    }

    /// <summary>Configures how soldiers die.</summary>
    CombatUnitDataProxy SetSoldierDeath()
    {
        var mesh = Admin.dataCacheComp.meshDatas[MeshOfSoldiers];
        mesh.DeathIndex1 = FallClip;
        mesh.DeathFlyIndex1 = FlyClip;
        mesh.DeathFlySlide1 = SlideClip;
        // An explosion always throws the soldier.
        mesh.DeathFlyProbability = 1f;
        // These weights are running totals of the clips' probabilities. The first one is already 1, so the first clip is always chosen.
        mesh.DeathWeight = [1f, 1f, 1f];
        mesh.DeathFlyWeight = [1f, 1f];
        mesh.DeathFxResId1 = ["Blood"];
        mesh.DeathGroundStainsFx = ["Stain"];
        // The speed and the angle of the flight are chosen between two limits, which are equal here.
        mesh.DeathParabolaVelocity = [10f, 10f];
        mesh.DeathParabolaAngle = [30f, 30f];
        mesh.DeathParabolaGravity = 10f;
        // The body slides with the horizontal speed of its flight, which is 10 * cos 30° = 8.66. It loses this much speed in a second, so
        // it stops after one second.
        mesh.DeathSlideAcceleration = 8.66f;
        return mesh;
    }
}
