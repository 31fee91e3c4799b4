using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// The configuration cache as scripts and battle code use it. Records come from the scripts: who asks for one that is missing calls a script function,
/// which makes and fills the record through the members of this class before it returns.
/// </summary>
[Exposed]
public static partial class DataCacheUtil
{
    static Camera? heightCam;

    static DataCacheComponent Cache => EntityAdminUtil.MyEntityAdmin.dataCacheComp;

    /// <summary>The intro has been played.</summary>
    public static bool IsIntroFinish { get => Cache.isIntroFinish; set => Cache.isIntroFinish = value; }

    /// <summary>Forgets the player and the units; records and settings stay.</summary>
    public static void OnRestartGame()
    {
        var cache = Cache;
        cache.baseUnits.Clear();
        cache.selfGuildId = cache.selfPlayerId = 0;
        cache.selfCityId = 0;
        cache.isIntroFinish = false;
    }

    /// <inheritdoc cref="OnRestartGame"/>
    public static void OnChangeMap() => OnRestartGame();

    public static uint GetSelfPlayerId() =>
        Cache.selfPlayerId != 0 ? Cache.selfPlayerId : Cache.selfPlayerId = LuaFunctionCallUtil.Invoke<uint>(LuaMgr.Running?.LuaFuncGetSelfPlayerId);

    public static void ClearSelfPlayerId() => Cache.selfPlayerId = 0;

    public static int GetSelfCityId() =>
        Cache.selfCityId != 0 ? Cache.selfCityId : Cache.selfCityId = LuaFunctionCallUtil.Invoke<int>(LuaMgr.Running?.LuaFuncGetSelfCityId);

    public static void ClearSelfCityId() => Cache.selfCityId = 0;

    /// <summary>0 for none.</summary>
    public static uint GetSelfGuild() => Cache.selfGuildId;
    public static void SetSelfGuild(uint guildId) => Cache.selfGuildId = guildId;

    public static void SetCurCtrlCamDatas(int zoomLv, Camera? camera) => (Cache.zoomLv, Cache.curCtrlCam) = (zoomLv, camera);
    public static void SetHideBuildingHeadBarZoomLv(int zoomLv) => Cache.hideBuildingHeadBarZoomLv = zoomLv;
    public static void SetHideArmyHeadBarZoomLv(int zoomLv) => Cache.hideArmyHeadBarZoomLv = zoomLv;
    public static void SetHideBattleFxZoomLv(int zoomLv) => Cache.hideBattleFxZoomLv = zoomLv;
    public static void SetHideInstancedUnitZoomLv(int zoomLv) => Cache.hideInstancedUnitZoomLv = zoomLv;
    public static void SetGSTroopHeadBarOfficerDur(float seconds) => Cache.gsTroopHeadBarOfficerDur = seconds;
    public static void SetWorldMapOffset(float x, float y, float z) => Cache.GlobalMapOffset = new(x, y, z);
    public static void SetEmojiReplaceStr(string text) => Cache.emojiReplaceStr = text;
    public static string GetEmojiReplaceStr() => Cache.emojiReplaceStr;

    /// <summary>How high the player's camera stands. The first one found counts until it is gone, whatever the scripts set later.</summary>
    public static float GetCamHeight()
    {
        if (!heightCam.IsAlive()) heightCam = Cache.curCtrlCam;
        return heightCam.IsAlive() ? heightCam.Transform.Position.Y : 0f;
    }

    /// <summary>How long the connection waits for data in a frame.</summary>
    public static void SetPollReadWaitTime(int microseconds) => ConstantDefine.pollReadWaitTime = microseconds;

    /// <summary>The camera heights at which the map turns into its thumbnail, and up to which it shows borders and paths.</summary>
    public static void SetThumbviewHeight(float height, float blendRange, float areaBorderHeight, float areaPathHeight)
    {
        World2D.thumbnailViewHeightMin = height;
        World2D.thumbnailViewHeightMax = height + blendRange;
        World2D.thumbnailAreaBorderHeight = areaBorderHeight;
        World2D.thumbnailAreaPathHeight = areaPathHeight;
    }

    public static void ClearEquipDatas() => Cache.equipDatas.Clear();

    /// <summary>Asks the scripts for a record; null where they made none, and the next request asks again.</summary>
    static T? Pull<TKey, T>(Dictionary<TKey, T> records, TKey key, LuaFunction? create) where TKey : notnull where T : class
    {
        LuaFunctionCallUtil.Call(create, key);
        return records.GetValueOrDefault(key);
    }

    static T GetOrMake<TKey, T>(Dictionary<TKey, T> records, TKey key) where TKey : notnull where T : new() =>
        records.TryGetValue(key, out var record) ? record : records[key] = new();

    /// <summary>The first entry of a key stays; who adds another has mixed up ids, and hears of it.</summary>
    static void AddNew<T>(Dictionary<int, T> entries, int key, T entry, string what)
    {
        if (!entries.TryAdd(key, entry)) throw new ArgumentException($"There is a {what} {key} already.");
    }

    static string Fx(string? resId) => QualityCtrlUtil.GetFxResId(resId);

    /// <summary>An effect for each kind of ground.</summary>
    static Dictionary<BiomeType, string> FxByGround(string? grass, string? snow, string? desert, string? wasteland) => new(4)
    {
        [BiomeType.Grassland] = Fx(grass),
        [BiomeType.Snow] = Fx(snow),
        [BiomeType.Desert] = Fx(desert),
        [BiomeType.Wasteland] = Fx(wasteland),
    };

    static Matrix PlaceOnBone(float x, float y, float z, float rotX, float rotY, float rotZ) =>
        Matrix.Place(new(x, y, z), Rotation.Euler(rotX, rotY, rotZ), Vector3.One);
}
