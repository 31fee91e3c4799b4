using System.Text.RegularExpressions;
using Trelm.Content;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>What resource ids stand for, which sounds weapons make, and which letters names may have.</summary>
public static partial class DataCacheUtil
{
    /// <summary>Null for an empty id. The scripts are asked once: an id that they don't know keeps an empty record.</summary>
    public static GameResourceProxy? GetResourceProxy(string? resId)
    {
        if (string.IsNullOrEmpty(resId)) return null;
        if (Cache.gameResources.TryGetValue(resId, out var resource)) return resource;
        Cache.gameResources.Add(resId, resource = new());
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncSetGameResourceProxyData, resId);
        return resource;
    }

    public static void SetResourceProxyData(string resId, string? path, int poolType, int maxPoolSize, float lifeTime, int category)
    {
        if (!Cache.gameResources.TryGetValue(resId, out var resource)) return;
        (resource.resPath, resource.poolType, resource.maxPoolSize, resource.resLifeTime, resource.category) = (path ?? "", poolType, maxPoolSize, lifeTime, category);
    }

    public static string? GetGameResourcesPath(string? resId) => GetResourceProxy(resId)?.resPath;
    public static void ClearResourceProxy() => Cache.gameResources.Clear();

    /// <summary>The scripts are asked once for each mesh, and may have no answer.</summary>
    public static string? GetCombatUnitWeaponSoundPath(int meshId)
    {
        if (Cache.combatUnitWeaponSoundPaths.TryGetValue(meshId, out var path)) return path;
        return Cache.combatUnitWeaponSoundPaths[meshId] = LuaFunctionCallUtil.Invoke<string?>(LuaMgr.Running?.LuaFuncGetCombatUnitWeaponSoundPath, meshId);
    }

    public static void ClearCombatUnitWeaponSoundPaths() => Cache.combatUnitWeaponSoundPaths.Clear();

    /// <summary>Matches one character that names may have; null where the scripts don't say.</summary>
    public static Regex? TryGetNameUniCodeRegex()
    {
        if (Cache.NameUniCodeRegex is null) LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncTryGetNameUnicodeRegionData);
        return Cache.NameUniCodeRegex;
    }

    /// <param name="config">Characters and ranges, as between the brackets of a regular expression.</param>
    public static void CreateNameUnicodeRegex(string config) => Cache.NameUniCodeRegex = new($"^[{config}]$", RegexOptions.CultureInvariant);
}
