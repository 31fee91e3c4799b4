using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>Base of tests of object pools. Each test starts with new pools, and advances the game time itself.</summary>
public abstract class InstancePoolFixture : RunTest
{
    protected InstancePoolFixture()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        GameObjMarkerMgr.Create();
        SetEffectLimits(rejectsNewEffects: false, minWeight: 0f, maxWeight: 0f);
    }

    /// <summary>Creates a template that is cached like a loaded asset.</summary>
    protected static GameObject Template(string name)
    {
        var template = GameObject.Template(name);
        ResourcesMgr.Instance.AddAsset(name + Guid.NewGuid(), template);
        return template;
    }

    /// <summary>Returns the number of references to a template, without the one of the cache.</summary>
    protected static int GetReferenceCount(GameObject template) =>
        ResourcesMgr.Instance.LoadedAssets.Values.Single(proxy => ReferenceEquals(proxy.asset, template)).referCount - 1;

    /// <summary>
    /// Leaves only the effect category with the id 1. It may have <paramref name="minWeight"/> * 100 effects on a slow device, and
    /// <paramref name="maxWeight"/> * 300 on a fast one.
    /// </summary>
    /// <param name="rejectsNewEffects">True if a full category rejects new effects. Otherwise, they replace its oldest ones.</param>
    protected static void SetEffectLimits(bool rejectsNewEffects, float minWeight, float maxWeight)
    {
        QualityCtrlMgr.Instance.GetFeature<FeatureParticles>(FeatureType.Particles)!.level = FeatureLevel.Low;
        var action = rejectsNewEffects ? EffectCtrlMgr.ActionType.DontSpawn : EffectCtrlMgr.ActionType.Replace;
        EffectCtrlMgr.Instance.Init([1], [action], [minWeight], [maxWeight]);
    }
}
