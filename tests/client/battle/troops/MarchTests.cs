using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>How troops march over the map: usually in formation, but over a bridge in a column.</summary>
public sealed class MarchTests : BattleFixture
{
    /// <summary>Number of map nodes in a row.</summary>
    const int Columns = 64;

    /// <summary>Distance between the centres of two neighbouring nodes.</summary>
    const float PointDistance = 5f;

    [Fact]
    public void Figures_stand_in_formation_after_a_march()
    {
        AddMap();
        uint[] path = [Node(8, 8), Node(9, 8), Node(10, 8), Node(11, 9)];
        var start = AreaUtil.CalcAreaPos(path[0]);
        var end = AreaUtil.CalcAreaPos(path[^1]);
        var army = AddArmy(Own, Tanks, count: 4, start);
        var troop = army._bindedCombatTroop!;
        troop.SetServerMoveSpeed(normal: 3f, slow: 1f);
        troop.SetDefaultMoveSpeed();
        Pass(1f, army);
        troop.ChangeStateToMove([.. path], inIsStart: true);
        // The server moves the army from the start to the end within 120 frames. The figures follow.
        const int FrameCount = 120;
        for (var frame = 1; frame <= FrameCount; frame++)
        {
            army.SetObjPos(Vector3.Lerp(start, end, (float)frame / FrameCount));
            Pass(0.05f, army);
        }
        // During the march, the turrets point in the direction of movement.
        Assert.All(Figures(army), figure => Assert.InRange(Maths.Angle(end - start, figure._turretWorldRot.Forward()), 0f, 45f));

        // After the march, all figures walk to their places. They stop as soon as they are closer than fNearbyDist.
        Pass(5f, army);
        Assert.All(Figures(army), figure =>
        {
            var placeInFormation = end + figure.GetOffsetPosInTroop();
            Assert.InRange(Vector3.Distance(figure.position, placeInFormation), 0f, figure.fNearbyDist + 0.1f);
        });
        // A troop turns only when the direction differs by more than 10 degrees.
        Assert.InRange(Maths.Angle(end - start, troop.forward), 0f, 11f);
    }

    [Theory]
    [InlineData(12, 14, false)]     // The path ends before the bridge, which is at column 16.
    [InlineData(12, 18, true)]
    [InlineData(18, 20, true)]      // The figure is still at column 12, so it has to cross the bridge to reach its troop.
    public void Bridge_on_the_path_is_found_before_the_march(int troopColumn, int targetColumn, bool isFound)
    {
        const int Row = 16, BridgeColumn = 16, FigureColumn = 12;
        World2D.InitHexgonMap(width: Columns, height: 32, gridInnerRadius: PointDistance / 2f);
        // A river or a mountain blocks one node of the map. Troops can cross it only over a bridge. So each path over such a node counts as
        // a path over a bridge, and this test needs no real one.
        var mapInfo = TwoVillages.Make(
            Folder, static nodes => nodes.SetNode(BridgeColumn, Row, new() { isValid = true, isObstructed = true }, markDirty: true));
        new GameObject("world").Add<World2D>().LoadMapInfo(mapInfo).mapData.LoadAll();
        MapMgr.Instance.CreateMapArea();
        // Moving the army does not move its figure at once.
        var army = AddArmy(Own, Tanks, count: 1, AreaUtil.CalcAreaPos(Node(FigureColumn, Row)));
        army.SetObjPos(AreaUtil.CalcAreaPos(Node(troopColumn, Row)));
        var path = Enumerable.Range(troopColumn, targetColumn - troopColumn + 1).Select(static column => Node(column, Row));
        army._bindedCombatTroop!.ChangeStateToMove([.. path], inIsStart: true);
        Assert.Equal(isFound, Figures(army)[0].isPathOverBridge);
    }

    [Fact]
    public void Troop_crosses_a_bridge_in_a_column()
    {
        const float Speed = 3f;
        uint[] path = [.. Enumerable.Range(8, 20).Select(static column => Node(column, 8))];
        var army = StartMarch(path, Tanks, Speed, isPathOverBridge: true);
        var start = AreaUtil.CalcAreaPos(path[0]);
        var end = AreaUtil.CalcAreaPos(path[^1]);
        // The army marches about half of the path, which leads to the right.
        for (var distance = 0f; distance < 45f; distance += Speed * 0.05f)
        {
            army.SetObjPos(start + Vector3.UnitX * distance);
            Pass(0.05f, army);
        }
        // All figures have the Z of the path, follow each other at a distance of one figure length, and have not reached the end yet. The
        // IdleSize is the radius of a figure, so it is half its length.
        Assert.All(Figures(army), figure => Assert.Equal(start.Z, figure.position.Z, 0.3f));
        var positionsX = Figures(army).Select(static figure => figure.position.X).Order().ToArray();
        var figureLength = 2f * Figures(army)[0].MeshDataProxy.IdleSize;
        for (var i = 1; i < positionsX.Length; i++) Assert.Equal(figureLength, positionsX[i] - positionsX[i - 1], 0.3f);
        Assert.True(end.X > positionsX[^1]);
    }

    [Fact]
    public void Figures_stay_on_a_bridge_even_in_long_frames()
    {
        // In each frame, the army moves by almost a whole map node. Its figures may cut the corners of the path only a little.
        const float Speed = 5f, FrameTime = 0.9f, MaxDistanceFromPath = 1.5f;
        var (army, path) = StartMarchWithBends(Tanks, Speed, isPathOverBridge: true);
        // The progress is the index of the node that the army has reached. Its fraction leads to the next node. Stop half a node before the
        // last one, because there the figures would leave the path and go to their places in the formation.
        var lastNode = path.Length - 1;
        for (var progress = 0f; progress < lastNode - 0.5f; progress += Speed * FrameTime / PointDistance)
        {
            army.SetObjPos(GetPositionOnPath(path, progress));
            GameLoop.Step(FrameTime);
            army.Update();
            Admin.Update(FrameTime);
            Assert.All(Figures(army), figure => Assert.InRange(GetDistanceFromPath(path, figure), 0f, MaxDistanceFromPath));
        }
    }

    [Theory]
    [InlineData(Tanks, true)]       // Over a bridge, the figures march in a column.
    [InlineData(Tanks, false)]
    [InlineData(Guns, false)]
    public void Figures_that_jump_ahead_to_their_troop_continue_the_path_from_there(uint kind, bool isPathOverBridge)
    {
        // In metres. The figures have to stay near the path all the time, and near their army in the end.
        const float MaxDistanceFromPath = 1.2f, MaxDistanceFromArmy = 6f;
        const float Speed = 3f, FrameTime = 0.05f;
        var (army, path) = StartMarchWithBends(kind, Speed, isPathOverBridge);
        // The path has bends at the nodes 7 and 13. The army marches for two nodes before the first bend, between both bends, and after the
        // second one. In between it jumps ahead, as if the game had stood still in the meantime. The progress is the index of the node that
        // the army has reached. Its fraction leads to the next node.
        foreach (var start in (float[])[0f, 10.1f, 17.6f])
        {
            for (var progress = start; progress < start + 2f; progress += Speed * FrameTime / PointDistance)
            {
                army.SetObjPos(GetPositionOnPath(path, progress));
                Pass(FrameTime, army);
                Assert.All(Figures(army), figure => Assert.InRange(GetDistanceFromPath(path, figure), 0f, MaxDistanceFromPath));
            }
        }
        Assert.All(Figures(army), figure => Assert.InRange(Vector3.Distance(figure.position, army.GetPos()), 0f, MaxDistanceFromArmy));
    }

    /// <summary>Starts a march of four figures along a path with two bends: to the right, then up, then back to the left.</summary>
    (BaseUnit Army, Vector3[] Path) StartMarchWithBends(uint kind, float speed, bool isPathOverBridge)
    {
        uint[] path =
        [
            .. Enumerable.Range(0, 8).Select(static i => Node(8 + i, 8)),       // Nodes 0 to 7 of the path.
            .. Enumerable.Range(9, 6).Select(static row => Node(15, row)),      // Nodes 8 to 13.
            .. Enumerable.Range(0, 8).Select(static i => Node(14 - i, 14)),     // Nodes 14 to 21.
        ];
        return (StartMarch(path, kind, speed, isPathOverBridge), [.. path.Select(AreaUtil.CalcAreaPos)]);
    }

    /// <summary>Starts a march of four figures.</summary>
    /// <param name="path">The map nodes of the path.</param>
    /// <param name="isPathOverBridge">True makes the figures march in a column, as over a bridge.</param>
    BaseUnit StartMarch(uint[] path, uint kind, float speed, bool isPathOverBridge)
    {
        AddMap();
        var army = AddArmy(Own, kind, count: 4, AreaUtil.CalcAreaPos(path[0]));
        army._bindedCombatTroop!.SetServerMoveSpeed(speed, speed);
        army._bindedCombatTroop.SetDefaultMoveSpeed();
        // Let the figures take their places first.
        Pass(1f, army);
        army._bindedCombatTroop.ChangeStateToMove([.. path], inIsStart: true);
        foreach (var figure in Figures(army)) figure.isPathOverBridge = isPathOverBridge;
        return army;
    }

    /// <summary>Returns the id of a map node.</summary>
    static uint Node(int column, int row) => (uint)(Columns * row + column);

    /// <summary>Returns a position on a path. With a progress of 2.5 it lies halfway between the points 2 and 3.</summary>
    static Vector3 GetPositionOnPath(Vector3[] path, float progress) =>
        Vector3.Lerp(path[(int)progress], path[(int)progress + 1], progress % 1f);

    static float GetDistanceFromPath(Vector3[] path, InstancedCombatUnit figure) =>
        Enumerable.Range(1, path.Length - 1).Min(i => MathUtils.PointToSegment(figure.position2D, path[i - 1].XZ(), path[i].XZ()));
}
