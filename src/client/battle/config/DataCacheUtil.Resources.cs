using System.Text.RegularExpressions;
using Trelm.Content;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Configuration of resources, of weapon sounds, and of the characters that are allowed in names.</summary>
public static partial class DataCacheUtil
{
    /// <summary>
    /// Returns the configuration of a resource, or null for an empty id. The scripts are asked only once for each id. If they do not know
    /// it, the configuration stays empty.
    /// </summary>
    public static GameResourceProxy? GetResourceProxy(string? resId)
    {
        if (string.IsNullOrEmpty(resId)) return null;
        if (Cache.gameResources.TryGetValue(resId, out var resource)) return resource;
        resource = new();
        Cache.gameResources.Add(resId, resource);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncSetGameResourceProxyData, resId);
        return resource;
    }

    /// <summary>
    /// Fills the configuration that <see cref="GetResourceProxy"/> has created. <see cref="GameResourceProxy"/> describes the values.
    /// </summary>
    public static void SetResourceProxyData(string resId, string? path, int poolType, int maxPoolSize, float lifeTime, int category)
    {
        if (!Cache.gameResources.TryGetValue(resId, out var resource)) return;
        resource.resPath = path ?? "";
        resource.poolType = poolType;
        resource.maxPoolSize = maxPoolSize;
        resource.resLifeTime = lifeTime;
        resource.category = category;
    }

    public static string? GetGameResourcesPath(string? resId) => GetResourceProxy(resId)?.resPath;
    public static void ClearResourceProxy() => Cache.gameResources.Clear();

    /// <summary>
    /// Returns the sound that a figure with this mesh makes when it fires, or null. The scripts are asked only once for each mesh.
    /// </summary>
    public static string? GetCombatUnitWeaponSoundPath(int meshId)
    {
        if (Cache.combatUnitWeaponSoundPaths.TryGetValue(meshId, out var path)) return path;
        path = LuaFunctionCallUtil.Invoke<string?>(LuaMgr.Running?.LuaFuncGetCombatUnitWeaponSoundPath, meshId);
        Cache.combatUnitWeaponSoundPaths[meshId] = path;
        return path;
    }

    public static void ClearCombatUnitWeaponSoundPaths() => Cache.combatUnitWeaponSoundPaths.Clear();

    /// <summary>Returns an expression that matches a single character allowed in names, or null when the scripts provide none.</summary>
    public static Regex? TryGetNameUniCodeRegex()
    {
        if (Cache.NameUniCodeRegex is null) LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncTryGetNameUnicodeRegionData);
        return Cache.NameUniCodeRegex;
    }

    /// <summary>Sets which characters are allowed in names.</summary>
    /// <param name="config">Characters and ranges such as "a-z", in the syntax of a character class in a regular expression.</param>
    public static void CreateNameUnicodeRegex(string config) =>
        Cache.NameUniCodeRegex = new($"^[{config}]$", RegexOptions.CultureInvariant);
}
