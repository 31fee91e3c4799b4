using Trelm.Battle;
using System.Text;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Sample.Build;
using Trelm.Sample.Server;
using Trelm.Sample.Server.Game;
using Trelm.Sample.Tour;
using Trelm.Scripts;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>The whole client with the sample's content and servers, on frames that are stepped by hand.</summary>
public sealed class GameTests : ContentFixture, IClassFixture<GameTests.SampleContent>
{
    readonly GameServer game = GameServer.Start();
    readonly ContentServer content;
    readonly List<string> log = [];

    /// <summary>Made once for all tests.</summary>
    public sealed class SampleContent : IDisposable
    {
        public SampleContent()
        {
            GameLayers.Define();
            Assert.Equal([], new ContentBuilder(SampleContentTests.Sample, Folder).Build()!);
        }

        public string Folder { get; } = Directory.CreateTempSubdirectory("trelm-").FullName;

        public void Dispose() => Directory.Delete(Folder, recursive: true);
    }

    public GameTests(SampleContent sample)
    {
        App.DataPath = sample.Folder + "/app";
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        VersionConst.Forget();
        content = ContentServer.Start(sample.Folder + "/served");
        content.GamePort = game.Port;
        VersionConst.BackdoorRootUrl = content.Url;
        Network.SimulatedReachability = NetworkReachability.Local;
        game.PieceSize = 7;
        // the game's time passes faster here
        game.ReminderInterval = 50;
    }

    static MainLoop Main => MainLoop.Instance!;
    static LuaMgr Scripts => Main.LiveEntityAdmin.luaMgr;

    public override void Dispose()
    {
        base.Dispose();
        content.Dispose();
        game.Dispose();
    }

    protected override void OnLogged(string text, string trace, LogKind kind)
    {
        log.Add(text);
        base.OnLogged(text, trace, kind);
    }

    static GameObject? Seen(string path) => Scenes.FindObject(path);
    static string Text(string path) => Seen(path)?.Get<UILabel>()?.text ?? "";

    static void Click(string path)
    {
        RunUntil(() => Seen(path) is not null);
        MethodCalls.Notify(Seen(path)!, "OnClick");
    }

    static void Start()
    {
        // the film for new players has its place in the tour
        KeyValueStore.Set("introSeen", 1);
        StartScenes.Offer();
        Scenes.Load("BattleMap");
    }

    /// <summary>Logs in to a server that knows the island, and goes to the war there.</summary>
    GameServer EnterMap()
    {
        var server = GameServer.Start(map: App.DataPath + "!assets/Android/assets/trelm/maps/isle.tdata_assetbundle");
        content.GamePort = server.Port;
        Start();
        LogIn();
        // nobody gives up waiting for the server or the map because frames take no time here
        Clock.Scale = 0.1f;
        Click("Header/Map");
        RunUntil(() => Ask<bool>("require 'Logic.Land'.Home() ~= nil"));
        return server;
    }

    static T Ask<T>(string what) => Scripts.luaState!.RunText<T>("return " + what);

    static TextField AskedAccount()
    {
        RunUntil(() => Seen("login(Clone)") is not null);
        return Seen("login(Clone)/CenterAnchor/RootNode/InputBg/InputArea")!.Get<TextField>()!;
    }

    /// <param name="button">The Enter key where there is none.</param>
    static void LogIn(string? button = "LoginBtn")
    {
        var account = AskedAccount();
        account.value = " Anna:note";
        Click("SelectServer");
        RunUntil(() => Seen("servers(Clone)/List/Row(Clone)") is not null);
        MethodCalls.Notify(Scenes.FindAll<UILabel>().First(label => label.text == "This machine").Transform.Parent!.Object, "OnClick");
        RunUntil(() => Text("login(Clone)/CenterAnchor/RootNode/SelectServer/serverName") == "This machine");
        if (button is null) account.onInputSubmit!();
        else Click(button);
        RunUntil(() => Text("lobby(Clone)/Top/Stores/Cells/Supplies/Pair/Amount") == "12,500");
    }

    [Fact]
    public void A_player_gets_from_the_start_into_the_game_and_back_after_every_loss()
    {
        Start();
        // nobody logs in without a name
        AskedAccount().value = "";
        Click("LoginBtn");
        Assert.Null(Seen("waiting(Clone)"));
        LogIn();
        Assert.Equal("Anna", Text("lobby(Clone)/Top/Header/Name"));
        Assert.Equal("New orders", Text("lobby(Clone)/Top/News/Title"));
        Assert.True(LuaAssistantCommonUtil.IsSensitiveWords("No BadWords!"));
        Assert.NotNull(HeadBarUpdateManager.Instance);
        Assert.True(MainCamMgr.Instance!.Enabled);

        Click("Menu/Commanders");
        RunUntil(() => Seen("commanders(Clone)/List/Row(Clone)") is not null);

        foreach (var loss in (Action[])[() => game.IsSilent = true, game.CloseConnections, () => Scripts.luaState!.RunText("require 'Logic.Session'.Send('Order', { text = '/nonsense' })")])
        {
            loss();
            if (game.IsSilent) RunUntil(() => Text("waiting(Clone)/Card/Text") == "The server is not answering ...");
            RunUntil(() => Seen("dialog(Clone)") is not null);
            game.IsSilent = false;
            // nobody plays on without a server by mistake
            Scripts.luaState!.RunText("LuaAndroidHelper.OnBackPressed()");
            Click("dialog(Clone)/Question/Card/Right");
            // the system shakes hands before the server knows of it: its first word closes the panel
            RunUntil(() => Main.LiveEntityAdmin.netMgr.IsConnected() && Seen("waiting(Clone)") is null);
        }

        for (var i = 0; i < 3; i++)
        {
            var before = Scripts.luaState;
            new GameObject("left over");
            Main.LiveEntityAdmin.mapUnits[7] = new() { [1] = new BaseUnit(BaseUnit.Army) };
            KeyValueStore.Set("lang", LangDefine.FR);
            Main.RestartGame();
            Assert.Null(Seen("lobby(Clone)"));
            Assert.Empty(Main.LiveEntityAdmin.mapUnits);
            Assert.Equal(LangDefine.FR, VersionUpdateLanguage.currLang);
            Assert.NotNull(Main.m_ServicePanel!.serviceBtn!.Get<UIEventListener>()!.onClick);
            RunUntil(() => Seen("lobby(Clone)") is not null);
            Assert.Equal("Anna", Text("lobby(Clone)/Top/Header/Name"));
            Assert.False(before!.IsOpen);
            Assert.Null(Seen("left over"));
        }
        // who logs in anew finds the account of before
        MovrinSDKUtil.SetAppUidAndAddToken("", "");
        Main.RestartGame();
        Assert.Equal("Anna:note", AskedAccount().value);
        Assert.Equal(["The server announced a message of -1 bytes: the connection is closed."], Errors.Select(error => error.Trim('-', '>', '\n')));
    }

    [Fact]
    public void Who_loses_the_server_again_on_his_way_back_still_gets_to_where_he_was()
    {
        using var game = EnterMap();
        Scripts.luaState!.RunText("require 'Logic.Maps.Eye'.Show(5860, 5700, true)");
        foreach (var until in (string[])["not require 'Logic.Land'.city", "require 'Logic.Land'.city ~= nil", "require 'Logic.Land'.Home() ~= nil"])
        {
            game.CloseConnections();
            Click("dialog(Clone)/Question/Card/Right");
            RunUntil(() => Ask<bool>(until));
        }
        Assert.Equal("5860 5700", Ask<string>("('%.0f %.0f'):format(require 'Logic.Maps.Eye'.Middle())"));
    }

    [Fact]
    public void A_quick_pinch_leads_as_far_as_a_slow_one()
    {
        using var game = EnterMap();
        RunUntil(() => Seen("loading(Clone)") is null);
        Assert.Equal([20, 340, 1450, 270], new[] { 1f, -1f, -1f, 1f }.Select(Pinch));

        static double Pinch(float way)
        {
            Vector2 middle = new Vector2(Screen.Width, Screen.Height) / 2f, far = new(700f, 0f), near = new(10f, 0f);
            var (from, to) = way > 0f ? (near, far) : (far, near);
            Input.Feed(InputEvent.TouchDown(0, middle - from));
            Input.Feed(InputEvent.TouchDown(1, middle + from));
            Input.Feed(InputEvent.TouchMove(0, middle - to));
            Input.Feed(InputEvent.TouchMove(1, middle + to));
            Input.Feed(InputEvent.TouchCancel(0));
            Input.Feed(InputEvent.TouchCancel(1));
            for (var i = 0; i < 4; i++) GameLoop.Step();
            return Math.Round(Ask<double>("require 'Logic.Maps.Eye'.Height()"));
        }
    }

    [Fact]
    public void Half_of_a_double_click_on_a_target_chooses_nothing_else()
    {
        using var game = EnterMap();
        RunUntil(() => Seen("loading(Clone)") is null);
        Scripts.luaState!.RunText("require 'Logic.UI.Map.Cards'.Open('Troop', require 'Logic.War'.armies[1])");
        Click("troop(Clone)/Bottom/Card/Orders/March");
        var middle = new Vector2(Screen.Width, Screen.Height) / 2f;
        Touch(middle);
        Touch(middle);
        Assert.Equal((true, false), (IsCardOpen(), Ask<bool>("require 'Logic.War'.chooseTarget ~= nil")));
        // who is as quick elsewhere means that
        Touch(middle / 2f);
        Assert.False(IsCardOpen());

        static void Touch(Vector2 at)
        {
            Input.Feed(InputEvent.TouchDown(0, at));
            Input.Feed(InputEvent.TouchUp(0, at));
            for (var i = 0; i < 3; i++) GameLoop.Step(0.02f);
        }

        static bool IsCardOpen() => Ask<bool>("require 'Logic.UI.Panels'.IsOpen 'Troop'");
    }

    [Fact]
    public void A_march_order_leads_to_the_nearest_free_place_or_is_refused()
    {
        using var game = EnterMap();
        RunUntil(() => Seen("loading(Clone)") is null);
        var howitzers = "require 'Logic.War'.armies[3]";
        Scripts.luaState!.RunText($"require 'Logic.UI.Map.Cards'.Open('Troop', {howitzers}) require 'Logic.War'.Select({howitzers})");
        // Nobody can march into the river, so no arrival there may be reported later.
        March(0, -26);
        RunUntil(() => Seen("hint(Clone)") is not null);
        Assert.True(Ask<bool>("require 'Logic.War'.goals[3] == nil"));
        // The howitzers stand at the northern edge of the village, and the touch means its western edge.
        March(-12, -4);
        RunUntil(() => Ask<bool>($"{howitzers}.state == require 'Logic.War'.State.marching"));

        static void March(int east, int north)
        {
            Click("troop(Clone)/Bottom/Card/Orders/March");
            Scripts.luaState!.RunText($"""
                local Land = require 'Logic.Land'
                local x, z = Land.PlaceOf(Land.Home())
                -- The second touch lies elsewhere on the screen, for it would be half of a double click.
                require 'Logic.UI.Map.Map'.Choose(x + {east}, z + {north}, Vector3.New({-5 * east}, 0, 0))
                """);
        }
    }

    [Fact]
    public void Who_loses_the_server_before_his_first_film_begins_can_only_go_back_to_it()
    {
        Start();
        KeyValueStore.Set("introSeen", 0);
        AskedAccount().value = "Anna";
        Click("LoginBtn");
        RunUntil(() => Seen("intro(Clone)") is not null);
        game.CloseConnections();
        RunUntil(() => Seen("dialog(Clone)") is not null);
        Assert.Equal("Quit", Text("dialog(Clone)/Question/Card/Left/Label"));
        // or it would come in the next test
        RunUntil(() => Seen("IntroTable") is not null);
    }

    [Fact]
    public void Who_changes_his_mind_before_the_server_answers_gets_where_he_wants_to_be_now()
    {
        using var game = EnterMap();
        RunUntil(() => Seen("loading(Clone)") is null);
        EnterMines();
        Click("Foot/Home");
        Assert.Equal("island", Place());

        // a flight over the island, and a finger that holds it, end there
        Scripts.luaState!.RunText("require 'Logic.Maps.Eye'.Show(5700, 5900)");
        EnterMines();
        Assert.Equal("mines", Place());
        for (var i = 0; i < 30; i++) GameLoop.Step(1f / 60f);
        Assert.Equal("6000 18000", Middle());

        // what he wanted to see before is forgotten
        FollowNews();
        Click("Foot/Home");
        Assert.Equal("island", Place());
        Assert.Equal(Ask<string>("(function() local x, z = require 'Logic.Land'.PlaceOf(require 'Logic.Land'.Home()) return ('%.0f %.0f'):format(x + 4, z - 15) end)()"), Middle());

        // and the way home, where news came after it
        EnterMines();
        Assert.Equal("mines", Place());
        Click("Foot/Home");
        FollowNews();
        Assert.Equal("island", Place());
        for (var i = 0; i < 60; i++) GameLoop.Step(0.5f);
        Assert.True(Ask<bool>("require 'Logic.Land'.Nearest(require 'Logic.Maps.Eye'.Middle()) == lost"));

        static void FollowNews()
        {
            Scripts.luaState!.RunText("local Land = require 'Logic.Land' lost = Land.villages[1] == Land.Home() and Land.villages[2] or Land.villages[1] Land.OnNews('lost', lost)");
            Click("report(Clone)/Bottom/Foot/Card");
        }

        static void EnterMines()
        {
            Scripts.luaState!.RunText("require 'Logic.UI.Map.Cards'.Open('Village', require 'Logic.Land'.Home())");
            Click("village(Clone)/Bottom/Card/Gate");
        }

        // once all is answered that was asked until now
        static string Place()
        {
            Scripts.luaState!.RunText("local Session = require 'Logic.Session' Session.commanders = {} Session.Ask 'AskCommanders'");
            RunUntil(() => Ask<bool>("#require 'Logic.Session'.commanders > 0"));
            return Ask<string>("require 'Logic.Land'.IsIsland() and 'island' or 'mines'");
        }

        static string Middle() => Ask<string>("('%.0f %.0f'):format(require 'Logic.Maps.Eye'.Middle())");
    }

    [Fact]
    public void Mines_that_come_after_the_player_has_left_them_are_not_taken_for_his_island()
    {
        using var game = EnterMap();
        RunUntil(() => Seen("loading(Clone)") is null);
        Click("Foot/Lobby");
        Scripts.luaState!.RunText("""
            local Session = require 'Logic.Session'
            local ask = Session.Ask
            function Session.Ask(name, values)
                if name == 'EnterMap' then Session.Send 'EnterDungeon' end
                ask(name, values)
            end
            """);
        Click("Header/Map");
        RunUntil(() => Seen("loading(Clone)") is not null);
        RunUntil(() => Seen("loading(Clone)") is null);
        Assert.True(Ask<bool>("require 'Logic.Maps.Names'.Has(require 'Logic.Land'.Home())"));
    }

    [Fact]
    public void The_armies_are_there_when_the_player_sees_the_map()
    {
        using var game = EnterMap();
        Look();
        // also for who is back before the last look at the map that he has left
        Scripts.luaState!.RunText("require 'Logic.Maps.Arrival'.Complete()");
        Click("Foot/Lobby");
        Click("Header/Map");
        RunUntil(() => Seen("loading(Clone)") is not null);
        Look();

        static void Look()
        {
            RunUntil(() => Seen("loading(Clone)") is null);
            var seen = CountArmies();
            for (var i = 0; i < 60; i++) GameLoop.Step(1f / 60f);
            Assert.Equal((CountArmies(), true), (seen, seen > 0));
        }

        static double CountArmies() => Ask<double>("(function() local count = 0 for _ in pairs(require 'Logic.War'.armies) do count = count + 1 end return count end)()");
    }

    [Fact]
    public void One_game_follows_a_restart_whatever_its_scripts_do_and_whoever_asks_for_another()
    {
        Clock.Stepped = true;
        Start();
        LogIn();
        Scripts.luaState!.RunText("""
            local main = MainLoop.Instance
            main.HotFixFinishEvent = main.HotFixFinishEvent + function() error 'updated' end
            function LuaMainLoop.OnDisconnect() error 'disconnected' end
            function LuaMainLoop.OnRestart() error 'restarted' end
            """);
        Scripts.ClearCachedLuaReferences();
        var ended = Scripts.luaState;
        Main.RestartGame();
        for (var i = 0; i < 10; i++) GameLoop.Step(0.1f);
        Main.RestartGame();
        RunUntil(() => !ended.IsOpen);
        Main.RestartGame();
        RunUntil(() => Seen("lobby(Clone)") is not null);
        Assert.Equal(["disconnected", "restarted", "updated"], Errors.Select(error => error.Split('\n')[0].Split(' ')[^1]));

        var game = Scripts.luaState;
        for (var i = 0; i < 20; i++) GameLoop.Step(0.1f);
        Assert.Equal((game, null), (Scripts.luaState, Seen("start(Clone)")));
    }

    [Fact]
    public void What_the_chat_tells_during_a_restart_waits_for_the_new_scripts()
    {
        Start();
        LogIn();
        Main.RestartGame();
        LuaAssistantMovrinSDKUtil.StartChat(0, "{}");
        RunUntil(() => Seen("messages(Clone)") is not null);
    }

    [Fact]
    public void Scripts_may_ask_for_an_update_in_the_middle_of_the_game()
    {
        Start();
        LogIn();
        content.Faults.Set("/AndroidBackdoor.json", Fault.NotFound, times: 1);
        Main.ReStartVersionUpdate();
        Click("Popup/Card/Left");
        RunUntil(() => Seen("lobby(Clone)") is not null && Seen("preloadpanel(Clone)") is null);
    }

    [Fact]
    public void A_hot_fix_that_fails_too_late_troubles_no_restart()
    {
        Start();
        LogIn();
        content.Faults.Set("/AndroidLuaHotFix/Backdoor/LuaHotfix.lua", Fault.NotFound, times: 2);
        Main.LuaHotfix();
        Main.LuaHotfix();
        Main.RestartGame();
        RunUntil(() =>
        {
            Assert.Null(Seen("Popup"));
            return Seen("lobby(Clone)") is not null;
        });
        Assert.Empty(Errors);
    }

    [Fact]
    public void Who_logs_in_before_the_list_of_servers_has_come_sees_no_more_of_it()
    {
        Start();
        AskedAccount().value = "Anna";
        Click("SelectServer");
        Click("LoginBtn");
        RunUntil(() =>
        {
            Assert.Null(Seen("servers(Clone)"));
            return Seen("lobby(Clone)") is not null;
        });
    }

    [Fact]
    public void Who_asks_twice_for_the_list_of_servers_gets_it_once()
    {
        Start();
        AskedAccount();
        Scripts.luaState!.RunText("lists = 0 function luaEntityAdminInst.LuaPanelUtil.OpenServerSelectPanel() lists = lists + 1 end");
        Click("SelectServer");
        Click("SelectServer");
        RunUntil(() => Ask<double>("lists") > 0);
        using var later = new HttpRequest(content.Url + "/serverlist.txt").Send();
        RunUntil(() => later.IsDone);
        GameLoop.Step();
        Assert.Equal(1, Ask<double>("lists"));
    }

    [Fact]
    public void Errors_are_reported_with_the_version_and_the_player()
    {
        Start();
        LogIn();
        DebugUtil.LogE("wanted");
        Assert.Matches("GameError]\",\"[0-9]+\\.[0-9.]+\",\"uid:[1-9][0-9]*,serverid:1\"", File.ReadLines(App.PersistentDataPath + "/events.log").Last(line => line.Contains("wanted")));
    }

    [Fact]
    public void The_back_key_asks_whether_to_quit()
    {
        Start();
        LogIn(null);
        Input.Feed(InputEvent.KeyDown(Key.Escape));
        RunUntil(() => Seen("dialog(Clone)") is not null);
        // a finger on it does not reach the map
        Assert.True(LuaAssistantCommonUtil.IsIn2DUIArea(new(Screen.Width / 2f, Screen.Height / 2f, 0f)));
        // panels may close after a while
        Scripts.luaState!.RunText("require 'Logic.UI.Panels'.Close('Dialog', 0.1)");
        RunUntil(() => Seen("dialog(Clone)") is null);
    }

    [Fact]
    public void The_back_key_means_what_lies_in_front_also_when_something_opens_behind_it()
    {
        Start();
        LogIn();
        game.CloseConnections();
        RunUntil(() => Seen("dialog(Clone)") is not null);
        // as the film does at its end
        Scripts.luaState!.RunText("require 'Logic.UI.Panels'.Open 'Lobby' LuaAndroidHelper.OnBackPressed()");
        Assert.Equal("Connection", Text("dialog(Clone)/Question/Card/Title"));
    }

    [Fact]
    public void The_game_behind_a_scene_ends_with_it()
    {
        for (var i = 0; i < 3; i++)
        {
            SampleScenes.Open("commanders");
            RunUntil(() => Seen("commanders(Clone)/List/Row(Clone)") is not null);
        }
        SampleScenes.Open("first");
        RunUntil(() => Seen("Tank") is not null);
        Assert.Null(Seen("commanders(Clone)"));
        Assert.Null(LuaState.Current);
        Assert.Null(EntityAdminUtil.Running);
        Assert.Empty(Errors);
    }

    [Fact]
    public void On_a_device_the_platform_asks_for_the_terms_and_logs_the_player_in()
    {
        ServiceSettings.Current = new() { DeviceBuild = true };
        Start();
        RunUntil(() => Seen("platformdialog(Clone)") is not null);
        Assert.Equal("", Main.appUid);
        Click("platformdialog(Clone)/Question/Card/Left");
        RunUntil(() => App.QuitRequested);
        MovrinSDKUtil.OvkStartTermsV2ViewConfirm();
        Click("platformdialog(Clone)/Question/Card/Right");
        RunUntil(() => Text("lobby(Clone)/Top/Header/Name") is { Length: > 0 });
        Assert.Equal(1, KeyValueStore.GetInt("PlayerTerms"));
        Assert.StartsWith("Guest", Main.appUid);
        Assert.Equal(Main.appUid, Text("lobby(Clone)/Top/Header/Name"));
        Assert.NotEqual("", Main.appToken);
        Assert.DoesNotContain(log, text => text.Contains(Main.appToken));

        // another account is another player; a failed login is tried again while there is a network
        var (first, id) = (Main.appUid, DataCacheUtil.GetSelfPlayerId());
        MovrinSDKUtil.SwitchOrBindAccount();
        Click("platformdialog(Clone)/Question/Card/Left");
        RunUntil(() => Text("lobby(Clone)/Top/Header/Name") is { Length: > 0 } name && name != first);
        Assert.NotEqual(id, DataCacheUtil.GetSelfPlayerId());
        Network.SimulatedReachability = NetworkReachability.None;
        Main.appUid = "";
        MovrinSDKUtil.OnOVKLoginResult(default, default, null, null);
        for (var i = 0; i < 10; i++) GameLoop.Step();
        Assert.True(Main.needSdkRelogin);
        Network.SimulatedReachability = NetworkReachability.Local;
        RunUntil(() => Main.appUid != "");
        Assert.False(Main.needSdkRelogin);
    }

    [Fact]
    public void Who_has_accepted_the_terms_is_not_asked_again()
    {
        ServiceSettings.Current = new() { DeviceBuild = true };
        KeyValueStore.Set("PlayerTerms", 1);
        Start();
        RunUntil(() => MainLoop.Instance is { appUid.Length: > 0 });
    }

    [Theory]
    [InlineData("", LangDefine.GE)]
    [InlineData(LangDefine.FR, LangDefine.FR)]
    public void The_game_speaks_as_the_system_does_until_the_player_chooses(string chosen, string spoken)
    {
        App.Language = SystemLanguage.German;
        KeyValueStore.Set("lang", chosen);
        Start();
        RunUntil(() => MainLoop.Instance.IsAlive());
        Assert.Equal(spoken, VersionUpdateLanguage.currLang);
    }

    [Fact]
    public void Without_a_content_update_the_scripts_show_the_login_by_themselves()
    {
        VersionConst.AppConfig.BackdoorMode = "None";
        content.Dispose();
        Start();
        RunUntil(() => Seen("login(Clone)") is not null);
        Assert.Null(Seen("preloadpanel(Clone)"));
        // the player of the test before may have left this request behind, whose server is gone
        Assert.DoesNotContain(Errors, error => !error.Contains("The scheduled notifications could not be listed"));
    }

    [Fact]
    public void A_start_that_can_show_nothing_ends_with_a_reason()
    {
        var panels = $"{VersionConst.StreamingVersionPath}/assets/trelm/hotfixresources/prefabs/ui/defaultui_assetbundle";
        File.Move(panels, panels + ".away");
        content.Dispose();
        try
        {
            Start();
            RunUntil(() => App.Failure is not null);
        }
        // the other tests play with the same content
        finally { File.Move(panels + ".away", panels); }
    }

    [Fact]
    public void Without_its_scripts_the_start_asks_and_tries_again()
    {
        const string bundle = "lua_logic.zorab3d";
        var lost = $"{VersionConst.StreamingVersionPath}/assets/temp/lua/{bundle}";
        File.Move(lost, lost + ".away");
        Start();
        RunUntil(() => Seen("Popup") is not null);
        Assert.Contains(Errors, error => error.Contains("AddBundle fail. bundleName:assets/temp/lua/" + bundle));
        Assert.False(Scripts.inited);
        File.Move(lost + ".away", lost);
        Click("Popup/Card/Left");
        RunUntil(() => Seen("login(Clone)") is not null);
        Assert.Null(Seen("preloadpanel(Clone)"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Where_nobody_fetches_damaged_patches_anew_the_game_goes_on_without_them(bool isNextStart)
    {
        VersionConst.AppConfig.BackdoorMode = "None";
        Directory.CreateDirectory(VersionConst.PatchResourceRoot + "/assets/temp/lua");
        File.WriteAllText(VersionConst.PatchResourceRoot + "/assets/temp/lua/lua_logic.zorab3d", "damaged");
        Start();
        RunUntil(() => Seen("Popup") is not null);
        if (isNextStart)
        {
            Scenes.Clear();
            ResourcesMgr.Forget();
            Start();
        }
        else Click("Popup/Card/Left");
        RunUntil(() => Seen("login(Clone)") is not null && Seen("preloadpanel(Clone)") is null);
    }

    [Theory]
    [InlineData("InitLuaTable")]
    [InlineData("OnInitComplete")]
    [InlineData("OnVersionUpdateFinish")]
    [InlineData("OnVersionUpdateFinish", "Panels.Open 'Login'")]
    [InlineData("OnVersionUpdateFinish", "", true)]
    public void A_patch_whose_scripts_fail_can_be_followed_by_a_better_one(string function, string before = "", bool byOtherWindow = false)
    {
        FileUtils.CopyDirectory(App.DataPath[..^"app".Length] + "served", In("served"), "serverlist.txt");
        VersionConst.BackdoorRootUrl = Server.Url;
        Publish(1, $"function LuaMainLoop.{function}() {before} error 'broken' end");
        Start();
        RunUntil(() => Seen("Popup") is not null);
        FindMesh();
        Publish(2, "");
        if (byOtherWindow)
        {
            using var other = StartUpdate();
            other.WaitForExit();
        }
        Click("Popup/Card/Left");
        RunUntil(() => Seen("login(Clone)") is not null && Seen("preloadpanel(Clone)") is null);
        // it may have brought what was missing
        FindMesh();
        Assert.Equal(2, Errors.Count(static error => error.Contains("Instanced Unit Recruit was not found.")));
        Assert.True(LuaAssistantCommonUtil.IsSensitiveWords("word2"));
        // the panels of the start stood through both changes of the content
        Assert.DoesNotContain(Scenes.FindAll<UIImage>(), image => image.atlas is { } atlas && !atlas.IsAlive());

        static void FindMesh() => Assert.Null(FactoryInstanced.Instance.Create("Recruit"));

        void Publish(int revision, string more)
        {
            Write("assets/temp/lua/lua.zorab3d", "assets/temp/lua/luamainloop.lua.bytes", $"{File.ReadAllText($"{SampleContentTests.Sample}/scripts/LuaMainLoop.lua")}\n{more}");
            Write("assets/trelm/hotfixresources/prefabs/text_assetbundle", "assets/trelm/hotfixresources/prefabs/text/sensitivewords01.txt", $"word{revision}");
            Served.AddPatch(VersionConst.ReleasedAppVersion with { Revision = revision }, In($"r{revision}"));
            Served.Save();

            void Write(string bundle, string asset, string text)
            {
                var writer = new BundleWriter(bundle);
                writer.Add(asset, Encoding.UTF8.GetBytes(text));
                writer.Write($"{In($"r{revision}")}/{bundle}");
            }
        }
    }

    [Theory]
    [InlineData("Android", false)]
    [InlineData("rawFileRecords.txt", true)]
    [InlineData("assets/temp/lua/lua_gamedata.zorab3d", false)]
    public void Patches_that_the_disk_has_damaged_are_fetched_again(string file, bool isCut)
    {
        // without a network he may try again, and over a mobile one he is asked first
        Network.SimulatedReachability = NetworkReachability.None;
        Start();
        RunUntil(() => Seen("Popup") is not null);
        Network.SimulatedReachability = NetworkReachability.MobileData;
        Click("Popup/Card/Left");
        RunUntil(() => Seen("Popup") is not null);
        Assert.False(VersionUpdateSystem.Instance!.ConfirmDownload);
        Click("Popup/Card/Right");
        Network.SimulatedReachability = NetworkReachability.Local;
        RunUntil(() => Seen("login(Clone)") is not null);
        Scripts.Close();
        Scenes.Clear();
        ResourcesMgr.Forget();

        var path = $"{VersionConst.PatchResourceRoot}/{file}";
        var whole = File.ReadAllBytes(path);
        File.WriteAllBytes(path, new byte[isCut ? 0 : whole.Length]);
        Start();
        RunUntil(() => Seen("login(Clone)") is not null && Seen("preloadpanel(Clone)") is null);
        Assert.Equal(whole, File.ReadAllBytes(path));
    }

    [Fact]
    public void Scripts_hear_of_an_absence_once_and_of_the_end()
    {
        Start();
        LogIn("GMLoginBtn");
        Scripts.luaState!.RunText("""
            heard = ''
            luaEntityAdminInst.ClientMsgUtil.TrigEvtAddLocalNotification = function() heard = heard .. 'away ' end
            for _, name in ipairs { 'OnApplicationPause', 'OnApplicationFocus', 'OnApplicationQuit', 'OnDisconnect' } do LuaMainLoop[name] = function() heard = heard .. name .. ' ' end end
            """);
        Scripts.ClearCachedLuaReferences();
        var device = PushSdk.Install();
        foreach (var paused in (bool[])[true, true, false, true]) MethodCalls.Notify(Main.Object, "OnAppPause", paused);
        foreach (var focused in (bool[])[true, false]) MethodCalls.Notify(Main.Object, "OnAppFocus", focused);
        MethodCalls.Notify(Main.Object, "OnAppQuit");
        Assert.Equal(
            "OnApplicationPause away OnApplicationPause OnApplicationPause OnApplicationPause away OnApplicationFocus OnApplicationFocus away OnApplicationQuit OnDisconnect ",
            Scripts.luaState.Globals.Get<string>("heard"));
        // who is back needs no reminder
        Assert.Equal(["clear waiting", "clear shown", "clear waiting", "clear shown"], device.Calls);
    }

    [Fact]
    public void Figures_move_and_what_nobody_holds_goes_while_the_game_runs()
    {
        Start();
        RunUntil(() => MainLoop.Instance.IsAlive());
        var figure = new InstancedThread.Character();
        Main.m_instancedThread.UpdateCharacter(figure, draw: true);
        ResourcesMgr.assetUnloadTime = 0.05f;
        ResourcesMgr.Instance.AddAsset("spare", new TextAsset([]));
        GameLoop.Step(0.1f);
        Assert.Null(ResourcesMgr.Instance.GetAssetProxy("spare"));
        Assert.Equal(-1, figure.registered);
    }

    [Fact]
    public void Scripts_lead_the_panels_of_the_start()
    {
        Start();
        RunUntil(() => MainLoop.Instance.IsAlive());
        LuaAssistantCommonUtil.OpenLoadingPanel("Maps");
        LuaAssistantCommonUtil.SetLoadingPanelProcessVal(0.5f);
        var loading = Main.m_LoadingPanel!;
        Assert.Equal(("Maps", 0.5f), (loading.LoadingTitle!.text, loading.LoadingProcess!.fillAmount));
        LuaAssistantCommonUtil.SetServicePanelActive(false);
        Assert.Null(Main.m_ServicePanel);
    }

    [Fact]
    public void A_map_that_comes_after_the_player_has_left_is_dropped()
    {
        const string Map = "assets/trelm/maps/isle.asset";
        Start();
        // until then an update may replace the content, and forget what is on its way
        RunUntil(() => Seen("login(Clone)") is not null);
        var world = new GameObject("world").Add<World2D>();
        var loaded = 0;
        World2D.OnMapLoaded += () => loaded++;
        world.LoadMapAsync(1, Map, 0, 0, 0);
        EngineObject.DestroyNow(world.Object);
        var hasCome = false;
        ResourcesMgr.Instance.LoadAsync<MapInfo>(Map, _ => hasCome = true);
        RunUntil(() => hasCome);
        Assert.Equal(0, loaded);
    }

    [Theory]
    [InlineData(0.009f, true)]
    [InlineData(0.01f, false)]
    public void Only_the_shortest_delays_run_within_the_call(float delay, bool atOnce)
    {
        Start();
        RunUntil(() => MainLoop.Instance.IsAlive());
        var ran = false;
        Main.Invoke(() => ran = true, delay);
        Assert.Equal(atOnce, ran);
        RunUntil(() => ran);
    }
}
