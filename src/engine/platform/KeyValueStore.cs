using System.Globalization;
using System.Text;

namespace Trelm.Engine;

/// <summary>Stores small settings of the user that survive a restart: texts and whole numbers, each under a key.</summary>
public static class KeyValueStore
{
    /// <summary>Milliseconds to wait for another window that is writing the file. This is longer than writing ever takes.</summary>
    const int LockTimeOut = 2000;

    static Dictionary<string, string>? values;
    static string loadedFolder = "";

    /// <summary>
    /// The keys that this run has changed and not saved yet. Only these are written, because another window may have changed the others.
    /// </summary>
    static readonly HashSet<string> changedKeys = [];

    // Changes that were not saved are lost at the end of a run, as they are when the process ends.
    static KeyValueStore() => App.RunEnded += static () => values = null;

    static string FilePath => Path.Combine(App.PersistentDataPath, "settings.json");

    /// <summary>All settings. They are read at first use, and again after <see cref="App.PersistentDataPath"/> has changed.</summary>
    static Dictionary<string, string> Values
    {
        get
        {
            if (values != null && loadedFolder == App.PersistentDataPath) return values;
            loadedFolder = App.PersistentDataPath;
            changedKeys.Clear();
            using var fileLock = Lock();
            return values = Read() ?? [];
        }
    }

    /// <summary>Keeps other windows from writing the file until the returned lock is disposed.</summary>
    static IDisposable? Lock() => FileLock.Take(FilePath + ".lock", LockTimeOut);

    static Dictionary<string, string>? Read()
    {
        try
        {
            if (File.Exists(FilePath)) return Json.Read<Dictionary<string, string>>(File.ReadAllText(FilePath));
        }
        catch (Exception exception) { Log.Error($"The settings in {FilePath} can't be read: {exception.Message}"); }
        return null;
    }

    public static bool Has(string key) => Values.ContainsKey(key);
    public static string GetText(string key, string missing = "") => Values.GetValueOrDefault(key, missing);

    public static int GetInt(string key, int missing = 0) =>
        int.TryParse(GetText(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : missing;

    public static void Set(string key, string value)
    {
        Values[key] = value;
        changedKeys.Add(key);
    }

    public static void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Remove(string key)
    {
        Values.Remove(key);
        changedKeys.Add(key);
    }

    public static void Clear()
    {
        changedKeys.UnionWith(Values.Keys);
        Values.Clear();
    }

    /// <summary>Writes the changed settings to the file. All others stay as they are in the file by now.</summary>
    public static void Save()
    {
        var current = Values;
        if (changedKeys.Count == 0) return;
        try
        {
            using var fileLock = Lock();
            WholeFile.Replace(FilePath, file => file.Write(Merge(current)), flush: true);
            changedKeys.Clear();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be written to {FilePath}: {exception.Message}");
        }
    }

    static byte[] Merge(Dictionary<string, string> current)
    {
        var all = Read() ?? new(current);
        foreach (var key in changedKeys)
        {
            if (current.TryGetValue(key, out var value)) all[key] = value;
            else all.Remove(key);
        }
        return Encoding.UTF8.GetBytes(Json.Write(all, indent: true));
    }
}
