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
    [InlineData(1, typeof(GameObjectPoolMarker))]
    [InlineData(2, typeof(LRUPoolMarker))]
    [InlineData(3, typeof(LRUPoolMarker))]
    [InlineData(4, typeof(LRUPoolMarker))]
    [InlineData(0, typeof(PoolMarker))]
    [InlineData(7, typeof(PoolMarker))]
    public void A_resource_id_names_the_pool(int poolType, Type marker)
    {
        record.poolType = poolType;
        record.maxPoolSize = 2;
        var place = new Vector3(1, 2, 3);
        var shell = ResourcesUtil.SpawnFromResId("shell", null, place, new Vector3(0, 90, 0), Vector3.One * 2)!;
        Assert.IsType(marker, shell.Get<IPoolMarker>());
        Assert.Equal((place, 90f, new Vector3(2, 2, 2), true), (shell.Transform.Position, MathF.Round(shell.Transform.Euler.Y), shell.Transform.LocalScale, shell.ActiveInHierarchy));

        ResourcesUtil.DespawnFromResId("shell", shell, false, true);
        GameLoop.Step();
        Assert.Equal(poolType is >= 1 and <= 4, ReferenceEquals(shell, ResourcesUtil.SpawnFromResId("shell", null)));
    }

    [Fact]
    public void What_scripts_load_stays_until_they_let_it_go()
    {
        ResourcesMgr.Instance.AddAsset("assets/badge.png", new Texture2D(1, 1));
        ResourcesMgr.Instance.AddAsset("assets/rock.material", new Material(Shader.Find("Lit")));
        EngineObject?[] loaded = [ResourcesUtil.LoadGameObj(Path), ResourcesUtil.LoadSprite("Assets/Badge.png"), ResourcesUtil.LoadMaterial("assets/rock.material")];
        Assert.Equal([Path, "assets/badge.png", "assets/rock.material"], LeftAfterAWhile());
        foreach (var asset in loaded) ResourcesUtil.UnloadObject(asset);
        Assert.Empty(LeftAfterAWhile());

        static IEnumerable<string> LeftAfterAWhile()
        {
            GameLoop.Step(20f);
            ResourcesMgr.Instance.Update();
            return ResourcesMgr.Instance.LoadedAssets.Keys;
        }
    }

    [Fact]
    public void The_limit_of_its_category_holds_however_an_effect_is_spawned()
    {
        SetBudget(refuses: true, least: 0.01f, most: 0.01f);
        (record.poolType, record.resLifeTime, record.category) = (3, 1f, 1);
        Assert.NotNull(ResourcesUtil.SpawnFromResId("shell", null));
        for (var i = 0; i < 2; i++) Assert.NotNull(ResourcesUtil.SpawnFromResId("shell", null, default, Vector3.Zero, Vector3.One));
        Assert.Null(ResourcesUtil.SpawnFromResId("shell", null));
        Assert.Null(ResourcesUtil.SpawnFromResId("shell", null, default, Vector3.Zero, Vector3.One));
    }

    [Fact]
    public void What_cannot_be_spawned_gives_none()
    {
        Assert.Null(ResourcesUtil.SpawnFromResId("", null));
        Assert.Null(ResourcesUtil.SpawnFromResId("unknown", null));
        Assert.Null(ResourcesUtil.SpawnGameObj("assets/unknown.prefab", null));
    }

    [Fact]
    public void An_instance_with_a_life_time_goes_when_that_is_over()
    {
        (record.poolType, record.resLifeTime) = (3, 2f);
        var shell = ResourcesUtil.SpawnFromResId("shell", null)!;
        ResourcesUtil.DespawnGameObj(shell, false, true);
        GameLoop.Step(1f);
        Assert.True(shell.ActiveSelf);
        GameLoop.Step(1.1f);
        Assert.False(shell.ActiveSelf);
    }

    [Fact]
    public void An_object_from_no_pool_is_destroyed()
    {
        var stranger = new GameObject("stranger");
        ResourcesUtil.DespawnGameObj(stranger, false, true);
        GameLoop.Step();
        Assert.True(stranger == null);
    }

    [Fact]
    public void A_timed_child_comes_and_goes_with_its_parent()
    {
        var parent = new GameObject("parent");
        var child = parent.Add<PrefabChild>(child => (child.assetPath, child.delayActive, child.duration) = (Path, 1f, 3f));
        GameLoop.Step(0.5f);
        Assert.Equal(0, parent.Transform.ChildCount);
        GameLoop.Step(0.6f);
        var shown = parent.Transform.Child(0).Object;
        Assert.True(shown.ActiveSelf);
        child.Enabled = false;
        Assert.False(shown.ActiveSelf);
        child.Enabled = true;
        GameLoop.Step(1.1f);
        Assert.Equal((true, 1), (shown.ActiveSelf, parent.Transform.ChildCount));
        GameLoop.Step(3.1f);
        Assert.False(shown.ActiveSelf);
        EngineObject.DestroyNow(parent);
        Assert.Equal(0, Holds(template));
    }
}
