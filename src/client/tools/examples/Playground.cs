using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tools;

/// <summary>
/// Measures how much memory plain objects, copies of a template, and single components need. Each test is a method that a developer starts
/// by hand.
/// </summary>
public sealed class Playground : Component
{
    /// <summary>The objects that the last call of <see cref="TestRecords"/> has created.</summary>
    readonly List<TestPoolNode> nodes = [];

    /// <summary>The copies of the template during a test.</summary>
    readonly List<GameObject> insts = new(512);

    /// <summary>The template that is copied.</summary>
    public GameObject? proto;

    /// <summary>Number of objects that each test creates.</summary>
    public int instCount = 500;

    /// <summary>Set this to true to measure in the next frame how much memory <see cref="TestPoolNode"/> objects need.</summary>
    public bool toggle;

    /// <summary>When true, the copies become children of this object.</summary>
    public bool reparent;

    /// <summary>These times have no effect, because nothing reads them.</summary>
    public float assetUnloadTime = -1f, instanceDestroyTime = -1f, pooDeinitTime = -1f;

    /// <summary>Memory that the last test has allocated, in bytes.</summary>
    public long allocated { get; private set; }

    /// <summary>A plain object, without any connection to the engine.</summary>
    public sealed class TestPoolNode
    {
        public EngineObject? obj;
        public int index;
    }

    /// <summary>Measures how much memory copies of the template need.</summary>
    public void TestInstances()
    {
        if (proto == null) return;
        GC.Collect();
        var memoryBefore = DebugUtil.GetMemAllocated();
        for (var i = 0; i < instCount; i++) insts.Add(GameObject.Copy(proto, reparent ? Transform : null));
        allocated = DebugUtil.GetMemAllocated() - memoryBefore;
        foreach (var copy in insts) DestroyNow(copy);
        insts.Clear();
        GC.Collect();
    }

    // Each of the following methods adds a component to the template and measures copies of it.

    public void TestPoolMarker() => TestComponent<IPoolMarker>();
    public void TestImage() => TestComponent<UIImage>();
    public void TestSprite() => TestComponent<AtlasPicture>();
    public void TestTexture() => TestComponent<TexturePicture>();
    public void TestWidget() => TestComponent<Widget>();

    /// <summary>
    /// Measures how much memory copies of the template need, first without and then with the component that marks pooled objects.
    /// </summary>
    public void TestMarkedInstances()
    {
        if (proto == null) return;
        TestInstances();
        proto.GetOrAdd<IPoolMarker>();
        TestInstances();
    }

    /// <summary>Creates copies of the template, and destroys each one before the next is created.</summary>
    public void TestShortLives()
    {
        if (proto == null) return;
        for (var i = 0; i < instCount; i++) DestroyNow(GameObject.Copy(proto));
    }

    public void TestAll()
    {
        TestInstances();
        TestImage();
        TestSprite();
        TestTexture();
        TestWidget();
    }

    protected override void OnFrame()
    {
        if (!toggle) return;
        toggle = false;
        TestRecords();
    }

    /// <summary>Removes the components that the tests have added to the template.</summary>
    protected override void OnDestroyed()
    {
        Remove<IPoolMarker>();
        Remove<UIImage>();
        Remove<AtlasPicture>();
        Remove<TexturePicture>();
        Remove<Widget>();
    }

    /// <summary>Measures how much memory plain objects need.</summary>
    void TestRecords()
    {
        nodes.Clear();
        GC.Collect();
        var memoryBefore = DebugUtil.GetMemAllocated();
        for (var i = 0; i < instCount; i++) nodes.Add(new() { index = i });
        allocated = DebugUtil.GetMemAllocated() - memoryBefore;
    }

    /// <summary>Measures how much memory copies of the template need when it has an additional component.</summary>
    void TestComponent<T>() where T : Component, new()
    {
        if (proto == null) return;
        proto.Add<T>();
        GC.Collect();
        TestInstances();
        Remove<T>();
        GC.Collect();
    }

    /// <summary>
    /// Removes the components of exactly this type from the template. Components of derived types belong to the template itself and stay.
    /// </summary>
    void Remove<T>() where T : Component
    {
        if (proto == null) return;
        foreach (var component in proto.Components.ToArray())
            if (component.GetType() == typeof(T)) DestroyNow(component);
    }
}
