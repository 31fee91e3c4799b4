using Trelm.Content;
using Trelm.Scripts;

namespace Trelm.Tests;

/// <summary>Starting the scripts, and calling their functions from the client.</summary>
public sealed class LuaMgrTests : RunTest
{
    /// <summary>Script tables and functions with the names that the client looks up.</summary>
    const string Scripts = """
        calls = {}
        local function note(name) return function(...) calls[#calls + 1] = table.concat({name, ...}, ' ') end end
        luaEntityAdminInst = {
            ClientMsgUtil = { TrigEvtCheckCameraMode = function(mode) return mode == 3 end, TrigCSharpTroopDeadNotify = note 'dead' },
            SelfPlayerDataUtil = { GetSelfPlayerId = function() return 4294967295 end },
            DataConfigUtil = { GetCombatUnitWeaponSoundPath = function(mesh) if mesh > 0 then return 'gun' .. mesh end end },
        }
        """;

    readonly LuaMgr mgr = new();

    public LuaMgrTests() => Restart();

    public override void Dispose()
    {
        mgr.Close();
        base.Dispose();
    }

    [Fact]
    public void Setup_functions_run_in_order_and_the_start_is_reported_a_frame_later()
    {
        // Read single script files instead of bundles.
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        // BackdoorMode is the build channel from which the content is updated. Without a channel, there is no update, and the start ends
        // with a call of ShowLogin.
        VersionConst.AppConfig.BackdoorMode = "None";
        App.DataPath = Folder;
        Directory.CreateDirectory(LuaConst.luaDir);
        File.WriteAllText(LuaConst.luaDir + "/LuaMainLoop.lua", """
            heard, LuaMainLoop = {}, {}
            for _, name in ipairs { 'SetupZorabEnvironment', 'InitLuaEnvironment', 'InitLuaTable', 'OnInitComplete', 'ShowLogin' } do
                LuaMainLoop[name] = function() heard[#heard + 1] = name end
            end
            function Update() heard[#heard + 1] = 'Update' end
            """);
        mgr.Start(new GameObject("main").Transform);
        string[] start = ["SetupZorabEnvironment", "InitLuaEnvironment", "InitLuaTable"];
        Assert.Equal(start, mgr.luaState!.RunText<string[]>("return heard"));
        // The first frame reports the start with OnInitComplete and ShowLogin. From the second frame on, Update is called in every frame.
        GameLoop.Step();
        GameLoop.Step();
        // Compare only the first six calls, up to the first Update.
        Assert.Equal([.. start, "OnInitComplete", "ShowLogin", "Update"], mgr.luaState.RunText<string[]>("return heard").Take(6));
    }

    [Fact]
    public void Hot_fix_is_passed_to_the_running_scripts()
    {
        mgr.luaState!.RunText("function SetLuaHotfixMgr(fixes) fixed = fixes.number end");
        mgr.InstallHotfix("return { number = 7 }");
        Assert.Equal(7, mgr.luaState.RunText<int>("return fixed"));
    }

    [Fact]
    public void Script_functions_are_called_with_typed_arguments_and_results()
    {
        // In the scripts of this test, the first function returns whether the camera mode is 3. The second one returns the greatest
        // possible player id, and the third one "gun" with the number of a mesh.
        Assert.True(LuaFunctionCallUtil.Invoke<bool>(mgr.LuaFuncCheckCameraMode, 3));
        Assert.Equal(uint.MaxValue, LuaFunctionCallUtil.Invoke<uint>(mgr.LuaFuncGetSelfPlayerId));
        Assert.Equal("gun2", LuaFunctionCallUtil.Invoke<string>(mgr.LuaFuncGetCombatUnitWeaponSoundPath, 2));
        // For this argument, the function returns nothing.
        Assert.Null(LuaFunctionCallUtil.Invoke<string>(mgr.LuaFuncGetCombatUnitWeaponSoundPath, 0));
        // The function returns a text, which cannot be converted to a number.
        Assert.Throws<LuaException>(() => LuaFunctionCallUtil.Invoke<int>(mgr.LuaFuncGetCombatUnitWeaponSoundPath, 2));

        LuaFunctionCallUtil.Call(mgr.TrigCSharpTroopDeadNotify, 7u, 8u);
        Assert.Equal("dead 7 8", mgr.luaState!.RunText<string>("return calls[1]"));

        // A function is looked up only once.
        Assert.Same(mgr.LuaFuncCheckCameraMode, mgr.LuaFuncCheckCameraMode);
    }

    [Fact]
    public void Missing_function_is_skipped_or_causes_an_exception()
    {
        // The scripts define none of these functions. Most calls do nothing then.
        Assert.Null(mgr.LuaFuncOnConnectSuccess);
        LuaFunctionCallUtil.Call(mgr.LuaFuncOnConnectSuccess);
        LuaFunctionCallUtil.Call(mgr.LuaFuncTroopUnitDead, 1, Vector3.One, mgr);

        // Two overloads of Call throw an exception instead: those with a position and an int or a bool. The client does not use them.
        Assert.Throws<InvalidOperationException>(() => LuaFunctionCallUtil.Call(mgr.TrigEvtBattleHint, Vector3.One, 2));
        Assert.Throws<InvalidOperationException>(() => LuaFunctionCallUtil.Call(mgr.LuaFuncAudioArtilleryEntrenchment, Vector3.One, true));
        // Invoke throws an exception for every missing function, because its caller needs a result.
        Assert.Throws<InvalidOperationException>(() => LuaFunctionCallUtil.Invoke<int>(mgr.LuaFuncGetSelfCityId));

        // A missing function is looked up again each time, so it is found once the scripts define it.
        mgr.luaState!.RunText("LuaMainLoop = { OnConnectSuccess = function() connected = true end }");
        LuaFunctionCallUtil.Call(mgr.LuaFuncOnConnectSuccess);
        Assert.True(mgr.luaState.Globals.Get<bool>("connected"));
    }

    [Fact]
    public void After_a_restart_functions_come_from_the_new_Lua_state()
    {
        // Close the scripts. Calling one of their functions now does nothing.
        var old = mgr.LuaFuncCheckCameraMode;
        mgr.luaState!.Dispose();
        mgr.luaState = null;
        Assert.Null(mgr.LuaFuncCheckCameraMode);
        LuaFunctionCallUtil.Call(old);

        // The old function would return true for the mode 3.
        Restart();
        mgr.luaState!.RunText("function luaEntityAdminInst.ClientMsgUtil.TrigEvtCheckCameraMode() return false end");
        Assert.False(LuaFunctionCallUtil.Invoke<bool>(mgr.LuaFuncCheckCameraMode, 3));
    }

    /// <summary>Replaces the Lua state by a new one with the same scripts.</summary>
    void Restart()
    {
        mgr.ClearCachedLuaReferences();
        mgr.luaState?.Dispose();
        mgr.luaState = new LuaState();
        mgr.luaState.RunText(Scripts);
    }
}
