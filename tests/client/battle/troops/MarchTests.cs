using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>The ways of troops over the map, in formation or one behind another where only one has room beside the water.</summary>
public sealed class MarchTests : BattleFixture
{
    [Fact]
    public void A_troop_marches_in_formation_and_rests_in_its_place()
    {
        AddMap();
        uint[] way = [64 * 8 + 8, 64 * 8 + 9, 64 * 8 + 10, 64 * 9 + 11];
        var (start, end) = (AreaUtil.CalcAreaPos(way[0]), AreaUtil.CalcAreaPos(way[^1]));
        var army = AddArmy(Own, Tanks, 4, start);
        var troop = army._bindedCombatTroop!;
        troop.SetServerMoveSpeed(3f, 1f);
        troop.SetDefaultMoveSpeed();
        Pass(1f, army);
        troop.ChangeStateToMove([.. way], inIsStart: true);
        for (var i = 1; i <= 120; i++)
        {
            army.SetObjPos(Vector3.Lerp(start, end, i / 120f));
            Pass(0.05f, army);
        }
        // their turrets look where they drive
        Assert.All(Figures(army), figure => Assert.InRange(Maths.Angle(end - start, figure._turretWorldRot.Forward()), 0f, 45f));
        Pass(5f, army);
        Assert.All(Figures(army), figure => Assert.InRange(Vector3.Distance(figure.position, end + figure.GetOffsetPosInTroop()), 0f, figure.fNearbyDist + 0.1f));
        Assert.InRange(Maths.Angle(end - start, troop.forward), 0f, 11f);
    }

    [Theory]
    [InlineData(12, 14, false)]
    [InlineData(12, 18, true)]
    [InlineData(18, 20, true)]      // who is behind has yet to cross it
    public void A_bridge_is_seen_before_it_is_crossed(int troop, int target, bool isSeen)
    {
        const int Row = 16, Bridge = 16;
        World2D.InitHexgonMap(64, 32, 2.5f);
        new GameObject("world").Add<World2D>().LoadMapInfo(TwoVillages.Make(Folder, static nodes => nodes.SetNode(Bridge, Row, new() { isValid = true, isObstructed = true }, markDirty: true))).mapData.LoadAll();
        MapMgr.Instance.CreateMapArea();
        var army = AddArmy(Own, Tanks, 1, AreaUtil.CalcAreaPos(64 * Row + 12));
        army.SetObjPos(AreaUtil.CalcAreaPos((uint)(64 * Row + troop)));
        army._bindedCombatTroop!.ChangeStateToMove([.. Enumerable.Range(64 * Row + troop, target - troop + 1).Select(static node => (uint)node)], inIsStart: true);
        Assert.Equal(isSeen, Figures(army)[0].isWayNarrow);
    }

    [Fact]
    public void A_troop_crosses_a_bridge_in_a_column()
    {
        const float speed = 3f;
        uint[] way = [.. Enumerable.Range(64 * 8 + 8, 20).Select(static node => (uint)node)];
        var army = SetOut(way, Tanks, speed, isWayNarrow: true);
        var (start, end) = (AreaUtil.CalcAreaPos(way[0]), AreaUtil.CalcAreaPos(way[^1]));
        for (var gone = 0f; gone < 45f; gone += speed * 0.05f)
        {
            army.SetObjPos(start + Vector3.UnitX * gone);
            Pass(0.05f, army);
        }
        Assert.All(Figures(army), figure => Assert.Equal(start.Z, figure.position.Z, 0.3f));
        var places = Figures(army).Select(static figure => figure.position.X).Order().ToArray();
        for (var i = 1; i < places.Length; i++) Assert.Equal(2f * Figures(army)[0].MeshDataProxy.IdleSize, places[i] - places[i - 1], 0.3f);
        Assert.True(end.X > places[^1]);
    }

    [Fact]
    public void Long_frames_lead_nobody_off_a_bridge()
    {
        const float speed = 5f, frame = 0.9f;
        var (army, way) = SetOut(Tanks, speed, isWayNarrow: true);
        for (var gone = 0f; gone < way.Length - 1.5f; gone += speed * frame / 5f)
        {
            army.SetObjPos(On(way, gone));
            GameLoop.Step(frame);
            army.Update();
            Admin.Update(frame);
            Assert.All(Figures(army), figure => Assert.InRange(FromWay(way, figure), 0f, 1.5f));
        }
    }

    [Theory]
    [InlineData(Tanks, true)]
    [InlineData(Tanks, false)]
    [InlineData(Guns, false)]
    public void Who_is_put_far_along_his_way_goes_on_from_there(uint kind, bool isWayNarrow)
    {
        const float speed = 3f, frame = 0.05f;
        var (army, way) = SetOut(kind, speed, isWayNarrow);
        // the game stands still twice, while the server's army goes on round a bend
        foreach (var begin in (float[])[0f, 10.1f, 17.6f])
            for (var gone = begin; gone < begin + 2f; gone += speed * frame / 5f)
            {
                army.SetObjPos(On(way, gone));
                Pass(frame, army);
                Assert.All(Figures(army), figure => Assert.InRange(FromWay(way, figure), 0f, 1.2f));
            }
        Assert.All(Figures(army), figure => Assert.InRange(Vector3.Distance(figure.position, army.GetPos()), 0f, 6f));
    }

    /// <summary>Four figures that begin a way along a row of nodes, down a column, and back along another row.</summary>
    (BaseUnit Army, Vector3[] Way) SetOut(uint kind, float speed, bool isWayNarrow)
    {
        uint[] way =
        [
            .. Enumerable.Range(0, 8).Select(static column => (uint)(64 * 8 + 8 + column)), .. Enumerable.Range(9, 6).Select(static row => (uint)(64 * row + 15)),
            .. Enumerable.Range(0, 8).Select(static column => (uint)(64 * 14 + 14 - column)),
        ];
        return (SetOut(way, kind, speed, isWayNarrow), [.. way.Select(AreaUtil.CalcAreaPos)]);
    }

    /// <summary>Four figures that begin a way.</summary>
    BaseUnit SetOut(uint[] way, uint kind, float speed, bool isWayNarrow)
    {
        AddMap();
        var army = AddArmy(Own, kind, 4, AreaUtil.CalcAreaPos(way[0]));
        army._bindedCombatTroop!.SetServerMoveSpeed(speed, speed);
        army._bindedCombatTroop.SetDefaultMoveSpeed();
        Pass(1f, army);
        army._bindedCombatTroop.ChangeStateToMove([.. way], inIsStart: true);
        foreach (var figure in Figures(army)) figure.isWayNarrow = isWayNarrow;
        return army;
    }

    /// <summary>A place so many points along a way.</summary>
    static Vector3 On(Vector3[] way, float gone) => Vector3.Lerp(way[(int)gone], way[(int)gone + 1], gone % 1f);

    static float FromWay(Vector3[] way, InstancedCombatUnit figure) =>
        Enumerable.Range(1, way.Length - 1).Min(i => MathUtils.PointToSegment(figure.position2D, way[i - 1].XZ(), way[i].XZ()));
}
