using Trelm.Sample.Build;
using Trelm.Tools;

namespace Trelm.Tests;

/// <summary>Tests the conversion of the designers' CSV tables to Lua scripts.</summary>
public sealed class DesignerTableTests : RunTest
{
    /// <summary>The folder of the generated scripts.</summary>
    const string Output = "project/Assets/Trelm/Scripts/Velmora/Lua/GameData";

    /// <summary>
    /// A table with the most common types. The first line is a remark. The next three lines contain the name of each column, who gets the
    /// column, and its type. "memo" is only for the server, so the scripts do not contain it.
    /// </summary>
    const string Unit = """
        Units
        id,name,desc,power,tags,memo
        key,all,client,client,client,server
        int,string,lang,float,array<int>,string
        1001,Tank,Heavy tank,12.5,1;2,x
        1002,Gun,Heavy tank,,,
        """;

    public DesignerTableTests()
    {
        ProjectFolder.Path = $"{Folder}/project";
        Directory.CreateDirectory(ProjectFolder.Path);
        SetFieldsWithFirstKeys("");
    }

    [Fact]
    public void Table_is_converted_to_exactly_this_script()
    {
        // A cell of the type "lang" is replaced by a localization key, which consists of the table, the column and the id of the line. Both
        // units have the same description, so they share the key of the first one.
        const string script = """
            --
            Table={
            [1001]={
                id=1001,
                name='Tank',
                desc='Unit#desc#1001',
                power=12.5,
                tags={
                    1,
                    2,
                },
            },

            [1002]={
                id=1002,
                name='Gun',
                desc='Unit#desc#1001',
                power=0,
                tags={
                },
            },

            }
            return Table
            """;
        Table("Unit", Unit);
        Assert.True(Csv2LuaUtil.Csv2LuaTable());
        Assert.Equal(script, Generated("Unit"));

        // An update also writes each translated text next to its key.
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        const string key = "desc='Unit#desc#1001',";
        Assert.Equal(script.Replace(key, key + " desc_debugLocalization='Heavy tank',"), Generated("Unit"));

        // The list of all scripts also contains itself, because it exists since the first conversion.
        Assert.Equal("""{"fileNamesList":["LuaTable/unit","LuaTable/filelist"]}""", Read($"{Output}/fileList.json").TrimEnd());
        var listLines = Generated("fileList").Split(Environment.NewLine, StringSplitOptions.RemoveEmptyEntries);
        Assert.Equal("return { [1] = 'Unit', [2] = 'fileList', }", string.Join(' ', listLines));
    }

    [Fact]
    public void Equal_texts_share_the_localization_key_of_the_field_that_comes_first()
    {
        Table("Item", Csv(names: "id,short,long", attributes: "key,client,client", types: "int,lang,lang", "5,Gun,Gun"));
        // Without this setting, the column "short" would come first.
        SetFieldsWithFirstKeys("Item,long");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Contains("short='Item#long#5'", Generated("Item"));
    }

    [Fact]
    public void Table_that_is_too_large_for_a_Lua_script_is_refused()
    {
        // Each line needs a constant in the script, and the name of the whole table needs another one.
        const int maxConstants = 65536;
        var ids = string.Join('\n', Enumerable.Range(1, maxConstants));
        Table("Item", Csv(names: "id", attributes: "key", types: "int", ids));
        Assert.False(Csv2LuaUtil.Csv2LuaTable());
        Assert.Contains($"more than {maxConstants}", Errors[0]);
    }

    [Fact]
    public void Values_in_the_script_are_exactly_what_the_designers_have_typed()
    {
        // The lines after the remark contain the names of the columns, who gets them, and their types. The first two columns are keys.
        // In the cells, \n is a line break, \\ a backslash and \' an apostrophe.
        Table("Odd", """
            The text of a cell is always a value, never code
            building,level,end,2nd,lines,names,prices,on
            key,key,client,client,client,client,client,client
            string,int,string,lang,string,array<string>,dict<string:float>,bool
            Mill,1,old,one,,,,
            Baker's "best",1,it's,'..os.exit()..',a\nb,say "yes";\,a"]=1:1.5;b:-2,YES
            Mill,2,back\,two,\\,x,y: 3,no
            Mill,1,new,four,it\'s,,,1
            """);
        // These lines name the columns whose texts get their localization keys first. Here, they have no effect: the first line names a
        // column without translated texts, and the second one names no column.
        SetFieldsWithFirstKeys("Odd,lines\nOdd\n");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        using LuaState lua = new();
        lua.RunText(Generated("Odd"));
        lua.RunText("""baker, mill1, mill2 = Table['Baker\'s "best"'][1], Table.Mill[1], Table.Mill[2]""");
        (string Expression, string Value)[] cells =
        [
            ("baker['end']", "it's"),
            // A cell of the type "lang" becomes a localization key: the names of the table and the column, and the two keys of the line. An
            // update also writes the text itself, under a name of its own.
            ("baker['2nd']", """Odd#2nd#Baker's "best"#1"""),
            ("baker['2nd_debugLocalization']", "'..os.exit()..'"),
            ("baker.lines", "a\nb"),
            ("baker.names[1]", "say \"yes\""),
            ("baker.names[2]", @"\"),
            ("""baker.prices['a"]=1']""", "1.5"),
            ("baker.prices.b", "-2"),
            ("baker.on", "true"),
            ("mill2['end']", @"back\"),
            ("mill2.lines", @"\"),
            ("mill2.prices.y", "3"),
            ("mill1['end']", "new"),        // The last line replaces the first one, because both have the same keys.
            ("mill1.lines", "it's"),
            ("#mill1.names", "0"),
            ("mill1.on", "true"),
        ];
        Assert.All(cells, cell => Assert.Equal(cell.Value, lua.RunText<string>($"return tostring({cell.Expression})")));
    }

    [Theory]
    [InlineData(@"D\maps", @"D\maps")]
    [InlineData(@"100\%", @"100\%")]
    [InlineData(@"\65\065\0650", "AAA0")]      // 65 is the character code of A. A code has up to three digits.
    [InlineData(@"\256\x41", @"\256\x41")]     // 256 is no character code, and designers cannot use \x.
    [InlineData(@"a\\b\""c\'d\te", "a\\b\"c'd\te")]
    public void Backslash_that_starts_no_escape_sequence_is_a_part_of_the_text(string typed, string read)
    {
        // The text is used as a key, as the name of a column, as a value, in a list, and in a dictionary as a key and as a value.
        Table("Odd", Csv(
            names: $"key,{typed},list,prices",
            attributes: "key,all,all,all",
            types: "string,string,array<string>,dict<string:string>",
            $"{typed},{typed},{typed},{typed}:{typed}"));
        Assert.True(Csv2LuaUtil.Csv2LuaTable());
        using LuaState lua = new();
        lua.RunText(Generated("Odd"));
        lua.RunText("""
            key, entry = next(Table)
            name, price = next(entry.prices)
            list = entry.list[1]
            -- Remove all columns except the one whose name is the typed text, so that "next" finds it.
            entry.key, entry.list, entry.prices = nil, nil, nil
            field, text = next(entry)
            """);
        Assert.All(["key", "field", "text", "list", "name", "price"], name => Assert.Equal(read, lua.RunText<string>("return " + name)));
    }

    [Fact]
    public void Script_is_valid_for_random_texts_in_all_cells()
    {
        // The texts consist of characters that have a meaning in Lua or in a table, and a few others.
        Random random = new(5);
        string Any() => string.Concat(random.GetItems<char>(@"\\\\'""nx0129z[]-{}=% ä".AsSpan(), random.Next(1, 9)));
        for (var i = 0; i < 20; i++)
        {
            var lines = Enumerable.Range(0, 40).Select(_ => $"{Any()},{Any()},{Any()},{Any()};{Any()},{Any()}:{Any()}");
            // Each name is a random text between two letters. The first letter makes all names different.
            var names = $"x{Any()}x,a{Any()}x,b{Any()}x,c{Any()}x,d{Any()}x";
            const string types = "string,string,lang,array<string>,dict<string:string>";
            Table("Odd", Csv(names, attributes: "key,all,all,all,all", types, string.Join('\n', lines)));
            Assert.True(Csv2LuaUtil.UpdateLuaTable());
            using LuaState lua = new();
            lua.RunText(Generated("Odd"));
        }
    }

    /// <summary>
    /// The numbers in the messages are columns. They count from 0 in errors of the header, and from 1 in "parse" errors. An error in a line
    /// ends with the whole line.
    /// </summary>
    [Theory]
    [InlineData("id,,", "key,all,all", "int,int,int", "", "error header error 1 ")]
    [InlineData("id,a", "key,both", "int,int", "", "error attributes error 1 both")]
    [InlineData("id,a", "key,all", "int,number", "", "error data types error 1 number")]
    [InlineData("id,a", "key", "int,int", "", "error table title column count not valid")]
    [InlineData("id,a", "key;x,all", "int,int", "", "error invalid keys count")]
    [InlineData("id,a", "key,all", "float,int", "", "invalid key type float")]
    [InlineData("id,a", "key,all", "int,int", ",5", "invalid key value ,5")]
    [InlineData("id,a,b", "key,all,all", "int,int,int", "1", "data error data values column count error 1")]      // Here the 1 is the line.
    [InlineData("id,a", "key,all", "int,int", "1,1.5", "data error parse int data error 2 1.5  1,1.5")]
    [InlineData("id,a", "key,all", "int,int", "1,+5", "data error parse int data error 2 +5  1,+5")]
    [InlineData("id,a", "key,all", "int,float", "1,NaN", "data error parse float data error 2 NaN  1,NaN")]
    [InlineData("id,a", "key,all", "int,int", "1,5\0", "data error parse int data error 2 5\0  1,5\0")]
    [InlineData("id,a", "key,all", "int,bool", "1,2", "data error parse bool data error 2 2  1,2")]
    [InlineData("id,a", "key,all", "int,array<int>", "1,1;;2", "data error parse array<int> data error 2 1;;2  1,1;;2")]
    [InlineData("id,a", "key,all", "int,dict<int:int>", "1,1:5;", "data error parse dict data error 2 dict<int:int> 1:5;  1,1:5;")]
    [InlineData(
        "id,a", "key,all", "int,dict<int:int>", "1,os.exit():5",
        "data error parse dict data error 2 dict<int:int> os.exit():5  1,os.exit():5")]
    [InlineData("id,a", "key,all", "int,dict", "1,", "data error parse dict data error 2 dict   1,")]
    [InlineData("id,a", "key,all", "int,dict<float:int>", "1,", "data error parse dict data error 2 dict<float:int>  key type invalid 1,")]
    public void Errors_in_a_table_are_logged_with_their_place(string names, string attributes, string types, string line, string message)
    {
        Table("Bad", Csv(names, attributes, types, line));
        Assert.False(Csv2LuaUtil.Csv2LuaTable());
        Assert.EndsWith($"Bad.csv file to lua Error! ConvertCsv2Lua Bad {message}", Errors[0]);
        Assert.Equal("*********Csv2LuaTable failed", Errors[1]);
    }

    [Fact]
    public void Build_of_the_sample_reports_the_file_and_the_line_of_an_error()
    {
        // "both" is no valid attribute. The attributes are in the third line of a table.
        Write("tables/Csv/Bad.csv", Csv(names: "id,a", attributes: "key,both", types: "int,int"));
        Write("tables/localization/Designer/Localization.csv", "");
        var mistake = Assert.Throws<InvalidDataException>(() => DesignerTables.Convert($"{Folder}/tables", $"{Folder}/work"));
        Assert.Contains($" {Folder}/tables/Csv/Bad.csv ", mistake.Message);
        Assert.EndsWith(" both in line 3", mistake.Message);
    }

    [Fact]
    public void Update_converts_only_changed_tables_unless_the_last_conversion_failed()
    {
        Table("Unit", Unit);
        Table("Item", ItemsWithId(1));
        Assert.True(Csv2LuaUtil.UpdateLuaTable() && Csv2LuaUtil.VerifyIntegrity());

        // Only the table "Item" changes, so the script of the other one stays as it is.
        Write($"{Output}/Unit.lua", "untouched");
        Table("Item", ItemsWithId(2));
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Equal("untouched", Generated("Unit"));
        Assert.Contains("[2]", Generated("Item"));

        // The second item has an error, because "x" is no number. So the script ends after the first item, and its last lines are missing.
        Table("Item", Csv(names: "id,a", attributes: "key,all", types: "int,int", "3,3", "4,x"));
        Assert.False(Csv2LuaUtil.UpdateLuaTable());
        Assert.EndsWith("},\n\n", Generated("Item"));

        // After this failure, the next update converts all tables, so the other script is replaced as well.
        Table("Item", ItemsWithId(5));
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Contains("Tank", Generated("Unit"));

        // A conversion of all tables deletes the generated scripts, but not the translations. It fails because of an empty table.
        Write($"{Output}/TransTable_ENG.lua", "translated");
        Table("Item", "");
        Assert.False(Csv2LuaUtil.Csv2LuaTable());
        Assert.Equal("translated", Generated("TransTable_ENG"));
        Table("Item", ItemsWithId(5));
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.True(Csv2LuaUtil.VerifyIntegrity());

        // A missing script is noticed, and created again by the next update.
        File.Delete($"{Folder}/{Output}/Unit.lua");
        Assert.False(Csv2LuaUtil.VerifyIntegrity());
        Assert.True(Csv2LuaUtil.UpdateLuaTable() && Csv2LuaUtil.VerifyIntegrity());

        // Returns a table with a single item, which has only an id.
        static string ItemsWithId(int id) => Csv(names: "id", attributes: "key", types: "int", $"{id}");
    }

    /// <summary>Returns the text of a table. Its first line is for a remark, which is empty here.</summary>
    /// <param name="names">The names of the columns.</param>
    /// <param name="attributes">Who gets each column: the client, the server or all. A column can also be a key of the lines.</param>
    /// <param name="types">The types of the columns.</param>
    /// <param name="lines">The lines after this header.</param>
    static string Csv(string names, string attributes, string types, params string[] lines) =>
        string.Join('\n', ["", names, attributes, types, .. lines]);

    /// <summary>
    /// Writes the list of the fields whose texts get their localization keys first. Equal texts share one key, which is named after the
    /// field that comes first. Each line names a table and a field.
    /// </summary>
    void SetFieldsWithFirstKeys(string lines)
    {
        const string header = "\n\n\n\n";
        Write("common/DesignerConfigFiles/localization/Designer/Localization.csv", header + lines);
    }

    /// <summary>Writes a designers' table.</summary>
    void Table(string name, string text) => Write($"common/DesignerConfigFiles/Csv/{name}.csv", text);

    void Write(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName($"{Folder}/{path}")!);
        File.WriteAllText($"{Folder}/{path}", text);
    }

    /// <summary>Reads a generated script.</summary>
    string Generated(string name) => Read($"{Output}/{name}.lua");
    string Read(string path) => File.ReadAllText($"{Folder}/{path}");
}
