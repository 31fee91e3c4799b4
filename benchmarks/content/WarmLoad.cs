using Trelm.Content;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures loading and releasing an asset that is already in memory, which happens whenever an object is spawned. Limits: 200 ns and no
/// garbage.
/// </summary>
public class WarmLoad
{
    SampleBundles bundles = null!;
    string path = "";

    [GlobalSetup]
    public void SetUp()
    {
        bundles = new(2000);
        foreach (var each in bundles.Paths) ResourcesMgr.Instance.Load<EngineObject>(each, autoRef: false);
        path = bundles.Paths[1001];
    }

    [GlobalCleanup]
    public void CleanUp() => bundles.Dispose();

    [Benchmark]
    public void LoadAndUnload()
    {
        ResourcesMgr.Instance.Load<GameObject>(path, autoRef: true);
        ResourcesMgr.Instance.Unload(path);
    }
}
