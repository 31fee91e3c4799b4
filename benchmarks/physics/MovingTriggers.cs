namespace Trelm.Benchmarks;

/// <summary>Two thousand units that push through one another.</summary>
public class MovingTriggers
{
    sealed class Feeler : Component, ITriggered
    {
        public int Touched;
        public void OnTriggerEnter(Collider other) => Touched++;
        public void OnTriggerExit(Collider other) => Touched--;
    }

    readonly Transform[] units = new Transform[2000];
    int frame;

    [GlobalSetup]
    public void Fill()
    {
        var random = new Random(1);
        for (var i = 0; i < units.Length; i++)
        {
            var unit = new GameObject("unit");
            unit.Transform.Position = new(random.NextSingle() * 150f, 0f, random.NextSingle() * 150f);
            unit.Add<Feeler>();
            unit.Add<SphereCollider>(ball => (ball.Radius, ball.IsTrigger) = (1.5f, true));
            units[i] = unit.Transform;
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
