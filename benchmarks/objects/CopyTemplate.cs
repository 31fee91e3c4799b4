namespace Trelm.Benchmarks;

/// <summary>Measures copying a template of 20 objects with 40 components. The copies are inactive, as in a pool, or active.</summary>
public class CopyTemplate
{
    public sealed class Part : Component
    {
        public float Health = 1f;
        public Vector3 Offset;
        public Color Color = Color.White;
        public Part? Next;
    }

    public sealed class Label : Component
    {
        public string Text = "tank";
        public List<int> Numbers = [1, 2, 3];
        protected internal override void OnFrame() { }
    }

    const int Copies = 100;

    readonly GameObject asleep = Make(), awake = Make();

    [GlobalSetup]
    public void SetUp() => asleep.SetActive(false);

    [Benchmark(OperationsPerInvoke = Copies)]
    public void CopyAsleep() => Copy(asleep);

    [Benchmark(OperationsPerInvoke = Copies)]
    public void CopyAwake() => Copy(awake);

    /// <summary>Makes as many copies as a busy frame does, and runs the frame that destroys them.</summary>
    static void Copy(GameObject template)
    {
        for (var i = 0; i < Copies; i++) EngineObject.Destroy(GameObject.Copy(template));
        GameLoop.Step();
    }

    /// <summary>Makes the template of a tank with 20 objects.</summary>
    static GameObject Make()
    {
        var root = GameObject.Template("tank");
        Add(root, null);
        for (var i = 1; i < 20; i++)
        {
            var child = GameObject.Template("part");
            // Every fourth object goes directly below the root, and the objects after it go below this one.
            var childCount = root.Transform.ChildCount;
            var isDirectChild = i % 4 == 0 || childCount == 0;
            child.Transform.SetParent(isDirectChild ? root.Transform : root.Transform.Child(childCount - 1), keepWorld: false);
            Add(child, root.Get<Part>());
        }
        return root;
    }

    static void Add(GameObject target, Part? next)
    {
        target.Add<Part>().Next = next;
        target.Add<Label>();
    }
}
