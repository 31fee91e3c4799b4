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

/// <summary>
/// Tests of the whole client. It runs the sample's scripts and content against local servers, and the tests advance its frames by hand.
/// </summary>
public sealed class GameTests : ContentFixture, IClassFixture<GameTests.SampleContent>
{
    /// <summary>Path of the button with which the player retries after the start of the game or a content update has failed.</summary>
    const string RetryButton = "Popup/Card/Left";

    /// <summary>Path of the button with which the player reconnects after the connection to the game server was lost.</summary>
    const string ReconnectButton = "dialog(Clone)/Question/Card/Right";

    /// <summary>A game server without a map. Tests that need the map start another server in <see cref="EnterMap"/>.</summary>
    readonly GameServer game = GameServer.Start();

    /// <summary>Provides the content updates and the list of game servers.</summary>
    readonly ContentServer content;

    /// <summary>All log entries of this test.</summary>
    readonly List<string> log = [];

    /// <summary>Starts a content server with the sample's content, which lists the game server of this test.</summary>
    public GameTests(SampleContent sample)
    {
        App.DataPath = sample.Folder + "/app";
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        VersionConst.Forget();
        content = ContentServer.Start(sample.Folder + "/served");
        content.GamePort = game.Port;
        VersionConst.BackdoorRootUrl = content.Url;
        Network.SimulatedReachability = NetworkReachability.Local;
        // Send messages in pieces of 7 bytes, which the client has to put together.
        game.PieceSize = 7;
        // The tests run many seconds of game time in one real second. With the usual interval between its messages, the server would seem
        // to be silent for so long that the scripts close the connection. So let the server send one every 50 milliseconds.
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

    /// <summary>Returns an active object, or null. The name of an open panel is the name of its template with "(Clone)" after it.</summary>
    static GameObject? FindActive(string path) => Scenes.FindObject(path);

    /// <summary>Returns the text of an active label, or an empty text if there is none.</summary>
    static string Text(string path) => FindActive(path)?.Get<UILabel>()?.text ?? "";

    /// <summary>Waits until the button is visible, and clicks it.</summary>
    static void Click(string path)
    {
        RunUntil(() => FindActive(path) is not null);
        MethodCalls.Notify(FindActive(path)!, "OnClick");
    }

    /// <summary>Starts the game for a player who has already seen the intro.</summary>
    static void StartGame()
    {
        KeyValueStore.Set("introSeen", 1);
        StartScenes.Offer();
        Scenes.Load("BattleMap");
    }

    /// <summary>Starts the game, logs in to a new server that has the map of the island, and opens this map.</summary>
    /// <returns>The new server, which the test has to dispose.</returns>
    GameServer EnterMap()
    {
        var server = GameServer.Start(map: VersionConst.StreamingVersionPath + "/assets/trelm/maps/isle.tdata_assetbundle");
        content.GamePort = server.Port;
        StartGame();
        LogIn();
        // Frames take almost no real time here, but the server and the loading of the map do. Slow the game time down, so that the scripts
        // do not give up waiting for them.
        Clock.Scale = 0.1f;
        Click("Header/Map");
        // Wait until the server has described the player's village. Before that, the map is empty.
        RunUntil(() => Evaluate<bool>("require 'Logic.Land'.Home() ~= nil"));
        return server;
    }

    /// <summary>Returns the value of a Lua expression in the running scripts.</summary>
    static T Evaluate<T>(string expression) => Scripts.luaState!.RunText<T>("return " + expression);

    /// <summary>Waits for the login panel, and returns its input field for the account.</summary>
    static TextField WaitForAccountField()
    {
        RunUntil(() => FindActive("login(Clone)") is not null);
        return FindActive("login(Clone)/CenterAnchor/RootNode/InputBg/InputArea")!.Get<TextField>()!;
    }

    /// <summary>Logs in as Anna to the server on this machine, and waits for the lobby.</summary>
    /// <param name="button">The button to log in with, or null to press the Enter key in the input field.</param>
    static void LogIn(string? button = "LoginBtn")
    {
        var account = WaitForAccountField();
        // The client removes the space and stores the rest. Only the name before the colon is sent to the server.
        account.value = " Anna:note";
        Click("SelectServer");
        RunUntil(() => FindActive("servers(Clone)/List/Row(Clone)") is not null);
        MethodCalls.Notify(Scenes.FindAll<UILabel>().First(label => label.text == "This machine").Transform.Parent!.Object, "OnClick");
        RunUntil(() => Text("login(Clone)/CenterAnchor/RootNode/SelectServer/serverName") == "This machine");
        if (button is null) account.onInputSubmit!();
        else Click(button);
        RunUntil(() => Text("lobby(Clone)/Top/Stores/Cells/Supplies/Pair/Amount") == "12,500");
    }

    [Fact]
    public void A_player_can_log_in_reconnect_and_restart()
    {
        StartGame();
        // The login button does nothing without a name, so no panel asks the player to wait for the server.
        WaitForAccountField().value = "";
        Click("LoginBtn");
        Assert.Null(FindActive("waiting(Clone)"));

        // After the login, the lobby, the list of forbidden words, the signs over the units, and the cameras are ready.
        LogIn();
        Assert.Equal("Anna", Text("lobby(Clone)/Top/Header/Name"));
        Assert.Equal("New orders", Text("lobby(Clone)/Top/News/Title"));
        Assert.True(LuaAssistantCommonUtil.IsSensitiveWords("No BadWords!"));
        Assert.NotNull(HeadBarUpdateManager.Instance);
        Assert.True(MainCamMgr.Instance!.Enabled);

        Click("Menu/Commanders");
        RunUntil(() => FindActive("commanders(Clone)/List/Row(Clone)") is not null);

        // After each loss of the connection, the player chooses to reconnect.
        Action[] connectionLosses =
        [
            () => game.IsSilent = true,
            game.CloseConnections,
            // The server answers this order with a damaged message, so the client closes the connection.
            () => Scripts.luaState!.RunText("require 'Logic.Session'.Send('Order', { text = '/nonsense' })"),
        ];
        foreach (var loseConnection in connectionLosses)
        {
            loseConnection();
            if (game.IsSilent) RunUntil(() => Text("waiting(Clone)/Card/Text") == "The server is not answering ...");
            RunUntil(() => FindActive("dialog(Clone)") is not null);
            game.IsSilent = false;
            // The back key must not close this dialog, because the game cannot go on without a server.
            Scripts.luaState!.RunText("LuaAndroidHelper.OnBackPressed()");
            Click(ReconnectButton);
            // The connection exists before the server has answered. The waiting panel closes when the first message arrives.
            RunUntil(() => Main.LiveEntityAdmin.netMgr.IsConnected() && FindActive("waiting(Clone)") is null);
        }

        for (var i = 0; i < 3; i++)
        {
            // The old game leaves an object and a unit behind, and the player has chosen another language.
            const uint owner = 7, unitId = 1;
            var oldScripts = Scripts.luaState;
            new GameObject("left over");
            Main.LiveEntityAdmin.mapUnits[owner] = new() { [unitId] = new BaseUnit(BaseUnit.Army) };
            KeyValueStore.Set("lang", LangDefine.FR);
            Main.RestartGame();
            // RestartGame() has cleared the running game at once.
            Assert.Null(FindActive("lobby(Clone)"));
            Assert.Empty(Main.LiveEntityAdmin.mapUnits);
            Assert.Equal(LangDefine.FR, VersionUpdateLanguage.currLang);
            // The button for the customer service does not belong to the scripts, so it still works.
            Assert.NotNull(Main.m_ServicePanel!.serviceBtn!.Get<UIEventListener>()!.onClick);
            // A little later, new scripts start and log the player in again.
            RunUntil(() => FindActive("lobby(Clone)") is not null);
            Assert.Equal("Anna", Text("lobby(Clone)/Top/Header/Name"));
            Assert.False(oldScripts!.IsOpen);
            Assert.Null(FindActive("left over"));
        }

        // Without a logged-in account, the restart leads to the login panel, which contains the last input.
        MovrinSDKUtil.SetAppUidAndAddToken("", "");
        Main.RestartGame();
        Assert.Equal("Anna:note", WaitForAccountField().value);

        // The only error was that of the damaged message above. The log puts an arrow (->) in front of each error.
        const string DamagedMessage = "The server announced a message of -1 bytes: the connection is closed.";
        Assert.Equal([DamagedMessage], Errors.Select(error => error.Trim('-', '>', '\n')));
    }

    [Fact]
    public void The_view_is_restored_even_if_the_connection_is_lost_again_while_reconnecting()
    {
        // Move the camera to a place on the island (x = 5860, z = 5700), without a flight.
        using var game = EnterMap();
        Scripts.luaState!.RunText("require 'Logic.Maps.Eye'.Show(5860, 5700, true)");
        // Lose the connection three times. After each loss, the client gets one step further before the next one: first it has forgotten
        // the old map, then it has loaded the map again, and at last it knows the player's village.
        string[] steps = ["not require 'Logic.Land'.city", "require 'Logic.Land'.city ~= nil", "require 'Logic.Land'.Home() ~= nil"];
        foreach (var step in steps)
        {
            game.CloseConnections();
            Click(ReconnectButton);
            RunUntil(() => Evaluate<bool>(step));
        }
        Assert.Equal("5860 5700", Evaluate<string>("('%.0f %.0f'):format(require 'Logic.Maps.Eye'.Middle())"));
    }

    [Fact]
    public void A_pinch_within_a_single_frame_still_zooms()
    {
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        // The camera cannot go lower than 20 over the island.
        Assert.Equal(20, HeightAfterPinch(zoomIn: true));
        // Above the greatest height over the island, the global map appears. The player first sees it from the height 340.
        Assert.Equal(340, HeightAfterPinch(zoomIn: false));
        // The camera cannot go higher than 1450 over the global map.
        Assert.Equal(1450, HeightAfterPinch(zoomIn: false));
        // Below the lowest height over the global map, the island appears again, seen from the height 270.
        Assert.Equal(270, HeightAfterPinch(zoomIn: true));

        static double HeightAfterPinch(bool zoomIn)
        {
            // Move two fingers apart to zoom in, or together to zoom out. Then return the height of the camera.
            var middle = new Vector2(Screen.Width, Screen.Height) / 2f;
            // Distances of each finger from the middle of the screen.
            var far = new Vector2(700f, 0f);
            var near = new Vector2(10f, 0f);
            var (from, to) = zoomIn ? (near, far) : (far, near);
            Input.Feed(InputEvent.TouchDown(0, middle - from));
            Input.Feed(InputEvent.TouchDown(1, middle + from));
            Input.Feed(InputEvent.TouchMove(0, middle - to));
            Input.Feed(InputEvent.TouchMove(1, middle + to));
            // Touches that are cancelled, and not lifted, end without a click.
            Input.Feed(InputEvent.TouchCancel(0));
            Input.Feed(InputEvent.TouchCancel(1));
            // The touches begin in the first frame, and move and end in the second one. In the last two frames, the client can change
            // between the island and the global map, which also changes the height of the camera.
            for (var i = 0; i < 4; i++) GameLoop.Step();
            return Math.Round(Evaluate<double>("require 'Logic.Maps.Eye'.Height()"));
        }
    }

    [Fact]
    public void The_second_touch_of_a_double_click_on_a_target_is_ignored()
    {
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        Scripts.luaState!.RunText("require 'Logic.UI.Map.Cards'.Open('Troop', require 'Logic.War'.armies[1])");
        Click("troop(Clone)/Bottom/Card/Orders/March");
        var middle = new Vector2(Screen.Width, Screen.Height) / 2f;
        // The first touch chooses the target of the march. The second one follows at once, so the two are a double click. If the second
        // touch counted, it would choose the empty ground there and close the troop's card.
        Touch(middle);
        Touch(middle);
        Assert.True(IsCardOpen());
        var isChoosing = Evaluate<bool>("require 'Logic.War'.chooseTarget ~= nil");
        Assert.False(isChoosing);
        // An equally quick touch on another place is no double click, so it closes the card.
        Touch(middle / 2f);
        Assert.False(IsCardOpen());

        // Touches the screen, and runs enough frames to handle the touch. It cannot begin and end in the same frame.
        static void Touch(Vector2 at)
        {
            Input.Feed(InputEvent.TouchDown(0, at));
            Input.Feed(InputEvent.TouchUp(0, at));
            for (var i = 0; i < 3; i++) GameLoop.Step(0.02f);
        }

        static bool IsCardOpen() => Evaluate<bool>("require 'Logic.UI.Panels'.IsOpen 'Troop'");
    }

    [Fact]
    public void An_order_is_followed_or_refused()
    {
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        const string howitzers = "require 'Logic.War'.armies[3]", goalOfHowitzers = "require 'Logic.War'.goals[3]";
        Scripts.luaState!.RunText($"require 'Logic.UI.Map.Cards'.Open('Troop', {howitzers}) require 'Logic.War'.Select({howitzers})");

        // This place is in the river. The order is refused with a hint, and the army has no goal whose arrival could be reported later.
        Order("March", east: 0, north: -26, touchX: 0);
        RunUntil(() => FindActive("hint(Clone)") is not null);
        Assert.True(Evaluate<bool>($"{goalOfHowitzers} == nil"));

        // The howitzers stand at the northern edge of the village. They can march to its western edge. Touch another point of the screen
        // this time: a second touch near the first one would count as a double click, and be ignored.
        Order("March", east: -12, north: -4, touchX: 60);
        RunUntil(() => Evaluate<bool>($"{howitzers}.state == require 'Logic.War'.State.marching"));

        // The player's own village cannot be attacked.
        Order("Attack", east: 0, north: 0, touchX: 120);
        Assert.Equal("There is nothing to attack there.", Text("hint(Clone)/Card/Text"));

        static void Order(string button, int east, int north, int touchX)
        {
            // Give the selected army an order for a place at this distance from the middle of the player's village. The scripts also get
            // the touched point of the screen, by which they recognise double clicks. It is touchX pixels away from the left edge.
            Click("troop(Clone)/Bottom/Card/Orders/" + button);
            Scripts.luaState!.RunText($"""
                local Land = require 'Logic.Land'
                local x, z = Land.PlaceOf(Land.Home())
                require 'Logic.UI.Map.Map'.Choose(x + {east}, z + {north}, Vector3.New({touchX}, 0, 0))
                """);
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // In a wide window, the button is beside the card.
    public void A_button_ignores_clicks_when_it_has_just_moved_to_the_card_of_a_defeated_troop(bool isAboveCard)
    {
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        // Other tests can have changed the size of the window, so set here whether the card has raised the panel with the button.
        Scripts.luaState!.RunText($"""
            local Cards, War = require 'Logic.UI.Map.Cards', require 'Logic.War'
            local army = War.armies[1]
            Cards.Open('Troop', army)
            Cards.map.isRaised = {(isAboveCard ? "true" : "false")}
            War.armies[army.id] = nil
            War.OnChange(army)
            """);
        Assert.Null(FindActive("troop(Clone)"));
        Click("Foot/Lobby");
        Assert.Equal(!isAboveCard, IsInLobby());
        // A moment later, the button works again.
        RunUntil(() =>
        {
            if (!IsInLobby()) Click("Foot/Lobby");
            return IsInLobby();
        });

        static bool IsInLobby() => FindActive("lobby(Clone)") is not null;
    }

    [Fact]
    public void Names_are_not_read_as_markup()
    {
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        // Names that begin with the code for bold text are shown in six labels: three on the cards, and one each in the news, at the top of
        // the map and beside the button for the customer service.
        MovrinSDKUtil.SetAppUidAndAddToken("[b]Account", "");
        LuaAssistantCommonUtil.SetServicePanelActive(true);
        Scripts.luaState!.RunText("""
            local Cards, War = require 'Logic.UI.Map.Cards', require 'Logic.War'
            local army, village = War.armies[1], require 'Logic.Land'.Home()
            army.name, village.name, village.owner.name = '[b]Army', '[b]Village', '[b]Player'
            Cards.Open('Troop', army)
            Cards.Open('Village', village)
            War.OnArrived(army)
            """);
        RunUntil(() => Text("map(Clone)/Top/Place/Name") == "[b]Village");
        var names = Scenes.FindAll<UILabel>(includeInactive: true).Where(label => label.text.Contains("[b]")).ToList();
        Assert.Equal(6, names.Count);
        Assert.DoesNotContain(names, label => label.useMarkup);
    }

    [Fact]
    public void A_player_who_loses_the_connection_while_the_intro_loads_must_reconnect_or_quit()
    {
        // The player has not seen the intro yet, so it starts after the login.
        StartGame();
        KeyValueStore.Set("introSeen", 0);
        WaitForAccountField().value = "Anna";
        Click("LoginBtn");
        RunUntil(() => FindActive("intro(Clone)") is not null);
        game.CloseConnections();
        RunUntil(() => FindActive("dialog(Clone)") is not null);
        // The login is over, so the only alternative to a new connection is to quit. During the login, it would have been "Cancel".
        Assert.Equal("Quit", Text("dialog(Clone)/Question/Card/Left/Label"));
        // Wait until the intro is loaded. Otherwise, it would appear in the next test.
        RunUntil(() => FindActive("IntroTable") is not null);
    }

    [Fact]
    public void The_last_request_decides_whether_the_player_sees_the_island_or_the_mines()
    {
        // The player requests the mines, and immediately afterwards the island.
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        EnterMines();
        Click("Foot/Home");
        Assert.Equal("island", Place());

        // The camera is still moving to a place on the island when the player enters the mines. This movement must not go on there.
        Scripts.luaState!.RunText("require 'Logic.Maps.Eye'.Show(5700, 5900)");
        EnterMines();
        Assert.Equal("mines", Place());
        for (var i = 0; i < 30; i++) GameLoop.Step(1f / 60f);
        // The camera shows the middle of the mines, which is at (6000, 18000).
        Assert.Equal("6000 18000", Middle());

        // In the mines, the player touches the report about a lost village on the island, but then the Home button. So the camera shows the
        // home village, and not the lost one.
        FollowNews();
        Click("Foot/Home");
        Assert.Equal("island", Place());
        // The first view of the home village is a little beside its middle, towards the river.
        var firstView = Evaluate<string>("""
            (function()
                local Land = require 'Logic.Land'
                local x, z = Land.PlaceOf(Land.Home())
                return ('%.0f %.0f'):format(x + 4, z - 15)
            end)()
            """);
        Assert.Equal(firstView, Middle());

        // From the mines, the player first touches the Home button, and then follows the report. Now the camera shows the lost village, and
        // not the home village.
        EnterMines();
        Assert.Equal("mines", Place());
        Click("Foot/Home");
        FollowNews();
        Assert.Equal("island", Place());
        for (var i = 0; i < 60; i++) GameLoop.Step(0.5f);
        Assert.True(Evaluate<bool>("require 'Logic.Land'.Nearest(require 'Logic.Maps.Eye'.Middle()) == lost"));

        static void FollowNews()
        {
            // Report the loss of a village, and touch the report, which leads the player there. Choose another village than the home
            // village, so that the camera shows which of the two the player sees. The Lua variable "lost" keeps the village.
            Scripts.luaState!.RunText("""
                local Land = require 'Logic.Land'
                lost = Land.villages[1] == Land.Home() and Land.villages[2] or Land.villages[1]
                Land.OnNews('lost', lost)
                """);
            Click("report(Clone)/Bottom/Foot/Card");
        }

        static void EnterMines()
        {
            Scripts.luaState!.RunText("require 'Logic.UI.Map.Cards'.Open('Village', require 'Logic.Land'.Home())");
            Click("village(Clone)/Bottom/Card/Gate");
        }

        // Returns where the player is when the server has answered all earlier requests. The server answers in order, so wait for the
        // answer to one more request.
        static string Place()
        {
            Scripts.luaState!.RunText("local Session = require 'Logic.Session' Session.commanders = {} Session.Ask 'AskCommanders'");
            RunUntil(() => Evaluate<bool>("#require 'Logic.Session'.commanders > 0"));
            return Evaluate<string>("require 'Logic.Land'.IsIsland() and 'island' or 'mines'");
        }

        // Returns the place on the ground in the middle of the picture.
        static string Middle() => Evaluate<string>("('%.0f %.0f'):format(require 'Logic.Maps.Eye'.Middle())");
    }

    [Fact]
    public void Mines_that_load_after_the_player_has_left_are_not_taken_for_the_island()
    {
        using var game = EnterMap();
        RunUntil(() => FindActive("loading(Clone)") is null);
        Click("Foot/Lobby");
        // A player can request the mines, and leave the map before the server has answered. At the next visit, the mines then arrive before
        // the island. Imitate this: when the player opens the map, the scripts first request the mines, which the protocol calls a dungeon,
        // and then the island.
        Scripts.luaState!.RunText("""
            local Session = require 'Logic.Session'
            local ask = Session.Ask
            function Session.Ask(name, values)
                if name == 'EnterMap' then Session.Send 'EnterDungeon' end
                ask(name, values)
            end
            """);
        Click("Header/Map");
        RunUntil(() => FindActive("loading(Clone)") is not null);
        RunUntil(() => FindActive("loading(Clone)") is null);
        // The scripts look up the places of the villages once, on the map that they take for the island. If they took the mines for the
        // island, they would find wrong places, and no name plate would appear over the home village.
        Assert.True(Evaluate<bool>("require 'Logic.Maps.Names'.Has(require 'Logic.Land'.Home())"));
    }

    [Fact]
    public void All_armies_are_on_the_map_when_the_loading_panel_closes()
    {
        using var game = EnterMap();
        CheckArmies();
        // Complete() checks a little later whether everything in view is loaded, and then closes the loading panel. Leave the map before
        // this check. It must not close the loading panel of the next visit.
        Scripts.luaState!.RunText("require 'Logic.Maps.Arrival'.Complete()");
        Click("Foot/Lobby");
        Click("Header/Map");
        RunUntil(() => FindActive("loading(Clone)") is not null);
        CheckArmies();

        static void CheckArmies()
        {
            // No army may appear in the first second after the loading panel has closed.
            RunUntil(() => FindActive("loading(Clone)") is null);
            var firstCount = CountArmies();
            for (var i = 0; i < 60; i++) GameLoop.Step(1f / 60f);
            Assert.Equal(firstCount, CountArmies());
            Assert.True(firstCount > 0);
        }

        static double CountArmies() => Evaluate<double>("""
            (function()
                local count = 0
                for _ in pairs(require 'Logic.War'.armies) do count = count + 1 end
                return count
            end)()
            """);
    }

    [Fact]
    public void Failing_scripts_and_repeated_requests_lead_to_a_single_restart()
    {
        Clock.Stepped = true;
        StartGame();
        LogIn();
        // The restart calls three functions of the scripts. Let all of them fail. The client has stored the old functions, so let it forget
        // them.
        Scripts.luaState!.RunText("""
            local main = MainLoop.Instance
            main.HotFixFinishEvent = main.HotFixFinishEvent + function() error 'updated' end
            function LuaMainLoop.OnDisconnect() error 'disconnected' end
            function LuaMainLoop.OnRestart() error 'restarted' end
            """);
        Scripts.ClearCachedLuaReferences();
        var oldScripts = Scripts.luaState;
        Main.RestartGame();
        for (var i = 0; i < 10; i++) GameLoop.Step(0.1f);
        // The restart is still running, so both further requests are ignored.
        Main.RestartGame();
        RunUntil(() => !oldScripts.IsOpen);
        Main.RestartGame();
        RunUntil(() => FindActive("lobby(Clone)") is not null);
        // The errors are only logged. The first line of each entry ends with the word from the script.
        Assert.Equal(["disconnected", "restarted", "updated"], Errors.Select(error => error.Split('\n')[0].Split(' ')[^1]));

        // No second restart follows. It would start other scripts, which first show the start panel.
        var newScripts = Scripts.luaState;
        for (var i = 0; i < 20; i++) GameLoop.Step(0.1f);
        Assert.Equal((newScripts, null), (Scripts.luaState, FindActive("start(Clone)")));
    }

    [Fact]
    public void Chat_events_during_a_restart_reach_the_new_scripts()
    {
        // The player opens the chat during a restart. This event waits for the new scripts, which then open the chat.
        StartGame();
        LogIn();
        Main.RestartGame();
        LuaAssistantMovrinSDKUtil.StartChat(0, "{}");
        RunUntil(() => FindActive("messages(Clone)") is not null);
    }

    [Fact]
    public void Scripts_can_start_a_content_update_while_the_game_runs()
    {
        StartGame();
        LogIn();
        // The update fails once, because it does not find the remote configuration.
        content.Faults.Set("/AndroidBackdoor.json", Fault.NotFound, times: 1);
        Main.ReStartVersionUpdate();
        Click(RetryButton);
        RunUntil(() => FindActive("lobby(Clone)") is not null && FindActive("preloadpanel(Clone)") is null);
    }

    [Fact]
    public void A_failed_download_of_a_hot_fix_does_not_disturb_a_restart()
    {
        StartGame();
        LogIn();
        content.Faults.Set("/AndroidLuaHotFix/Backdoor/LuaHotfix.lua", Fault.NotFound, times: 2);
        // The server has no hot fix, so a download would fail and show a dialog. But the second call stops the first download, and the
        // restart stops the second one. So no dialog may appear.
        Main.LuaHotfix();
        Main.LuaHotfix();
        Main.RestartGame();
        RunUntil(() =>
        {
            Assert.Null(FindActive("Popup"));
            return FindActive("lobby(Clone)") is not null;
        });
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_server_list_does_not_open_after_the_login()
    {
        // The player logs in while the list is still being downloaded. The list must not open over the game.
        StartGame();
        WaitForAccountField().value = "Anna";
        Click("SelectServer");
        Click("LoginBtn");
        RunUntil(() =>
        {
            Assert.Null(FindActive("servers(Clone)"));
            return FindActive("lobby(Clone)") is not null;
        });
    }

    [Fact]
    public void Two_clicks_open_the_server_list_only_once()
    {
        // The scripts count how often the client tells them to open the list.
        StartGame();
        WaitForAccountField();
        Scripts.luaState!.RunText("lists = 0 function luaEntityAdminInst.LuaPanelUtil.OpenServerSelectPanel() lists = lists + 1 end");
        Click("SelectServer");
        Click("SelectServer");
        RunUntil(() => Evaluate<double>("lists") > 0);
        // When a later request is answered, the responses to both clicks must have arrived.
        using var later = new HttpRequest(content.Url + "/serverlist.txt").Send();
        RunUntil(() => later.IsDone);
        GameLoop.Step();
        Assert.Equal(1, Evaluate<double>("lists"));
    }

    [Fact]
    public void Errors_are_reported_with_the_version_and_the_player()
    {
        StartGame();
        LogIn();
        DebugUtil.LogE("wanted");
        var report = File.ReadLines(App.PersistentDataPath + "/events.log").Last(line => line.Contains("wanted"));
        // The report contains the version, the player's id, which is not 0, and the id of the game server.
        Assert.Matches("GameError]\",\"[0-9]+\\.[0-9.]+\",\"uid:[1-9][0-9]*,serverid:1\"", report);
    }

    [Fact]
    public void The_back_key_asks_whether_to_quit()
    {
        // The player logs in with the Enter key instead of a button. On a desktop, Escape is the back key.
        StartGame();
        LogIn(button: null);
        Input.Feed(InputEvent.KeyDown(Key.Escape));
        RunUntil(() => FindActive("dialog(Clone)") is not null);
        // The map ignores touches on the dialog.
        Assert.True(LuaAssistantCommonUtil.IsIn2DUIArea(new(Screen.Width / 2f, Screen.Height / 2f, 0f)));
        // Scripts can also close a panel after a delay.
        Scripts.luaState!.RunText("require 'Logic.UI.Panels'.Close('Dialog', 0.1)");
        RunUntil(() => FindActive("dialog(Clone)") is null);
    }

    [Fact]
    public void The_back_key_affects_the_front_panel_even_if_another_one_opens_behind_it()
    {
        StartGame();
        LogIn();
        game.CloseConnections();
        RunUntil(() => FindActive("dialog(Clone)") is not null);
        // The lobby opens behind the dialog, as it does at the end of the intro. If the back key affected the lobby, the question whether
        // to quit would replace the dialog. The dialog itself stays open, because it has to be answered.
        Scripts.luaState!.RunText("require 'Logic.UI.Panels'.Open 'Lobby' LuaAndroidHelper.OnBackPressed()");
        Assert.Equal("Connection", Text("dialog(Clone)/Question/Card/Title"));
    }

    [Fact]
    public void The_game_that_a_sample_scene_has_started_ends_with_the_scene()
    {
        // The scene "commanders" starts a game of its own each time. The scene "first" needs no game, so none may be left there.
        for (var i = 0; i < 3; i++)
        {
            SampleScenes.Open("commanders");
            RunUntil(() => FindActive("commanders(Clone)/List/Row(Clone)") is not null);
        }
        SampleScenes.Open("first");
        RunUntil(() => FindActive("Tank") is not null);
        Assert.Null(FindActive("commanders(Clone)"));
        Assert.Null(LuaState.Current);
        Assert.Null(EntityAdminUtil.Running);
        Assert.Empty(Errors);
    }

    [Fact]
    public void On_a_device_the_platform_asks_for_the_terms_and_logs_the_player_in()
    {
        const string Dialog = "platformdialog(Clone)";
        const string LeftButton = Dialog + "/Question/Card/Left", RightButton = Dialog + "/Question/Card/Right";
        const string PlayerName = "lobby(Clone)/Top/Header/Name";
        ServiceSettings.Current = new() { DeviceBuild = true };
        StartGame();
        RunUntil(() => FindActive(Dialog) is not null);
        Assert.Equal("", Main.appUid);

        // The left button declines the terms, which quits the game.
        Click(LeftButton);
        RunUntil(() => App.QuitRequested);

        // The test runs on, so ask the player again. The right button accepts the terms, and the platform then logs in a new guest.
        MovrinSDKUtil.OvkStartTermsV2ViewConfirm();
        Click(RightButton);
        RunUntil(() => Text(PlayerName) is { Length: > 0 });
        Assert.Equal(1, KeyValueStore.GetInt("PlayerTerms"));
        Assert.StartsWith("Guest", Main.appUid);
        Assert.Equal(Main.appUid, Text(PlayerName));
        Assert.NotEqual("", Main.appToken);
        Assert.DoesNotContain(log, text => text.Contains(Main.appToken));

        // The player opens the dialog about the account. Its left button changes to another account, which has another player id.
        var (firstAccount, firstPlayerId) = (Main.appUid, DataCacheUtil.GetSelfPlayerId());
        MovrinSDKUtil.SwitchOrBindAccount();
        Click(LeftButton);
        RunUntil(() => Text(PlayerName) is { Length: > 0 } name && name != firstAccount);
        Assert.NotEqual(firstPlayerId, DataCacheUtil.GetSelfPlayerId());

        // The platform reports a failed login (the default result). The client repeats the login as soon as there is a network.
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
    public void A_player_who_has_accepted_the_terms_is_logged_in_without_a_question()
    {
        ServiceSettings.Current = new() { DeviceBuild = true };
        KeyValueStore.Set("PlayerTerms", 1);
        StartGame();
        RunUntil(() => MainLoop.Instance is { appUid.Length: > 0 });
    }

    /// <param name="chosen">The language that the player has chosen, or an empty text. The language of the system is German.</param>
    [Theory]
    [InlineData("", LangDefine.GE)]
    [InlineData(LangDefine.FR, LangDefine.FR)]
    public void The_language_of_the_system_is_used_until_the_player_chooses_another(string chosen, string expected)
    {
        App.Language = SystemLanguage.German;
        KeyValueStore.Set("lang", chosen);
        StartGame();
        RunUntil(() => MainLoop.Instance.IsAlive());
        Assert.Equal(expected, VersionUpdateLanguage.currLang);
    }

    [Fact]
    public void Without_content_updates_the_login_opens_immediately()
    {
        // Switch content updates off, and stop their server. If the client still waited for an update, the start would fail.
        VersionConst.AppConfig.BackdoorMode = "None";
        content.Dispose();
        StartGame();
        RunUntil(() => FindActive("login(Clone)") is not null);
        Assert.Null(FindActive("preloadpanel(Clone)"));
        // Ignore the error about scheduled notifications. An earlier test can cause it, by a request that is still running when the server
        // of that test is closed. There must be no other errors.
        Assert.DoesNotContain(Errors, error => !error.Contains("The scheduled notifications could not be listed"));
    }

    [Fact]
    public void Without_any_panels_the_program_ends_with_an_error_message()
    {
        // Hide the bundle with the launch panels, and stop the content server. So the content update fails, and no panel can tell the
        // player.
        var panels = $"{VersionConst.StreamingVersionPath}/assets/trelm/hotfixresources/prefabs/ui/defaultui_assetbundle";
        File.Move(panels, panels + ".away");
        content.Dispose();
        try
        {
            StartGame();
            RunUntil(() => App.Failure is not null);
        }
        // The other tests need the bundle, because they use the same files.
        finally { File.Move(panels + ".away", panels); }
    }

    [Fact]
    public void If_the_scripts_are_missing_the_player_can_retry_the_start()
    {
        const string bundle = "lua_logic.zorab3d";
        var scriptsPath = $"{VersionConst.StreamingVersionPath}/assets/temp/lua/{bundle}";
        // Hide a bundle of scripts, and bring it back before the player retries.
        File.Move(scriptsPath, scriptsPath + ".away");
        StartGame();
        RunUntil(() => FindActive("Popup") is not null);
        Assert.Contains(Errors, error => error.Contains("AddBundle fail. bundleName:assets/temp/lua/" + bundle));
        Assert.False(Scripts.inited);
        File.Move(scriptsPath + ".away", scriptsPath);
        Click(RetryButton);
        RunUntil(() => FindActive("login(Clone)") is not null);
        Assert.Null(FindActive("preloadpanel(Clone)"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_content_updates_damaged_patches_are_not_used(bool restartsProgram)
    {
        // Switch content updates off, and put a damaged bundle of scripts into the folder of the patches.
        VersionConst.AppConfig.BackdoorMode = "None";
        Directory.CreateDirectory(VersionConst.PatchResourceRoot + "/assets/temp/lua");
        File.WriteAllText(VersionConst.PatchResourceRoot + "/assets/temp/lua/lua_logic.zorab3d", "damaged");
        StartGame();
        RunUntil(() => FindActive("Popup") is not null);
        // By now, the client has noticed the damage. It deletes the patch when the player retries, or else at the next start.
        if (restartsProgram)
        {
            Scenes.Clear();
            ResourcesMgr.Forget();
            StartGame();
        }
        else Click(RetryButton);
        RunUntil(() => FindActive("login(Clone)") is not null && FindActive("preloadpanel(Clone)") is null);
    }

    /// <param name="function">The function of the scripts that fails in the broken patch.</param>
    /// <param name="before">Code that this function runs before it fails.</param>
    /// <param name="installedByOtherProcess">True when another process of the game installs the working patch first.</param>
    [Theory]
    [InlineData("InitLuaTable")]
    [InlineData("OnInitComplete")]
    [InlineData("OnVersionUpdateFinish")]
    [InlineData("OnVersionUpdateFinish", "Panels.Open 'Login'")]
    [InlineData("OnVersionUpdateFinish", "", true)]
    public void A_patch_with_broken_scripts_can_be_replaced_by_a_working_one(
        string function, string before = "", bool installedByOtherProcess = false)
    {
        // The test publishes its patches on a server of its own, which also needs the sample's list of game servers. This list is in the
        // folder "served", next to the folder "app".
        FileUtils.CopyDirectory(App.DataPath[..^"app".Length] + "served", In("served"), "serverlist.txt");
        VersionConst.BackdoorRootUrl = Server.Url;

        // Publish a patch with a broken script. The start fails, and the client shows a dialog.
        Publish(1, $"function LuaMainLoop.{function}() {before} error 'broken' end");
        StartGame();
        RunUntil(() => FindActive("Popup") is not null);
        CreateMissingFigure();

        // Publish a patch that works, which another process may install first. Then the player retries.
        Publish(2, addedCode: "");
        if (installedByOtherProcess)
        {
            using var other = StartUpdate();
            other.WaitForExit();
        }
        Click(RetryButton);
        RunUntil(() => FindActive("login(Clone)") is not null && FindActive("preloadpanel(Clone)") is null);
        // The new patch may contain the figure that was missing, so the client looks for it again and logs the second error.
        CreateMissingFigure();
        Assert.Equal(2, Errors.Count(static error => error.Contains("Instanced Unit Recruit was not found.")));
        Assert.True(LuaAssistantCommonUtil.IsSensitiveWords("word2"));
        // The launch panels stayed open while both patches were installed, so their pictures must still be loaded.
        Assert.DoesNotContain(Scenes.FindAll<UIImage>(), image => image.atlas is { } atlas && !atlas.IsAlive());

        static void CreateMissingFigure() => Assert.Null(FactoryInstanced.Instance.Create("Recruit"));

        void Publish(int revision, string addedCode)
        {
            // Publish a patch that appends code to the first script. The patch also forbids one word: "word1" for revision 1, "word2" for
            // revision 2.
            var script = File.ReadAllText($"{SampleContentTests.Sample}/scripts/LuaMainLoop.lua");
            Write("assets/temp/lua/lua.zorab3d", "assets/temp/lua/luamainloop.lua.bytes", $"{script}\n{addedCode}");
            const string texts = "assets/trelm/hotfixresources/prefabs/text";
            Write($"{texts}_assetbundle", $"{texts}/sensitivewords01.txt", $"word{revision}");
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

    /// <param name="file">The file of the patches that is damaged.</param>
    /// <param name="isEmptied">True to remove the content of the file, and false to overwrite it with zeros.</param>
    [Theory]
    [InlineData("Android", false)]                                      // The list of all bundles.
    [InlineData("rawFileRecords.txt", true)]                            // The list of all assets, with their bundles.
    [InlineData("assets/temp/lua/lua_gamedata.zorab3d", false)]         // A bundle of scripts.
    public void Damaged_patches_are_downloaded_again(string file, bool isEmptied)
    {
        // Install the patches. Without a network, the player can only retry. With mobile data, the player first has to allow the download.
        Network.SimulatedReachability = NetworkReachability.None;
        StartGame();
        RunUntil(() => FindActive("Popup") is not null);
        Network.SimulatedReachability = NetworkReachability.MobileData;
        Click(RetryButton);
        RunUntil(() => FindActive("Popup") is not null);
        Assert.False(VersionUpdateSystem.Instance!.ConfirmDownload);
        const string allowButton = "Popup/Card/Right";
        Click(allowButton);
        // On a local network, the next start will download without a question.
        Network.SimulatedReachability = NetworkReachability.Local;
        RunUntil(() => FindActive("login(Clone)") is not null);

        // End the first run of the game.
        Scripts.Close();
        Scenes.Clear();
        ResourcesMgr.Forget();

        // Damage the installed file, and start the game again.
        var path = $"{VersionConst.PatchResourceRoot}/{file}";
        var whole = File.ReadAllBytes(path);
        File.WriteAllBytes(path, new byte[isEmptied ? 0 : whole.Length]);
        StartGame();
        RunUntil(() => FindActive("login(Clone)") is not null && FindActive("preloadpanel(Clone)") is null);
        Assert.Equal(whole, File.ReadAllBytes(path));
    }

    [Fact]
    public void Scripts_schedule_reminders_once_per_absence()
    {
        StartGame();
        // Use the login button for developers, so that it is tested, too. It leads to the same game as the normal one.
        LogIn("GMLoginBtn");
        // Replace functions of the scripts by others that note their calls. The client has stored the old functions, so let it forget them.
        Scripts.luaState!.RunText("""
            heard = ''
            luaEntityAdminInst.ClientMsgUtil.TrigEvtAddLocalNotification = function() heard = heard .. 'away ' end
            for _, name in ipairs { 'OnApplicationPause', 'OnApplicationFocus', 'OnApplicationQuit', 'OnDisconnect' } do
                LuaMainLoop[name] = function() heard = heard .. name .. ' ' end
            end
            """);
        Scripts.ClearCachedLuaReferences();
        var device = PushSdk.Install();

        // The player leaves, which is reported twice, comes back and leaves again. Then the game gets the focus, loses it again and quits.
        foreach (var paused in (bool[])[true, true, false, true]) MethodCalls.Notify(Main.Object, "OnAppPause", paused);
        foreach (var focused in (bool[])[true, false]) MethodCalls.Notify(Main.Object, "OnAppFocus", focused);
        MethodCalls.Notify(Main.Object, "OnAppQuit");
        // For each absence, the scripts schedule their reminders once, which they note as "away".
        string[] expected =
        [
            "OnApplicationPause away ",             // The player leaves.
            "OnApplicationPause ",                  // The same absence is reported again.
            "OnApplicationPause ",                  // The player comes back.
            "OnApplicationPause away ",             // The player leaves again.
            "OnApplicationFocus ",                  // The game gets the focus.
            "OnApplicationFocus away ",             // The game loses the focus.
            "OnApplicationQuit OnDisconnect ",      // The game quits, and closes its connection.
        ];
        Assert.Equal(string.Concat(expected), Scripts.luaState.Globals.Get<string>("heard"));
        // The player has come back twice. Each time, the waiting reminders and those on the screen are removed.
        Assert.Equal(["clear waiting", "clear shown", "clear waiting", "clear shown"], device.Calls);
    }

    [Fact]
    public void The_main_loop_updates_figures_and_releases_unused_assets()
    {
        StartGame();
        RunUntil(() => MainLoop.Instance.IsAlive());
        // A figure waits for its update. Nobody uses the asset "spare", so it has to be released after 0.05 seconds.
        var figure = new InstancedThread.Character();
        Main.m_instancedThread.UpdateCharacter(figure, draw: true);
        ResourcesMgr.assetUnloadTime = 0.05f;
        ResourcesMgr.Instance.AddAsset("spare", new TextAsset([]));
        GameLoop.Step(0.1f);
        Assert.Null(ResourcesMgr.Instance.GetAssetProxy("spare"));
        // The frame has handled the figure and removed it from the list of figures to update.
        Assert.Equal(-1, figure.registered);
    }

    [Fact]
    public void Scripts_can_control_the_launch_panels()
    {
        StartGame();
        RunUntil(() => MainLoop.Instance.IsAlive());
        LuaAssistantCommonUtil.OpenLoadingPanel("Maps");
        LuaAssistantCommonUtil.SetLoadingPanelProcessVal(0.5f);
        var loading = Main.m_LoadingPanel!;
        Assert.Equal(("Maps", 0.5f), (loading.LoadingTitle!.text, loading.LoadingProcess!.fillAmount));
        // This removes the panel instead of only hiding it.
        LuaAssistantCommonUtil.SetServicePanelActive(false);
        Assert.Null(Main.m_ServicePanel);
    }

    [Fact]
    public void A_map_that_loads_after_the_player_has_left_is_not_shown()
    {
        const string Map = "assets/trelm/maps/isle.asset";
        StartGame();
        // Before the login, the content update may still replace the content, and would then drop the request for the map.
        RunUntil(() => FindActive("login(Clone)") is not null);
        var world = new GameObject("world").Add<World2D>();
        var shownMapCount = 0;
        World2D.OnMapLoaded += () => shownMapCount++;
        world.LoadMapAsync(id: 1, Map, pivotX: 0, pivotY: 0, loadType: 0);
        EngineObject.DestroyNow(world.Object);

        // Wait until the map has been loaded.
        var isLoaded = false;
        ResourcesMgr.Instance.LoadAsync<MapInfo>(Map, _ => isLoaded = true);
        RunUntil(() => isLoaded);
        Assert.Equal(0, shownMapCount);
    }

    /// <summary>Delays of less than 0.01 seconds count as zero.</summary>
    [Theory]
    [InlineData(0.009f, true)]
    [InlineData(0.01f, false)]
    public void Actions_run_within_the_call_if_their_delay_is_almost_zero(float delay, bool runsWithinCall)
    {
        StartGame();
        RunUntil(() => MainLoop.Instance.IsAlive());
        var ran = false;
        Main.Invoke(() => ran = true, delay);
        Assert.Equal(runsWithinCall, ran);
        RunUntil(() => ran);
    }

    /// <summary>The built content of the sample. It is built once for all tests, because this takes long.</summary>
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
}
