using System.Globalization;
using System.Text;

namespace Trelm.Engine;

/// <summary>Small settings of this user that outlive the run: whole numbers and texts by key.</summary>
public static class KeyValueStore
{
    /// <summary>Milliseconds, longer than any window takes to write.</summary>
    const int Patience = 2000;

    static Dictionary<string, string>? values;
    static string readFrom = "";

    /// <summary>What this run has changed and not yet saved: another window may have changed the rest.</summary>
    static readonly HashSet<string> changed = [];

    // what was never saved is gone, as with the process
    static KeyValueStore() => App.RunEnded += static () => values = null;

    static string FilePath => Path.Combine(App.PersistentDataPath, "settings.json");

    /// <summary>Read at first use, and again when the program's folder has changed.</summary>
    static Dictionary<string, string> Values
    {
        get
        {
            if (values != null && readFrom == App.PersistentDataPath) return values;
            readFrom = App.PersistentDataPath;
            changed.Clear();
            using var alone = Lock();
            return values = Read() ?? [];
        }
    }

    /// <summary>No other window writes meanwhile.</summary>
    static IDisposable? Lock() => FileLock.Take(FilePath + ".lock", Patience);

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
        changed.Add(key);
    }

    public static void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Remove(string key)
    {
        Values.Remove(key);
        changed.Add(key);
    }

    public static void Clear()
    {
        changed.UnionWith(Values.Keys);
        Values.Clear();
    }

    /// <summary>Writes what was changed over what the file holds by now.</summary>
    public static void Save()
    {
        var known = Values;
        if (changed.Count == 0) return;
        try
        {
            using var alone = Lock();
            WholeFile.Replace(FilePath, file => file.Write(Merge(known)), flush: true);
            changed.Clear();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be written to {FilePath}: {exception.Message}");
        }
    }

    static byte[] Merge(Dictionary<string, string> known)
    {
        var all = Read() ?? new(known);
        foreach (var key in changed)
        {
            if (known.TryGetValue(key, out var value)) all[key] = value;
            else all.Remove(key);
        }
        return Encoding.UTF8.GetBytes(Json.Write(all, indent: true));
    }
}
