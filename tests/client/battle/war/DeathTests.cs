using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests what players see of a dead figure until it is removed.</summary>
public sealed class DeathTests : BattleFixture
{
    public DeathTests()
    {
        AddFigureMesh();
        string[] effects = ["Fire", "Blast", "Blood", "Stain", "Smoke", "Dust"];
        foreach (var effect in effects) AddTemplate(effect, GameObject.Template(effect));
    }

    [Theory]
    [InlineData(0, 20)]
    [InlineData(1, 21)]
    [InlineData(2, 22)]
    public void Destroyed_tank_burns_turns_grey_and_sinks_into_the_ground(int deathAnimation, int clip)
    {
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtTroopUnitDead = function(kind) dead = kind end } }");
        var mesh = SetTankDeath(deathAnimation);
        mesh.DeathFirstSinkTime = 1f;
        mesh.DeathFirstSinkDur = 0.5f;
        mesh.DeathFirstSinkHeight = 0.2f;
        mesh.DeathSecondSinkDur = 1f;
        mesh.DeathSecondSinkHeight = 1f;
        var tank = Kill(Tanks, EKillType.eNormal);
        // The smoke of driving has ended.
        Assert.Null(tank.m_runSmokeFxObj);
        Pass(0.9f);
        Assert.Equal((clip, true, 0f, 0f), (tank.animationSys.GetCurAnimationStateIdx(), Sees("Fire"), Look(tank).m_gray, Place(tank).Y));
        Assert.Equal((int)ECombatUnitType.Tank, Admin.luaMgr.luaState!.Globals.Get<int>("dead"));
        Pass(0.9f);
        Assert.Equal(0.8f, Look(tank).m_gray);
        Assert.Equal(-0.2f, Place(tank).Y, 0.03f);
        Pass(0.8f);
        Assert.InRange(Place(tank).Y, -0.9f, -0.6f);
        Pass(0.6f);
        Assert.Null(tank.m_character);
    }

    [Fact]
    public void Tank_that_explodes_leaves_no_wreck()
    {
        SetTankDeath(3);
        var tank = Kill(Tanks, EKillType.eNormal);
        Pass(0.1f);
        Assert.Equal((null, true, false), (tank.m_character, Sees("Blast"), Sees("Fire")));
    }

    [Fact]
    public void Turret_that_is_blown_off_lands_again()
    {
        var mesh = SetTankDeath(1);
        mesh.Dead2EndAnimIndex = 23;
        mesh.DeathTurretFxResId = "Smoke";
        var tank = Kill(Tanks, EKillType.eNormal);
        Pass(1f);
        Assert.Equal(7.5f, Look(tank).mainWeaponLocalPosOffset.Y, 0.1f);
        Assert.Equal(7.5f, Scenes.FindObject("Smoke(Clone)")!.Transform.Position.Y, 0.1f);
        Assert.Equal(21, tank.animationSys.GetCurAnimationStateIdx());
        Pass(1.2f);
        Assert.Equal((0f, 23), (Look(tank).mainWeaponLocalPosOffset.Y, tank.animationSys.GetCurAnimationStateIdx()));
        Pass(4f);
        // If the wreck is removed before the turret has landed, the effect on the turret ends, too.
        mesh.DeathRemoveDelay = [0.5f, 0.5f];
        Kill(Tanks, EKillType.eNormal);
        Assert.True(Sees("Smoke"));
        Pass(0.7f);
        Assert.False(Sees("Smoke"));
    }

    [Fact]
    public void Explosion_throws_a_soldier_that_then_slides_along_the_ground_and_stays_there()
    {
        // The time until the body is removed begins when the body has come to rest.
        SetSoldierDeath().DeathRemoveDelay = [1.5f, 1.5f];
        var soldier = Kill(Soldiers, EKillType.eExplode);
        Pass(0.5f);
        // The soldier flies away from the shot, with 10 metres per second at an angle of 30 degrees.
        Assert.Equal(0f, Vector3.Distance(new(4.33f, 1.25f, 0f), Place(soldier)), 0.5f);
        Assert.Equal(0f, Maths.Angle(Vector3.UnitX, soldier.GetForward()), 0.1f);
        Assert.Equal(31, soldier.animationSys.GetCurAnimationStateIdx());
        Pass(2f);
        Assert.Equal(0f, Vector3.Distance(new(8.66f + 4.33f, 0f, 0f), Place(soldier)), 0.5f);
        Assert.Equal(32, soldier.animationSys.GetCurAnimationStateIdx());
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
        Assert.Equal((30, default, true), (soldier.animationSys.GetCurAnimationStateIdx(), Place(soldier), Sees("Blood") && Sees("Stain")));
    }

    /// <summary>Returns true while an effect is shown.</summary>
    static bool Sees(string effect) => Scenes.FindObject($"{effect}(Clone)") is not null;

    /// <summary>Returns the drawn instance of a figure's mesh.</summary>
    static InstancedSkinnedMesh.Instance Look(InstancedCombatUnit figure) => figure.m_character!.m_meshes![0]!.m_instance;

    /// <summary>Returns the position at which a figure is drawn.</summary>
    static Vector3 Place(InstancedCombatUnit figure) => figure.m_character!.GetMatrix(0).Translation;

    /// <summary>Creates a figure and kills it.</summary>
    InstancedCombatUnit Kill(uint kind, EKillType killType)
    {
        var army = AddArmy(Own, kind, 1, default);
        Pass(0.1f, army);
        var figure = Figures(army)[0];
        if (figure is InstancedInfantry soldier) soldier.m_shellPos = Vector3.UnitX;
        else figure.GenerateStartEngineSmoke();
        figure.ChangeStateToDead(killType);
        return figure;
    }

    /// <summary>Configures how tanks are destroyed.</summary>
    /// <param name="deathAnimation">Index of the death animation, or 3 for an explosion without a wreck.</param>
    CombatUnitDataProxy SetTankDeath(int deathAnimation)
    {
        var mesh = Admin.dataCacheComp.meshDatas[1];
        mesh.DeadAnimIndex = 20;
        mesh.Dead2AnimIndex = 21;
        mesh.Dead3AnimIndex = 22;
        mesh.DeathWeight = [deathAnimation > 0 ? 0f : 1f, deathAnimation > 1 ? 0f : 1f, deathAnimation > 2 ? 0f : 1f];
        mesh.DarkMoment = [1f, 1f, 1f];
        mesh.DeathFxResId1 = ["Fire"];
        mesh.DeathFxResId2 = ["Blast"];
        mesh.DicRunSmokeResId = new() { [AreaUtil.Biome] = "Dust" };
        // The turret flies three times as fast as configured here.
        mesh.DeathParabolaVelocity = [5f, 5f];
        mesh.DeathParabolaAngle = [90f, 90f];
        mesh.DeathParabolaGravity = 15f;
        return mesh;
    }

    /// <summary>Configures how soldiers die.</summary>
    CombatUnitDataProxy SetSoldierDeath()
    {
        var mesh = Admin.dataCacheComp.meshDatas[2];
        mesh.DeathIndex1 = 30;
        mesh.DeathFlyIndex1 = 31;
        mesh.DeathFlySlide1 = 32;
        mesh.DeathFlyProbability = 1f;
        mesh.DeathWeight = [1f, 1f, 1f];
        mesh.DeathFlyWeight = [1f, 1f];
        mesh.DeathFxResId1 = ["Blood"];
        mesh.DeathGroundStainsFx = ["Stain"];
        mesh.DeathParabolaVelocity = [10f, 10f];
        mesh.DeathParabolaAngle = [30f, 30f];
        mesh.DeathParabolaGravity = 10f;
        mesh.DeathSlideAcceleration = 8.66f;
        return mesh;
    }
}
