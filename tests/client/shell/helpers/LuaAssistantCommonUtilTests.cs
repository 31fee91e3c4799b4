using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the functions of the client that scripts call.</summary>
public sealed class LuaAssistantCommonUtilTests : ScriptedTest
{
    /// <summary>The days of the week count from 0 for Sunday to 6 for Saturday.</summary>
    [Theory]
    [InlineData(0, "01/01 00:00", 4)]       // The timestamps begin in 1970, with a Thursday.
    [InlineData(1.7e12, "11/14 22:13", 2)]
    [InlineData(59999.6, "01/01 00:01", 4)] // Rounded to the nearest millisecond.
    public void Server_times_are_shown_in_UTC(double milliseconds, string shown, int dayOfWeek)
    {
        Assert.Equal(shown, LuaAssistantCommonUtil.GetUTCTime(milliseconds));
        Assert.Equal(dayOfWeek, LuaAssistantCommonUtil.GetDayOfWeek(milliseconds));
    }

    /// <summary>The game's time zone is 8 hours ahead of UTC, so its midnight is at 16:00 UTC. The times are seconds since 1970.</summary>
    [Theory]
    [InlineData(16 * 3600, 16 * 3600 - 1, 1)]
    [InlineData(0, 24 * 3600, -1)]
    [InlineData(1_700_064_000, 1_700_063_999, 1)] // Also 16:00 UTC. A float could not represent such a number exactly.
    public void Game_days_begin_at_midnight_in_the_time_zone_of_the_game(double first, double second, int days) =>
        Assert.Equal(days, LuaAssistantCommonUtil.GetDaysOffset(first, second));

    [Fact]
    public void Scripts_read_a_local_date_as_a_table()
    {
        // The second argument of GetDateTime() is a number of days that is added to the time.
        var local = DateTimeOffset.FromUnixTimeSeconds(1_720_000_000).LocalDateTime.AddDays(2);
        Run("date = LuaAssistantCommonUtil.GetDateTime(1720000000, 2)");
        Assert.Equal([local.Year, local.Month, local.Day, local.Hour], Run<int[]>("return { date.Year, date.Month, date.Day, date.Hour }"));
    }

    [Theory]
    [InlineData("good \U0001F44D\U0001F3FD!", "good *!")]
    [InlineData("\U0001F469\u200D\U0001F680\U0001F1EB\U0001F1F7", "**")]                       // An astronaut and a flag.
    // A family, the key 5, and a heart.
    [InlineData("\U0001F468\u200D\U0001F469\u200D\U0001F467\u200D\U0001F466 5\uFE0F\u20E3 \u2764", "* * *")]
    [InlineData("plain 5 # text 中文", "plain 5 # text 中文")]
    [InlineData(null, "")]
    public void Emoji_of_several_characters_is_replaced_once(string? text, string shown) =>
        Assert.Equal(shown, LuaAssistantCommonUtil.IMEmojiReplaceStr(text, "*"));

    /// <summary>
    /// These areas are at least as long in x as in z. The height of the camera is then about 1.264 times the length in x, but at least 250.
    /// The camera stands beyond the centre of the area by 0.3 times this length. The result is zero if the camera would be higher than
    /// 3200.
    /// </summary>
    [Theory]
    [InlineData(0f, 100f, 0f, 100f, 50f + 30f, 250f, 50f)]
    [InlineData(0f, 1000f, 0f, 100f, 500f + 300f, 1263.98f, 50f)]
    [InlineData(0f, 4000f, 0f, 100f, 0f, 0f, 0f)]
    public void Camera_position_shows_the_given_part_of_the_ground(
        float minX, float maxX, float minZ, float maxZ, float x, float y, float z)
    {
        var camera = new GameObject("camera").Add<Camera>();
        var place = LuaAssistantCommonUtil.CalcCameraFocusBound(camera, [minX, maxX, minZ, maxZ]);
        Assert.True(Vector3.Distance(new(x, y, z), place) < 0.5f, place.ToString());
    }

    [Theory]
    [InlineData(
        "ResourcesUtil.UnloadObject(nil) ResourcesUtil.DespawnFromResId(nil, nil, false, true) "
        + "return ResourcesUtil.SpawnFromResId(nil, nil)", "nil")]
    [InlineData("return ResourcesUtil.LoadTexture(nil)", "nil")]
    [InlineData("return LuaAssistantCommonUtil.CheckNameString(nil)", "true")]
    [InlineData("label.text = nil return #label.text", "0")]
    public void Nil_counts_as_an_empty_text(string script, string result)
    {
        admin.luaMgr.luaState!.Globals.Set("label", new GameObject("label").Add<UILabel>());
        Assert.Equal(result, Run<string>($"return tostring((function() {script} end)())"));
    }

    [Fact]
    public void Scripts_read_the_live_registry_of_units()
    {
        var unit = new BaseUnit(BaseUnit.Army);
        admin.luaMgr.luaState!.Globals.Set("units", admin);
        Run("units = units.mapUnits");
        // Register a unit with the id 1 for the owner 7.
        admin.mapUnits[7] = new() { [1] = unit };
        Assert.Same(unit, Run<BaseUnit>("return units:Get(7):Get(1)"));
        // The only owner has the id 7. Nothing is registered for the id 8.
        Assert.Equal("1 7 nil", Run<string>("return units.Count .. ' ' .. units.Ids[1] .. ' ' .. tostring(units:Get(8))"));
        admin.OnChangeMap();
        Assert.Equal(0, Run<int>("return units.Count"));
    }

    [Fact]
    public void Screen_position_is_converted_to_a_point_on_the_ground()
    {
        // The camera looks straight down, so the middle of the screen shows the ground below the camera.
        var camera = new GameObject("camera").Add<Camera>();
        camera.Transform.SetPlace(new(10f, 100f, 20f), Rotation.Euler(90f, 0f, 0f));
        var middle = camera.Area.Center;
        // The line from the camera through this point is followed down to the ground. So any distance in front of the camera gives the same
        // result.
        const float anyDistance = 5f;
        LuaAssistantCommonUtil.CalcWorldPosXyzByScreenPosXyz(
            camera, middle.X, middle.Y, screenPosZ: anyDistance, out var x, out var y, out var z);
        Assert.True(Vector3.Distance(new(10f, 0f, 20f), new(x, y, z)) < 1e-3f);
    }

    [Fact]
    public void Scripts_are_told_the_position_of_a_loaded_map()
    {
        Run("LuaMainLoop = { OnMapLoaded = function(...) heard = table.concat({ ... }, ' ') end }");
        LuaAssistantCommonUtil.OnMapLoaded(id: 3, min: new(1, 2), max: new(4, 5), hexPos: new(0.5f, 7.5f));
        Assert.Equal("3 1 2 4 5 0.5 7.5", Run<string>("return heard"));
    }

    [Theory]
    [InlineData("UI", true, false)]
    [InlineData("3DUI", false, true)]
    [InlineData("Terrain", false, false)]
    public void Touch_on_the_user_interface_is_distinguished_from_one_on_the_map(string layer, bool isFlat, bool isInWorld)
    {
        GameLayers.Define();
        LayerDataMgr.Init();
        var camera = new GameObject("camera").Add<Camera>();
        // The same camera draws the flat user interface and the signs in the world.
        new GameObject("cameras").Add<MainCamMgr>(cameras => cameras.uiCam2D = cameras.mainCam = camera);
        // The object lies in front of the camera, in the middle of the picture. So a touch in the corner misses it.
        var touched = new GameObject("touched", typeof(BoxCollider)) { Layer = Layers.IndexOf(layer) };
        touched.Transform.Position = new(0f, 0f, 10f);
        Vector3 middle = new(camera.Area.Center, 0f), corner = new(1f, 1f, 0f);
        Assert.Equal((isFlat, isInWorld), (LuaAssistantCommonUtil.IsIn2DUIArea(middle), LuaAssistantCommonUtil.IsIn3DUIArea(middle)));
        Assert.Equal((isFlat || isInWorld, false), (LuaAssistantCommonUtil.IsInUIArea(middle), LuaAssistantCommonUtil.IsInUIArea(corner)));
    }

    [Fact]
    public void Scripts_move_objects_and_change_their_layer_and_size()
    {
        GameObject tank = new("tank"), turret = new("turret"), flag = new("flag", typeof(UIImage));
        turret.Transform.SetParent(tank.Transform);
        turret.SetActive(false);
        SetGlobals(("tank", tank), ("flag", flag), ("image", flag.Get<UIImage>()!), ("picture", new Texture2D(101, 50)));
        Run("""
            local common = LuaAssistantCommonUtil
            common.SetGameObjectLayer(tank, 3)
            common.TrySetGameObjectPosByXyz(tank, 1, 2, 3)
            common.SetPosFromSrcGameObjWithOffset(flag, tank, 0, 10, 0)
            common.TrySetGameObjectActiveState(tank, false)
            common.AdjustUIImageRangeByPicRange(image, picture, 0.5)
            """);
        // The new layer of the tank also applies to its turret, although the turret is inactive.
        Assert.Equal((3, false), (turret.Layer, tank.ActiveSelf));
        // The flag is 10 units above the tank.
        Assert.Equal(new(1f, 2f + 10f, 3f), flag.Transform.Position);
        // The image has half the size of the picture, which has 101 x 50 pixels.
        Assert.Equal((101 / 2, 50 / 2), (flag.Get<UIImage>()!.width, flag.Get<UIImage>()!.height));
    }

    [Fact]
    public void Scripts_arrange_and_animate_widgets()
    {
        GameObject window = new("window", typeof(WidgetPanel), typeof(GridLayout));
        GameObject first = new("first", typeof(Widget)), second = new("second", typeof(WidgetPanel));
        first.Transform.SetParent(window.Transform);
        second.Transform.SetParent(window.Transform);
        second.Get<WidgetPanel>()!.depth = 50;
        first.Get<Widget>()!.SetSize(30, 20);
        first.Add<MoveTween>(static move => move.to = new(5f, 0f, 0f));
        SetGlobals(("window", window), ("first", first), ("widget", first.Get<Widget>()!));
        Run("""
            local kivu = LuaAssistantKivuUtil
            kivu.AdjustUIPanelDepth(window, 40)
            kivu.SetSize(widget, 60, -1)
            kivu.GridReposition(window)
            kivu.DoTween(first, false)
            kivu.EnableDragScrollView(true, first)
            """);
        Assert.NotNull(first.Get<ScrollHandle>());
        // The depths of the panels are numbered again in steps of 5, from 40 on.
        Assert.Equal((40, 45), (window.Get<WidgetPanel>()!.depth, second.Get<WidgetPanel>()!.depth));
        // A negative height leaves the height as it was.
        Assert.Equal((60, 20), (first.Get<Widget>()!.width, first.Get<Widget>()!.height));
        // The second child is one cell of the grid to the right of the first one.
        Assert.Equal(window.Get<GridLayout>()!.cellWidth, second.Transform.LocalPosition.X);
        // Played backwards, the tween begins at its end.
        Assert.Equal(5f, first.Transform.LocalPosition.X);
    }

    [Fact]
    public void Scripts_receive_the_phases_of_the_first_touch()
    {
        Vector2 from = new(10f, 20f), to = new(30f, 20f);
        var phases = new List<(bool IsDown, bool IsUp, bool IsHeld, Vector3 Position)>();
        foreach (var inputEvent in (InputEvent[])[InputEvent.TouchDown(1, from), InputEvent.TouchMove(1, to), InputEvent.TouchUp(1, to)])
        {
            Input.Feed(inputEvent);
            GameLoop.Step();
            LuaAssistantCommonUtil.GetTouchInfo(out var isDown, out var isUp, out var isHeld, out var position);
            phases.Add((isDown, isUp, isHeld, position));
        }
        var (start, end) = (new Vector3(from, 0f), new Vector3(to, 0f));
        Assert.Equal((IsDown: true, IsUp: false, IsHeld: false, start), phases[0]);
        Assert.Equal((IsDown: false, IsUp: false, IsHeld: true, end), phases[1]);
        Assert.Equal((IsDown: false, IsUp: true, IsHeld: false, end), phases[2]);
    }

    [Fact]
    public void Character_keeps_its_mesh_loaded_until_it_is_destroyed()
    {
        const string path = "assets/cap.asset";
        var cap = new SpriteMesh();
        ResourcesMgr.Instance.AddAsset(path, cap);
        // The parts of a character, such as its hat, lie below an object with the name "Mesh".
        GameObject officer = new("officer"), meshRoot = new("Mesh"), hat = new("hat", typeof(SpriteMeshInstance));
        meshRoot.Transform.SetParent(officer.Transform);
        hat.Transform.SetParent(meshRoot.Transform);
        LuaAssistantCommonUtil.SetRepleaceObjMesh(officer, "hat", path);
        Assert.Same(cap, hat.Get<SpriteMeshInstance>()!.SpriteMesh);
        // One reference belongs to the test, the other one to the character.
        Assert.Equal(2, ResourcesMgr.Instance.GetAssetProxy(path)!.referCount);
        EngineObject.DestroyNow(officer);
        Assert.Equal(1, ResourcesMgr.Instance.GetAssetProxy(path)!.referCount);
    }

    [Fact]
    public void Console_runs_the_entered_script()
    {
        Run("DebugMgr = { Execute = function(text) heard = text end }");
        new GameObject("console").Add<ScriptConsole>(console => console.luaCommands = "return 7").ExecuteLuaCommands();
        Assert.Equal("return 7", Run<string>("return heard"));
    }

    [Fact]
    public void Parent_depth_is_that_of_the_nearest_panel_above()
    {
        GameObject panel = new("panel", typeof(WidgetPanel)), middle = new("middle"), leaf = new("leaf", typeof(WidgetPanel));
        panel.Get<WidgetPanel>()!.depth = 5;
        middle.Transform.SetParent(panel.Transform);
        leaf.Transform.SetParent(middle.Transform);
        Assert.Equal(5, LuaAssistantCommonUtil.GetParentPanelDepth(leaf));
        // The panel has no parent panel. The scripts recognise this by the number 15000.
        Assert.Equal(15000, LuaAssistantCommonUtil.GetParentPanelDepth(panel));
        // For a missing object, the result is -1.
        EngineObject.DestroyNow(leaf);
        Assert.Equal(-1, LuaAssistantCommonUtil.GetParentPanelDepth(leaf));
    }

    [Fact]
    public void Scripts_fill_meshes_from_tables()
    {
        Run("""
            mesh = LuaAssistantCommonUtil.CreateNewMesh()
            -- Any vector can be a vertex here.
            local vertex = LuaAssistantCommonUtil.GetTouchPos()
            LuaAssistantCommonUtil.SetMeshVertice(mesh, { vertex, vertex, vertex })
            LuaAssistantCommonUtil.SetMeshTriangle(mesh, { 0, 1, 2 })
            """);
        var mesh = Run<Mesh>("return mesh");
        Assert.Equal((3, true), (mesh.VertexCount, mesh.Dynamic));
        Assert.Equal([0, 1, 2], mesh.GetIndices());
        // Empty tables clear the mesh.
        Run("LuaAssistantCommonUtil.SetMeshTriangle(mesh, {}) LuaAssistantCommonUtil.SetMeshVertice(mesh, {})");
        Assert.Equal(0, mesh.VertexCount);
    }

    /// <summary>
    /// Calls the functions with which scripts change objects and widgets. They get nil, and then destroyed objects, which are not nil in
    /// Lua.
    /// </summary>
    [Fact]
    public void Missing_and_destroyed_objects_are_ignored()
    {
        var gone = new GameObject("gone", typeof(UILabel), typeof(UIEventListener), typeof(ValueSlider));
        SetGlobals(
            ("object", gone), ("label", gone.Get<UILabel>()!),
            ("listener", gone.Get<UIEventListener>()!), ("slider", gone.Get<ValueSlider>()!));
        EngineObject.DestroyNow(gone);
        Run("""
            local kivu, common = LuaAssistantKivuUtil, LuaAssistantCommonUtil
            local event, allEvents, keepsOthers = kivu.EnumUIEventType, -1, false
            local function callAll(object, label, listener, slider)
                kivu.AdjustUIPanelDepth(object, 1)
                kivu.SetSpriteType(nil, 1)
                kivu.UpdateAnchors(object, true)
                kivu.UpdateAnchors(label, true)
                kivu.GridReposition(object)
                kivu.EnableDragScrollView(true, object)
                kivu.SetSize(label, 1, 1)
                kivu.DoTween(object, true)
                kivu.StopTween(object)
                kivu.SetImageLabelAnchor(object, 1)
                kivu.EnableGridFadeInEffect(object, true)
                kivu.SetDefaultAnimationClip(nil, 'clip')
                kivu.BindUIEvent(listener, event.onClick, 1, keepsOthers)
                kivu.ClearUIEvent(listener, allEvents)
                kivu.BindUIEvent(slider, event.onDragFinished, 1, keepsOthers)
                kivu.ClearUIEvent(slider, allEvents)
                common.TrySetGameObjectActiveState(object, true)
                common.TryForceSetGameObjectActiveState(object, true)
                common.TrySetGameObjectPosByXyz(object, 1, 1, 1)
                common.SetPosFromSrcGameObjWithOffset(object, object, 1, 1, 1)
                common.LineRenderSetPositions(object, nil)
                common.SetMeshRenderPropertyBlock(nil, nil)
                common.SetTextMeshRenderQueue(nil, 1)
                common.PlayAnimation(nil, 'clip')
                common.PlayAnimationReverse(nil, nil)
                common.PlayAnimationFromBeginning(nil, nil)
                common.SetAnimationInLastSample(nil)
                common.DestroyInstancedCombatTroop(nil)
                common.SetAnimatedAlpha(object, 1)
                common.SetNumSpriteValue(nil, '1')
                common.SetBtnScaleCtrlState(nil, true, 1)
                common.SetLongPressEnable(object, true)
                common.AdjustUIImageRangeByPicRange(nil, nil, 1)
                common.SetLabelEffect(label, 1)
                common.SetRepleaceObjMesh(object, 'root', 'path')
                LuaAssistantGameObjUtil.SetGameObjFwd(object, common.GetTouchPos())
                assert(common.IsGameObjectNull(object) and common.IsComponentNull(label) and common.IsObjectNull(object))
                assert(not common.IsGameObjectActiveInHierarchy(object))
                assert(common.GetLuaBehaviourTable(object) == nil and common.GetParentPanelDepth(object) == -1)
            end
            -- In the first call, all objects are nil. In the second one, they are destroyed.
            callAll()
            callAll(object, label, listener, slider)
            """);
    }

    [Fact]
    public void Attack_arrow_lists_the_attacked_area_before_the_path()
    {
        Assert.Equal([7], LuaAssistantCommonUtil.CreateArrowHintAttackPathIds(null, 7));
        Assert.Equal([7, 3, 4], LuaAssistantCommonUtil.CreateArrowHintAttackPathIds([3, 4], 7));
    }

    [Fact]
    public void Map_functions_do_nothing_or_return_neutral_values_without_a_map()
    {
        Run("""
            -- Without a map, the ids in these calls belong to nothing.
            local world = LuaAssistantAreaUtil
            world.InitUnion(1, 2, { 1, 2 }, {})
            world.SetFogOfWarBlendingTime(0)
            assert(world.GetMapBiomeTypeName() == 0 and world.GetFogBuildings(0, 0, 1, 1) == nil)
            assert(not world.IsConnectedToUnion(1, 2, 3) and world.GetAreaFromIdx(1, 0).x == 0)
            -- The bounds are still four numbers.
            assert(world.GetCityVillageId(1, 1).x == 0 and select('#', world.GetCurrentMapBounds()) == 4)
            -- The function CalcAreaPos of the client is not offered to scripts.
            assert(world.CalcAreaPos == nil)
            -- LuaAssistantGamePlay is an empty class. Scripts can create its objects with or without a map.
            assert(LuaAssistantGamePlay.New())
            """);
        // Without a map, each node is at the origin of the world.
        Assert.Equal(default, AreaUtil.CalcAreaPos(5));
    }

    [Fact]
    public void Delayed_call_is_skipped_after_its_scripts_have_closed()
    {
        var errors = new List<string>();
        void Listen(string text, string trace, LogKind kind) => errors.Add(text);
        var host = new GameObject("host").Transform;
        Run("calls = 0");
        var call = Run<Action>("return function() calls = calls + 1 end");
        // Delays of less than 0.01 seconds count as zero. So the first call runs at once, and the second one later.
        MainLoop.Invoke(host, call, 0.009f);
        MainLoop.Invoke(host, call, 0.01f);
        Assert.Equal(1, Run<int>("return calls"));
        GameLoop.Step(0.1f);
        Assert.Equal(2, Run<int>("return calls"));

        // The scripts close during the delay. Calling their function would cause an error.
        MainLoop.Invoke(host, call, 0.01f);
        admin.luaMgr.luaState!.Dispose();
        Log.Entry += Listen;
        GameLoop.Step(0.1f);
        Log.Entry -= Listen;
        Assert.Empty(errors);
    }

    /// <summary>Makes objects available to the scripts as global variables.</summary>
    void SetGlobals(params ReadOnlySpan<(string Name, object Value)> variables)
    {
        foreach (var (name, value) in variables) admin.luaMgr.luaState!.Globals.Set(name, value);
    }
}
