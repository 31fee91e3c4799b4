namespace Trelm.Engine;

/// <summary>
/// A script function that the host can call. Calls with up to nine arguments allocate no memory. An error in the script is thrown as a
/// <see cref="LuaException"/>.
/// </summary>
public sealed class LuaFunction : LuaReference
{
    internal LuaFunction(LuaState state, int id) : base(state, id) { }

    /// <summary>Calls the function and ignores its results. The other overloads pass arguments.</summary>
    public void Call()
    {
        using var call = new LuaCall(State, Id);
        call.Run(argumentCount: 0, resultCount: 0);
    }

    public void Call<T1>(T1 a1)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1);
        call.Run(argumentCount: 1, resultCount: 0);
    }

    public void Call<T1, T2>(T1 a1, T2 a2)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2);
        call.Run(argumentCount: 2, resultCount: 0);
    }

    public void Call<T1, T2, T3>(T1 a1, T2 a2, T3 a3)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3);
        call.Run(argumentCount: 3, resultCount: 0);
    }

    public void Call<T1, T2, T3, T4>(T1 a1, T2 a2, T3 a3, T4 a4)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4);
        call.Run(argumentCount: 4, resultCount: 0);
    }

    public void Call<T1, T2, T3, T4, T5>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5);
        call.Run(argumentCount: 5, resultCount: 0);
    }

    public void Call<T1, T2, T3, T4, T5, T6>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6);
        call.Run(argumentCount: 6, resultCount: 0);
    }

    public void Call<T1, T2, T3, T4, T5, T6, T7>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6, a7);
        call.Run(argumentCount: 7, resultCount: 0);
    }

    public void Call<T1, T2, T3, T4, T5, T6, T7, T8>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7, T8 a8)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6, a7, a8);
        call.Run(argumentCount: 8, resultCount: 0);
    }

    public void Call<T1, T2, T3, T4, T5, T6, T7, T8, T9>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7, T8 a8, T9 a9)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6, a7, a8, a9);
        call.Run(argumentCount: 9, resultCount: 0);
    }

    /// <summary>Calls the function with any number of arguments. Each is converted according to its runtime type.</summary>
    public void CallWith(params ReadOnlySpan<object?> arguments)
    {
        using var call = new LuaCall(State, Id);
        foreach (var argument in arguments) call.Push(argument);
        call.Run(arguments.Length, 0);
    }

    /// <summary>Calls the function and returns its first result. The other overloads pass arguments.</summary>
    public TResult Invoke<TResult>()
    {
        using var call = new LuaCall(State, Id);
        return call.Run<TResult>(argumentCount: 0);
    }

    public TResult Invoke<T1, TResult>(T1 a1)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1);
        return call.Run<TResult>(argumentCount: 1);
    }

    public TResult Invoke<T1, T2, TResult>(T1 a1, T2 a2)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2);
        return call.Run<TResult>(argumentCount: 2);
    }

    public TResult Invoke<T1, T2, T3, TResult>(T1 a1, T2 a2, T3 a3)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3);
        return call.Run<TResult>(argumentCount: 3);
    }

    public TResult Invoke<T1, T2, T3, T4, TResult>(T1 a1, T2 a2, T3 a3, T4 a4)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4);
        return call.Run<TResult>(argumentCount: 4);
    }

    public TResult Invoke<T1, T2, T3, T4, T5, TResult>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5);
        return call.Run<TResult>(argumentCount: 5);
    }

    public TResult Invoke<T1, T2, T3, T4, T5, T6, TResult>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6);
        return call.Run<TResult>(argumentCount: 6);
    }

    public TResult Invoke<T1, T2, T3, T4, T5, T6, T7, TResult>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6, a7);
        return call.Run<TResult>(argumentCount: 7);
    }

    public TResult Invoke<T1, T2, T3, T4, T5, T6, T7, T8, TResult>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7, T8 a8)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6, a7, a8);
        return call.Run<TResult>(argumentCount: 8);
    }

    public TResult Invoke<T1, T2, T3, T4, T5, T6, T7, T8, T9, TResult>(T1 a1, T2 a2, T3 a3, T4 a4, T5 a5, T6 a6, T7 a7, T8 a8, T9 a9)
    {
        using var call = new LuaCall(State, Id);
        call.Push(a1, a2, a3, a4, a5, a6, a7, a8, a9);
        return call.Run<TResult>(argumentCount: 9);
    }
}
