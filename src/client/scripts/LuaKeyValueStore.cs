namespace Trelm.Scripts;

/// <summary>Gives scripts access to the settings of the player, which are saved on this device.</summary>
[Exposed, ScriptName("KeyValueStore")]
public static class LuaKeyValueStore
{
    public static bool Has(string key) => KeyValueStore.Has(key);
    public static string GetText(string key, string missing = "") => KeyValueStore.GetText(key, missing);
    public static int GetInt(string key, int missing = 0) => KeyValueStore.GetInt(key, missing);
    public static void Set(string key, string? value) => KeyValueStore.Set(key, value ?? "");
    public static void Set(string key, int value) => KeyValueStore.Set(key, value);
    public static void Save() => KeyValueStore.Save();
}
