namespace Trelm.Engine.Tests;

public sealed class LuaBindingTests : IDisposable
{
    /// <summary>
    /// The state in which the scripts run. They can use the soldier s, whose name is Ann, the officer o and the vector v.
    /// </summary>
    readonly LuaState lua = new();

    public LuaBindingTests()
    {
        ScriptBindings.Register(lua.Classes);
        lua.RunText("s = Soldier.New('Ann') o = Officer.New() v = Vector3.New(1, 2, 3)");
    }

    public void Dispose() => lua.Dispose();

    /// <summary>
    /// The members are those of <see cref="Soldier"/>. In the scripts, s is the soldier "Ann" with a health of 100, o is an officer, and v
    /// is the vector (1, 2, 3).
    /// </summary>
    [Theory]
    // Properties, fields, constants and enums. The constant Soldier.Most is 12.
    [InlineData("s.Name .. ' ' .. s.Health .. ' ' .. Soldier.Most", "Ann 100 12")]
    [InlineData("Soldier.Rank.Sergeant", "5")]
    [InlineData("Army.Depot.Stock", "3")]
    // Methods, which an officer inherits. Distance adds a number to the health, and Shout repeats the name.
    [InlineData("s:Distance(5)", "105")]
    [InlineData("o:Distance(1)", "101")]
    [InlineData("s:Shout(2) .. ' ' .. o:Shout(1)", "AnnAnn officer")]
    // An officer overrides Speak and Pay, and inherits Name.
    [InlineData("o:Speak() .. ' ' .. s:Speak() .. ' ' .. o.Name", "sir yes officer")]
    [InlineData("o.Pay", "5")]
    // Members that are not exposed don't exist for scripts.
    [InlineData("Army.Depot.Reserve", "nil")]
    [InlineData("Soldier.Hidden", "nil")]
    // Overloads. The static ones return the kind of their parameter, and the one of an object adds a text to the name.
    [InlineData("Soldier.Overload(1)", "whole")]
    [InlineData("Soldier.Overload(1.5)", "whole")]      // The fraction is cut off.
    [InlineData("Soldier.Overload('1')", "text")]
    [InlineData("Soldier.Overload(s)", "soldier")]
    [InlineData("Soldier.Overload(o)", "officer")]
    [InlineData("Soldier.Overload(v)", "3-vector")]
    [InlineData("Soldier.Overload({x = 1, y = 2, z = 3})", "3-vector")]
    [InlineData("Soldier.Overload(Quaternion.New())", "quaternion")]
    [InlineData("Soldier.Overload({1, 2})", "list")]
    [InlineData("Soldier.Overload(print)", "function")]
    [InlineData("Soldier.Overload(1, 2)", "two")]
    [InlineData("s:Overload('!', true)", "Ann!")]
    [InlineData("Officer.Overload(true) .. Officer.Overload(1)", "flagwhole")]
    // Optional, variable and nullable parameters. Optional returns its four arguments, Text its only one. Sum ignores its first argument.
    // Maybe adds 1 to a number. Raise has no result.
    [InlineData("Soldier.Optional('a')", "a 2 0.5 Sergeant")]
    [InlineData("Soldier.Optional('a', nil, 4, 'Private')", "a 2 4 Private")]
    [InlineData("Soldier.Sum('a', 1, 2, 3)", "6")]
    [InlineData("Soldier.Text(12.5)", "12.5")]
    [InlineData("Soldier.Maybe(nil)", "nil")]
    [InlineData("Soldier.Maybe(4)", "5")]
    [InlineData("select('#', Soldier.Raise(1))", "0")]
    // Vectors, lists and other types.
    [InlineData("Soldier.PlusOne(v)", "(2, 3, 4)")]
    [InlineData("Soldier.Half(Vector2.New(2, 4))", "(1, 2)")]
    [InlineData("Soldier.Negated(Vector4.New(1, 2, 3, 4))", "(-1, -2, -3, -4)")]
    [InlineData("Soldier.Conjugate(Quaternion.New(1, 2, 3, 4))", "(-1, -2, -3, 4)")]
    [InlineData("Soldier.HalfColor(Color.New(1, 0, 0.5))", "(0.5, 0, 0.25, 0.5)")]
    [InlineData("table.concat(Soldier.Doubled({1, 2, 3}), ' ')", "2 4 6")]
    [InlineData("table.concat(Soldier.Reversed({'a', 'b'}), ' ')", "b a")]
    // A list can begin with empty items. But a single item with such a large number is no list.
    [InlineData("Soldier.Reversed({[3] = 'c'})[1]", "c")]
    [InlineData("#Soldier.Reversed({[100234] = 'by id'})", "0")]
    [InlineData("Soldier.Lengths({a = 'xyz', b = ''}).a", "3")]
    // Lua strings can contain any bytes, even if they are not valid UTF-8. Bytes adds the bytes 0 and 255.
    [InlineData("Soldier.Bytes('\\200\\0x') == '\\200\\0x\\0\\255'", "true")]
    [InlineData("Soldier.Text('\\237\\178\\128 \\255ü') == '\\237\\178\\128 \\255ü'", "true")]
    // Structs that only contain data are tables. Grown adds 1 to the width, and Swapped exchanges the fields of each pair.
    [InlineData("Soldier.Grown({x = 1, y = 2, width = 3, height = 4}).width", "4")]
    [InlineData("Soldier.Swapped({{first = 1, second = 2}})[1].first", "2")]
    [InlineData("Soldier.TypeName(Officer)", "Officer")]
    [InlineData("Soldier.TypeOf(o) == Officer", "true")]
    public void Scripts_can_use_exposed_members(string expression, string expected) =>
        Assert.Equal(expected, lua.RunText<string>($"return tostring({expression})"));

    [Theory]
    [InlineData("Soldier.Add(1, {})", "bad argument 'b' to 'Soldier.Add' (number expected, got table)")]
    [InlineData("Soldier.Add('one', 2)", "bad argument 'a' to 'Soldier.Add' (number expected, got string)")]
    [InlineData("s.Distance(5, 5)", "bad argument 'self' to 'Soldier.Distance' (Soldier expected, got number 5)")]
    [InlineData("s.Distance(lpeg.P(1), 5)", "bad argument 'self' to 'Soldier.Distance' (Soldier expected, got userdata)")]
    [InlineData("s.Health = 0 / 0", "bad argument 'value' to 'Soldier.Health' (whole number of type Int32 expected, got number NaN)")]
    [InlineData("s.Health = 2 ^ 31",
        "bad argument 'value' to 'Soldier.Health' (whole number of type Int32 expected, got number 2147483648)")]
    [InlineData("s.Name = nil", "bad argument 'value' to 'Soldier.Name' (string expected, got nil)")]
    [InlineData("Soldier.Label(nil)", "'Soldier.Label(target)' failed because an object that it needs is nil or destroyed")]
    [InlineData("Soldier.Doubled({1, 'x'})", "bad argument 'numbers' to 'Soldier.Doubled' (number expected, got string at item 2)")]
    [InlineData("Soldier.Grown({x = 1})", "bad argument 'area' to 'Soldier.Grown' (number expected, got nil in field 'y')")]
    [InlineData("Soldier.Overload(s, s, s)", "no overload of 'Soldier.Overload' takes (Soldier, Soldier, Soldier)")]
    [InlineData("s.Secret = 1", "Soldier has no member 'Secret' to set")]
    [InlineData("local x = s.Hidden", "Soldier has no member 'Hidden'")]
    [InlineData("Soldier.Fail('boom')", "boom")]
    public void Script_errors_name_the_position_the_member_and_the_argument(string statement, string message)
    {
        var error = Assert.Throws<LuaException>(() => lua.RunText($"\n{statement}", "panel.lua"));
        Assert.Equal("panel.lua:2: " + message, error.Message);
        Assert.Contains("panel.lua:2", error.ScriptTrace);
    }

    [Fact]
    public void Output_parameters_are_returned_after_the_result() => Assert.Equal("true 8 (2, 3) nil", lua.RunText<string>("""
        -- Bounds returns true. Its output parameters are twice the size, the corner moved by (1, 1), and an empty note.
        local ok, width, corner, note = Soldier.Bounds(4, Vector2.New(1, 2))
        return table.concat({tostring(ok), width, tostring(corner), tostring(note)}, ' ')
        """));

    [Fact]
    public void Fraction_of_a_number_is_cut_off_where_an_integer_is_expected()
    {
        Assert.Equal(-4, lua.RunText<int>("return -4.9"));
        Assert.Equal(-4, lua.RunText<long>("return -4.9"));
        Assert.Equal(0ul, lua.RunText<ulong>("return -0.9"));
        Assert.Equal(new Int2(4, -4), lua.RunText<Int2>("return {x = 4.9, y = -4.9}"));
    }

    [Fact]
    public void Large_integers_keep_their_exact_value()
    {
        // Up to 2^53, an ordinary Lua number is exact. Scripts get greater numbers as 64-bit integers.
        var soldier = new Soldier("");
        lua.Globals.Set("s", soldier);
        foreach (var id in new[] { 0, -5, 1L << 53, (1L << 53) + 1, long.MaxValue, long.MinValue })
        {
            soldier.Account = id;
            lua.RunText("local id = s.Account s.Account = 0 s.Account = id");
            Assert.Equal(id, soldier.Account);
        }

        // An unsigned property keeps its value, too.
        soldier.Mask = ulong.MaxValue;
        lua.RunText("s.Mask = s.Mask");
        Assert.Equal(ulong.MaxValue, soldier.Mask);

        // Scripts can also write a 64-bit integer, which LL marks. An ordinary Lua number above 2^53 is refused, and so is an unsigned
        // number that is too great for the signed property.
        Assert.Equal("9007199254740993LL", lua.RunText<string>("s.Account = 9007199254740993LL return tostring(s.Account)"));
        Assert.Throws<LuaException>(() => lua.RunText("s.Account = 2 ^ 60"));
        Assert.Throws<LuaException>(() => lua.RunText("s.Account = s.Mask"));
    }

    [Fact]
    public void Same_script_function_gives_equal_delegates()
    {
        // Both delegates come from the function "hit", with a garbage collection between them.
        var soldier = lua.RunText<Soldier>("count = 0 function hit() count = count + 1 end s.First = hit return s");
        var first = soldier.First;
        GC.Collect();
        lua.RunText("s.First = hit assert(s.First == hit)");
        Assert.Equal(first, soldier.First);
        soldier.First!();
        Assert.Equal(1, lua.Globals.Get<int>("count"));

        // The function is only called while it is added to the event.
        lua.RunText("s.Died = s.Died + hit s:Die() s.Died = s.Died - hit s:Die()");
        Assert.Equal(2, lua.Globals.Get<int>("count"));
        // The same applies to a static event, whose functions get the argument of Raise.
        lua.RunText("""
            local add = function(by) count = count + by end
            Soldier.Raised = Soldier.Raised + add
            Soldier.Raise(5)
            Soldier.Raised = Soldier.Raised - add
            Soldier.Raise(5)
            """);
        Assert.Equal(2 + 5, lua.Globals.Get<int>("count"));

        // Scripts can also create a delegate of a certain type from a function, and store it in a property of this type.
        soldier = lua.RunText<Soldier>("s.Standing = Soldier.Order(function(strength) return strength * 2 end) return s");
        Assert.Equal(4 * 2, soldier.Standing!(4));
    }

    [Fact]
    public void Host_object_is_always_the_same_script_value()
    {
        var (a, b) = (new Soldier("a"), new Soldier("b"));
        a.Target = b;
        lua.Globals.Set("a", a);
        lua.Globals.Set("b", b);
        Assert.True(lua.RunText<bool>("kept = {[b] = 1} return a.Target == b and kept[a.Target] == 1 and a ~= b"));
        Assert.Same(b, lua.RunText<Soldier>("return a.Target"));

        // Create many objects, so that Lua removes the script values of old ones. The new objects must not be mixed up with them.
        for (var round = 0; round < 50; round++)
        {
            lua.RunText("""
                for i = 1, 200 do
                    local t = Soldier.New('x' .. i)
                    a.Target = t
                    assert(a.Target == t and a.Target.Name == 'x' .. i)
                end
                """);
            if (round % 10 == 0) lua.CollectGarbage();
        }

        // When neither the host nor the scripts use the objects any more, all of their script values are released. The soldier s and the
        // officer o come from the constructor of this class.
        a.Target = null;
        lua.RunText("a, b, s, o, kept = nil");
        lua.CollectGarbage();
        Assert.Equal(0, lua.Objects.Count);
    }

    [Fact]
    public void Destroyed_object_is_nil_in_scripts()
    {
        var scene = new GameObject("tank");
        var soldier = new Soldier("") { Load = scene };
        lua.Globals.Set("s", soldier);
        Assert.True(lua.RunText<bool>("tank = s.Load return tank ~= nil and not IsNil(tank)"));

        // The script still has a value for the destroyed object, which only IsNil recognises. The host gets null for this value.
        EngineObject.DestroyNow(scene);
        Assert.True(lua.RunText<bool>("return s.Load == nil and IsNil(tank)"));
        lua.RunText("s.Load = tank");
        Assert.Null(soldier.Load);
        lua.CollectGarbage();
        Assert.True(lua.RunText<bool>("return IsNil(tank)"));
    }

    [Fact]
    public void Garbage_collection_of_the_host_may_run_during_calls_from_scripts()
    {
        var collecting = Task.Run(static () =>
        {
            for (var i = 0; i < 3000; i++) GC.Collect(0);
        });
        // The host function IsNil is called for s, a soldier that the constructor has created. If a garbage collection damaged a running
        // call, the process would end here.
        while (!collecting.IsCompleted) lua.RunText("for i = 1, 5000 do assert(not IsNil(s)) end");
    }

    [Fact]
    public void Members_of_a_struct_change_the_struct_itself() => Assert.True(lua.RunText<bool>("""
        -- Step adds 1 to X.
        local c = Cell.New(1, 2)
        c:Step()
        c.Y = 5
        return c.X == 2 and c.Y == 5 and c == Cell.New(2, 5) and c ~= Cell.New()
        """));

    [Theory]
    [InlineData("5", 5.0)]
    [InlineData("'x'", "x")]
    [InlineData("true", true)]
    [InlineData("nil", null)]
    public void Values_of_type_object_keep_their_type(string literal, object? expected)
    {
        Assert.Equal(expected, lua.RunText<Soldier>($"s.Load = {literal} assert(s.Load == {literal}) return s").Load);
        var nested = new Dictionary<string, object> { ["a"] = new List<object> { 1, new object[] { "deep" } } };
        lua.Globals.Set<string, object>("nested", nested);
        Assert.Equal("deep", lua.RunText<string>("return nested.a[2][1]"));
        // In the scripts, v is the vector (1, 2, 3).
        Assert.Equal(new Vector3(1, 2, 3), lua.RunText<Soldier>("s.Load = v assert(s.Load == v) return s").Load);
    }

    [Fact]
    public void Calls_between_host_and_scripts_allocate_no_memory()
    {
        // Turn the compiler off, because compiled code takes memory as well. In the script, s is a soldier and o an officer.
        lua.RunText("""
            jit.off()
            s.Target = o
            function frame(delta, count, flag)
                for i = 1, 100 do
                    s.Health = Soldier.Add(i, s:Distance(delta))
                    s.Grade = s.Grade
                    local target = s.Target
                    target.Target = s
                end
                return count
            end
            """);
        using var frame = lua.Globals.GetFunction("frame")!;
        // The first calls may allocate memory. Measure the calls after them.
        for (var i = 0; i < 100; i++) frame.Invoke<float, int, bool, int>(0, i, true);
        lua.RunText("collectgarbage() collectgarbage('stop')");

        var hostBytes = GC.GetAllocatedBytesForCurrentThread();
        var scriptBytes = LuaState.MemoryUsed;
        for (var i = 0; i < 100; i++) frame.Invoke<float, int, bool, int>(0, i, true);

        Assert.Equal((hostBytes, scriptBytes), (GC.GetAllocatedBytesForCurrentThread(), LuaState.MemoryUsed));
    }
}
