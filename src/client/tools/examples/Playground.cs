using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Tells how much memory plain records, copies of a template and single components take. Each test is started by hand.</summary>
public sealed class Playground : Component
{
    readonly List<TestPoolNode> nodes = [];
    readonly List<GameObject> insts = new(512);

    public GameObject? proto;
    public int instCount = 500;

    /// <summary>Runs the test of records in the next frame.</summary>
    public bool toggle;

    /// <summary>Hangs copies below this object.</summary>
    public bool reparent;

    public float assetUnloadTime = -1f, instanceDestroyTime = -1f, pooDeinitTime = -1f;

    /// <summary>What the last test took, in bytes.</summary>
    public long allocated { get; private set; }

    public sealed class TestPoolNode
    {
        public EngineObject? obj;
        public int index;
    }

    public void TestInstances()
    {
        if (proto == null) return;
        GC.Collect();
        var before = DebugUtil.GetMemAllocated();
        for (var i = 0; i < instCount; i++) insts.Add(GameObject.Copy(proto, reparent ? Transform : null));
        allocated = DebugUtil.GetMemAllocated() - before;
        foreach (var copy in insts) DestroyNow(copy);
        insts.Clear();
        GC.Collect();
    }

    public void TestPoolMarker() => TestComponent<IPoolMarker>();
    public void TestImage() => TestComponent<UIImage>();
    public void TestSprite() => TestComponent<AtlasPicture>();
    public void TestTexture() => TestComponent<TexturePicture>();
    public void TestWidget() => TestComponent<Widget>();

    /// <summary>Copies before and after the template gets a marker of a pool.</summary>
    public void TestMarkedInstances()
    {
        if (proto == null) return;
        TestInstances();
        proto.GetOrAdd<IPoolMarker>();
        TestInstances();
    }

    /// <summary>Makes and destroys one copy after the other.</summary>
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

    protected override void OnDestroyed()
    {
        Remove<IPoolMarker>();
        Remove<UIImage>();
        Remove<AtlasPicture>();
        Remove<TexturePicture>();
        Remove<Widget>();
    }

    void TestRecords()
    {
        nodes.Clear();
        GC.Collect();
        var before = DebugUtil.GetMemAllocated();
        for (var i = 0; i < instCount; i++) nodes.Add(new() { index = i });
        allocated = DebugUtil.GetMemAllocated() - before;
    }

    void TestComponent<T>() where T : Component, new()
    {
        if (proto == null) return;
        proto.Add<T>();
        GC.Collect();
        TestInstances();
        Remove<T>();
        GC.Collect();
    }

    /// <summary>Only what is of that very kind: the template may have others of its family.</summary>
    void Remove<T>() where T : Component
    {
        if (proto == null) return;
        foreach (var component in proto.Components.ToArray())
            if (component.GetType() == typeof(T)) DestroyNow(component);
    }
}
