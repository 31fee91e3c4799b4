using Trelm.Tools;

namespace Trelm.Sample.Build;

/// <summary>
/// Converts the tables of the sample game to scripts, with the same converter that the client's developer tools use. The tables are CSV
/// files that game designers edit, for example with the strength of an army at each level.
/// </summary>
static class DesignerTables
{
    /// <summary>Converts the tables to scripts. The converter itself skips tables that have not changed since the last build.</summary>
    /// <param name="tables">Folder of the tables.</param>
    /// <param name="work">Folder for the scripts. They stay in this folder for the next build.</param>
    /// <returns>A folder that contains the scripts and has the layout of the sample's sources.</returns>
    /// <exception cref="InvalidDataException">A table has a mistake. The message names the table and the cell.</exception>
    public static string Convert(string tables, string work)
    {
        // The converter expects the tables in a folder beside the project, so copy them there. It keeps its scripts, and a hash of each
        // table, in the project.
        ProjectFolder.Path = $"{work}/project";
        string designed = ProjectFolder.Find("../common/DesignerConfigFiles"), scripts = $"{work}/scripts/GameData";
        Directory.CreateDirectory(ProjectFolder.Path);
        if (Directory.Exists(designed)) Directory.Delete(designed, recursive: true);
        foreach (var file in SourceTree.FilesIn(tables)) Copy(file, $"{designed}/{Path.GetRelativePath(tables, file)}");
        if (RunConverter() is { } mistake)
        {
            // The converter names the copy of the table, so replace its path by that of the original. For a mistake in the first lines, the
            // converter does not tell the line, so add its number.
            throw new InvalidDataException(mistake.Replace(designed, tables) + FindHeaderLine(mistake));
        }

        // The project can still contain the scripts of deleted tables, so copy only the scripts of existing ones.
        if (Directory.Exists(scripts)) Directory.Delete(scripts, recursive: true);
        foreach (var table in Directory.EnumerateFiles($"{designed}/Csv"))
        {
            // Skip all other files: programs that have a table open keep temporary files beside it.
            if (!Path.GetExtension(table).Equals(".csv", StringComparison.OrdinalIgnoreCase)) continue;
            var script = Path.GetFileNameWithoutExtension(table) + ".lua";
            Copy($"{ProjectFolder.Path}/Assets/Trelm/Scripts/Velmora/Lua/GameData/{script}", $"{scripts}/{script}");
        }
        return work;
    }

    /// <summary>Runs the converter, and keeps its messages out of the log.</summary>
    /// <returns>The first mistake in the tables, or null if all of them could be converted.</returns>
    static string? RunConverter()
    {
        List<string> mistakes = [];
        void Note(string text, string trace, LogKind kind)
        {
            if (kind != LogKind.Info) mistakes.Add(text);
        }

        var output = Log.Output;
        Log.Output = null;
        Log.Entry += Note;
        try
        {
            // If a script is missing, this lets the converter convert all tables again.
            Csv2LuaUtil.VerifyIntegrity();
            return Csv2LuaUtil.UpdateLuaTable() ? null : mistakes[0];
        }
        finally
        {
            Log.Output = output;
            Log.Entry -= Note;
        }
    }

    /// <summary>
    /// Returns the end of the message for a mistake in the first lines of a table: the number of the line, which the converter doesn't
    /// tell. For other mistakes, returns an empty text.
    /// </summary>
    static string FindHeaderLine(string mistake)
    {
        if (mistake.Contains(" header error ")) return " in line 2";
        if (mistake.Contains(" attributes error ")) return " in line 3";
        return mistake.Contains(" data types error ") ? " in line 4" : "";
    }

    /// <summary>Copies a file and keeps its modification time, by which later steps see whether the file has changed.</summary>
    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(to)!);
        File.Copy(from, to);
    }
}
