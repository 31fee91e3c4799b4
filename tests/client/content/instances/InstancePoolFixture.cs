using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>Pools that have just started, and game time that moves by hand.</summary>
public abstract class InstancePoolFixture : RunTest
{
    protected InstancePoolFixture()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        GameObjMarkerMgr.Create();
        SetBudget(refuses: false, least: 0f, most: 0f);
    }

    protected static GameObject Template(string name)
    {
        var template = GameObject.Template(name);
        ResourcesMgr.Instance.AddAsset(name + Guid.NewGuid(), template);
        return template;
    }

    /// <summary>The holds on a template besides the cache's own.</summary>
    protected static int Holds(GameObject template) =>
        ResourcesMgr.Instance.LoadedAssets.Values.Single(proxy => ReferenceEquals(proxy.asset, template)).referCount - 1;

    /// <summary>One category, number 1, whose limits are shares of 100 and 300 effects.</summary>
    protected static void SetBudget(bool refuses, float least, float most)
    {
        QualityCtrlMgr.Instance.GetFeature<FeatureParticles>(FeatureType.Particles)!.level = FeatureLevel.Low;
        EffectCtrlMgr.Instance.Init([1], [refuses ? EffectCtrlMgr.ActionType.DontSpawn : EffectCtrlMgr.ActionType.Replace], [least], [most]);
    }
}
