using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>Tests how figures move, turn and push each other away.</summary>
public sealed class FigureMoveTests : BattleFixture
{
    /// <summary>Seconds of one update.</summary>
    const float Step = 0.05f;

    public FigureMoveTests()
    {
        var mesh = Admin.dataCacheComp.meshDatas[1];
        mesh.Acceleration = 1f;
        mesh.RotSpeed = 90f;
        mesh.FightRotSpeed = 45f;
    }

    [Theory]
    [InlineData(Soldiers, 2f)]
    [InlineData(Tanks, 0.525f)]     // A tank has to accelerate first.
    public void Figure_moves_at_the_speed_of_its_troop(uint kind, float expectedDistance)
    {
        var army = AddArmy(Own, kind, 1, default);
        var figure = Figures(army)[0];
        army._bindedCombatTroop!.SetMoveSpeed(2f);
        for (var i = 0; i < 20; i++) figure.Move(new(0f, 0f, 100f), EMoveStyle.E_ForceDir, Step, isBattle: false);
        Assert.Equal(expectedDistance, figure.position.Z, 0.01f);
        // A figure that is too far behind its troop is moved there at once.
        army.SetObjPos(new(30f, 0f, 0f));
        figure.Move(new(0f, 0f, 100f), EMoveStyle.E_ForceDir, Step, isBattle: false);
        Assert.Equal(army.GetPos(), figure.position);
    }

    [Theory]
    [InlineData(false, 90f)]
    [InlineData(true, 45f)]
    public void Vehicle_turns_at_different_speeds_while_marching_and_in_a_fight(bool isBattle, float degreesPerSecond)
    {
        var tank = Figures(AddArmy(Own, Tanks, 1, default))[0];
        for (var i = 0; i < 10; i++) tank.Move(new(-100f, 0f, 0f), EMoveStyle.E_Forward, Step, isBattle);
        // Ten steps take half a second.
        Assert.Equal(-degreesPerSecond / 2f, Rotation.ToEuler(tank.rotation).Y - 360f, 0.5f);
    }

    [Fact]
    public void Troop_that_becomes_idle_forgets_its_path_and_returns_to_its_normal_speed()
    {
        var army = AddArmy(Own, Tanks, 1, default);
        var troop = army._bindedCombatTroop!;
        troop.SetServerMoveSpeed(3f, 1f);
        troop.ChangeStateToMove([1, 2], inIsStart: true);
        troop.SetMoveSpeed(9f);
        troop.ChangeStateToIdle();
        Assert.Equal((3f, ConstantDefine.kInvalidAreaId), (troop.moveSpeed, Figures(army)[0].GetNextMoveAreaId()));
    }

    [Fact]
    public void Box_that_shots_hit_moves_with_the_vehicle()
    {
        Admin.dataCacheComp.meshDatas[1].TankBodySize = [2f, 2f, 2f];
        var army = AddArmy(Own, Tanks, 1, new(50f, 0f, 0f));
        Pass(0.1f, army);
        Assert.True(Figures(army)[0].unitBoundBox!.GetHitOnSurface(new(60f, 0f, 0f), out var hit));
        Assert.Equal(51f, hit.Point.X, 0.01f);
    }

    [Fact]
    public void Towed_gun_can_face_backwards()
    {
        Admin.dataCacheComp.meshDatas[3].AttachedDir = 1;
        var gun = (InstancedTowedArtillery)Figures(AddArmy(Own, Guns, 1, default))[0];
        Assert.Equal(180f, Maths.Angle(gun.GetForward(), gun.m_towTruck!.GetForward()), 1f);
    }

    [Fact]
    public void Allies_push_each_other_away_but_enemies_and_the_dead_do_not()
    {
        const string Sphere = "Battle_ColliderInstanced";
        var template = GameObject.Template(Sphere);
        template.Add<SphereCollider>(static sphere => sphere.Radius = 1f);
        template.Add<CombatUnitColliderInstanced>();
        AddTemplate(Sphere, template);
        Admin.dataCacheComp.meshDatas[1].IdleSize = 2f;

        Vector3 away = new(50f, 0f, 0f);
        BaseUnit[] armies =
        [
            AddArmy(Own, Tanks, 1, default), AddArmy(Own, Tanks, 1, Vector3.UnitZ, id: 2),
            AddArmy(Own, Tanks, 1, away, id: 3), AddArmy(Foe, Tanks, 1, away + Vector3.UnitZ),
        ];
        Pass(3f, armies);
        InstancedCombatUnit[] figures = [.. armies.Select(static army => Figures(army)[0])];
        Assert.Equal(4f, Vector3.Distance(figures[0].position, figures[1].position), 0.5f);
        Assert.Equal(1f, Vector3.Distance(figures[2].position, figures[3].position));
        // A dead figure does not push.
        figures[0].SetPosition(default);
        figures[1].SetPosition(Vector3.UnitZ);
        figures[1].ChangeStateToDead(EKillType.eNormal);
        Pass(1f, armies);
        Assert.Equal(0f, figures[0].position.Length(), 0.1f);
    }
}
