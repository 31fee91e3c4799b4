namespace Trelm.Benchmarks;

/// <summary>Units that push through one another, also in a forest: at most 2 ms for 5,000.</summary>
public class MovingTriggers
{
    sealed class Feeler : Component, ITriggered
    {
        public int Touched;
        public void OnTriggerEnter(Collider other) => Touched++;
        public void OnTriggerExit(Collider other) => Touched--;
    }

    const int TreeLayer = 9;

    [Params(2000, 5000)] public int Units;
    [Params(0, 3000)] public int Trees;

    Transform[] units = [];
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
        for (var i = 0; i < Trees; i++)
        {
            var tree = new GameObject("tree") { Layer = TreeLayer };
            tree.Transform.Position = new(random.NextSingle() * 150f, 0f, random.NextSingle() * 150f);
            tree.Add<SphereCollider>(ball => (ball.Radius, ball.IsTrigger, ball.Meets) = (1.5f, true, ~(1 << TreeLayer)));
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
        GameLoop.Step();
    }
}
