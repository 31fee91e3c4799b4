namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame with 10,000 components that do almost nothing. The baseline calls a method of each component directly.
/// </summary>
public class IdleFrame
{
    public class Counter : Component
    {
        public int Frames;
        protected internal override void OnFrame() => Frames++;
        public virtual void Call() => Frames++;
    }

    /// <summary>
    /// A second type of component, as in a real game. With only one type, the compiler could inline the calls of the baseline.
    /// </summary>
    public sealed class OtherCounter : Counter
    {
        protected internal override void OnFrame() => Frames += 2;
        public override void Call() => Frames += 2;
    }

    readonly Counter[] components = new Counter[10_000];

    /// <summary>Makes the components, half of each type, and runs a frame that starts them.</summary>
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
