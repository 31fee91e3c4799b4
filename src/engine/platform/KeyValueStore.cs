using System.Globalization;
using System.Text;

namespace Trelm.Engine;

/// <summary>Small settings of this user that outlive the run: whole numbers and texts by key.</summary>
public static class KeyValueStore
{
    static Dictionary<string, string>? values;
    static string readFrom = "";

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
            values = [];
            try
            {
                if (File.Exists(FilePath)) values = Json.Read<Dictionary<string, string>>(File.ReadAllText(FilePath));
            }
            catch (Exception exception) { Log.Error($"The settings in {FilePath} can't be read and start anew: {exception.Message}"); }
            return values;
        }
    }

    public static bool Has(string key) => Values.ContainsKey(key);
    public static string GetText(string key, string missing = "") => Values.GetValueOrDefault(key, missing);

    public static int GetInt(string key, int missing = 0) =>
        int.TryParse(GetText(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : missing;

    public static void Set(string key, string value) => Values[key] = value;
    public static void Set(string key, int value) => Values[key] = value.ToString(CultureInfo.InvariantCulture);
    public static void Remove(string key) => Values.Remove(key);
    public static void Clear() => Values.Clear();

    public static void Save()
    {
        var text = Encoding.UTF8.GetBytes(Json.Write(Values, indent: true));
        try
        {
            Directory.CreateDirectory(App.PersistentDataPath);
            WholeFile.Replace(FilePath, file => file.Write(text), flush: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be written to {FilePath}: {exception.Message}");
        }
    }
}
