namespace Trelm.Engine.Tests;

public sealed class LuaStateTests : IDisposable
{
    LuaState lua = new(new Scripts(), memoryLimit: 64 << 20);

    public LuaStateTests() => ScriptBindings.Register(lua.Classes);

    public void Dispose() => lua.Dispose();

    [Fact]
    public void Script_error_becomes_an_exception_with_its_position()
    {
        var stackDepth = lua.Depth;
        var error = Assert.Throws<LuaException>(() => lua.RunText("local function f()\n error('broken')\nend\nf()", "a.lua"));
        Assert.Equal("a.lua:2: broken", error.Message);
        Assert.Contains("a.lua:4: in main chunk", error.ScriptTrace);

        // Scripts can also raise tables or nothing as an error.
        var tableError = Assert.Throws<LuaException>(() =>
            lua.RunText("error(setmetatable({}, {__tostring = function() return '1' end}))"));
        Assert.Equal("1", tableError.Message);
        Assert.Throws<LuaException>(() => lua.RunText("error()"));

        Assert.StartsWith("b.lua:1:", Assert.Throws<LuaException>(() => lua.RunText("x = = 1", "b.lua")).Message);
        // No error leaves a value on the Lua stack.
        Assert.Equal(stackDepth, lua.Depth);
    }

    [Fact]
    public void Errors_pass_through_nested_calls_between_host_and_scripts()
    {
        var stackDepth = lua.Depth;
        // Script and host call each other with lower and lower levels. At level 0, the script raises an error.
        lua.Globals.Set<string, Action<int>>("host", level => lua.Globals.GetFunction("script")!.Call(level - 1));
        lua.RunText("function script(level) if level == 0 then error('deep') end Soldier.Run(host, level) end", "a.lua");
        for (var round = 0; round < 100; round++)
        {
            var error = Assert.Throws<LuaException>(() => lua.Globals.GetFunction("script")!.Call(4));
            Assert.Equal("a.lua:1: deep", error.Message);
            Assert.IsType<LuaException>(error.InnerException);
        }

        // A script can catch the error as well, also in a coroutine.
        Assert.Equal("false a.lua:1: deep", lua.RunText<string>("local ok, text = pcall(script, 4) return tostring(ok) .. ' ' .. text"));
        Assert.Equal("false a.lua:1: deep", lua.RunText<string>("""
            return coroutine.wrap(function()
                local ok, text = pcall(script, 3)
                return tostring(ok) .. ' ' .. text
            end)()
            """));
        // No error leaves a value on the Lua stack.
        Assert.Equal(stackDepth, lua.Depth);
    }

    [Theory]
    [InlineData("local function f() return 1 + f() end f()", "stack overflow")]
    [InlineData("function script() Soldier.Run(host, 1) end script()", "")]     // An empty text accepts any message.
    [InlineData("coroutine.wrap(function() local function f() return 1 + f() end f() end)()", "stack overflow")]
    [InlineData("local t = {} for i = 1, 1e9 do t[i] = {i} end", "not enough memory")]
    [InlineData("local s = 'x' while true do s = s .. s end", "not enough memory")]
    [InlineData("local kept for i = 1, 1e9 do kept = {kept, Soldier.Text('abc' .. i)} end", "not enough memory")]
    public void Endless_scripts_end_with_an_error(string script, string message)
    {
        lua.Globals.Set<string, Action<int>>("host", _ => lua.Globals.GetFunction("script")!.Call());
        Assert.Contains(message, Assert.Throws<LuaException>(() => lua.RunText(script)).Message);
        // The state can still be used.
        Assert.Equal(3, lua.RunText<int>("return 1 + 2"));
    }

    [Theory]
    [InlineData("return require 'ffi'")]
    [InlineData("return require 'string.buffer'")]
    [InlineData("return require 'jit.util'")]
    // Bytecode begins with these characters.
    [InlineData("return assert(load('\\27LJ\\2'))")]
    [InlineData("return assert(loadstring('\\27LJ\\2'))")]
    [InlineData("return assert(load('\\27LJ\\2', 'x', 'b'))")]
    // This script marks a pattern as a socket. The functions of sockets would then write to memory after the pattern.
    [InlineData("""
        local tcp, pattern = require 'socket.core'.tcp(), lpeg.P(1)
        getmetatable(pattern)['tcp{any}'] = true
        tcp.settimeout(pattern, 1)
        """)]
    public void Scripts_cannot_access_raw_memory_or_load_bytecode(string script) => Assert.Throws<LuaException>(() => lua.RunText(script));

    [Fact]
    public void Scripts_cannot_reach_functions_for_files_programs_or_memory() => Assert.Equal("", lua.RunText<string>("""
        -- Search for functions with these names in everything that scripts can reach.
        local closed, seen, found = {}, {}, {}
        for name in ([[open popen lines input output read write tmpfile remove rename tmpname execute exit getenv loadfile dofile loadlib
            searchpath dump newproxy getregistry getupvalue setupvalue getlocal setlocal sethook
            setfd getfd dirty attach]]):gmatch '[%w_]+' do
            closed[name] = true
        end
        local function look(value, path)
            if value == nil or seen[value] then return end
            seen[value] = true
            if type(value) == 'table' then
                for key, inner in pairs(value) do
                    -- "remove" is in the list because of os.remove, which deletes files. table.remove is harmless.
                    if closed[key] and type(inner) == 'function' and inner ~= table.remove then found[#found + 1] = path .. key end
                    look(inner, path .. tostring(key) .. '.')
                end
            end
            if type(value) ~= 'function' then look(getmetatable(value), path .. 'metatable.') end
        end
        local socket = require 'socket.core'
        for _, object in ipairs { socket.tcp(), socket.udp() } do
            for name in pairs(closed) do if object[name] then found[#found + 1] = tostring(object) .. name end end
            look(object, 'socket.')
        end
        look(lpeg.P(1), 'pattern.')
        look(_G, '')
        return table.concat(found, ' ')
        """));

    [Fact]
    public void Scripts_wait_for_several_sockets_at_once() => Assert.Equal("1 true 1 true nil timeout", lua.RunText<string>("""
        local socket = require 'socket.core'
        local server, client, idle = socket.tcp(), socket.tcp(), socket.udp()
        server:bind('127.0.0.1', 0)
        server:listen()
        client:connect(server:getsockname())
        -- Wait at most 5 seconds. The server has something to read, which is the request of the client, and the client is ready to write.
        local readable, writable = socket.select({ idle, server }, { client }, 5)
        -- Nothing arrives at the idle socket, so without waiting, the result is an empty list and an error.
        local none, _, problem = socket.select({ idle }, nil, 0)
        return table.concat({ #readable, tostring(readable[1] == server), writable[client], tostring(writable[1] == client),
            tostring(none[1]), problem }, ' ')
        """));

    [Fact]
    public void States_can_be_opened_and_closed_many_times()
    {
        // References that the host keeps to a closed state must throw an exception when they are used.
        Action? oldHandler = null;
        LuaTable? table = null;
        for (var i = 0; i < 200; i++)
        {
            lua.Dispose();
            if (oldHandler is not null) Assert.Throws<ObjectDisposedException>(oldHandler);
            if (table is not null)
            {
                Assert.False(table.IsAlive);
                Assert.Throws<ObjectDisposedException>(() => table.Length);
                table.Dispose();
            }
            lua = new LuaState();
            ScriptBindings.Register(lua.Classes);
            // Close the state while a native module is open, the host keeps a function, and a coroutine has not ended.
            lua.RunText("""
                local socket = require 'socket.core'
                soldier = Soldier.New('x')
                soldier.First = function() end
                co = coroutine.wrap(function() coroutine.yield() end)
                co()
                """);
            oldHandler = lua.Globals.Get<Soldier>("soldier").First;
            table = lua.RunText<LuaTable>("return {1, 2}");
            Assert.Equal(2, table.Length);
        }
    }

    [Fact]
    public void State_cannot_close_while_one_of_its_scripts_runs()
    {
        lua.Globals.Set<string, Action<int>>("host", _ => lua.Dispose());
        Assert.Contains("close it after the frame", Assert.Throws<LuaException>(() => lua.RunText("Soldier.Run(host, 1)")).Message);
        Assert.True(lua.IsOpen);
        // Only one state can be open at a time.
        Assert.Throws<InvalidOperationException>(() => new LuaState());
    }

    [Fact]
    public void Native_modules_are_available()
    {
        Assert.Equal("ab", lua.RunText<string>("return lpeg.match(lpeg.C(lpeg.R('az') ^ 1), 'ab1')"));
        Assert.Equal(6, lua.RunText<int>("return bit.band(7, 14)"));
        Assert.True(lua.RunText<bool>("return package.loaded['socket.core'] == nil and require('socket.core').tcp ~= nil"));
        Assert.True(lua.RunText<bool>("return require('mime.core').b64('abc') == 'YWJj'"));
    }

    [Theory]
    // In big endian (>), the two bytes of 258 = 1 * 256 + 2 are 1 and 2.
    [InlineData("struct.pack('>I2i4', 258, -2)", "'\\1\\2\\255\\255\\255\\254'")]
    // The first two values take 1 and 2 bytes. The third is aligned to 4 bytes (!4), so a zero is inserted before it.
    [InlineData("struct.pack('<bh!4i', 1, 2, 3)", "'\\1\\2\\0\\0\\3\\0\\0\\0'")]
    // The format "s" is a text with a zero byte at its end. The format "c0" is a text whose length is the number before it.
    [InlineData("struct.pack('sI1c0', 'ab', 2, 'cd')", "'ab\\0\\2cd'")]
    // The last result of unpack is the position after the values.
    [InlineData("table.concat({struct.unpack('<hfBs', struct.pack('<hfBs', -3, 0.5, 200, 'xy'))}, ' ')", "'-3 0.5 200 xy 11'")]
    [InlineData("table.concat({struct.unpack('>I1c0d', struct.pack('>I1c0d', 3, 'abc', 1e300))}, ' ')", "'abc 1e+300 13'")]
    [InlineData("table.concat({struct.unpack('>i7l', struct.pack('>i7l', -2, -3))}, ' ')", "'-2 -3 16'")]
    // Both values and the position are three results.
    [InlineData("select('#', struct.unpack('<!4bi', ('\\0'):rep(9), 2))", "3")]
    [InlineData("struct.size('<!4bi')", "8")]
    [InlineData("select(2, pcall(struct.unpack, 'i', 'abc')):match('data string too short')", "'data string too short'")]
    public void Struct_module_packs_and_unpacks_values(string expression, string expected) =>
        Assert.True(lua.RunText<bool>($"return {expression} == {expected}"));

    [Fact]
    public void Loader_finds_scripts_by_their_name()
    {
        // The scripts "ui/panel" and "main" return their own name, and "broken" contains a mistake.
        Assert.Equal("ui/panel", lua.RunText<string>("return require 'ui.panel'"));
        Assert.Equal("main", lua.Run<string>("main"));
        Assert.StartsWith("broken:1:", Assert.Throws<LuaException>(() => lua.Run("broken")).Message);
        Assert.Contains("no script 'missing'", Assert.Throws<LuaException>(() => lua.RunText("require 'missing'")).Message);
        Assert.Equal("no script 'missing'", Assert.Throws<LuaException>(() => lua.Run("missing")).Message);
    }

    [Fact]
    public void Host_can_read_and_write_the_fields_of_a_table()
    {
        using var table = lua.RunText<LuaTable>("""
            t = setmetatable({a = {b = function() return 5 end}, 10, 20}, {__newindex = function() error('closed') end})
            return t
            """);
        Assert.Equal(5, table.FindFunction("a.b")!.Invoke<int>());
        Assert.Null(table.FindFunction("a.c"));
        Assert.Null(table.FindFunction("x.y"));
        Assert.Equal(20, table.Get<int>(2));

        // The metatable refuses new fields, unless the host writes them directly.
        Assert.Throws<LuaException>(() => table.Set("new", 1));
        table.RawSet("new", 1);
        table.RawSet(7, true);
        Assert.True(lua.RunText<bool>("return t.new == 1 and t[7]"));

        Assert.NotNull(table.Metatable!.GetFunction("__newindex"));
        Assert.Contains("number expected, got table", Assert.Throws<LuaException>(() => table.Get<int>("a")).Message);
    }

    [Fact]
    public void Other_threads_cannot_run_scripts()
    {
        Exception? problem = null;
        var thread = new Thread(() => problem = Record.Exception(() => lua.RunText("x = 1")));
        thread.Start();
        thread.Join();
        Assert.IsType<InvalidOperationException>(problem);
    }

    [Fact]
    public void Looper_calls_the_update_functions_until_it_stops()
    {
        lua.RunText("""
            calls = {}
            function Update(delta) calls[#calls + 1] = 'u' end
            function LateUpdate() calls[#calls + 1] = 'l' end
            function FixedUpdate(step) calls[#calls + 1] = 'f' end
            """);
        var looper = new GameObject("loop").Add<LuaLooper>();
        GameLoop.Step();
        looper.Begin(lua);
        // While the game time stands still, there is no fixed step.
        Clock.Scale = 0;
        GameLoop.Step();
        Clock.Scale = 1;
        GameLoop.Step(0.02f);
        looper.Stop();
        GameLoop.Step();

        // The letters stand for Update, LateUpdate and FixedUpdate. The first frame has no fixed step. The second one has some after its
        // Update. Their number is not checked, because it also depends on the time of earlier frames.
        Assert.StartsWith("ulu", lua.RunText<string>("return table.concat(calls)"));
        // The second result of gsub is the number of matches, here the number of calls of LateUpdate.
        Assert.Equal(2, lua.RunText<int>("return select(2, table.concat(calls):gsub('l', ''))"));
        EngineObject.DestroyNow(looper.Object);
    }

    /// <summary>Contains a few scripts that are loaded by their name.</summary>
    sealed class Scripts : LuaFileLoader
    {
        public override byte[]? Read(string name, out string chunkName)
        {
            chunkName = "@" + name;
            return name switch
            {
                "main" or "ui/panel" => System.Text.Encoding.UTF8.GetBytes($"return '{name}'"),
                "broken" => "x = = 1"u8.ToArray(),
                _ => null,
            };
        }
    }
}
