using System.Runtime.CompilerServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// A call of a Lua function by the host. Push the arguments, run the function and read its result. An error in the function is thrown as a
/// <see cref="LuaException"/>. Disposing the call removes everything that it has pushed to the Lua stack.
/// </summary>
readonly unsafe ref struct LuaCall
{
    public readonly LuaStack Stack;

    /// <summary>
    /// Stack index of the error handler, which adds the stack trace to an error. The function replaces itself by its results, so they begin
    /// at the next index.
    /// </summary>
    readonly int handlerIndex;

    /// <summary>Pushes the function that is stored at an index of the Lua registry.</summary>
    public LuaCall(LuaState state, int registryIndex)
    {
        state.ThrowIfUnusable();
        // If scripts and host call each other without end, the stack overflows, which ends the process. Throw an exception before that.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var L = state.running;
        Stack = new(L);
        handlerIndex = lua_gettop(L) + 1;
        // Lua expects the error handler below the function and its arguments.
        lua_rawgeti(L, Registry, (int)LuaSlot.Explain);
        lua_rawgeti(L, Registry, registryIndex);
    }

    /// <summary>Pushes one of the functions that boot.lua and vectors.lua have stored.</summary>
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

    /// <summary>Runs the function with the arguments that have been pushed, and leaves the results on the stack.</summary>
    public void Run(int argumentCount, int resultCount)
    {
        var state = Stack.State;
        state.openCallCount++;
        // This flag is still set if an exception has interrupted the reading of an earlier result. Errors in this function would then be
        // reported as a wrong result.
        state.isReadingResult = false;
        var status = lua_pcall(Stack.L, argumentCount, resultCount, handlerIndex);
        state.openCallCount--;
        // The script may have called the host from another coroutine, which then became the running one. From here on, the coroutine of
        // this call runs again.
        state.running = Stack.L;
        if (status != 0) Fail(status, resultCount);
    }

    /// <summary>Runs the function and returns its first result.</summary>
    public T Run<T>(int argumentCount)
    {
        Run(argumentCount, resultCount: 1);
        // While this flag is set, a value of the wrong type is reported as a wrong result of the script function. Otherwise the message
        // would name a wrong argument of a host function.
        var state = Stack.State;
        state.isReadingResult = true;
        var result = Stack.GetOrDefault<T>(handlerIndex + 1);
        state.isReadingResult = false;
        return result;
    }

    /// <summary>Removes the error handler and the results from the Lua stack.</summary>
    public void Dispose() => lua_settop(Stack.L, handlerIndex - 1);

    /// <summary>Throws the Lua error that the call has pushed.</summary>
    void Fail(int status, int resultCount)
    {
        var state = Stack.State;
        var explanation = Stack.Kind(-1) == LuaKind.String ? LuaText.Decode(Stack.Bytes(-1)) : "";
        var error = state.Errors.FromScript(explanation);
        // LuaJIT doesn't collect garbage by itself when memory runs out, so do it here.
        if (status == OutOfMemory) state.CollectAfterOutOfMemory();
        // While the scripts are ending, log the errors of calls without a result, so that they don't interrupt the shutdown.
        var mayIgnoreError = state.IsEnding && resultCount == 0;
        if (!mayIgnoreError) throw error;
        Log.Exception(error);
    }
}
