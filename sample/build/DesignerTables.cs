using Trelm.Tools;

namespace Trelm.Sample.Build;

/// <summary>Makes scripts of the sample's tables.</summary>
static class DesignerTables
{
    /// <param name="work">Keeps the scripts, so that only changed tables are converted.</param>
    /// <returns>A folder of sources, with the scripts in it.</returns>
    /// <exception cref="InvalidDataException">Names the table and the cell that has to be mended.</exception>
    public static string Convert(string tables, string work)
    {
        // the converter looks for the designers' folder beside the project
        ProjectFolder.Path = $"{work}/project";
        string designed = ProjectFolder.Find("../common/DesignerConfigFiles"), scripts = $"{work}/scripts/GameData";
        Directory.CreateDirectory(ProjectFolder.Path);
        if (Directory.Exists(designed)) Directory.Delete(designed, recursive: true);
        foreach (var file in SourceTree.FilesIn(tables)) Copy(file, $"{designed}/{Path.GetRelativePath(tables, file)}");
        if (Update() is { } mistake) throw new InvalidDataException(mistake.Replace(designed, tables) + HeadLine(mistake));

        if (Directory.Exists(scripts)) Directory.Delete(scripts, recursive: true);
        foreach (var table in Directory.EnumerateFiles($"{designed}/Csv"))
        {
            // a program that has a table open keeps files of its own beside it
            if (!Path.GetExtension(table).Equals(".csv", StringComparison.OrdinalIgnoreCase)) continue;
            var script = Path.GetFileNameWithoutExtension(table) + ".lua";
            Copy($"{ProjectFolder.Path}/Assets/Trelm/Scripts/Velmora/Lua/GameData/{script}", $"{scripts}/{script}");
        }
        return work;
    }

    /// <returns>What has to be mended first; null where nothing has.</returns>
    static string? Update()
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
            Csv2LuaUtil.VerifyIntegrity();
            return Csv2LuaUtil.UpdateLuaTable() ? null : mistakes[0];
        }
        finally
        {
            Log.Output = output;
            Log.Entry -= Note;
        }
    }

    /// <summary>Where a mistake in the head is: the converter quotes only the cell.</summary>
    static string HeadLine(string mistake) =>
        mistake.Contains(" header error ") ? " in line 2" : mistake.Contains(" attributes error ") ? " in line 3" : mistake.Contains(" data types error ") ? " in line 4" : "";

    /// <summary>The copy keeps the file's time, by which others know whether it has changed.</summary>
    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(to)!);
        File.Copy(from, to);
    }
}
