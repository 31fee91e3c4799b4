namespace Trelm.Engine.Tests;

public class LifecycleTests : RunTest
{
    /// <summary>The calls that the components below have recorded since the last check.</summary>
    static readonly List<string> trace = [];

    /// <summary>Records its callbacks, and can run an action in some of them.</summary>
    class Recorder : Component
    {
        public string Label = "thing";
        public bool DeactivateWhenEnabled;
        public Action? WhenCreated, WhenDisabled, WhenDestroyed;
        public Recorder? Friend;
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
            if (DeactivateWhenEnabled) Object.SetActive(false);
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

    /// <summary>Looks for another object of the scene in its first callback.</summary>
    class Finder : Component
    {
        protected internal override void OnCreated() => trace.Add($"found {Scenes.FindObject("ground")?.Name}");
    }

    /// <summary>Throws an exception in every frame.</summary>
    class Thrower : Component
    {
        protected internal override void OnFrame() => throw new InvalidOperationException("broken on purpose");
    }

    /// <summary>Records clicks, and destroys another component when it is clicked.</summary>
    class ClickTarget : Component, IPointerTarget
    {
        public Component? Victim;

        void OnClick()
        {
            trace.Add(Victim is null ? "clicked" : "destroys another");
            EngineObject.DestroyNow(Victim);
        }

        void IPointerTarget.OnPointer(PointerMoment moment, in PointerEvent data) => OnClick();
    }

    public LifecycleTests() => trace.Clear();

    [Fact]
    public void Callbacks_of_a_component_are_called_in_order()
    {
        var thing = new GameObject("thing");
        var recorder = thing.Add<Recorder>();
        Expect("thing created", "thing enabled");
        GameLoop.Step();
        Expect("thing started", "thing frame");
        recorder.Enabled = false;
        recorder.Enabled = true;
        GameLoop.Step();
        Expect("thing disabled", "thing enabled", "thing frame");

        // The object is destroyed at the end of the frame, after its last callbacks.
        EngineObject.Destroy(thing);
        Assert.True(recorder != null);
        GameLoop.Step();
        Expect("thing frame", "thing disabled", "thing destroyed");

        // A destroyed object equals null, but keeps its hash code.
        Assert.True(recorder == null && thing == null && !recorder.IsAlive());
        Assert.Equal(recorder!.Id, recorder.GetHashCode());
    }

    [Fact]
    public void Component_that_was_never_active_gets_no_callback()
    {
        var thing = new GameObject("thing");
        thing.SetActive(false);
        thing.Add<Recorder>();
        EngineObject.DestroyNow(thing);
        Expect();
    }

    [Fact]
    public void Children_stay_inactive_when_their_parent_deactivates_itself_in_OnEnabled()
    {
        var parent = new GameObject("parent");
        parent.SetActive(false);
        parent.Add<Recorder>(added =>
        {
            added.Label = "parent";
            added.DeactivateWhenEnabled = true;
        });
        var child = new GameObject("child");
        child.Transform.SetParent(parent.Transform);
        child.Add<Recorder>(added => added.Label = "child");
        parent.SetActive(true);
        Expect("parent created", "parent enabled", "parent disabled");
        parent.Get<Recorder>()!.DeactivateWhenEnabled = false;
        parent.SetActive(true);
        Expect("parent enabled", "child created", "child enabled");
    }

    [Fact]
    public void Component_is_set_up_before_OnCreated()
    {
        new GameObject("thing").Add<Recorder>(added => (added.Enabled, added.Label) = (false, "late"));
        Expect("late created");
    }

    [Fact]
    public void Callback_may_move_its_object_or_destroy_its_component()
    {
        var parent = new GameObject("parent");
        var pool = new GameObject("pool").Transform;
        var children = AddChildren(parent, "a", "b", "c");
        children[0].WhenDisabled = () => children[0].Transform.SetParent(pool);
        parent.SetActive(false);
        // The new parent of this child is active, so the child is enabled again.
        Expect("a disabled", "a enabled", "b disabled", "c disabled");

        var first = parent.Add<Recorder>(added => added.Label = "first");
        first.WhenCreated = () => EngineObject.DestroyNow(first);
        parent.Add<Recorder>(added => added.Label = "second");
        parent.SetActive(true);
        Expect("first created", "first destroyed", "second created", "second enabled", "b enabled", "c enabled");
    }

    [Fact]
    public void A_callback_may_destroy_its_own_object_and_others()
    {
        var parent = new GameObject("parent");
        var children = AddChildren(parent, "a", "b", "c", "d");

        // While the children are deactivated one after the other, the third one destroys the first two.
        children[2].WhenDisabled = () =>
        {
            EngineObject.DestroyNow(children[0].Object);
            EngineObject.DestroyNow(children[1].Object);
        };
        parent.SetActive(false);
        Expect("a disabled", "b disabled", "c disabled", "a destroyed", "b destroyed", "d disabled");

        // The destruction of a child destroys the same child again, which has no effect.
        children[2].WhenDestroyed = () => EngineObject.DestroyNow(children[2].Object);
        EngineObject.DestroyNow(parent);
        Expect("c destroyed", "d destroyed");
    }

    [Fact]
    public void Object_that_changes_its_parent_while_it_is_destroyed_is_still_destroyed()
    {
        var parent = new GameObject("parent");
        var newParent = new GameObject("newParent");
        var children = AddChildren(parent, "a", "b");
        children[0].WhenDisabled = () => children[0].Transform.SetParent(null);
        EngineObject.DestroyNow(children[0].Object);
        children[1].WhenDestroyed = () => children[1].Transform.SetParent(newParent.Transform);
        EngineObject.DestroyNow(parent);
        // Only the new parent is left, and it has no children.
        Assert.Equal([newParent], Scenes.Active.Roots);
        Assert.Empty(newParent.Transform.Children);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Click_reaches_all_components_except_those_that_it_destroys(bool byPointer)
    {
        var target = new GameObject("button");
        var first = target.Add<ClickTarget>();
        // The second component destroys the first one, which has been clicked before. The third one destroys the fourth one, which has not.
        var second = target.Add<ClickTarget>();
        second.Victim = first;
        target.Add<ClickTarget>().Victim = target.Add<ClickTarget>();
        target.Add<ClickTarget>();

        if (byPointer) IPointerTarget.Notify(target, PointerMoment.Click, default);
        else MethodCalls.Notify(target, "OnClick");
        Expect("clicked", "destroys another", "destroys another", "clicked");
    }

    [Fact]
    public void Exception_in_one_component_does_not_stop_the_others()
    {
        var errors = 0;
        void Count(string text, string _, LogKind kind) => errors += kind == LogKind.Exception ? 1 : 0;
        Log.Entry += Count;
        var thing = new GameObject("thing");
        thing.Add<Thrower>();
        thing.Add<Recorder>();
        trace.Clear();
        GameLoop.Step();
        Log.Entry -= Count;
        Expect("thing started", "thing frame");
        Assert.Equal(1, errors);
    }

    [Fact]
    public void Objects_are_destroyed_even_if_an_earlier_destruction_fails()
    {
        GameObject first = new("first"), second = new("second");
        // Destroying a transform alone throws an exception.
        EngineObject.Destroy(first.Transform);
        EngineObject.Destroy(second);
        GameLoop.Step();
        Assert.True(first != null && first.Transform != null && second == null);
    }

    [Fact]
    public void Copy_refers_to_its_own_objects_and_runs_no_callback_while_inactive()
    {
        var template = GameObject.Template("tank");
        var gun = GameObject.Template("gun");
        gun.Transform.SetParent(template.Transform, keepWorld: false);
        gun.Transform.LocalPosition = Vector3.UnitY;
        var recorder = template.Add<Recorder>();
        recorder.Friend = gun.Add<Recorder>();
        recorder.Others.Add(gun);
        recorder.Load = (gun, 3);
        template.SetActive(false);

        var copy = GameObject.Copy(template);
        Expect();
        copy.Transform.Position = new(5f, 0f, 0f);
        copy.SetActive(true);
        // Both the tank and its gun have a component that records its callbacks.
        Expect("thing created", "thing enabled", "thing created", "thing enabled");

        var copiedRecorder = copy.Get<Recorder>()!;
        var copiedGun = copy.Transform.Find("gun")!.Object;
        Assert.Equal("tank(Clone)", copy.Name);
        Assert.Same(copiedGun.Get<Recorder>(), copiedRecorder.Friend);
        Assert.Same(copiedGun, Assert.Single(copiedRecorder.Others));
        Assert.Same(copiedGun, copiedRecorder.Load.Object);
        Assert.Equal(3, copiedRecorder.Load.Weight);
        Assert.Equal(new(5f, 1f, 0f), copiedGun.Transform.Position);
        // The template itself has not changed.
        Assert.Same(gun, Assert.Single(recorder.Others));
    }

    [Fact]
    public void Loading_a_scene_destroys_all_objects_that_do_not_survive_loads()
    {
        var asset = new SceneAsset { Name = "battle" };
        asset.Roots.Add(GameObject.Template("first"));
        asset.Roots.Add(GameObject.Template("ground"));
        asset.Roots[0].Add<Finder>();
        Scenes.Sources.Add(name => name == "battle" ? asset : null);
        var old = new GameObject("old");
        var main = new GameObject("main") { SurvivesLoads = true };
        var pooled = new GameObject("pooled");
        // When the old object is disabled, it moves "pooled" below "main", which survives the load. So "pooled" survives, too.
        old.Add<Recorder>().WhenDisabled = () => pooled.Transform.SetParent(main.Transform);

        // The scene is loaded at the end of the frame.
        var load = Scenes.Load("battle");
        Assert.True(old.IsAlive());
        GameLoop.Step();
        Scenes.Sources.RemoveAt(Scenes.Sources.Count - 1);
        Assert.True(load.IsDone && old == null && main != null && pooled != null);
        Assert.Equal(["main", "first", "ground"], Scenes.Active.Roots.Select(root => root.Name));
        // All objects of the scene existed before the first callback, so the first object has found the second one.
        Assert.Contains("found ground", trace);
    }

    [Fact]
    public void Changing_the_parent_keeps_the_world_values_or_the_local_values()
    {
        var parent = new GameObject("parent").Transform;
        parent.Position = new(10f, 0f, 0f);
        parent.Rotation = Rotation.Euler(0f, 90f, 0f);
        parent.LocalScale = new(2f, 2f, 2f);
        var child = new GameObject("child").Transform;
        child.Position = new(12f, 0f, 4f);
        // The child is 2 units to the right of its parent and 4 units ahead. But the parent is turned to the right. So for the parent, the
        // child is 2 units in front and 4 units to the left. The local position is half of this, because the parent has a scale of 2.
        child.SetParent(parent);
        Assert.True(Vector3.Distance(new(12f, 0f, 4f), child.Position) < 0.0001f);
        Assert.True(Vector3.Distance(new(-2f, 0f, 1f), child.LocalPosition) < 0.0001f, child.LocalPosition.ToString());
        child.SetParent(null, keepWorld: false);
        Assert.True(Vector3.Distance(new(-2f, 0f, 1f), child.Position) < 0.0001f);
        child.LocalScale = new(-1f, 1f, 1f);
        child.SetParent(parent);
        Assert.True(Vector3.Distance(new(-0.5f, 0.5f, 0.5f), child.LocalScale) < 0.0001f, "stays mirrored");
    }

    /// <summary>Adds a child with a recorder for each label, and clears the trace.</summary>
    static List<Recorder> AddChildren(GameObject parent, params string[] labels)
    {
        var children = labels.Select(label => new GameObject(label).Add<Recorder>(added => added.Label = label)).ToList();
        foreach (var child in children) child.Transform.SetParent(parent.Transform);
        trace.Clear();
        return children;
    }

    /// <summary>Checks what was recorded since the last check, in this order.</summary>
    static void Expect(params string[] expected)
    {
        Assert.Equal(expected, trace);
        trace.Clear();
    }
}
