using System.Text;
using Trelm.Engine;
using Trelm.Tools;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures converting the designers' tables of a large game to scripts: 100 files with 300,000 lines and 30 MB. Limits: 2 s when all
/// tables have changed, and 0.2 s when none has.
/// </summary>
public class ConvertTables
{
    readonly string root = Directory.CreateTempSubdirectory("trelm-").FullName;

    /// <summary>Writes the tables and converts them once, so that the next conversion can find them unchanged.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        MainThread.Claim();
        Log.Output = null;
        ProjectFolder.Path = $"{root}/project";
        string tables = $"{root}/common/DesignerConfigFiles/Csv", texts = $"{root}/common/DesignerConfigFiles/localization/Designer";
        foreach (var folder in (string[])[ProjectFolder.Path, tables, texts]) Directory.CreateDirectory(folder);
        File.WriteAllText($"{texts}/Localization.csv", "\n\n\n\n");
        for (var table = 0; table < 100; table++)
        {
            StringBuilder text = new(
                "Units\n"
                + "id,name,desc,power,range,isHeavy,tags,prices,memo\n"
                + "key,all,client,client,client,client,client,client,server\n"
                + "int,string,lang,float,int,bool,array<int>,dict<int:int>,string\n");
            for (var line = 0; line < 3000; line++)
            {
                text.Append($"{line},Tank number {line},A heavy tank with a long barrel {line % 500},");
                text.Append($"12.5,{line * 7},yes,1;2;3,1:{line};2:50,nobody reads this\n");
            }
            File.WriteAllText($"{tables}/Table{table}.csv", text.ToString());
        }
        Csv2LuaUtil.UpdateLuaTable();
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        ProjectFolder.Path = "";
        Directory.Delete(root, recursive: true);
    }

    [Benchmark]
    public bool All()
    {
        File.Delete(ProjectFolder.Find("Assets/Trelm/Scripts/Velmora/Lua/GameData/md5"));
        return Csv2LuaUtil.UpdateLuaTable();
    }

    [Benchmark]
    public bool Unchanged() => Csv2LuaUtil.UpdateLuaTable();
}
