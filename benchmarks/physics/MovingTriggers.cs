namespace Trelm.Benchmarks;

/// <summary>
/// Units that push through one another, also in a forest: at most 2 ms for 5,000.
/// Without units a forest may cost no more than a twentieth of what it costs to move the view over it: 0.1 ms.
/// </summary>
public class MovingTriggers
{
    sealed class Feeler : Component, ITriggered
    {
        public int Touched;
        public void OnTriggerEnter(Collider other) => Touched++;
        public void OnTriggerExit(Collider other) => Touched--;
    }

    /// <summary>Trees that come into a moving view with each frame, while as many go.</summary>
    const int NewTrees = 20;

    [Params(0, 2000, 5000)] public int Units;
    [Params(0, 3000)] public int Trees;

    Transform[] units = [];
    GameObject[] trees = [];
    int frame;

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
            tree.SetActive(false);
            tree.Transform.Position = new(150f * ((frame + i * 7) % 100) / 100f, 0f, tree.Transform.Position.Z);
            tree.SetActive(true);
        }
        GameLoop.Step();
    }
}
