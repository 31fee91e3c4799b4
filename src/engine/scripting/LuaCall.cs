using System.Runtime.CompilerServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A call of a Lua function by the host: push the arguments, run the function, read its result. A Lua error inside becomes an exception.
/// Disposing the call removes everything that it left on the Lua stack.
/// </summary>
readonly unsafe ref struct LuaCall
{
    public readonly LuaStack Stack;
    readonly int handler;

    /// <summary>Begins a call of the function at an index of the Lua registry.</summary>
    public LuaCall(LuaState state, int function)
    {
        state.Check();
        // Endless recursion between scripts and host would end the process, so throw an exception while there is still stack left.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var L = state.running;
        Stack = new(L);
        handler = lua_gettop(L) + 1;
        lua_rawgeti(L, Registry, (int)LuaSlot.Explain);
        lua_rawgeti(L, Registry, function);
    }

    public LuaCall(LuaState state, LuaSlot function) : this(state, (int)function) { }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T>(T value) => Stack.Push(value);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2>(T1 a1, T2 a2)
    {
        Push(a1);
        Stack.Push(a2);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3>(T1 a1, T2 a2, T3 a3)
    {
        Push(a1, a2);
        Stack.Push(a3);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3, T4>(T1 a1, T2 a2, T3 a3, T4 a4)
    {
        Push(a1, a2, a3);
        Stack.Push(a4);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3, T4, T5>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5)
    {
        Push(a1, a2, a3, a4);
        Stack.Push(a5);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3, T4, T5, T6>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6)
    {
        Push(a1, a2, a3, a4, a5);
        Stack.Push(a6);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3, T4, T5, T6, T7>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7)
    {
        Push(a1, a2, a3, a4, a5, a6);
        Stack.Push(a7);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3, T4, T5, T6, T7, T8>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7, T8 a8)
    {
        Push(a1, a2, a3, a4, a5, a6, a7);
        Stack.Push(a8);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T1, T2, T3, T4, T5, T6, T7, T8, T9>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7, T8 a8, T9 a9)
    {
        Push(a1, a2, a3, a4, a5, a6, a7, a8);
        Stack.Push(a9);
    }

    public void Run(int arguments, int results)
    {
        var state = Stack.State;
        state.calls++;
        state.readsResult = false;
        var status = lua_pcall(Stack.L, arguments, results, handler);
        state.calls--;
        state.running = Stack.L;
        if (status != 0) Fail(status, results);
    }

    /// <summary>Runs the function and returns its first result.</summary>
    public T Run<T>(int arguments)
    {
        Run(arguments, 1);
        var state = Stack.State;
        state.readsResult = true;
        var result = Stack.GetOrDefault<T>(handler + 1);
        state.readsResult = false;
        return result;
    }

    public void Dispose() => lua_settop(Stack.L, handler - 1);

    void Fail(int status, int results)
    {
        var state = Stack.State;
        var problem = state.Errors.FromScript(Stack.Kind(-1) == LuaKind.String ? LuaText.Decode(Stack.Bytes(-1)) : "");
        // LuaJIT does not collect garbage by itself when memory runs out, so do it here.
        if (status == OutOfMemory) state.MakeRoom();
        // While the scripts are ending, log the errors of calls without a result, so that they don't interrupt the shutdown.
        if (results > 0 || !state.IsEnding) throw problem;
        Log.Exception(problem);
    }
}
