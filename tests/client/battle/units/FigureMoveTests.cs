using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>How figures follow what moves them, and give way to each other.</summary>
public sealed class FigureMoveTests : BattleFixture
{
    const float Step = 0.05f;

    public FigureMoveTests()
    {
        var mesh = Admin.dataCacheComp.meshDatas[1];
        (mesh.Acceleration, mesh.RotSpeed, mesh.FightRotSpeed) = (1f, 90f, 45f);
    }

    [Theory]
    [InlineData(Soldiers, 2f)]
    [InlineData(Tanks, 0.525f)]     // it gains speed
    public void A_figure_goes_at_the_speed_of_its_troop(uint kind, float way)
    {
        var army = AddArmy(Own, kind, 1, default);
        var figure = Figures(army)[0];
        army._bindedCombatTroop!.SetMoveSpeed(2f);
        for (var i = 0; i < 20; i++) figure.Move(new(0f, 0f, 100f), EMoveStyle.E_ForceDir, Step, isBattle: false);
        Assert.Equal(way, figure.position.Z, 0.01f);
        // who was left far behind is there at once
        army.SetObjPos(new(30f, 0f, 0f));
        figure.Move(new(0f, 0f, 100f), EMoveStyle.E_ForceDir, Step, isBattle: false);
        Assert.Equal(army.GetPos(), figure.position);
    }

    [Theory]
    [InlineData(false, 90f)]
    [InlineData(true, 45f)]
    public void A_vehicle_turns_on_the_march_as_its_kind_can_and_otherwise_in_a_fight(bool isBattle, float degrees)
    {
        var tank = Figures(AddArmy(Own, Tanks, 1, default))[0];
        for (var i = 0; i < 10; i++) tank.Move(new(-100f, 0f, 0f), EMoveStyle.E_Forward, Step, isBattle);
        Assert.Equal(-degrees / 2f, Rotation.ToEuler(tank.rotation).Y - 360f, 0.5f);
    }

    [Fact]
    public void Who_is_called_back_forgets_his_way_and_his_haste()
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
    public void Shots_find_a_hull_where_it_is_now()
    {
        Admin.dataCacheComp.meshDatas[1].TankBodySize = [2f, 2f, 2f];
        var army = AddArmy(Own, Tanks, 1, new(50f, 0f, 0f));
        Pass(0.1f, army);
        Assert.True(Figures(army)[0].unitBoundBox!.GetHitOnSurface(new(60f, 0f, 0f), out var hit));
        Assert.Equal(51f, hit.Point.X, 0.01f);
    }

    [Fact]
    public void Some_guns_are_towed_by_their_barrels()
    {
        Admin.dataCacheComp.meshDatas[3].AttachedDir = 1;
        var gun = (InstancedTowedArtillery)Figures(AddArmy(Own, Guns, 1, default))[0];
        Assert.Equal(180f, Maths.Angle(gun.GetForward(), gun.m_towTruck!.GetForward()), 1f);
    }

    [Fact]
    public void Allies_make_room_for_each_other()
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
        // the dead are in nobody's way
        figures[0].SetPosition(default);
        figures[1].SetPosition(Vector3.UnitZ);
        figures[1].ChangeStateToDead(EKillType.eNormal);
        Pass(1f, armies);
        Assert.Equal(0f, figures[0].position.Length(), 0.1f);
    }
}
