using Trelm.Foundation;
using static Trelm.Foundation.Utilities;

namespace Trelm.Benchmarks.Foundation;

/// <summary>Measures finding the visible ones of 20,000 moving units with a quadtree. The baseline tests every unit.</summary>
public class QuadTreeBenchmarks
{
    const int Units = 20000;

    /// <summary>Half the width of the map.</summary>
    const float Half = 4096f;

    /// <summary>Radius of each unit.</summary>
    const float UnitRadius = 2f;

    sealed class Unit
    {
        public Vector2 Position, Speed;
        public QTElement Element = null!;
    }

    readonly Unit[] units = new Unit[Units];
    readonly QuadTree<Unit> tree = new(Vector2.Zero, Half, 64f, -1f, 10f);
    readonly Plane[] planes = new Plane[6];

    /// <summary>Makes the view of a camera, and units at random positions with random speeds.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        var projection = Matrix.Perspective(40f, 0.5625f, 1f, 1000f);
        var view = Matrix.View(new(0, 200, -100), Rotation.Euler(50, 0, 0));
        CalculateFrustumPlanes(projection * view, planes);
        MathUtils.Random random = new(1);
        for (var i = 0; i < Units; i++)
        {
            Vector2 position = new(random.GetRange(-Half, Half), random.GetRange(-Half, Half));
            units[i] = new() { Position = position, Speed = new(random.GetRange(-0.1f, 0.1f), random.GetRange(-0.1f, 0.1f)) };
            units[i].Element = tree.AddObject(units[i], position, UnitRadius)!;
        }
    }

    /// <summary>Moves all units, and tests each of them against the view.</summary>
    [Benchmark(Baseline = true)]
    public int TestAll()
    {
        var seen = 0;
        foreach (var unit in units)
        {
            Move(unit);
            if (IsSeen(unit.Position, UnitRadius)) seen++;
        }
        return seen;
    }

    /// <summary>Moves all units in the quadtree, and searches only the nodes of the tree that are in view.</summary>
    [Benchmark]
    public int QuadTree()
    {
        foreach (var unit in units)
        {
            Move(unit);
            unit.Element.UpdatePosition(unit.Position);
        }
        tree.Purge();
        return CountSeen(tree.rootNode!);
    }

    /// <summary>Measures only the search, as for units that stand still.</summary>
    [Benchmark]
    public int QuadTreeQuery() => CountSeen(tree.rootNode!);

    /// <summary>Returns the number of visible units in a node of the quadtree. Nodes outside of the view are skipped as a whole.</summary>
    int CountSeen(QTNode node)
    {
        if (TestPlanesAABBInternalFast(planes, node.bounds, testIntersection: false) == TestPlanesResults.Outside) return 0;
        var seen = 0;
        for (var i = 0; i < node.objectCount; i++)
            if (IsSeen(node.GetElement(i).m_position, UnitRadius)) seen++;
        if (node.hasChildren)
            for (var i = 0; i < 4; i++) seen += CountSeen(node.GetChild(i)!);
        return seen;
    }

    bool IsSeen(Vector2 position, float radius)
    {
        Vector3 min = new(position.X - radius, -1f, position.Y - radius);
        Vector3 max = new(position.X + radius, 10f, position.Y + radius);
        return TestPlanesAABBInternalFast(planes, min, max, testIntersection: false) != TestPlanesResults.Outside;
    }

    /// <summary>Moves a unit, and turns it back at the edge of the map.</summary>
    static void Move(Unit unit)
    {
        unit.Position += unit.Speed;
        if (MathF.Abs(unit.Position.X) > Half - 1f) unit.Speed.X = -unit.Speed.X;
        if (MathF.Abs(unit.Position.Y) > Half - 1f) unit.Speed.Y = -unit.Speed.Y;
    }
}
