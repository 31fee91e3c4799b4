using Trelm.Battle;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class LuaAssistantCommonUtilTests : ScriptedTest
{
    [Theory]
    [InlineData(0, "01/01 00:00", 4)]
    [InlineData(1.7e12, "11/14 22:13", 2)]
    [InlineData(59999.6, "01/01 00:01", 4)] // to the nearest millisecond
    public void Server_times_are_shown_in_UTC(double milliseconds, string shown, int dayOfWeek)
    {
        Assert.Equal(shown, LuaAssistantCommonUtil.GetUTCTime(milliseconds));
        Assert.Equal(dayOfWeek, LuaAssistantCommonUtil.GetDayOfWeek(milliseconds));
    }

    [Theory]
    [InlineData(57600, 57599, 1)]
    [InlineData(0, 86400, -1)]
    [InlineData(1_700_064_000, 1_700_063_999, 1)] // today's seconds are more than a float can tell apart
    public void Days_of_the_game_begin_in_its_own_zone(double first, double second, int days) =>
        Assert.Equal(days, LuaAssistantCommonUtil.GetDaysOffset(first, second));

    [Fact]
    public void Scripts_read_a_local_date_as_a_table()
    {
        var local = DateTimeOffset.FromUnixTimeSeconds(1_720_000_000).LocalDateTime.AddDays(2);
        Run("date = LuaAssistantCommonUtil.GetDateTime(1720000000, 2)");
        Assert.Equal([local.Year, local.Month, local.Day, local.Hour], Run<int[]>("return { date.Year, date.Month, date.Day, date.Hour }"));
    }

    [Theory]
    [InlineData("good \U0001F44D\U0001F3FD!", "good *!")]
    [InlineData("\U0001F469\u200D\U0001F680\U0001F1EB\U0001F1F7", "**")]                       // an astronaut and a flag
    [InlineData("\U0001F468\u200D\U0001F469\u200D\U0001F467\u200D\U0001F466 5\uFE0F\u20E3 \u2764", "* * *")]
    [InlineData("plain 5 # text 中文", "plain 5 # text 中文")]
    [InlineData(null, "")]
    public void Each_emoji_is_replaced_as_one(string? text, string shown) => Assert.Equal(shown, LuaAssistantCommonUtil.IMEmojiReplaceStr(text, "*"));

    [Theory]
    [InlineData(0f, 100f, 0f, 100f, 80f, 250f, 50f)]      // near enough: the least height holds
    [InlineData(0f, 1000f, 0f, 100f, 800f, 1263.98f, 50f)]
    [InlineData(0f, 4000f, 0f, 100f, 0f, 0f, 0f)]         // too high
    public void A_camera_is_placed_to_show_a_part_of_the_ground(float minX, float maxX, float minZ, float maxZ, float x, float y, float z)
    {
        var camera = new GameObject("camera").Add<Camera>();
        var place = LuaAssistantCommonUtil.CalcCameraFocusBound(camera, [minX, maxX, minZ, maxZ]);
        Assert.True(Vector3.Distance(new(x, y, z), place) < 0.5f, place.ToString());
    }

    [Theory]
    [InlineData("ResourcesUtil.UnloadObject(nil) ResourcesUtil.DespawnFromResId(nil, nil, false, true) return ResourcesUtil.SpawnFromResId(nil, nil)", "nil")]
    [InlineData("return ResourcesUtil.LoadTexture(nil)", "nil")]
    [InlineData("return LuaAssistantCommonUtil.CheckNameString(nil)", "true")]
    [InlineData("label.text = nil return #label.text", "0")]
    public void A_text_that_a_script_does_not_have_is_empty(string script, string result)
    {
        admin.luaMgr.luaState!.Globals.Set("label", new GameObject("label").Add<UILabel>());
        Assert.Equal(result, Run<string>($"return tostring((function() {script} end)())"));
    }

    [Fact]
    public void Scripts_look_into_the_registries_where_they_are()
    {
        var unit = new BaseUnit(BaseUnit.Army);
        admin.luaMgr.luaState!.Globals.Set("units", admin);
        Run("units = units.mapUnits");
        admin.mapUnits[7] = new() { [1] = unit };
        Assert.Same(unit, Run<BaseUnit>("return units:Get(7):Get(1)"));
        Assert.Equal("1 7 nil", Run<string>("return units.Count .. ' ' .. units.Ids[1] .. ' ' .. tostring(units:Get(8))"));
    }

    [Fact]
    public void A_point_of_the_screen_leads_to_the_ground()
    {
        var camera = new GameObject("camera").Add<Camera>();
        camera.Transform.SetPlace(new(10f, 100f, 20f), Rotation.Euler(90f, 0f, 0f));
        var middle = camera.Area.Center;
        LuaAssistantCommonUtil.CalcWorldPosXyzByScreenPosXyz(camera, middle.X, middle.Y, 5f, out var x, out var y, out var z);
        Assert.True(Vector3.Distance(new(10f, 0f, 20f), new(x, y, z)) < 1e-3f);
    }

    [Fact]
    public void The_depth_is_that_of_the_nearest_panel_above()
    {
        GameObject panel = new("panel", typeof(WidgetPanel)), middle = new("middle"), leaf = new("leaf", typeof(WidgetPanel));
        panel.Get<WidgetPanel>()!.depth = 5;
        middle.Transform.SetParent(panel.Transform);
        leaf.Transform.SetParent(middle.Transform);
        Assert.Equal(5, LuaAssistantCommonUtil.GetParentPanelDepth(leaf));
        Assert.Equal(15000, LuaAssistantCommonUtil.GetParentPanelDepth(panel));
        EngineObject.DestroyNow(leaf);
        Assert.Equal(-1, LuaAssistantCommonUtil.GetParentPanelDepth(leaf));
    }

    [Fact]
    public void Scripts_fill_meshes_from_tables()
    {
        Run("""
            mesh = LuaAssistantCommonUtil.CreateNewMesh()
            local a = LuaAssistantCommonUtil.GetTouchPos()
            LuaAssistantCommonUtil.SetMeshVertice(mesh, { a, a, a })
            LuaAssistantCommonUtil.SetMeshTriangle(mesh, { 0, 1, 2 })
            """);
        var mesh = Run<Mesh>("return mesh");
        Assert.Equal((3, true), (mesh.VertexCount, mesh.Dynamic));
        Assert.Equal([0, 1, 2], mesh.GetIndices());
        Run("LuaAssistantCommonUtil.SetMeshTriangle(mesh, {}) LuaAssistantCommonUtil.SetMeshVertice(mesh, {})");
        Assert.Equal(0, mesh.VertexCount);
    }

    /// <summary>An object that a script still holds is no nil in Lua once it has been destroyed.</summary>
    [Fact]
    public void What_is_missing_or_destroyed_is_left_alone()
    {
        var gone = new GameObject("gone", typeof(UILabel), typeof(UIEventListener), typeof(ValueSlider));
        foreach (var (name, value) in (ReadOnlySpan<(string, object)>)[("object", gone), ("label", gone.Get<UILabel>()!), ("listener", gone.Get<UIEventListener>()!), ("slider", gone.Get<ValueSlider>()!)])
            admin.luaMgr.luaState!.Globals.Set(name, value);
        EngineObject.DestroyNow(gone);
        Run("""
            local kivu, common = LuaAssistantKivuUtil, LuaAssistantCommonUtil
            local function leave(object, label, listener, slider)
                kivu.AdjustUIPanelDepth(object, 1) kivu.SetSpriteType(nil, 1) kivu.UpdateAnchors(object, true) kivu.UpdateAnchors(label, true)
                kivu.GridReposition(object) kivu.EnableDragScrollView(true, object) kivu.SetSize(label, 1, 1) kivu.DoTween(object, true) kivu.StopTween(object)
                kivu.SetImageLabelAnchor(object, 1) kivu.EnableGridFadeInEffect(object, true) kivu.SetDefaultAnimationClip(nil, 'clip')
                kivu.BindUIEvent(listener, 2, 1, false) kivu.ClearUIEvent(listener, -1) kivu.BindUIEvent(slider, 17, 1, false) kivu.ClearUIEvent(slider, -1)
                common.TrySetGameObjectActiveState(object, true) common.TryForceSetGameObjectActiveState(object, true)
                common.TrySetGameObjectPosByXyz(object, 1, 1, 1) common.SetPosFromSrcGameObjWithOffset(object, object, 1, 1, 1)
                common.LineRenderSetPositions(object, nil) common.SetMeshRenderPropertyBlock(nil, nil) common.SetTextMeshRenderQueue(nil, 1)
                common.PlayAnimation(nil, 'clip') common.PlayAnimationReverse(nil, nil) common.PlayAnimationFromBeginning(nil, nil) common.SetAnimationInLastSample(nil)
                common.DestroyInstancedCombatTroop(nil) common.SetAnimatedAlpha(object, 1) common.SetNumSpriteValue(nil, '1') common.SetBtnScaleCtrlState(nil, true, 1)
                common.SetLongPressEnable(object, true) common.AdjustUIImageRangeByPicRange(nil, nil, 1) common.SetLabelEffect(label, 1)
                common.SetRepleaceObjMesh(object, 'root', 'path') LuaAssistantGameObjUtil.SetGameObjFwd(object, common.GetTouchPos())
                assert(common.IsGameObjectNull(object) and common.IsComponentNull(label) and common.IsObjectNull(object))
                assert(not common.IsGameObjectActiveInHierarchy(object) and common.GetLuaBehaviourTable(object) == nil and common.GetParentPanelDepth(object) == -1)
            end
            leave()
            leave(object, label, listener, slider)
            """);
    }

    [Fact]
    public void The_attacked_area_comes_before_the_way_there()
    {
        Assert.Equal([7], LuaAssistantCommonUtil.CreateArrowHintAttackPathIds(null, 7));
        Assert.Equal([7, 3, 4], LuaAssistantCommonUtil.CreateArrowHintAttackPathIds([3, 4], 7));
    }

    [Fact]
    public void Without_a_world_its_questions_have_neutral_answers()
    {
        Run("""
            local world = LuaAssistantAreaUtil
            world.InitUnion(1, 2, { 1, 2 }, {})
            world.SetFogOfWarBlendingTime(0)
            assert(world.GetMapBiomeTypeName() == 0 and world.GetFogBuildings(0, 0, 1, 1) == nil and not world.IsConnectedToUnion(1, 2, 3))
            assert(world.GetCityVillageId(1, 1).x == 0 and select('#', world.GetCurrentMapBounds()) == 4 and world.GetAreaFromIdx(1, 0).x == 0)
            assert(world.CalcAreaPos == nil and LuaAssistantGamePlay.New())
            """);
        Assert.Equal(default, AreaUtil.CalcAreaPos(5));
    }

    [Fact]
    public void A_delayed_call_ends_with_its_scripts()
    {
        var errors = new List<string>();
        void Listen(string text, string trace, LogKind kind) => errors.Add(text);
        var host = new GameObject("host").Transform;
        Run("calls = 0");
        var call = Run<Action>("return function() calls = calls + 1 end");
        MainLoop.Invoke(host, call, 0.009f);
        MainLoop.Invoke(host, call, 0.01f);
        Assert.Equal(1, Run<int>("return calls"));
        GameLoop.Step(0.1f);
        Assert.Equal(2, Run<int>("return calls"));

        MainLoop.Invoke(host, call, 0.01f);
        admin.luaMgr.luaState!.Dispose();
        Log.Entry += Listen;
        GameLoop.Step(0.1f);
        Log.Entry -= Listen;
        Assert.Empty(errors);
    }
}
