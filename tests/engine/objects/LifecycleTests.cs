namespace Trelm.Engine.Tests;

public class LifecycleTests : RunTest
{
    static readonly List<string> trace = [];

    class Witness : Component
    {
        public string Label = "w";
        public bool SwitchOffWhenEnabled;
        public Action? WhenCreated, WhenDisabled, WhenDestroyed;
        public Witness? Friend;
        public List<GameObject> Others = [];
        public (GameObject? Object, int Weight) Load;

        protected internal override void OnCreated()
        {
            trace.Add(Label + " created");
            WhenCreated?.Invoke();
        }

        protected internal override void OnEnabled()
        {
            trace.Add(Label + " enabled");
            if (SwitchOffWhenEnabled) Object.SetActive(false);
        }
        protected internal override void OnStarted() => trace.Add(Label + " started");
        protected internal override void OnFrame() => trace.Add(Label + " frame");
        protected internal override void OnDisabled()
        {
            trace.Add(Label + " disabled");
            WhenDisabled?.Invoke();
        }

        protected internal override void OnDestroyed()
        {
            trace.Add(Label + " destroyed");
            WhenDestroyed?.Invoke();
        }
    }

    class Finder : Component
    {
        protected internal override void OnCreated() => trace.Add($"found {Scenes.FindObject("ground")?.Name}");
    }

    class Thrower : Component
    {
        protected internal override void OnFrame() => throw new InvalidOperationException("broken on purpose");
    }

    class Clicked : Component, IPointerTarget
    {
        public Component? Ends;

        void OnClick()
        {
            trace.Add(Ends is null ? "clicked" : "ends another");
            EngineObject.DestroyNow(Ends);
        }

        void IPointerTarget.OnPointer(PointerMoment moment, in PointerEvent data) => OnClick();
    }

    public LifecycleTests()
    {
        trace.Clear();
    }

    [Fact]
    public void Callbacks_come_once_and_in_order()
    {
        var thing = new GameObject("thing");
        var witness = thing.Add<Witness>();
        Expect("w created", "w enabled");
        GameLoop.Step();
        Expect("w started", "w frame");
        witness.Enabled = false;
        witness.Enabled = true;
        GameLoop.Step();
        Expect("w disabled", "w enabled", "w frame");
        EngineObject.Destroy(thing);
        Assert.True(witness != null);
        GameLoop.Step();
        Expect("w frame", "w disabled", "w destroyed");
        Assert.True(witness == null && thing == null && !witness.IsAlive());
        Assert.Equal(witness!.Id, witness.GetHashCode());
    }

    [Fact]
    public void A_component_that_was_never_active_hears_nothing()
    {
        var thing = new GameObject("thing");
        thing.SetActive(false);
        thing.Add<Witness>();
        EngineObject.DestroyNow(thing);
        Expect();
    }

    [Fact]
    public void An_object_that_switches_itself_off_keeps_its_children_off()
    {
        var parent = new GameObject("parent");
        parent.SetActive(false);
        parent.Add<Witness>().SwitchOffWhenEnabled = true;
        var child = new GameObject("child");
        child.Transform.SetParent(parent.Transform);
        child.Add<Witness>(w => w.Label = "child");
        parent.SetActive(true);
        Expect("w created", "w enabled", "w disabled");
        parent.Get<Witness>()!.SwitchOffWhenEnabled = false;
        parent.SetActive(true);
        Expect("w enabled", "child created", "child enabled");
    }

    [Fact]
    public void A_component_is_set_up_before_it_is_created()
    {
        new GameObject("thing").Add<Witness>(w => (w.Enabled, w.Label) = (false, "late"));
        Expect("late created");
    }

    [Fact]
    public void A_callback_may_change_the_objects_around_it()
    {
        var parent = new GameObject("parent");
        var pool = new GameObject("pool").Transform;
        var children = Family(parent, "a", "b", "c");
        children[0].WhenDisabled = () => children[0].Transform.SetParent(pool);
        parent.SetActive(false);
        Expect("a disabled", "a enabled", "b disabled", "c disabled");

        var first = parent.Add<Witness>(w => w.Label = "first");
        first.WhenCreated = () => EngineObject.DestroyNow(first);
        parent.Add<Witness>(w => w.Label = "second");
        parent.SetActive(true);
        Expect("first created", "first destroyed", "second created", "second enabled", "b enabled", "c enabled");
    }

    [Fact]
    public void A_callback_may_destroy_its_own_object_and_others()
    {
        var parent = new GameObject("parent");
        var children = Family(parent, "a", "b", "c", "d");
        children[2].WhenDisabled = () =>
        {
            EngineObject.DestroyNow(children[0].Object);
            EngineObject.DestroyNow(children[1].Object);
        };
        parent.SetActive(false);
        Expect("a disabled", "b disabled", "c disabled", "a destroyed", "b destroyed", "d disabled");

        children[2].WhenDestroyed = () => EngineObject.DestroyNow(children[2].Object);
        EngineObject.DestroyNow(parent);
        Expect("c destroyed", "d destroyed");
    }

    [Fact]
    public void What_moves_itself_away_while_it_is_destroyed_is_gone_all_the_same()
    {
        var parent = new GameObject("parent");
        var shelf = new GameObject("shelf");
        var children = Family(parent, "a", "b");
        children[0].WhenDisabled = () => children[0].Transform.SetParent(null);
        EngineObject.DestroyNow(children[0].Object);
        children[1].WhenDestroyed = () => children[1].Transform.SetParent(shelf.Transform);
        EngineObject.DestroyNow(parent);
        Assert.Equal([shelf], Scenes.Active.Roots);
        Assert.Empty(shelf.Transform.Children);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_click_reaches_all_components_but_those_that_it_ends(bool byPointer)
    {
        var target = new GameObject("button");
        var first = target.Add<Clicked>();
        var second = target.Add<Clicked>();
        second.Ends = first;
        target.Add<Clicked>().Ends = target.Add<Clicked>();
        target.Add<Clicked>();
        if (byPointer) IPointerTarget.Tell(target, PointerMoment.Click, default);
        else MethodCalls.Notify(target, "OnClick");
        Expect("clicked", "ends another", "ends another", "clicked");
    }

    [Fact]
    public void One_broken_component_does_not_stop_the_others()
    {
        var errors = 0;
        void Count(string text, string _, LogKind kind) => errors += kind == LogKind.Exception ? 1 : 0;
        Log.Entry += Count;
        var thing = new GameObject("thing");
        thing.Add<Thrower>();
        thing.Add<Witness>();
        trace.Clear();
        GameLoop.Step();
        Log.Entry -= Count;
        Expect("w started", "w frame");
        Assert.Equal(1, errors);
    }

    [Fact]
    public void What_cannot_be_destroyed_does_not_save_the_others()
    {
        GameObject first = new("first"), second = new("second");
        EngineObject.Destroy(first.Transform);
        EngineObject.Destroy(second);
        GameLoop.Step();
        Assert.True(first != null && first.Transform != null && second == null);
    }

    [Fact]
    public void A_copy_is_deep_and_silent_until_its_template_is_active()
    {
        var template = GameObject.Template("tank");
        var gun = GameObject.Template("gun");
        gun.Transform.SetParent(template.Transform, keepWorld: false);
        gun.Transform.LocalPosition = Vector3.UnitY;
        var witness = template.Add<Witness>();
        witness.Friend = gun.Add<Witness>();
        witness.Others.Add(gun);
        witness.Load = (gun, 3);
        template.SetActive(false);

        var copy = GameObject.Copy(template);
        Expect();
        copy.Transform.Position = new(5f, 0f, 0f);
        copy.SetActive(true);
        Expect("w created", "w enabled", "w created", "w enabled");

        var twin = copy.Get<Witness>()!;
        var copiedGun = copy.Transform.Find("gun")!.Object;
        Assert.Equal("tank(Clone)", copy.Name);
        Assert.Same(copiedGun.Get<Witness>(), twin.Friend);
        Assert.Same(copiedGun, Assert.Single(twin.Others));
        Assert.Same(copiedGun, twin.Load.Object);
        Assert.Equal(3, twin.Load.Weight);
        Assert.Equal(new(5f, 1f, 0f), copiedGun.Transform.Position);
        Assert.Same(gun, Assert.Single(witness.Others));
    }

    [Fact]
    public void A_scene_load_keeps_only_the_survivors()
    {
        var asset = new SceneAsset { Name = "battle" };
        asset.Roots.Add(GameObject.Template("first"));
        asset.Roots.Add(GameObject.Template("ground"));
        asset.Roots[0].Add<Finder>();
        Scenes.Sources.Add(name => name == "battle" ? asset : null);
        var old = new GameObject("old");
        var main = new GameObject("main") { SurvivesLoads = true };
        var pooled = new GameObject("pooled");
        old.Add<Witness>().WhenDisabled = () => pooled.Transform.SetParent(main.Transform);
        var load = Scenes.Load("battle");
        Assert.True(old.IsAlive());
        GameLoop.Step();
        Scenes.Sources.RemoveAt(Scenes.Sources.Count - 1);
        Assert.True(load.IsDone && old == null && main != null && pooled != null);
        Assert.Equal(["main", "first", "ground"], Scenes.Active.Roots.Select(root => root.Name));
        Assert.Contains("found ground", trace);
    }

    [Fact]
    public void Moving_keeps_the_place_in_the_world_or_the_local_values()
    {
        var parent = new GameObject("parent").Transform;
        parent.Position = new(10f, 0f, 0f);
        parent.Rotation = Rotation.Euler(0f, 90f, 0f);
        parent.LocalScale = new(2f, 2f, 2f);
        var child = new GameObject("child").Transform;
        child.Position = new(12f, 0f, 4f);
        child.SetParent(parent);
        Assert.True(Vector3.Distance(new(12f, 0f, 4f), child.Position) < 0.0001f);
        Assert.True(Vector3.Distance(new(-2f, 0f, 1f), child.LocalPosition) < 0.0001f, child.LocalPosition.ToString());
        child.SetParent(null, keepWorld: false);
        Assert.True(Vector3.Distance(new(-2f, 0f, 1f), child.Position) < 0.0001f);
        child.LocalScale = new(-1f, 1f, 1f);
        child.SetParent(parent);
        Assert.True(Vector3.Distance(new(-0.5f, 0.5f, 0.5f), child.LocalScale) < 0.0001f, "stays mirrored");
    }

    static List<Witness> Family(GameObject parent, params string[] labels)
    {
        var children = labels.Select(label => new GameObject(label).Add<Witness>(w => w.Label = label)).ToList();
        foreach (var child in children) child.Transform.SetParent(parent.Transform);
        trace.Clear();
        return children;
    }

    static void Expect(params string[] expected)
    {
        Assert.Equal(expected, trace);
        trace.Clear();
    }
}
