using Trelm.Content;

namespace Trelm.Benchmarks.Foundation;

/// <summary>Measures a frame in which a hundred effects are shown and removed again, with the client's pools and without them.</summary>
public class SpawnEffects
{
    const int Count = 100;

    /// <summary>The effects that are shown at the moment.</summary>
    readonly GameObject[] live = new GameObject[Count];
    GameObject template = null!;

    /// <summary>A pool for this effect only.</summary>
    GameObjectPool own = null!;

    /// <summary>The simplest possible pool.</summary>
    Stack<GameObject> plain = null!;

    /// <summary>Makes the template of the effect and both pools of its copies.</summary>
    [GlobalSetup]
    public void Prepare()
    {
        MainThread.Claim();
        Log.Output = null;
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        template = GameObject.Template("effect");
        template.Add<ParticleSystem>();
        template.Add<ParticleRenderer>();
        var debris = GameObject.Template("debris");
        debris.Add<ParticleSystem>();
        debris.Add<ParticleRenderer>();
        debris.Transform.SetParent(template.Transform);
        template.SetActive(false);
        GameObjMarkerMgr.Create();
        own = GameObjectPoolMgr.Instance.CreatePool(template, itemActiveTime: -1f, maxSize: Count, categoryId: 0);
        plain = new(Enumerable.Range(0, Count).Select(_ => GameObject.Copy(template)));
        EffectCtrlMgr.Instance.Init([1], [EffectCtrlMgr.ActionType.Replace], [1f], [1f]);
    }

    /// <summary>Measures effects without a pool: each is a new copy of the template, and is destroyed afterwards.</summary>
    [Benchmark(Baseline = true)]
    public void Copy_and_destroy()
    {
        for (var i = 0; i < Count; i++)
        {
            live[i] = GameObject.Copy(template);
            live[i].SetActive(true);
        }
        foreach (var effect in live) EngineObject.DestroyNow(effect);
        GameLoop.Step(0f);
    }

    /// <summary>Measures the least work that any pool has to do: activate and deactivate the object.</summary>
    [Benchmark]
    public void Plain_stack()
    {
        for (var i = 0; i < Count; i++) (live[i] = plain.Pop()).SetActive(true);
        foreach (var effect in live)
        {
            effect.SetActive(false);
            plain.Push(effect);
        }
        GameLoop.Step(0f);
    }

    /// <summary>Measures the client's pool for a single kind of effect.</summary>
    [Benchmark]
    public void Own_pool()
    {
        for (var i = 0; i < Count; i++) live[i] = own.Get(null)!;
        foreach (var effect in live) GameObjectPoolMgr.Release(effect, delay: 0f, moveOutOfCamera: false, reparent: true);
        GameLoop.Step(0f);
    }

    /// <summary>Measures the client's pool that all kinds of effects share.</summary>
    [Benchmark]
    public void Shared_pool()
    {
        for (var i = 0; i < Count; i++) live[i] = EffectLRUMgr.Instance.Get(template, null)!;
        foreach (var effect in live) GameObjectLRUMgr.Release(effect, delay: 0f, moveOutOfCamera: false, reparent: true);
        GameLoop.Step(0f);
    }

    /// <summary>Measures effects that also count towards the budget and are queued to end by themselves.</summary>
    [Benchmark]
    public void Shared_pool_with_budget()
    {
        for (var i = 0; i < Count; i++) live[i] = EffectLRUMgr.Instance.Get(template, parent: null, categoryId: 1, lifeTime: 1f)!;
        foreach (var effect in live) GameObjectLRUMgr.Release(effect, delay: 0f, moveOutOfCamera: false, reparent: true);
        GameLoop.Step(0f);
    }
}
