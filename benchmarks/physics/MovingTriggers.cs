namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame in which units with triggers push through one another, with and without a forest around them. Limits: 2 ms for 5,000
/// units, and 0.1 ms for a forest without units. The latter is a twentieth of what it costs to move the view over the forest.
/// </summary>
public class MovingTriggers
{
    /// <summary>Counts how many other colliders touch its object.</summary>
    sealed class Feeler : Component, ITriggered
    {
        public int Touched;
        public void OnTriggerEnter(Collider other) => Touched++;
        public void OnTriggerExit(Collider other) => Touched--;
    }

    /// <summary>Number of trees that come into view in each frame while the view moves. The same number of trees leaves the view.</summary>
    const int NewTrees = 20;

    [Params(0, 2000, 5000)] public int Units;
    [Params(0, 3000)] public int Trees;

    Transform[] units = [];
    GameObject[] trees = [];
    int frame;

    /// <summary>Puts units and trees at random positions.</summary>
    [GlobalSetup]
    public void Fill()
    {
        var random = new Random(1);
        units = new Transform[Units];
        for (var i = 0; i < units.Length; i++)
        {
            var unit = new GameObject("unit");
            unit.Transform.Position = new(random.NextSingle() * 150f, 0f, random.NextSingle() * 150f);
            unit.Add<Feeler>();
            unit.Add<SphereCollider>(ball => (ball.Radius, ball.IsTrigger) = (1.5f, true));
            units[i] = unit.Transform;
        }
        trees = new GameObject[Trees];
        for (var i = 0; i < Trees; i++)
        {
            var tree = trees[i] = new GameObject("tree");
            tree.Transform.Position = new(random.NextSingle() * 150f, 0f, random.NextSingle() * 150f);
            tree.Add<SphereCollider>(ball => (ball.Radius, ball.IsTrigger, ball.IsStill) = (1.5f, true, true));
        }
    }

    [GlobalCleanup]
    public void Clear() => Scenes.Clear();

    /// <summary>Moves all units, replaces some trees as a moving view would, and runs one frame.</summary>
    [Benchmark]
    public void Frame()
    {
        frame++;
        for (var i = 0; i < units.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i + frame / 60f);
            units[i].Position += new Vector3(sin, 0f, cos) * 0.1f;
        }
        for (var i = 0; i < NewTrees && i < trees.Length; i++)
        {
            var tree = trees[(frame * NewTrees + i) % trees.Length];
            // Deactivating the tree ends its contacts. At its new place, it touches other units.
            tree.SetActive(false);
            tree.Transform.Position = new(150f * ((frame + i * 7) % 100) / 100f, 0f, tree.Transform.Position.Z);
            tree.SetActive(true);
        }
        GameLoop.Step();
    }
}
