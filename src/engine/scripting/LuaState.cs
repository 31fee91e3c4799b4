using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A LuaJIT state, in which all scripts run. Only one state can be open at a time, and only the thread that made it can use it.
/// </summary>
public sealed unsafe class LuaState : IDisposable
{
    const long DefaultMemoryLimit = 2L << 30;

    /// <summary>The main coroutine, through which the state is opened and closed.</summary>
    readonly nint main;

    /// <summary>Id of the thread on which the scripts run.</summary>
    readonly int threadId = Environment.CurrentManagedThreadId;

    /// <summary>The coroutine that runs at the moment. Calls from the host use its stack.</summary>
    internal nint running;

    /// <summary>Number of calls from the host into scripts that have not returned yet.</summary>
    internal int openCallCount;

    /// <summary>
    /// True while the host reads the result of a script function. A value of the wrong type is then reported as a wrong result instead of a
    /// wrong argument. PERF: A flag costs less in every call than a catch block.
    /// </summary>
    internal bool isReadingResult;

    /// <param name="loader">Loads scripts by their name.</param>
    /// <param name="memoryLimit">Number of bytes that the scripts may use. Beyond it they get the error "not enough memory".</param>
    public LuaState(LuaFileLoader? loader = null, long memoryLimit = DefaultMemoryLimit)
    {
        if (Current is not null) throw new InvalidOperationException("Close the running Lua state before opening the next.");
        LuaLibrary.Load();
        main = luaL_newstate();
        if (main == 0) throw new OutOfMemoryException("No memory for a Lua state.");
        running = main;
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

    /// <summary>The open state, or null.</summary>
    public static LuaState? Current { get; private set; }

    public LuaFileLoader Loader { get; }

    /// <summary>The host classes that scripts of this state can use.</summary>
    public LuaClasses Classes { get; }

    /// <summary>The table of all global variables.</summary>
    public LuaTable Globals { get; }
    public bool IsOpen { get; private set; } = true;

    /// <summary>
    /// Set this to true shortly before closing the state. An error in a script call without a result is then only logged, so that it
    /// doesn't interrupt the shutdown.
    /// </summary>
    public bool IsEnding { get; set; }

    /// <summary>Memory that the scripts use, in bytes.</summary>
    public static long MemoryUsed => LuaMemory.Used;

    /// <summary>Number of values on the Lua stack. Every call must leave this number as it was.</summary>
    internal int Depth => lua_gettop(running);

    internal LuaErrors Errors { get; } = new();
    internal LuaTextBuffer Text { get; }
    internal LuaReferences References { get; }
    internal LuaObjects Objects { get; }
    internal LuaGarbage Garbage { get; }

    /// <summary>Loads a script by its name and runs it.</summary>
    public void Run(string name)
    {
        using var call = new LuaCall(this, LuaSlot.Run);
        call.Push(name);
        call.Run(argumentCount: 1, resultCount: 0);
    }

    /// <summary>Loads a script by its name, runs it and returns its first result.</summary>
    public T Run<T>(string name)
    {
        using var call = new LuaCall(this, LuaSlot.Run);
        call.Push(name);
        return call.Run<T>(argumentCount: 1);
    }

    /// <summary>Runs a script that is given as text. The name appears in error messages.</summary>
    public void RunText(string text, string name = "text")
    {
        using var chunk = Compile(text, name);
        chunk.Call();
    }

    /// <summary>Runs a script that is given as text, and returns its first result.</summary>
    public T RunText<T>(string text, string name = "text")
    {
        using var chunk = Compile(text, name);
        return chunk.Invoke<T>();
    }

    /// <summary>Makes an empty table.</summary>
    public LuaTable NewTable()
    {
        using var call = new LuaCall(this, LuaSlot.NewTable);
        // The table begins without room for list items and for named fields. It grows when it needs room.
        call.Stack.PushNumber(0);
        call.Stack.PushNumber(0);
        return call.Run<LuaTable>(argumentCount: 2);
    }

    /// <summary>Runs a whole garbage collection at once.</summary>
    public void CollectGarbage() => Garbage.CollectAll();

    /// <summary>
    /// Closes the state and ends all scripts. The host may keep script functions, tables and delegates, but using them throws an exception.
    /// </summary>
    public void Dispose()
    {
        if (!IsOpen) return;
        ThrowIfUnusable();
        if (openCallCount > 0)
            throw new InvalidOperationException("A Lua state can't close while one of its scripts runs: close it after the frame.");
        IsOpen = false;
        Objects.Clear();
        LuaMemory.Unwatch(main);
        lua_close(main);
        Text.Free();
        Current = null;
    }

    /// <summary>Throws if the state is closed, or if the calling thread is not the thread of the scripts.</summary>
    internal void ThrowIfUnusable()
    {
        ObjectDisposedException.ThrowIf(!IsOpen, this);
        if (Environment.CurrentManagedThreadId != threadId)
            throw new InvalidOperationException("Scripts run on their own thread only: post the call to the main thread.");
    }

    /// <summary>Collects all garbage after an out-of-memory error, because Lua doesn't do this by itself.</summary>
    internal void CollectAfterOutOfMemory()
    {
        lua_rawgeti(running, Registry, (int)LuaSlot.CollectAll);
        var hasFailed = lua_pcall(running, arguments: 0, results: 0, handler: 0) != 0;
        if (hasFailed) lua_pop(running, 1);
    }

    /// <summary>Compiles a script without running it.</summary>
    LuaFunction Compile(string text, string name)
    {
        using var call = new LuaCall(this, LuaSlot.Compile);
        call.Push(text, "@" + name);
        return call.Run<LuaFunction>(argumentCount: 2);
    }
}
