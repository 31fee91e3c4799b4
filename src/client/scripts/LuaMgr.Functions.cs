namespace Trelm.Scripts;

/// <summary>This part of the class finds the tables and functions of the scripts that the client uses by their names.</summary>
/// <remarks>
/// Each property looks its value up when it is first used, and keeps it until the Lua state closes. If the scripts don't have it, the
/// property is null and looks again the next time.
/// </remarks>
public sealed partial class LuaMgr
{
    /// <summary>All tables and functions that the properties below keep. <see cref="ClearCachedLuaReferences"/> releases them.</summary>
    readonly List<LuaReference> cached = [];

    public LuaTable? luaMainLoop => Cache(ref field, luaState?.Globals, "LuaMainLoop");
    public LuaTable? luaEntityAdminInst => Cache(ref field, luaState?.Globals, "luaEntityAdminInst");
    public LuaTable? luaProtocalDataMgr => Cache(ref field, luaState?.Globals, "luaProtocalDataMgr");
    public LuaTable? LuaAndroidHelper => Cache(ref field, luaState?.Globals, "LuaAndroidHelper");
    public LuaTable? QualitySettingUtil => Cache(ref field, luaState?.Globals, "QualitySettingUtil");

    /// <summary>
    /// The table of the scripts' console for developers. Its function Execute runs a text as Lua code. Unlike the other tables, this one is
    /// looked up each time.
    /// </summary>
    public LuaTable? DebugMgr => luaState?.Globals.GetTable("DebugMgr");

    public LuaTable? LuaDataConfigCacheUtil => Cache(ref field, luaEntityAdminInst, "DataConfigCacheUtil");
    public LuaTable? DataConfigUtil => Cache(ref field, luaEntityAdminInst, "DataConfigUtil");
    public LuaTable? SelfPlayerDataUtil => Cache(ref field, luaEntityAdminInst, "SelfPlayerDataUtil");
    public LuaTable? MapArmyUtil => Cache(ref field, luaEntityAdminInst, "MapArmyUtil");
    public LuaTable? ViewCommonUtil => Cache(ref field, luaEntityAdminInst, "ViewCommonUtil");
    public LuaTable? MapUtil => Cache(ref field, luaEntityAdminInst, "MapUtil");
    public LuaTable? RichTextCallbackUtil => Cache(ref field, luaEntityAdminInst, "RichTextCallbackUtil");
    public LuaTable? LuaPanelUtil => Cache(ref field, luaEntityAdminInst, "LuaPanelUtil");
    public LuaTable? EquipUtil => Cache(ref field, luaEntityAdminInst, "EquipUtil");
    public LuaTable? SimBattleUtil => Cache(ref field, luaEntityAdminInst, "SimBattleUtil");
    public LuaTable? MovrinSDKUtil => Cache(ref field, luaEntityAdminInst, "MovrinSDKUtil");
    public LuaTable? HeadIconAvatarUtil => Cache(ref field, luaEntityAdminInst, "HeadIconAvatarUtil");
    public LuaTable? ClientMsgUtil => Cache(ref field, luaEntityAdminInst, "ClientMsgUtil");
    public LuaTable? SpawnObjSystem => Cache(ref field, luaEntityAdminInst, "SpawnObjSystem");
    public LuaTable? DungeonAreaUtil => Cache(ref field, luaEntityAdminInst, "DungeonAreaUtil");

    public LuaFunction? LuaFuncOnVersionUpdateFinish => Cache(ref field, luaMainLoop, "OnVersionUpdateFinish");
    public LuaFunction? LuaFuncOnApplicationQuit => Cache(ref field, luaMainLoop, "OnApplicationQuit");
    public LuaFunction? LuaFuncOnApplicationPause => Cache(ref field, luaMainLoop, "OnApplicationPause");
    public LuaFunction? LuaFuncOnApplicationFocus => Cache(ref field, luaMainLoop, "OnApplicationFocus");
    public LuaFunction? LuaFuncOnConnectSuccess => Cache(ref field, luaMainLoop, "OnConnectSuccess");
    public LuaFunction? LuaFuncOnDisconnect => Cache(ref field, luaMainLoop, "OnDisconnect");
    public LuaFunction? LuaFuncOnPCInitOssData => Cache(ref field, luaMainLoop, "OnPCInitOssData");
    public LuaFunction? LuaFuncOnGMLogin => Cache(ref field, luaMainLoop, "OnGMLogin");
    public LuaFunction? OnAssetLoad => Cache(ref field, luaMainLoop, "OnAssetLoad");
    public LuaFunction? OnMapLoaded => Cache(ref field, luaMainLoop, "OnMapLoaded");
    public LuaFunction? OnMapUnloaded => Cache(ref field, luaMainLoop, "OnMapUnloaded");
    public LuaFunction? LuaFuncOnTriggerUIEvent => Cache(ref field, luaMainLoop, "OnTriggerUIEvent");
    public LuaFunction? LuaFuncOnDisposeUIEvent => Cache(ref field, luaMainLoop, "OnDisposeUIEvent");

    public LuaFunction? LuaFuncHandleMsg => Cache(ref field, luaProtocalDataMgr, "HandleMsg");

    public LuaFunction? LuaFuncOnBackPressed => Cache(ref field, LuaAndroidHelper, "OnBackPressed");

    public LuaFunction? LuaFuncSetQuality => Cache(ref field, QualitySettingUtil, "SetSettingGroup");

    public LuaFunction? LuaFuncTryCreateCacheArmyData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateArmyData");
    public LuaFunction? LuaFuncTryCreateCacheWeaponData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateWeaponData");
    public LuaFunction? LuaFuncTryCreateCacheBuildingData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateBuildingData");
    public LuaFunction? LuaFuncTryCreateOfficerSkillData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateOfficerSkillData");
    public LuaFunction? LuaFuncTryCreateCacheMeshData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateCacheMeshData");
    public LuaFunction? LuaFuncTryCreateCacheDummyPointData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateCacheDummyPointData");
    public LuaFunction? LuaFuncTryCreateCacheAttachmentData => Cache(ref field, LuaDataConfigCacheUtil, "TryCreateCacheAttachmentData");
    public LuaFunction? LuaFuncSetGameResourceProxyData => Cache(ref field, LuaDataConfigCacheUtil, "SetGameResourceProxyData");
    public LuaFunction? LuaFuncTryGetNameUnicodeRegionData => Cache(ref field, LuaDataConfigCacheUtil, "TryGetNameUnicodeRegionData");

    public LuaFunction? LuaFuncGetConfigDataCombatUnitType => Cache(ref field, DataConfigUtil, "GetConfigDataCombatUnitType");
    public LuaFunction? LuaFuncGetConfigDataCombatUnitArmyMeshId => Cache(ref field, DataConfigUtil, "GetConfigDataCombatUnitArmyMeshId");
    public LuaFunction? LuaFuncGetCombatUnitWeaponSoundPath => Cache(ref field, DataConfigUtil, "GetCombatUnitWeaponSoundPath");

    public LuaFunction? LuaFuncGetSelfPlayerId => Cache(ref field, SelfPlayerDataUtil, "GetSelfPlayerId");
    public LuaFunction? LuaFuncGetSelfCityId => Cache(ref field, SelfPlayerDataUtil, "GetSelfCityId");

    public LuaFunction? LuaFuncOnMapArmyHeadBarStatusChanged => Cache(ref field, MapArmyUtil, "OnMapArmyHeadBarStatusChanged");

    public LuaFunction? LuaFuncJumpMapExpAddFromCS => Cache(ref field, ViewCommonUtil, "JumpMapExpAddFromCS");

    public LuaFunction? OutputPartPositionInfo => Cache(ref field, EquipUtil, "OutputPartPositionInfo");

    public LuaFunction? SimRunFunc => Cache(ref field, SimBattleUtil, "RunFunc");

    public LuaFunction? LuaFuncChatCallBack => Cache(ref field, MovrinSDKUtil, "ChatCallBack");

    public LuaFunction? LuaFuncOnDownloadImgCallback => Cache(ref field, HeadIconAvatarUtil, "OnDownloadImgCallback");

    public LuaFunction? LuaFuncDestroyBuildingHeadBar => Cache(ref field, ClientMsgUtil, "TrigEvtRemoveCombatBuildingUI");
    public LuaFunction? LuaFuncCheckCameraMode => Cache(ref field, ClientMsgUtil, "TrigEvtCheckCameraMode");
    public LuaFunction? LuaFuncTrigEvtAddLocalNotification => Cache(ref field, ClientMsgUtil, "TrigEvtAddLocalNotification");
    public LuaFunction? LuaFuncTroopUnitDead => Cache(ref field, ClientMsgUtil, "TrigEvtTroopUnitDead");
    public LuaFunction? LuaFuncAudioArtilleryEntrenchment => Cache(ref field, ClientMsgUtil, "TrigEvtArtilleryEntrenchment");
    public LuaFunction? TrigEvtBattleHint => Cache(ref field, ClientMsgUtil, "TrigEvtBattleHint");
    public LuaFunction? TrigCSharpTroopDeadNotify => Cache(ref field, ClientMsgUtil, "TrigCSharpTroopDeadNotify");
    public LuaFunction? LuaFuncTrigEvtInitCombatInstancedWeapon => Cache(ref field, ClientMsgUtil, "TrigEvtInitCombatInstancedWeapon");
    public LuaFunction? LuaFuncGetFireSuppressCoefficient => Cache(ref field, ClientMsgUtil, "TrigEvtGetFireSuppressCoefficient");
    public LuaFunction? LuaFuncTroopUnitStartMove => Cache(ref field, ClientMsgUtil, "TrigEvtTroopUnitStartMove");
    public LuaFunction? LuaFuncTroopUnitStopMove => Cache(ref field, ClientMsgUtil, "TrigEvtTroopUnitStopMove");

    /// <summary>Releases all tables and functions. Each is looked up again when it is next used.</summary>
    public void ClearCachedLuaReferences()
    {
        foreach (var reference in cached) reference.Dispose();
        cached.Clear();
    }

    /// <summary>
    /// Called by the properties above: returns the table or function that the property has kept. If there is none, looks it up by its name
    /// and keeps it.
    /// </summary>
    /// <param name="field">Backing field of the property that calls this method.</param>
    /// <param name="table">Table that contains the value, or null when the scripts don't have this table.</param>
    T? Cache<T>(ref T? field, LuaTable? table, string name) where T : LuaReference
    {
        if (field is { IsAlive: true }) return field;
        field = table?.Get<T?>(name);
        if (field is not null) cached.Add(field);
        return field;
    }
}
