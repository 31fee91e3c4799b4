namespace Trelm.Scripts;

/// <summary>
/// Calls script functions that may be missing. A call without a result then does nothing. A call with a result throws, because the caller
/// needs an answer.
/// </summary>
public static class LuaFunctionCallUtil
{
    public static void Call(LuaFunction? function)
    {
        if (function is { IsAlive: true }) function.Call();
    }

    public static void Call<T>(LuaFunction? function, T a)
    {
        if (function is { IsAlive: true }) function.Call(a);
    }

    public static void Call<T1, T2>(LuaFunction? function, T1 a, T2 b)
    {
        if (function is { IsAlive: true }) function.Call(a, b);
    }

    public static void Call<T1, T2, T3>(LuaFunction? function, T1 a, T2 b, T3 c)
    {
        if (function is { IsAlive: true }) function.Call(a, b, c);
    }

    public static void Call<T1, T2, T3, T4>(LuaFunction? function, T1 a, T2 b, T3 c, T4 d)
    {
        if (function is { IsAlive: true }) function.Call(a, b, c, d);
    }

    public static void Call<T1, T2, T3, T4, T5, T6>(LuaFunction? function, T1 a, T2 b, T3 c, T4 d, T5 e, T6 f)
    {
        if (function is { IsAlive: true }) function.Call(a, b, c, d, e, f);
    }

    public static void Call<T1, T2, T3, T4, T5, T6, T7>(LuaFunction? function, T1 a, T2 b, T3 c, T4 d, T5 e, T6 f, T7 g)
    {
        if (function is { IsAlive: true }) function.Call(a, b, c, d, e, f, g);
    }

    /// <summary>
    /// Tells the scripts about something that is happening, such as a death. An error in the scripts is logged, so that the caller can
    /// finish its work.
    /// </summary>
    public static void Notify<T1, T2>(LuaFunction? function, T1 a, T2 b)
    {
        try { Call(function, a, b); }
        catch (LuaException exception) { Log.Exception(exception); }
    }

    /// <inheritdoc cref="Notify{T1, T2}"/>
    public static void Notify<T1, T2, T3>(LuaFunction? function, T1 a, T2 b, T3 c)
    {
        try { Call(function, a, b, c); }
        catch (LuaException exception) { Log.Exception(exception); }
    }

    /// <inheritdoc cref="Notify{T1, T2}"/>
    public static void Notify<T1, T2, T3, T4>(LuaFunction? function, T1 a, T2 b, T3 c, T4 d)
    {
        try { Call(function, a, b, c, d); }
        catch (LuaException exception) { Log.Exception(exception); }
    }

    /// <summary>Throws if the function is missing, unlike the other overloads.</summary>
    public static void Call(LuaFunction? function, Vector3 position, int value) => Require(function).Call(position, value);

    /// <summary>Throws if the function is missing, unlike the other overloads.</summary>
    public static void Call(LuaFunction? function, Vector3 position, bool value) => Require(function).Call(position, value);

    public static float Invoke(LuaFunction? function, uint value) => Require(function).Invoke<uint, float>(value);
    public static float Invoke(LuaFunction? function, string text) => Require(function).Invoke<string, float>(text);
    public static int Invoke(LuaFunction? function, string text, uint value) => Require(function).Invoke<string, uint, int>(text, value);
    public static T Invoke<T>(LuaFunction? function) => Require(function).Invoke<T>();
    public static T Invoke<T>(LuaFunction? function, int value) => Require(function).Invoke<int, T>(value);

    /// <summary>Returns the function, or throws an exception if the scripts don't have it.</summary>
    static LuaFunction Require(LuaFunction? function) =>
        function ?? throw new InvalidOperationException("The client needs the result of a script function that the scripts don't define.");
}
