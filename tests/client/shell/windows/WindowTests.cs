using Trelm.Content;
using Trelm.Scripts;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests how windows open, close and are destroyed, and which calls their scripts receive.</summary>
public sealed class WindowTests : ScriptedTest
{
    /// <summary>Ids of windows. The last one has no template.</summary>
    const int Shop = 9007, Box = 9008, Lost = 9009;

    /// <summary>A negative base depth lets the panels of a window keep the depths of its template.</summary>
    const int KeepDepths = -1;

    readonly UiModuleMgr windows = UiModuleMgr.Instance;

    /// <summary>Defines the window "Shop", and scripts that store the calls of the client in the list "heard".</summary>
    public WindowTests()
    {
        GameObjMarkerMgr.Create();
        admin.luaMgr.luaState!.Loader.SearchPaths.Add(Folder + "/?");
        _ = new LuaModule(admin.luaMgr.luaState);
        Run("""
            -- The list "heard" has the calls of the client, and "panel" is the table of the newest window's script.
            heard = {}
            local panelUtil = {}
            for _, name in ipairs { 'OnOpen', 'OnDelayClose', 'OnDestroy' } do
                panelUtil[name] = function(id, ...) heard[#heard + 1] = table.concat({ name, ... }, ' ') end
            end
            function panelUtil.OnInit(id, newPanel, ...)
                panel = newPanel
                heard[#heard + 1] = table.concat({ 'OnInit', ... }, ' ')
            end
            -- The two arguments are true or false. For any other value, these tables contain no text, and the call fails.
            local times = { [true] = 'later', [false] = 'at once' }
            local fates = { [true] = 'destroy', [false] = 'keep' }
            function panelUtil.OnClose(id, isDelayed, isDestroyed)
                heard[#heard + 1] = 'OnClose ' .. times[isDelayed] .. ', ' .. fates[isDestroyed]
            end
            luaEntityAdminInst = { LuaPanelUtil = panelUtil }
            -- The client calls this function for every script, and uses the script that it returns. A hot fix could change the script here.
            function LuaHotfixUi(script, name) nameForHotfix = name return script end
            """);
        Script("Shop", "return { price = 3 }");
        AddTemplate("Shop", GameObject.Template("shop"));
        windows.AddPanelName(Shop, "Shop");
    }

    /// <summary>Returns the calls that the scripts have received since this method was last called.</summary>
    string[] TakeCalls() => Run<string[]>("local last = heard; heard = {}; return last");

    /// <summary>Writes the script of a window. By default, it has the name of its folder.</summary>
    void Script(string folder, string text, string? name = null)
    {
        Directory.CreateDirectory($"{Folder}/Logic/UI/{folder}");
        File.WriteAllText($"{Folder}/Logic/UI/{folder}/{name ?? folder}.lua", text);
    }

    /// <summary>Adds the template of a window to the content.</summary>
    static void AddTemplate(string name, GameObject template) =>
        ResourcesMgr.Instance.AddAsset($"assets/trelm/hotfixresources/prefabs/ui/{name.ToLowerInvariant()}.prefab", template);

    [Fact]
    public void Closed_window_is_reused_when_it_opens_again()
    {
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        var window = windows.GetUi(Shop)!;
        windows.CloseWindow(Shop, isDestroy: false, delay: 0.0005f);
        Assert.False(window.Object.ActiveSelf);
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        // The window was closed at once, because such a short delay does not count. Its object was kept.
        Assert.Equal(["OnInit", "OnOpen", "OnClose at once, keep", "OnOpen"], TakeCalls());
        Assert.Same(window, windows.GetUi(Shop));
        // The table of its script still contains the name that the client has added (ltName), and the price from the script.
        Assert.Equal("Shop 3", Run<string>("return panel.ltName .. ' ' .. panel.price"));
    }

    [Fact]
    public void Second_delayed_close_is_ignored_and_reopening_closes_the_window_first()
    {
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        windows.CloseWindow(Shop, isDestroy: false, delay: 0.5f);
        windows.CloseWindow(Shop, isDestroy: true, delay: 0.1f);
        // The window stays open until the first delay has passed.
        GameLoop.Step(0.3f);
        windows.Update();
        Assert.Equal(["OnInit", "OnOpen", "OnDelayClose"], TakeCalls());
        GameLoop.Step(0.3f);
        windows.Update();
        // "later" means that the window was closed with a delay, and "keep" that it was not destroyed. The second call wanted to destroy
        // the window, but was ignored.
        Assert.Equal(["OnClose later, keep"], TakeCalls());

        // The window is opened again before its delay has passed. It is closed first, which still counts as "later". The old delay has no
        // effect any more.
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        windows.CloseWindow(Shop, isDestroy: false, delay: 9f);
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        Assert.Equal(["OnOpen", "OnDelayClose", "OnClose later, keep", "OnOpen"], TakeCalls());
        GameLoop.Step(10f);
        windows.Update();
        Assert.Empty(TakeCalls());
    }

    [Fact]
    public void Destroyed_window_is_created_again_even_in_the_same_frame()
    {
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        // The object of the first window still exists until the end of the frame, but it is not used again.
        windows.CloseWindow(Shop, isDestroy: true, delay: 0f);
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        GameLoop.Step();
        Assert.Equal(["OnInit", "OnOpen", "OnClose at once, destroy", "OnDestroy", "OnInit", "OnOpen"], TakeCalls());
        Assert.True(windows.GetUi(Shop).IsAlive());

        // A window that is destroyed without being closed first is not told that it closes.
        windows.DestroyWindow(Shop);
        GameLoop.Step();
        Assert.Equal(["OnDestroy"], TakeCalls());
        Assert.False(windows.IsLoad(Shop));
    }

    [Fact]
    public void Removed_window_does_not_unregister_the_next_one_with_its_id()
    {
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        // Only the registration of the first window is removed. Its object still exists when the next window gets the same id.
        var forgotten = windows.GetUi(Shop)!;
        windows.RemoveLoadPanel(Shop);
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        EngineObject.DestroyNow(forgotten.Object);
        Assert.True(windows.GetUi(Shop).IsAlive());
    }

    [Fact]
    public void Panels_of_a_window_keep_their_order_when_their_depths_change()
    {
        var window = new GameObject("window");
        var panels = new[] { 3, 1, 2, 2 }.Select(depth =>
        {
            var panel = new GameObject("panel").Add<WidgetPanel>();
            panel.Transform.SetParent(window.Transform);
            panel.depth = depth;
            return panel;
        }).ToArray();
        // A negative depth changes nothing.
        windows.AdjustUIPanelDepth(window, -1);
        Assert.Equal([3, 1, 2, 2], panels.Select(panel => panel.depth));
        // Otherwise, the depths are numbered again in steps of 5. The panel with the smallest depth, which is the second one, gets 100. The
        // two panels with the same depth keep their order.
        windows.AdjustUIPanelDepth(window, 100);
        Assert.Equal([115, 100, 105, 110], panels.Select(panel => panel.depth));
    }

    [Fact]
    public void Callback_receives_null_when_a_window_cannot_be_loaded()
    {
        // This id has no name yet.
        Assert.Throws<KeyNotFoundException>(() => windows.OpenWindow(Lost, baseDepth: KeepDepths, parent: null));

        // Now the id has a name, but there is no template with this name.
        windows.AddPanelName(Lost, "Lost");
        windows.OpenWindow(Lost, baseDepth: KeepDepths, parent: null);
        // The message means "The asset could not be loaded".
        Assert.Contains(Errors, error => error.Contains("[LoadUiAsset]加载资源失败: Prefabs/UI/Lost"));
        var answered = false;
        windows.OpenWindowAsync(Lost, baseDepth: KeepDepths, window => answered = window is null, parent: null);
        ContentFixture.RunUntil(() => answered);
        Assert.Null(windows.GetUi(Lost));

        // For comparison, the callback receives a window that can be loaded.
        UIBase? opened = null;
        windows.OpenWindowAsync(Shop, baseDepth: KeepDepths, window => opened = window, parent: null);
        ContentFixture.RunUntil(() => opened is not null);
        Assert.Same(windows.GetUi(Shop), opened);
    }

    [Fact]
    public void Window_opens_without_a_callback()
    {
        windows.OpenWindowAsync(Shop, baseDepth: KeepDepths, onLoad: null, parent: null);
        ContentFixture.RunUntil(() => windows.GetUi(Shop) is not null);
    }

    [Fact]
    public void Script_finds_the_controls_listed_in_its_outlet()
    {
        var template = GameObject.Template("box");
        var kept = new GameObject("kept");
        var gone = new GameObject("gone");
        EngineObject.DestroyNow(gone);
        template.Add<UILuaOutlet>().OutletInfos =
        [
            // By default, the script gets only the first object of an entry.
            new() { Name = "One", Objects = [kept, gone] },
            new() { Name = "Lost", Objects = [gone] },
            new() { Name = "All", ExportType = UILuaOutlet.ExportType.ListObject, Objects = [kept, gone, kept] },
            // An entry without a name is ignored.
            new() { Name = "", Objects = [kept] },
        ];
        Script("Box", "return { New = function(class) return { class = class } end }");
        AddTemplate("Box", template);
        windows.AddPanelName(Box, "Box");
        windows.OpenWindow(Box, baseDepth: KeepDepths, parent: null);
        // The script's function New has created the table of the window (panel).
        Assert.True(Run<bool>("return panel.class ~= nil"));
        // Before that, the client has called the function LuaHotfixUi, in which a hot fix could change the script. In these tests, this
        // function only stores the name of the script in nameForHotfix.
        Assert.True(Run<bool>("return nameForHotfix == 'Box'"));
        // The script finds the controls in the table View.
        Assert.True(Run<bool>("return panel.View.One == panel.View.All[1] and panel.View.All[3] ~= nil"));
        // A destroyed control is missing there. In a list, its place stays empty.
        Assert.True(Run<bool>("return panel.View.Lost == nil and panel.View.All[2] == nil"));
    }

    [Fact]
    public void Scripts_of_several_windows_can_share_a_folder()
    {
        Script("Common", "return { isCommon = true }", "Dialog");
        AddTemplate("Common/Dialog", GameObject.Template("dialog"));
        windows.AddPanelName(Box, "Common/Dialog");
        windows.OpenWindow(Box, baseDepth: KeepDepths, parent: null);
        Assert.True(Run<bool>("return panel.isCommon"));
    }

    [Fact]
    public void Text_from_the_scene_is_passed_to_the_translating_script()
    {
        Script("Common", "return { OnInit = function(self, data) heard[#heard + 1] = data[1] end }", "UIConstantTextCtrl");
        // The text means "Start". The script gets the key under which it finds the translations of this text.
        new GameObject("title").Add<ConstantTextBehaviour>(title => title.ConstantText = "开始");
        Assert.Equal(["ConstantText#simplified_chinese#开始"], TakeCalls());
    }

    [Theory]
    [InlineData("return 5")]
    [InlineData("error 'broken'")]
    [InlineData("this is no script")]
    public void Window_with_a_broken_script_still_opens_and_closes(string script)
    {
        Script("Shop", script);
        windows.OpenWindow(Shop, baseDepth: KeepDepths, parent: null);
        windows.CloseWindow(Shop, isDestroy: true, delay: 0f);
        Assert.Contains(Errors, error => error.Contains("Init UI Lua Script failed: Logic/UI/Shop/Shop"));
    }

    [Fact]
    public void Script_component_is_called_for_its_events_and_gets_its_own_data()
    {
        Script("Lamp", """
            local Lamp = {}
            for _, name in ipairs { 'Start', 'OnEnable', 'OnDisable', 'OnDestroy' } do
                Lamp[name] = function(self) heard[#heard + 1] = name end
            end
            function Lamp.OnInit(self, data) heard[#heard + 1] = 'OnInit ' .. (data and data[1] or '-') end
            return Lamp
            """);
        // Create() adds a component only if the object has none with this script. So the second call returns the existing component.
        var target = new GameObject("lamp");
        var lamp = LuaBehaviour.Create(target, "Logic/UI/Lamp/Lamp");
        Assert.Same(lamp, LuaBehaviour.Create(target, "Logic/UI/Lamp/Lamp"));

        // The component runs for a frame, and is then disabled and destroyed. It has no data, which the script reports as "-".
        GameLoop.Step();
        target.SetActive(false);
        EngineObject.DestroyNow(target);
        Assert.Equal(["OnInit -", "OnEnable", "Start", "OnDisable", "OnDestroy"], TakeCalls());

        // Add() always adds a component. So this object has two with the same script, and each has its own data.
        var pair = new GameObject("lamp");
        AddLamp("x");
        AddLamp("y");
        // The same script also controls a window. OnInit is not called here, because a window calls it itself when it is opened.
        new LuaExporter("Logic/UI/Lamp/Lamp", pair.Add<UILuaBase>()).InitScript();
        Assert.Equal(["OnInit x", "OnEnable", "OnInit y", "OnEnable"], TakeCalls());

        void AddLamp(string data) => pair.Add<LuaBehaviour>(added =>
        {
            added.LuaPath = "Logic/UI/Lamp/Lamp";
            added.userData = [data];
        });
    }
}
