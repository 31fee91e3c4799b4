using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class SingletonTests : RunTest
{
    sealed class Service : SingletonT<Service>
    {
        public readonly List<string> Calls = [];
        public override void OnCreate() => Calls.Add(Instance == this ? "create" : "created before Instance was set");
        public override void OnDestroy() => Calls.Add("destroy");
        public override void Dispose() => Calls.Add("dispose");
    }

    sealed class Manager : MonoSingletonT<Manager>
    {
        public int Created;
        public override void OnCreate() => Created++;
    }

    /// <summary>A component that the tests place in scenes.</summary>
    sealed class SceneComponent : MonoSingletonT<SceneComponent>
    {
        public int Created;
        public override void OnCreate() => Created++;
    }

    SceneAsset? scene;

    public SingletonTests() => Scenes.Sources.Add(FindScene);

    SceneAsset? FindScene(string name) => name == "map" ? scene : null;

    public override void Dispose()
    {
        Scenes.Sources.Remove(FindScene);
        base.Dispose();
    }

    [Fact]
    public void A_service_is_created_once_and_again_after_it_was_destroyed()
    {
        var first = Service.Instance;
        Assert.Same(first, Service.Instance);
        Service.Destroy();
        Assert.Equal(["create", "destroy", "dispose"], first.Calls);
        Assert.NotSame(first, Service.Instance);
        Service.Destroy();      // Leave no service behind.
    }

    [Fact]
    public void A_component_is_created_on_first_use_but_not_again_after_it_was_destroyed()
    {
        var manager = Manager.Instance!;
        Assert.Same(manager, Manager.Instance);
        // The object of the component is named after its class. OnCreate was called once, and the object is kept when another scene is
        // loaded.
        Assert.Equal(("[Manager-ST]", 1, true), (manager.Name, manager.Created, manager.Object.SurvivesLoads));

        Manager.Destroy();
        GameLoop.Step();
        Assert.Null(Manager.Instance);
        Assert.Null(Scenes.FindObject("[Manager-ST]"));
        // The flag applicationQuit has kept Manager from creating a new component. Each class has a flag of its own, so components of other
        // classes can still be created.
        Assert.False(SceneComponent.applicationQuit);
    }

    [Fact]
    public void A_new_component_can_be_created_in_the_frame_that_destroys_the_old_one()
    {
        var first = Manager.Instance!;
        Manager.Destroy();
        Assert.Null(Manager.Instance);
        Manager.Create();
        // The old component exists until the end of this frame.
        GameLoop.Step();
        // Each component counts the calls of its own OnCreate() in Created.
        Assert.Equal((false, true, 1), (first.IsAlive(), Manager.Instance.IsAlive(), Manager.Instance!.Created));
    }

    [Fact]
    public void Another_component_in_the_scene_replaces_a_destroyed_one()
    {
        GameObject first = new("first", typeof(SceneComponent)), second = new("second", typeof(SceneComponent));
        Assert.Same(first, SceneComponent.Instance!.Object);
        EngineObject.DestroyNow(first);
        Assert.Same(second, SceneComponent.Instance!.Object);
        EngineObject.DestroyNow(second);
        Assert.Null(SceneComponent.Instance);
    }

    /// <summary>Only objects without a parent are kept when scenes are loaded.</summary>
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void A_component_in_the_scene_is_used_without_calling_OnCreate(bool isChild, bool survives)
    {
        GameObject holder = new("holder", typeof(SceneComponent));
        if (isChild) holder.Transform.SetParent(new GameObject("parent").Transform);
        var component = SceneComponent.Instance!;
        Assert.Equal((holder, 0, survives), (component.Object, component.Created, holder.SurvivesLoads));
    }

    [Fact]
    public void A_component_that_was_unloaded_with_its_scene_is_found_in_the_next_scene()
    {
        // Only objects without a parent are kept when scenes are loaded, so this component is unloaded with its scene.
        var world = GameObject.Template("world");
        var fog = GameObject.Template("fog");
        fog.Add<SceneComponent>();
        fog.Transform.SetParent(world.Transform);
        scene = new SceneAsset { Roots = { world } };

        Load();
        var first = SceneComponent.Instance;
        Load();
        Assert.False(first.IsAlive());
        Assert.NotNull(SceneComponent.Instance);
        Assert.NotSame(first, SceneComponent.Instance);
    }

    [Fact]
    public void A_copy_from_a_scene_that_is_loaded_again_is_destroyed()
    {
        var root = GameObject.Template("fog");
        root.Add<SceneComponent>();
        scene = new SceneAsset { Roots = { root } };

        // The first component is kept when the scene is loaded again. The scene then contains a second one, which has to be destroyed.
        Load();
        var firstComponent = SceneComponent.Instance;
        Load();
        Assert.Same(firstComponent, SceneComponent.Instance);
        Assert.Single(Scenes.FindAll<SceneComponent>());
    }

    /// <summary>Loads the test scene, and runs two frames so that the change is complete.</summary>
    static void Load()
    {
        Scenes.Load("map");
        GameLoop.Step();
        GameLoop.Step();
    }
}
