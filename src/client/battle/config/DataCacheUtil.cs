using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// Access to the configuration of armies, weapons, buildings and so on. Scripts provide the configuration on demand: when the battle needs
/// one that is missing, this class calls a script function, which uses the other methods of this class to create and fill it.
/// </summary>
[Exposed]
public static partial class DataCacheUtil
{
    /// <summary>The camera that <see cref="GetCamHeight"/> uses.</summary>
    static Camera? heightCam;

    static DataCacheComponent Cache => EntityAdminUtil.MyEntityAdmin.dataCacheComp;

    /// <summary>True once the player has seen the intro.</summary>
    public static bool IsIntroFinish { get => Cache.isIntroFinish; set => Cache.isIntroFinish = value; }

    /// <summary>Clears the data about the player and the pool of units. Configuration records and settings stay.</summary>
    public static void OnRestartGame()
    {
        var cache = Cache;
        cache.baseUnits.Clear();
        cache.selfGuildId = 0;
        cache.selfPlayerId = 0;
        cache.selfCityId = 0;
        cache.isIntroFinish = false;
    }

    /// <inheritdoc cref="OnRestartGame"/>
    public static void OnChangeMap() => OnRestartGame();

    /// <summary>Returns the id of the player. The scripts are asked for it until they know it.</summary>
    public static uint GetSelfPlayerId()
    {
        var cache = Cache;
        if (cache.selfPlayerId == 0) cache.selfPlayerId = LuaFunctionCallUtil.Invoke<uint>(LuaMgr.Running?.LuaFuncGetSelfPlayerId);
        return cache.selfPlayerId;
    }

    public static void ClearSelfPlayerId() => Cache.selfPlayerId = 0;

    /// <summary>Returns the id of the player's city. The scripts are asked for it until they know it.</summary>
    public static int GetSelfCityId()
    {
        var cache = Cache;
        if (cache.selfCityId == 0) cache.selfCityId = LuaFunctionCallUtil.Invoke<int>(LuaMgr.Running?.LuaFuncGetSelfCityId);
        return cache.selfCityId;
    }

    public static void ClearSelfCityId() => Cache.selfCityId = 0;

    /// <summary>Returns the id of the player's alliance, or 0 for none.</summary>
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

    /// <summary>
    /// Returns the height of the player's camera. The first camera that was found is used until it is destroyed, even when the scripts set
    /// another one.
    /// </summary>
    public static float GetCamHeight()
    {
        if (!heightCam.IsAlive()) heightCam = Cache.curCtrlCam;
        return heightCam.IsAlive() ? heightCam.Transform.Position.Y : 0f;
    }

    /// <summary>Sets how long the network connection waits for data in each frame.</summary>
    public static void SetPollReadWaitTime(int microseconds) => ConstantDefine.pollReadWaitTime = microseconds;

    /// <summary>Sets the camera heights at which the map changes between its detailed view and the thumbnail.</summary>
    /// <param name="height">From this height on, the thumbnail fades in.</param>
    /// <param name="blendRange">The thumbnail is fully visible when the camera is higher by this distance.</param>
    /// <param name="areaBorderHeight">Borders of areas are visible up to this height.</param>
    /// <param name="areaPathHeight">Paths are visible up to this height.</param>
    public static void SetThumbviewHeight(float height, float blendRange, float areaBorderHeight, float areaPathHeight)
    {
        World2D.thumbnailViewHeightMin = height;
        World2D.thumbnailViewHeightMax = height + blendRange;
        World2D.thumbnailAreaBorderHeight = areaBorderHeight;
        World2D.thumbnailAreaPathHeight = areaPathHeight;
    }

    public static void ClearEquipDatas() => Cache.equipDatas.Clear();

    /// <summary>
    /// Calls a script function that should create a missing record. Returns null when it does not; the next call then asks again.
    /// </summary>
    static T? AskScripts<TKey, T>(Dictionary<TKey, T> records, TKey key, LuaFunction? create) where TKey : notnull where T : class
    {
        LuaFunctionCallUtil.Call(create, key);
        return records.GetValueOrDefault(key);
    }

    /// <summary>Returns the record with this key, or adds an empty one.</summary>
    static T GetOrCreate<TKey, T>(Dictionary<TKey, T> records, TKey key) where TKey : notnull where T : new()
    {
        if (records.TryGetValue(key, out var record)) return record;
        record = new();
        records[key] = record;
        return record;
    }

    /// <summary>Adds an entry. Throws when the key already has one, because this means that the scripts have mixed up their ids.</summary>
    /// <param name="what">Describes the entry and its key in the error message.</param>
    static void AddNew<T>(Dictionary<int, T> entries, int key, T entry, string what)
    {
        if (!entries.TryAdd(key, entry)) throw new ArgumentException($"There is a {what} {key} already.");
    }

    /// <summary>Returns the resource id of the version of an effect that fits the current graphics quality.</summary>
    static string Fx(string? resId) => QualityCtrlUtil.GetFxResId(resId);

    /// <summary>Makes a table with an effect for each kind of ground.</summary>
    static Dictionary<BiomeType, string> FxByGround(string? grass, string? snow, string? desert, string? wasteland) => new(4)
    {
        [BiomeType.Grassland] = Fx(grass),
        [BiomeType.Snow] = Fx(snow),
        [BiomeType.Desert] = Fx(desert),
        [BiomeType.Wasteland] = Fx(wasteland),
    };

    /// <summary>Returns the transform of a point or attachment relative to its bone. The angles are in degrees.</summary>
    static Matrix PlaceOnBone(float x, float y, float z, float rotX, float rotY, float rotZ) =>
        Matrix.Place(new(x, y, z), Rotation.Euler(rotX, rotY, rotZ), Vector3.One);
}
