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
        var mesh = Admin.dataCacheComp.meshDatas[MeshOfTanks];
        mesh.Acceleration = 1f;
        mesh.RotSpeed = 90f;
        mesh.FightRotSpeed = 45f;
    }

    [Theory]
    [InlineData(Soldiers, 2f)]      // Soldiers reach their full speed at once.
    [InlineData(Tanks, 0.525f)]     // A tank accelerates, from 0.05 in the first step to 1 in the last one. The average is 0.525.
    public void Figure_moves_at_the_speed_of_its_troop(uint kind, float expectedDistance)
    {
        var army = AddArmy(Own, kind, count: 1);
        var figure = Figures(army)[0];
        army._bindedCombatTroop!.SetMoveSpeed(2f);
        // Move the figure forward for one second, which is 20 steps. A tank gets faster by 1 metre per second in this time, so it reaches
        // only half of its full speed. The force of 100 is more than enough for this speed.
        for (var i = 0; i < 20; i++) figure.Move(new(0f, 0f, 100f), EMoveStyle.E_ForceDir, Step, isBattle: false);
        Assert.Equal(expectedDistance, figure.position.Z, 0.01f);

        // A figure that is more than 20 metres away from its troop is moved there at once.
        army.SetObjPos(new(30f, 0f, 0f));
        figure.Move(new(0f, 0f, 100f), EMoveStyle.E_ForceDir, Step, isBattle: false);
        Assert.Equal(army.GetPos(), figure.position);
    }

    [Theory]
    [InlineData(false, 90f)]
    [InlineData(true, 45f)]
    public void Vehicle_turns_at_different_speeds_while_marching_and_in_a_fight(bool isBattle, float degreesPerSecond)
    {
        var tank = Figures(AddArmy(Own, Tanks, count: 1))[0];
        // Turn the tank to the left for half a second, which is ten steps. Angles go from 0 to 360, so a turn to the left is below 360.
        for (var i = 0; i < 10; i++) tank.Move(new(-100f, 0f, 0f), EMoveStyle.E_Forward, Step, isBattle);
        Assert.Equal(360f - degreesPerSecond / 2f, Rotation.ToEuler(tank.rotation).Y, 0.5f);
    }

    [Fact]
    public void Troop_that_becomes_idle_forgets_its_path_and_returns_to_its_normal_speed()
    {
        var army = AddArmy(Own, Tanks, count: 1);
        var troop = army._bindedCombatTroop!;
        const float NormalSpeed = 3f;
        troop.SetServerMoveSpeed(NormalSpeed, slow: 1f);
        troop.ChangeStateToMove(inPathIds: [1, 2], inIsStart: true);
        troop.SetMoveSpeed(3f * NormalSpeed);
        troop.ChangeStateToIdle();
        Assert.Equal((NormalSpeed, ConstantDefine.kInvalidAreaId), (troop.moveSpeed, Figures(army)[0].GetNextMoveAreaId()));
    }

    [Fact]
    public void Box_that_shots_hit_moves_with_the_vehicle()
    {
        const float HullSize = 2f, TankX = 50f;
        Admin.dataCacheComp.meshDatas[MeshOfTanks].TankBodySize = [HullSize, HullSize, HullSize];
        var army = AddArmy(Own, Tanks, count: 1, new(TankX, 0f, 0f));
        Pass(0.1f, army);
        // The attacker is on the right of the tank, so its shot hits the right side of the hull.
        Vector3 attackerPosition = new(TankX + 10f, 0f, 0f);
        Assert.True(Figures(army)[0].unitBoundBox!.GetHitOnSurface(attackerPosition, out var hit));
        Assert.Equal(TankX + HullSize / 2f, hit.Point.X, 0.01f);
    }

    [Fact]
    public void Towed_gun_can_face_backwards()
    {
        // 1 means that the mesh of the gun and that of its truck point in opposite directions.
        Admin.dataCacheComp.meshDatas[MeshOfGuns].AttachedDir = 1;
        var gun = (InstancedTowedArtillery)Figures(AddArmy(Own, Guns, count: 1))[0];
        Assert.Equal(180f, Maths.Angle(gun.GetForward(), gun.m_towTruck!.GetForward()), 1f);
    }

    [Fact]
    public void Allies_push_each_other_away_but_enemies_and_the_dead_do_not()
    {
        // The radius of the area that a tank takes up.
        const float Radius = 2f;

        // Figures detect each other with a sphere that is created from this template.
        const string Sphere = "Battle_ColliderInstanced";
        var template = GameObject.Template(Sphere);
        template.Add<SphereCollider>(static sphere => sphere.Radius = 1f);
        template.Add<CombatUnitColliderInstanced>();
        AddTemplate(Sphere, template);
        Admin.dataCacheComp.meshDatas[MeshOfTanks].IdleSize = Radius;

        // Two tanks of the player stand one metre apart. Far away from them, a third one and an enemy also stand one metre apart.
        Vector3 away = new(50f, 0f, 0f);
        BaseUnit[] armies =
        [
            AddArmy(Own, Tanks, count: 1), AddArmy(Own, Tanks, count: 1, Vector3.UnitZ, id: 2),
            AddArmy(Own, Tanks, count: 1, away, id: 3), AddArmy(Foe, Tanks, count: 1, away + Vector3.UnitZ),
        ];
        Pass(3f, armies);
        InstancedCombatUnit[] figures = [.. armies.Select(static army => Figures(army)[0])];
        Assert.Equal(2f * Radius, Vector3.Distance(figures[0].position, figures[1].position), 0.5f);
        Assert.Equal(1f, Vector3.Distance(figures[2].position, figures[3].position));

        // Put both allies together again. Now one of them is dead, so the other one stays where it is.
        figures[0].SetPosition(default);
        figures[1].SetPosition(Vector3.UnitZ);
        figures[1].ChangeStateToDead(EKillType.eNormal);
        Pass(1f, armies);
        Assert.Equal(0f, figures[0].position.Length(), 0.1f);
    }
}
