using System.Text;
using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>Converts the designers' CSV tables to Lua scripts, which the game loads as its data.</summary>
public static class Csv2LuaUtil
{
    const string TableFolder = "../common/DesignerConfigFiles/Csv";
    const string LocalizationFile = "../common/DesignerConfigFiles/localization/Designer/Localization.csv";
    const string OutputFolder = "Assets/Trelm/Scripts/Velmora/Lua/GameData";
    const string HashFile = OutputFolder + "/md5";
    const string ListFile = OutputFolder + "/fileList";

    /// <summary>
    /// Converting all tables first deletes the old scripts, but keeps the files whose names contain one of these words.
    /// </summary>
    static readonly string[] keptFileNames = ["Daynight", "TransTable", "md5"];

    /// <summary>
    /// For each table, the fields whose texts get their localization keys before all other texts. This matters for equal texts: they share
    /// one key, and its name contains the field that comes first.
    /// </summary>
    /// <remarks>
    /// Only <see cref="UpdateLuaTable"/> reads this list from its file. <see cref="Csv2LuaTable"/> uses what the last update has read.
    /// </remarks>
    static Dictionary<string, List<string>> ms_dicCsvLocalization = [];

    static Csv2LuaUtil() => App.RunEnded += static () => ms_dicCsvLocalization = [];

    static string HashPath => ProjectFolder.Find(HashFile);

    /// <summary>Converts all tables, whether they have changed or not. The first invalid table ends the conversion.</summary>
    /// <returns>True if all tables were converted. False if a table is invalid, or if there is no folder with tables.</returns>
    public static bool Csv2LuaTable()
    {
        if (!CheckDirectories()) return false;
        var tables = FindTables();
        return RunConversion(() =>
        {
            // Delete the old scripts, so that none remains of a table that was removed.
            foreach (var file in FindOutputs())
            {
                var isKept = keptFileNames.Any(Path.GetFileName(file)!.Contains);
                if (!isKept) File.Delete(file);
            }
            return tables.TrueForAll(static file => Convert(file, writesTextsNextToKeys: false));
        });
    }

    /// <summary>
    /// Converts the tables that have changed since the last update. In the scripts, each text is written next to its localization key. The
    /// first invalid table ends the conversion.
    /// </summary>
    /// <returns>
    /// True if all changed tables were converted, or if there were none. False if a table is invalid, or if there is no folder with tables.
    /// </returns>
    public static bool UpdateLuaTable()
    {
        if (!CheckDirectories()) return false;
        var hashes = ReadHashes();
        // Find the tables whose contents have changed, which gives them another hash, and store their new hashes.
        var changedTables = FindTables().FindAll(file =>
        {
            var hash = GameUtil.md5file(file);
            if (hashes.GetValueOrDefault(NameOf(file)) == hash) return false;
            hashes[NameOf(file)] = hash;
            return true;
        });
        var fileList = string.Concat(changedTables.Select(static file => file + "\n"));
        Log.Info($"Csv2LuaTable count={changedTables.Count}\n{fileList}");
        return RunConversion(() =>
        {
            var names = changedTables.Select(NameOf).ToHashSet();
            // Delete the old scripts of these tables. If the conversion fails, VerifyIntegrity() can then see that they are missing.
            foreach (var file in FindOutputs())
                if (names.Contains(NameOf(file))) File.Delete(file);
            ms_dicCsvLocalization = ReadLocalization();
            if (!changedTables.TrueForAll(static file => Convert(file, writesTextsNextToKeys: true))) return false;
            File.WriteAllLines(HashPath, hashes.Select(static entry => $"{entry.Key},{entry.Value}"));
            return true;
        });
    }

    /// <summary>
    /// Returns true when every table has a script. Otherwise the stored hashes are deleted, so that the next update converts all tables.
    /// </summary>
    public static bool VerifyIntegrity()
    {
        // Leave out the scripts with translations, such as "TransTable_ENG". They are not made from tables.
        var scripts = FindOutputs().Where(static file => IsLua(file) && !NameOf(file).Contains("TransTable"));
        var scriptNames = scripts.Select(NameOf).ToHashSet();
        if (FindTables().TrueForAll(table => scriptNames.Contains(NameOf(table)))) return true;
        if (File.Exists(HashPath)) File.Delete(HashPath);
        return false;
    }

    /// <summary>Creates the output folder if necessary. Returns false if the folder with the tables does not exist.</summary>
    static bool CheckDirectories()
    {
        if (!Directory.Exists(ProjectFolder.Find(TableFolder)))
        {
            // The first message says that the folder with the tables is missing, and the second one which step has failed.
            Log.Error("Csv2LuaTable CheckDirectories Error Designer Root Path!!");
            Log.Error("Csv2LuaTable CheckDirectories Error");
            return false;
        }
        Directory.CreateDirectory(ProjectFolder.Find(OutputFolder));
        return true;
    }

    /// <summary>
    /// Runs a conversion, logs its result, and writes the list of all scripts. If the conversion fails, the stored hashes are deleted.
    /// Otherwise the next update would treat tables as up to date although their scripts are missing.
    /// </summary>
    static bool RunConversion(Func<bool> convertAll)
    {
        var isDone = false;
        try { isDone = convertAll(); }
        finally
        {
            if (!isDone) File.Delete(HashPath);
        }
        if (isDone) Log.Info("*********Csv2LuaTable successful");
        else Log.Error("*********Csv2LuaTable failed");
        WriteList();
        return isDone;
    }

    /// <summary>Converts one table. Returns false, and logs the error, if the table is invalid.</summary>
    /// <param name="file">Path of the table.</param>
    /// <param name="writesTextsNextToKeys">
    /// True to write each translated text of the table into the script as well, next to its localization key.
    /// </param>
    static bool Convert(string file, bool writesTextsNextToKeys)
    {
        var name = NameOf(file);
        try
        {
            var table = DesignerTable.Read(name, File.ReadAllText(file));
            var script = ProjectFolder.Find($"{OutputFolder}/{name}.lua");
            using StreamWriter writer = new(script, append: false, new UTF8Encoding(false), bufferSize: 1 << 16);
            table.Write(writer, ms_dicCsvLocalization.GetValueOrDefault(name) ?? [], writesTextsNextToKeys);
            return true;
        }
        catch (InvalidDataException mistake)
        {
            Log.Error($"Csv2LuaTable convert {file} file to lua Error! ConvertCsv2Lua {name} {mistake.Message}");
            return false;
        }
    }

    /// <summary>Writes the names of all generated scripts to two files: one for the client, and one for the scripts.</summary>
    static void WriteList()
    {
        LuaFileCollect collect = new();
        StringBuilder script = new("return {" + Environment.NewLine);
        foreach (var name in FindOutputs().Where(IsLua).Select(NameOf).ToArray())
        {
            collect.Add("LuaTable/" + name.ToLowerInvariant());
            // Lua lists start with the index 1, so the index of a name is the number of names so far.
            script.Append($"[{collect.fileNamesList.Count}] = ").AppendQuoted(name, '\'').AppendLine(",");
        }
        File.WriteAllText(ProjectFolder.Find(ListFile + ".json"), Json.Write(collect) + Environment.NewLine);
        File.WriteAllText(ProjectFolder.Find(ListFile + ".lua"), script.AppendLine("}").ToString());
    }

    /// <summary>Reads the stored hash of each table. The tables keep their order when the file is written again.</summary>
    static OrderedDictionary<string, string> ReadHashes()
    {
        OrderedDictionary<string, string> hashes = [];
        if (!File.Exists(HashPath)) return hashes;
        foreach (var line in File.ReadLines(HashPath))
            if (line.Split(',') is [var name, var hash]) hashes[name] = hash;
        return hashes;
    }

    /// <summary>
    /// Reads for each table the names of the fields whose texts get their localization keys before all other texts (see
    /// <see cref="ms_dicCsvLocalization"/>).
    /// </summary>
    static Dictionary<string, List<string>> ReadLocalization()
    {
        Dictionary<string, List<string>> fieldsByTable = [];
        var text = File.ReadAllText(ProjectFolder.Find(LocalizationFile));
        foreach (var line in DesignerTable.Lines(text).Skip(DesignerTable.HeadLines))
        {
            // Each line names a table and one of its fields.
            if (line.Split(',') is not [var table, var field, ..]) continue;
            if (!fieldsByTable.TryGetValue(table, out var fields))
            {
                fields = [];
                fieldsByTable.Add(table, fields);
            }
            fields.Add(field);
        }
        return fieldsByTable;
    }

    /// <summary>Lists the files of all tables, sorted by name so that the result is the same on every machine.</summary>
    static List<string> FindTables()
    {
        var files = Directory.GetFiles(ProjectFolder.Find(TableFolder));
        var tables = files.Where(static file => Path.GetExtension(file).Equals(".csv", StringComparison.OrdinalIgnoreCase));
        return [.. tables.Order(StringComparer.Ordinal)];
    }

    /// <summary>Lists all files in the output folder, sorted by name.</summary>
    static IEnumerable<string> FindOutputs()
    {
        var folder = ProjectFolder.Find(OutputFolder);
        return Directory.Exists(folder) ? Directory.GetFiles(folder).Order(StringComparer.Ordinal) : [];
    }

    static bool IsLua(string file) => Path.GetExtension(file).Equals(".lua", StringComparison.OrdinalIgnoreCase);
    static string NameOf(string file) => Path.GetFileNameWithoutExtension(file);
}
