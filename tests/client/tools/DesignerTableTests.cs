using Trelm.Sample.Build;
using Trelm.Tools;

namespace Trelm.Tests;

public sealed class DesignerTableTests : RunTest
{
    const string Output = "project/Assets/Trelm/Scripts/Velmora/Lua/GameData";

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
        Write("common/DesignerConfigFiles/localization/Designer/Localization.csv", "\n\n\n\n");
    }

    [Fact]
    public void Tables_become_scripts_byte_for_byte()
    {
        const string script = "--\nTable={\n[1001]={\n    id=1001,\n    name='Tank',\n    desc='Unit#desc#1001',\n    power=12.5,\n    tags={\n        1,\n        2,\n    },\n},\n\n"
            + "[1002]={\n    id=1002,\n    name='Gun',\n    desc='Unit#desc#1001',\n    power=0,\n    tags={\n    },\n},\n\n}\nreturn Table";
        Table("Unit", Unit);
        Assert.True(Csv2LuaUtil.Csv2LuaTable());
        Assert.Equal(script, Generated("Unit"));
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Equal(script.Replace("desc='Unit#desc#1001',", "desc='Unit#desc#1001', desc_debugLocalization='Heavy tank',"), Generated("Unit"));
        Assert.Equal("""{"fileNamesList":["LuaTable/unit","LuaTable/filelist"]}""", Read($"{Output}/fileList.json").TrimEnd());
        Assert.Equal("return { [1] = 'Unit', [2] = 'fileList', }", string.Join(' ', Generated("fileList").Split(Environment.NewLine, StringSplitOptions.RemoveEmptyEntries)));
    }

    [Fact]
    public void Equal_texts_have_the_key_under_which_they_are_translated()
    {
        Table("Item", "\nid,short,long\nkey,client,client\nint,lang,lang\n5,Gun,Gun");
        Write("common/DesignerConfigFiles/localization/Designer/Localization.csv", "\n\n\n\nItem,long");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Contains("short='Item#long#5'", Generated("Item"));
    }

    [Fact]
    public void A_table_too_large_for_a_script_is_refused()
    {
        Table("Item", "\nid\nkey\nint\n" + string.Join('\n', Enumerable.Range(1, 65536)));
        Assert.False(Csv2LuaUtil.Csv2LuaTable());
        Assert.Contains("more than 65536", Errors[0]);
    }

    [Fact]
    public void What_designers_type_comes_back_from_the_script()
    {
        Table("Odd", """
            Whatever stands in a cell is a value, never code
            building,level,end,2nd,lines,names,prices,on
            key,key,client,client,client,client,client,client
            string,int,string,lang,string,array<string>,dict<string:float>,bool
            Mill,1,old,one,,,,
            Baker's "best",1,it's,'..os.exit()..',a\nb,say "yes";\,a"]=1:1.5;b:-2,YES
            Mill,2,back\,two,\\,x,y: 3,no
            Mill,1,new,four,it\'s,,,1
            """);
        Write("common/DesignerConfigFiles/localization/Designer/Localization.csv", "\n\n\n\nOdd,lines\nOdd\n");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        using LuaState lua = new();
        lua.RunText(Generated("Odd"));
        const string all = """
            local baker, mill = Table['Baker\'s "best"'][1], Table.Mill
            return table.concat({ baker['end'], baker['2nd'], baker['2nd_debugLocalization'], baker.lines, baker.names[1], baker.names[2], baker.prices['a"]=1'], baker.prices.b, tostring(baker.on),
                mill[2]['end'], mill[2].lines, mill[2].prices.y, mill[1]['end'], mill[1].lines, #mill[1].names, tostring(mill[1].on) }, '|')
            """;
        Assert.Equal("""it's|Odd#2nd#Baker's "best"#1|'..os.exit()..'|a""" + "\n" + """b|say "yes"|\|1.5|-2|true|back\|\|3|new|it's|0|true""", lua.RunText<string>(all));
    }

    [Theory]
    [InlineData(@"D\maps", @"D\maps")]
    [InlineData(@"100\%", @"100\%")]
    [InlineData(@"\65\065\0650", "AAA0")]
    [InlineData(@"\256\x41", @"\256\x41")]     // no byte, and no escape that designers know
    [InlineData(@"a\\b\""c\'d\te", "a\\b\"c'd\te")]
    public void A_backslash_stays_where_it_begins_no_escape(string typed, string read)
    {
        Table("Odd", $"\nkey,{typed},list,prices\nkey,all,all,all\nstring,string,array<string>,dict<string:string>\n{typed},{typed},{typed},{typed}:{typed}");
        Assert.True(Csv2LuaUtil.Csv2LuaTable());
        using LuaState lua = new();
        lua.RunText(Generated("Odd"));
        lua.RunText("key, entry = next(Table) name, price = next(entry.prices) list, entry.key, entry.list, entry.prices = entry.list[1] field, text = next(entry)");
        Assert.All(["key", "field", "text", "list", "name", "price"], name => Assert.Equal(read, lua.RunText<string>("return " + name)));
    }

    [Fact]
    public void Whatever_is_typed_the_script_loads()
    {
        Random random = new(5);
        string Any() => string.Concat(random.GetItems<char>(@"\\\\'""nx0129z[]-{}=% ä".AsSpan(), random.Next(1, 9)));
        for (var i = 0; i < 20; i++)
        {
            var lines = Enumerable.Range(0, 40).Select(_ => $"{Any()},{Any()},{Any()},{Any()};{Any()},{Any()}:{Any()}");
            Table("Odd", $"\nx{Any()}x,a{Any()}x,b{Any()}x,c{Any()}x,d{Any()}x\nkey,all,all,all,all\nstring,string,lang,array<string>,dict<string:string>\n{string.Join('\n', lines)}");
            Assert.True(Csv2LuaUtil.UpdateLuaTable());
            using LuaState lua = new();
            lua.RunText(Generated("Odd"));
        }
    }

    [Theory]
    [InlineData("id,,", "key,all,all", "int,int,int", "", "error header error 1 ")]
    [InlineData("id,a", "key,both", "int,int", "", "error attributes error 1 both")]
    [InlineData("id,a", "key,all", "int,number", "", "error data types error 1 number")]
    [InlineData("id,a", "key", "int,int", "", "error table title column count not valid")]
    [InlineData("id,a", "key;x,all", "int,int", "", "error invalid keys count")]
    [InlineData("id,a", "key,all", "float,int", "", "invalid key type float")]
    [InlineData("id,a", "key,all", "int,int", ",5", "invalid key value ,5")]
    [InlineData("id,a,b", "key,all,all", "int,int,int", "1", "data error data values column count error 1")]
    [InlineData("id,a", "key,all", "int,int", "1,1.5", "data error parse int data error 2 1.5  1,1.5")]
    [InlineData("id,a", "key,all", "int,int", "1,+5", "data error parse int data error 2 +5  1,+5")]
    [InlineData("id,a", "key,all", "int,float", "1,NaN", "data error parse float data error 2 NaN  1,NaN")]
    [InlineData("id,a", "key,all", "int,int", "1,5\0", "data error parse int data error 2 5\0  1,5\0")]
    [InlineData("id,a", "key,all", "int,bool", "1,2", "data error parse bool data error 2 2  1,2")]
    [InlineData("id,a", "key,all", "int,array<int>", "1,1;;2", "data error parse array<int> data error 2 1;;2  1,1;;2")]
    [InlineData("id,a", "key,all", "int,dict<int:int>", "1,1:5;", "data error parse dict data error 2 dict<int:int> 1:5;  1,1:5;")]
    [InlineData("id,a", "key,all", "int,dict<int:int>", "1,os.exit():5", "data error parse dict data error 2 dict<int:int> os.exit():5  1,os.exit():5")]
    [InlineData("id,a", "key,all", "int,dict", "1,", "data error parse dict data error 2 dict   1,")]
    [InlineData("id,a", "key,all", "int,dict<float:int>", "1,", "data error parse dict data error 2 dict<float:int>  key type invalid 1,")]
    public void Mistakes_are_named(string names, string attributes, string types, string line, string message)
    {
        Table("Bad", $"\n{names}\n{attributes}\n{types}\n{line}");
        Assert.False(Csv2LuaUtil.Csv2LuaTable());
        Assert.EndsWith($"Bad.csv file to lua Error! ConvertCsv2Lua Bad {message}", Errors[0]);
        Assert.Equal("*********Csv2LuaTable failed", Errors[1]);
    }

    [Fact]
    public void The_sample_names_its_own_table_and_the_line_of_a_mistake()
    {
        Write("tables/Csv/Bad.csv", "\nid,a\nkey,both\nint,int");
        Write("tables/localization/Designer/Localization.csv", "");
        var mistake = Assert.Throws<InvalidDataException>(() => DesignerTables.Convert($"{Folder}/tables", $"{Folder}/work"));
        Assert.Contains($" {Folder}/tables/Csv/Bad.csv ", mistake.Message);
        Assert.EndsWith(" both in line 3", mistake.Message);
    }

    [Fact]
    public void Only_changed_tables_are_converted_until_one_fails()
    {
        Table("Unit", Unit);
        Table("Item", "\nid\nkey\nint\n1");
        Assert.True(Csv2LuaUtil.UpdateLuaTable() && Csv2LuaUtil.VerifyIntegrity());
        Write($"{Output}/Unit.lua", "untouched");
        Table("Item", "\nid\nkey\nint\n2");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Equal("untouched", Generated("Unit"));
        Assert.Contains("[2]", Generated("Item"));

        // what stands before the mistake stays, and the next run begins anew
        Table("Item", "\nid,a\nkey,all\nint,int\n3,3\n4,x");
        Assert.False(Csv2LuaUtil.UpdateLuaTable());
        Assert.EndsWith("},\n\n", Generated("Item"));
        Table("Item", "\nid\nkey\nint\n5");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.Contains("Tank", Generated("Unit"));

        // a full run that fails has deleted scripts that the hashes know, and no others
        Write($"{Output}/TransTable_ENG.lua", "translated");
        Table("Item", "");
        Assert.False(Csv2LuaUtil.Csv2LuaTable());
        Assert.Equal("translated", Generated("TransTable_ENG"));
        Table("Item", "\nid\nkey\nint\n5");
        Assert.True(Csv2LuaUtil.UpdateLuaTable());
        Assert.True(Csv2LuaUtil.VerifyIntegrity());
        File.Delete($"{Folder}/{Output}/Unit.lua");
        Assert.False(Csv2LuaUtil.VerifyIntegrity());
        Assert.True(Csv2LuaUtil.UpdateLuaTable() && Csv2LuaUtil.VerifyIntegrity());
    }

    void Table(string name, string text) => Write($"common/DesignerConfigFiles/Csv/{name}.csv", text);

    void Write(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName($"{Folder}/{path}")!);
        File.WriteAllText($"{Folder}/{path}", text);
    }

    string Generated(string name) => Read($"{Output}/{name}.lua");
    string Read(string path) => File.ReadAllText($"{Folder}/{path}");
}
