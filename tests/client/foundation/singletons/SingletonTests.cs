using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class SingletonTests : RunTest
{
    sealed class Service : SingletonT<Service>
    {
        public readonly List<string> Calls = [];
        public override void OnCreate() => Calls.Add(Instance == this ? "create" : "create before it is known");
        public override void OnDestroy() => Calls.Add("destroy");
        public override void Dispose() => Calls.Add("dispose");
    }

    sealed class Manager : MonoSingletonT<Manager>
    {
        public int Created;
        public override void OnCreate() => Created++;
    }

    sealed class Placed : MonoSingletonT<Placed>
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
    public void A_service_is_made_once_and_again_after_its_end()
    {
        var first = Service.Instance;
        Assert.Same(first, Service.Instance);
        Service.Destroy();
        Assert.Equal(["create", "destroy", "dispose"], first.Calls);
        Assert.NotSame(first, Service.Instance);
        Service.Destroy();
    }

    [Fact]
    public void A_component_is_made_on_an_object_that_survives_and_never_again_after_its_end()
    {
        var manager = Manager.Instance!;
        Assert.Same(manager, Manager.Instance);
        Assert.Equal(("[Manager-ST]", 1, true), (manager.Name, manager.Created, manager.Object.SurvivesLoads));

        Manager.Destroy();
        GameLoop.Step();
        Assert.Null(Manager.Instance);
        Assert.Null(Scenes.FindObject("[Manager-ST]"));
        Assert.False(Placed.applicationQuit);
    }

    [Fact]
    public void One_may_end_and_the_next_begin_within_a_frame()
    {
        var first = Manager.Instance!;
        Manager.Destroy();
        Assert.Null(Manager.Instance);
        Manager.Create();
        GameLoop.Step();
        Assert.Equal((false, true, 1), (first.IsAlive(), Manager.Instance.IsAlive(), Manager.Instance!.Created));
    }

    [Fact]
    public void Another_component_in_the_scene_takes_the_place_of_one_that_ended()
    {
        GameObject first = new("first", typeof(Placed)), second = new("second", typeof(Placed));
        Assert.Same(first, Placed.Instance!.Object);
        EngineObject.DestroyNow(first);
        Assert.Same(second, Placed.Instance!.Object);
        EngineObject.DestroyNow(second);
        Assert.Null(Placed.Instance);
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void A_component_in_the_scene_is_taken_as_it_is(bool isChild, bool survives)
    {
        GameObject holder = new("holder", typeof(Placed));
        if (isChild) holder.Transform.SetParent(new GameObject("parent").Transform);
        var placed = Placed.Instance!;
        Assert.Equal((holder, 0, survives), (placed.Object, placed.Created, holder.SurvivesLoads));
    }

    [Fact]
    public void A_component_that_went_with_its_scene_is_found_again_in_the_next()
    {
        var world = GameObject.Template("world");
        var fog = GameObject.Template("fog");
        fog.Add<Placed>();
        fog.Transform.SetParent(world.Transform);
        scene = new SceneAsset { Roots = { world } };

        Load();
        var first = Placed.Instance;
        Load();
        Assert.False(first.IsAlive());
        Assert.NotNull(Placed.Instance);
        Assert.NotSame(first, Placed.Instance);
    }

    [Fact]
    public void The_twin_of_a_survivor_goes()
    {
        var root = GameObject.Template("fog");
        root.Add<Placed>();
        scene = new SceneAsset { Roots = { root } };

        Load();
        var survivor = Placed.Instance;
        Load();
        Assert.Same(survivor, Placed.Instance);
        Assert.Single(Scenes.FindAll<Placed>());
    }

    static void Load()
    {
        Scenes.Load("map");
        GameLoop.Step();
        GameLoop.Step();
    }
}
