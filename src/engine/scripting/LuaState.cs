using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>The running scripts: one LuaJIT state with all that it knows of the host. There is one at a time, on one thread.</summary>
public sealed unsafe class LuaState : IDisposable
{
    const long DefaultMemoryLimit = 2L << 30;

    readonly nint main;
    readonly int thread = Environment.CurrentManagedThreadId;

    /// <summary>The coroutine that runs now: a call from the host goes on there.</summary>
    internal nint running;

    /// <summary>Calls from the host that have not returned yet.</summary>
    internal int calls;

    /// <summary>A value that doesn't fit now is the result of a script, not an argument from one. Costs less on every call than a catch.</summary>
    internal bool readsResult;

    /// <param name="loader">Finds scripts by their name.</param>
    /// <param name="memoryLimit">Scripts that want more bytes than this get the error "not enough memory".</param>
    public LuaState(LuaFileLoader? loader = null, long memoryLimit = DefaultMemoryLimit)
    {
        if (Current is not null) throw new InvalidOperationException("Close the running Lua state before opening the next.");
        LuaLibrary.Load();
        running = main = luaL_newstate();
        if (main == 0) throw new OutOfMemoryException("No memory for a Lua state.");
        Current = this;
        lua_atpanic(main, &LuaCallbacks.Panic);
        LuaMemory.Watch(main, memoryLimit);
        luaL_openlibs(main);
        Loader = loader ?? new LuaFileLoader();
        Text = new LuaTextBuffer();
        References = new LuaReferences(this);
        Objects = new LuaObjects();
        Garbage = new LuaGarbage(this);
        try
        {
            LuaBoot.Run(main);
            Text.Attach(main);
            Classes = new LuaClasses(this);
            ScriptBindings.Register(Classes);
            Globals = RunText<LuaTable>("return _G");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>The state that runs now, if any.</summary>
    public static LuaState? Current { get; private set; }

    public LuaFileLoader Loader { get; }

    /// <summary>Where the marked classes are made known to this state.</summary>
    public LuaClasses Classes { get; }

    public LuaTable Globals { get; }
    public bool IsOpen { get; private set; } = true;

    /// <summary>The scripts will close soon: an error in what they are still told is logged, and keeps nobody from going on.</summary>
    public bool IsEnding { get; set; }

    /// <summary>What the scripts have allocated, in bytes.</summary>
    public static long MemoryUsed => LuaMemory.Used;

    /// <summary>The height of the stack, which every call leaves as it found it.</summary>
    internal int Depth => lua_gettop(running);

    internal LuaErrors Errors { get; } = new();
    internal LuaTextBuffer Text { get; }
    internal LuaReferences References { get; }
    internal LuaObjects Objects { get; }
    internal LuaGarbage Garbage { get; }

    /// <summary>Runs a script that the loader finds.</summary>
    public void Run(string name)
    {
        using var call = new LuaCall(this, LuaSlot.Run);
        call.Push(name);
        call.Run(1, 0);
    }

    /// <summary>Runs a script that the loader finds, and returns its first result.</summary>
    public T Run<T>(string name)
    {
        using var call = new LuaCall(this, LuaSlot.Run);
        call.Push(name);
        return call.Run<T>(1);
    }

    /// <summary>Runs a piece of script; errors carry its name.</summary>
    public void RunText(string text, string name = "text")
    {
        using var chunk = Compile(text, name);
        chunk.Call();
    }

    public T RunText<T>(string text, string name = "text")
    {
        using var chunk = Compile(text, name);
        return chunk.Invoke<T>();
    }

    public LuaTable NewTable()
    {
        using var call = new LuaCall(this, LuaSlot.NewTable);
        call.Stack.PushNumber(0);
        call.Stack.PushNumber(0);
        return call.Run<LuaTable>(2);
    }

    /// <summary>Frees all that the scripts no longer use, at once.</summary>
    public void CollectGarbage() => Garbage.CollectAll();

    /// <summary>Ends the scripts. References and delegates made by this state stay harmless.</summary>
    public void Dispose()
    {
        if (!IsOpen) return;
        Check();
        if (calls > 0) throw new InvalidOperationException("A Lua state can't close while one of its scripts runs: close it after the frame.");
        IsOpen = false;
        Objects.Clear();
        LuaMemory.Unwatch(main);
        lua_close(main);
        Text.Free();
        Current = null;
    }

    /// <summary>Throws where no script may run.</summary>
    internal void Check()
    {
        ObjectDisposedException.ThrowIf(!IsOpen, this);
        if (Environment.CurrentManagedThreadId != thread) throw new InvalidOperationException("Scripts run on their own thread only: post the call to the main thread.");
    }

    /// <summary>After an error for want of memory: Lua frees nothing by itself then.</summary>
    internal void MakeRoom()
    {
        lua_rawgeti(running, Registry, (int)LuaSlot.CollectAll);
        if (lua_pcall(running, 0, 0, 0) != 0) lua_settop(running, -2);
    }

    LuaFunction Compile(string text, string name)
    {
        using var call = new LuaCall(this, LuaSlot.Compile);
        call.Push(text, "@" + name);
        return call.Run<LuaFunction>(2);
    }
}
