using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>How figures end, and what is seen of them until they are gone.</summary>
public sealed class DeathTests : BattleFixture
{
    public DeathTests()
    {
        AddDoll();
        foreach (var effect in (string[])["Fire", "Blast", "Blood", "Stain", "Smoke", "Dust"]) AddTemplate(effect, GameObject.Template(effect));
    }

    [Theory]
    [InlineData(0, 20)]
    [InlineData(1, 21)]
    [InlineData(2, 22)]
    public void A_tank_burns_turns_grey_and_sinks(int way, int clip)
    {
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtTroopUnitDead = function(kind) dead = kind end } }");
        var mesh = TankThatDies(way);
        (mesh.DeathFirstSinkTime, mesh.DeathFirstSinkDur, mesh.DeathFirstSinkHeight, mesh.DeathSecondSinkDur, mesh.DeathSecondSinkHeight) = (1f, 0.5f, 0.2f, 1f, 1f);
        var tank = Kill(Tanks, EKillType.eNormal);
        // its engine has stopped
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
    public void A_tank_that_blows_up_is_gone_at_once()
    {
        TankThatDies(3);
        var tank = Kill(Tanks, EKillType.eNormal);
        Pass(0.1f);
        Assert.Equal((null, true, false), (tank.m_character, Sees("Blast"), Sees("Fire")));
    }

    [Fact]
    public void A_turret_flies_off_and_comes_down_again()
    {
        var mesh = TankThatDies(1);
        (mesh.Dead2EndAnimIndex, mesh.DeathTurretFxResId) = (23, "Smoke");
        var tank = Kill(Tanks, EKillType.eNormal);
        Pass(1f);
        Assert.Equal(7.5f, Look(tank).mainWeaponLocalPosOffset.Y, 0.1f);
        Assert.Equal(7.5f, Scenes.FindObject("Smoke(Clone)")!.Transform.Position.Y, 0.1f);
        Assert.Equal(21, tank.animationSys.GetCurAnimationStateIdx());
        Pass(1.2f);
        Assert.Equal((0f, 23), (Look(tank).mainWeaponLocalPosOffset.Y, tank.animationSys.GetCurAnimationStateIdx()));
        Pass(4f);
        // or it goes with its wreck
        mesh.DeathRemoveDelay = [0.5f, 0.5f];
        Kill(Tanks, EKillType.eNormal);
        Assert.True(Sees("Smoke"));
        Pass(0.7f);
        Assert.False(Sees("Smoke"));
    }

    [Fact]
    public void An_explosion_throws_a_soldier_who_slides_and_rests_then()
    {
        // his time begins when he rests
        Soldier().DeathRemoveDelay = [1.5f, 1.5f];
        var soldier = Kill(Soldiers, EKillType.eExplode);
        Pass(0.5f);
        // away from the shot, 10 m a second at 30 degrees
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
    public void A_bullet_lets_a_soldier_fall_where_he_is()
    {
        Soldier();
        var soldier = Kill(Soldiers, EKillType.eNormal);
        Pass(0.5f);
        Assert.Equal((30, default, true), (soldier.animationSys.GetCurAnimationStateIdx(), Place(soldier), Sees("Blood") && Sees("Stain")));
    }

    static bool Sees(string effect) => Scenes.FindObject($"{effect}(Clone)") is not null;
    static InstancedSkinnedMesh.Instance Look(InstancedCombatUnit figure) => figure.m_character!.m_meshes![0]!.m_instance;

    /// <summary>Where it is drawn.</summary>
    static Vector3 Place(InstancedCombatUnit figure) => figure.m_character!.GetMatrix(0).Translation;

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

    /// <param name="way">From 3 on it blows up.</param>
    CombatUnitDataProxy TankThatDies(int way)
    {
        var mesh = Admin.dataCacheComp.meshDatas[1];
        (mesh.DeadAnimIndex, mesh.Dead2AnimIndex, mesh.Dead3AnimIndex) = (20, 21, 22);
        (mesh.DeathWeight, mesh.DarkMoment) = ([way > 0 ? 0f : 1f, way > 1 ? 0f : 1f, way > 2 ? 0f : 1f], [1f, 1f, 1f]);
        (mesh.DeathFxResId1, mesh.DeathFxResId2, mesh.DicRunSmokeResId) = (["Fire"], ["Blast"], new() { [AreaUtil.Biome] = "Dust" });
        // a turret flies three times as fast
        (mesh.DeathParabolaVelocity, mesh.DeathParabolaAngle, mesh.DeathParabolaGravity) = ([5f, 5f], [90f, 90f], 15f);
        return mesh;
    }

    CombatUnitDataProxy Soldier()
    {
        var mesh = Admin.dataCacheComp.meshDatas[2];
        (mesh.DeathIndex1, mesh.DeathFlyIndex1, mesh.DeathFlySlide1) = (30, 31, 32);
        (mesh.DeathFlyProbability, mesh.DeathWeight, mesh.DeathFlyWeight) = (1f, [1f, 1f, 1f], [1f, 1f]);
        (mesh.DeathFxResId1, mesh.DeathGroundStainsFx) = (["Blood"], ["Stain"]);
        (mesh.DeathParabolaVelocity, mesh.DeathParabolaAngle, mesh.DeathParabolaGravity, mesh.DeathSlideAcceleration) = ([10f, 10f], [30f, 30f], 10f, 8.66f);
        return mesh;
    }
}
