using Trelm.Content;

namespace Trelm.Tests;

public sealed class SpawningTests : InstancePoolFixture
{
    const string Path = "assets/shell.prefab";
    readonly GameObject template = GameObject.Template("shell");
    readonly GameResourceProxy record = new() { resPath = Path };

    public SpawningTests()
    {
        ResourcesMgr.Instance.AddAsset(Path, template);
        AssetPathQuery.ResourceProxies = id => id == "shell" ? record : null;
    }

    [Theory]
    [InlineData((int)EPoolType.GameObjPool, typeof(GameObjectPoolMarker))]
    [InlineData((int)EPoolType.NormalLRU, typeof(LRUPoolMarker))]
    [InlineData((int)EPoolType.EffectLRU, typeof(LRUPoolMarker))]
    [InlineData((int)EPoolType.UILRU, typeof(LRUPoolMarker))]
    [InlineData((int)EPoolType.None, typeof(PoolMarker))]
    [InlineData(7, typeof(PoolMarker))]     // Unknown values stand for None.
    public void The_record_of_a_resource_selects_the_pool_for_its_instances(int poolType, Type marker)
    {
        record.poolType = poolType;
        record.maxPoolSize = 2;
        Vector3 position = new(1, 2, 3), rotation = new(0, 90, 0), scale = new(2, 2, 2);
        var shell = ResourcesUtil.SpawnFromResId("shell", parent: null, position, rotation, scale)!;
        Assert.IsType(marker, shell.Get<IPoolMarker>());
        Assert.Equal((position, 90f), (shell.Transform.Position, MathF.Round(shell.Transform.Euler.Y)));
        Assert.Equal((scale, true), (shell.Transform.LocalScale, shell.ActiveInHierarchy));

        ResourcesUtil.DespawnFromResId("shell", shell, moveOutOfCamera: false, reparent: true);
        GameLoop.Step();
        // A pool returns the same instance again. PoolMarker is the component of instances without a pool, which are destroyed instead.
        var hasPool = marker != typeof(PoolMarker);
        Assert.Equal(hasPool, ReferenceEquals(shell, ResourcesUtil.SpawnFromResId("shell", parent: null)));
    }

    [Fact]
    public void Assets_that_scripts_have_loaded_stay_until_the_scripts_release_them()
    {
        ResourcesMgr.Instance.AddAsset("assets/badge.png", new Texture2D(1, 1));
        ResourcesMgr.Instance.AddAsset("assets/rock.material", new Material(Shader.Find("Lit")));
        EngineObject?[] loaded =
        [
            ResourcesUtil.LoadGameObj(Path),
            ResourcesUtil.LoadSprite("Assets/Badge.png"),
            ResourcesUtil.LoadMaterial("assets/rock.material"),
        ];
        Assert.Equal([Path, "assets/badge.png", "assets/rock.material"], GetCachedPathsAfterAWhile());

        // Without references, all of them are unloaded.
        foreach (var asset in loaded) ResourcesUtil.UnloadObject(asset);
        Assert.Empty(GetCachedPathsAfterAWhile());

        static IEnumerable<string> GetCachedPathsAfterAWhile()
        {
            GameLoop.Step(20f);     // Unused assets are unloaded after 15 seconds.
            ResourcesMgr.Instance.Update();
            return ResourcesMgr.Instance.LoadedAssets.Keys;
        }
    }

    [Fact]
    public void The_effect_limit_applies_to_every_way_of_spawning()
    {
        // On a fast device, a category with the weight 1 may have 300 effects. This one may have 0.01 * 300 = 3.
        SetEffectLimits(rejectsNewEffects: true, minWeight: 0.01f, maxWeight: 0.01f);
        record.poolType = (int)EPoolType.EffectLRU;
        record.resLifeTime = 1f;
        record.category = 1;
        // Fill the category with three effects, one without a position and two with one. Then, both ways of spawning return null.
        Assert.NotNull(ResourcesUtil.SpawnFromResId("shell", parent: null));
        for (var i = 0; i < 2; i++) Assert.NotNull(ResourcesUtil.SpawnFromResId("shell", parent: null, default, Vector3.Zero, Vector3.One));
        Assert.Null(ResourcesUtil.SpawnFromResId("shell", parent: null));
        Assert.Null(ResourcesUtil.SpawnFromResId("shell", parent: null, default, Vector3.Zero, Vector3.One));
    }

    [Fact]
    public void Spawning_an_unknown_resource_returns_null()
    {
        Assert.Null(ResourcesUtil.SpawnFromResId("", parent: null));
        Assert.Null(ResourcesUtil.SpawnFromResId("unknown", parent: null));
        Assert.Null(ResourcesUtil.SpawnGameObj("assets/unknown.prefab", parent: null));
    }

    [Fact]
    public void Releasing_an_instance_with_a_life_time_does_not_end_it_early()
    {
        record.poolType = (int)EPoolType.EffectLRU;
        record.resLifeTime = 2f;
        var shell = ResourcesUtil.SpawnFromResId("shell", parent: null)!;
        ResourcesUtil.DespawnGameObj(shell, moveOutOfCamera: false, reparent: true);
        GameLoop.Step(1f);
        Assert.True(shell.ActiveSelf);
        GameLoop.Step(1.1f);
        Assert.False(shell.ActiveSelf);
    }

    [Fact]
    public void Releasing_an_object_that_was_not_spawned_destroys_it()
    {
        var notSpawned = new GameObject("not spawned");
        ResourcesUtil.DespawnGameObj(notSpawned, moveOutOfCamera: false, reparent: true);
        GameLoop.Step();
        Assert.True(notSpawned == null);
    }

    [Fact]
    public void A_child_appears_after_its_delay_and_disappears_after_its_duration()
    {
        var parent = new GameObject("parent");
        // The child appears after one second, and disappears three seconds later.
        var child = parent.Add<PrefabChild>(child => (child.assetPath, child.delayActive, child.duration) = (Path, 1f, 3f));
        GameLoop.Step(0.5f);
        Assert.Equal(0, parent.Transform.ChildCount);
        GameLoop.Step(0.6f);
        var instance = parent.Transform.Child(0).Object;
        Assert.True(instance.ActiveSelf);

        // Disabling the component hides the child. Enabling it again starts a new delay for the same child.
        child.Enabled = false;
        Assert.False(instance.ActiveSelf);
        child.Enabled = true;
        GameLoop.Step(1.1f);
        Assert.Equal((true, 1), (instance.ActiveSelf, parent.Transform.ChildCount));
        GameLoop.Step(3.1f);
        Assert.False(instance.ActiveSelf);

        // The child is destroyed with its parent, and releases its template.
        EngineObject.DestroyNow(parent);
        Assert.Equal(0, GetReferenceCount(template));
    }
}
