using System.Globalization;
using System.Text;

namespace Trelm.Engine;

/// <summary>
/// Stores small settings of the user in a file, so that they survive a restart. Each setting is a text or a whole number with a key.
/// Several processes of the game can use the file at the same time.
/// </summary>
public static class KeyValueStore
{
    /// <summary>Milliseconds to wait while another process writes the file. Writing never takes that long.</summary>
    const int LockTimeOut = 2000;

    /// <summary>All settings, with the changes of this process, or null if they have to be read from the file.</summary>
    static Dictionary<string, string>? values;

    /// <summary>The folder from which the settings were read.</summary>
    static string loadedFolder = "";

    /// <summary>
    /// The keys that have changed since the last <see cref="Save"/>. Only these are written, because another process may have changed the
    /// others.
    /// </summary>
    static readonly HashSet<string> changedKeys = [];

    // At the end of a run, changes that were not saved are lost, as if the process had ended.
    static KeyValueStore() => App.RunEnded += static () => values = null;

    static string FilePath => Path.Combine(App.PersistentDataPath, "settings.json");

    /// <summary>
    /// All settings. They are read from the file at the first use, and again after <see cref="App.PersistentDataPath"/> has changed.
    /// </summary>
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

    /// <summary>Prevents other processes from writing the file until the returned lock is disposed.</summary>
    static IDisposable? Lock() => FileLock.Take(FilePath + ".lock", LockTimeOut);

    /// <summary>Returns the settings in the file, or null if it is missing or damaged.</summary>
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

    /// <summary>Returns the text of a setting, or the second argument if there is no such setting.</summary>
    public static string GetText(string key, string missing = "") => Values.GetValueOrDefault(key, missing);

    /// <summary>
    /// Returns the number of a setting, or the second argument if there is no such setting or if its text is not a number.
    /// </summary>
    public static int GetInt(string key, int missing = 0) =>
        int.TryParse(GetText(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : missing;

    /// <summary>Changes a setting. The file only changes with the next <see cref="Save"/>.</summary>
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

    /// <summary>Removes all settings.</summary>
    public static void Clear()
    {
        changedKeys.UnionWith(Values.Keys);
        Values.Clear();
    }

    /// <summary>Writes the settings that have changed. All others keep the value that they have in the file now.</summary>
    public static void Save()
    {
        var current = Values;
        if (changedKeys.Count == 0) return;
        try
        {
            using var fileLock = Lock();
            AtomicFile.Replace(FilePath, file => file.Write(Merge(current)), flush: true);
            changedKeys.Clear();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be written to {FilePath}: {exception.Message}");
        }
    }

    /// <summary>Returns the new content of the file: the settings that it contains now, with the changes of this process.</summary>
    static byte[] Merge(Dictionary<string, string> current)
    {
        // If the file is missing or damaged, write all settings that this process knows.
        var all = Read() ?? new(current);
        foreach (var key in changedKeys)
        {
            if (current.TryGetValue(key, out var value)) all[key] = value;
            else all.Remove(key);
        }
        return Encoding.UTF8.GetBytes(Json.Write(all, indent: true));
    }
}
