namespace Trelm.Benchmarks;

/// <summary>A frame in which ten thousand components have little to do, against the bare calls.</summary>
public class IdleFrame
{
    public class Counter : Component
    {
        public int Frames;
        protected internal override void OnFrame() => Frames++;
        public virtual void Call() => Frames++;
    }

    /// <summary>Two kinds, as in a game: one could be inlined.</summary>
    public sealed class OtherCounter : Counter
    {
        protected internal override void OnFrame() => Frames += 2;
        public override void Call() => Frames += 2;
    }

    readonly Counter[] components = new Counter[10_000];

    [GlobalSetup]
    public void Fill()
    {
        for (var i = 0; i < components.Length; i++)
        {
            var target = new GameObject("idle");
            components[i] = i % 2 == 0 ? target.Add<Counter>() : target.Add<OtherCounter>();
        }
        GameLoop.Step();
    }

    [GlobalCleanup]
    public void Clear() => Scenes.Clear();

    [Benchmark(Baseline = true)]
    public void VirtualCalls()
    {
        foreach (var component in components) component.Call();
    }

    [Benchmark]
    public void Frame() => GameLoop.Step();
}
