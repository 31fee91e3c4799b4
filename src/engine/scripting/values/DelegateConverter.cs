using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Converts script functions to delegates. The same function gives equal delegates, so that an event handler can be removed from its event.
/// </summary>
sealed class DelegateConverter<T> : LuaConverter<T> where T : Delegate
{
    /// <summary>
    /// The method that the delegates call: the overload of Call or Invoke in <see cref="LuaFunction"/> with the parameters and the result
    /// of the delegate type.
    /// </summary>
    static readonly MethodInfo callMethod = FindCallMethod();

    public override string Name => "function";

    public override bool Fits(LuaStack lua, int index)
    {
        if (lua.Kind(index) is LuaKind.Nil or LuaKind.Function) return true;
        return lua.State.Objects.Get(lua.L, index) is T;
    }

    /// <summary>
    /// Makes a delegate that calls the script function. If the value is a delegate of the host that scripts only pass on, it is returned
    /// itself.
    /// </summary>
    public override T Read(LuaStack lua, int index)
    {
        if (lua.Kind(index) == LuaKind.Function)
        {
            var function = lua.State.References.KeepHandler(lua, index);
            return callMethod.CreateDelegate<T>(function);
        }
        return lua.State.Objects.Get(lua.L, index) as T ?? throw lua.Expected(index, Name);
    }

    /// <summary>
    /// Pushes the script function from which the delegate was made. A delegate of the host becomes an object that scripts can only pass on.
    /// </summary>
    public override void Push(LuaStack lua, T? value)
    {
        if (value is null) lua.PushNil();
        else if (value.Target is LuaFunction function) lua.Push(function);
        else lua.State.Objects.Push(lua, value);
    }

    /// <summary>
    /// Finds the method of <see cref="LuaFunction"/> that the delegates call: Invoke if they have a result, otherwise Call. Both have an
    /// overload for each number of parameters, which is chosen by the number of its type arguments.
    /// </summary>
    static MethodInfo FindCallMethod()
    {
        var signature = typeof(T).GetMethod("Invoke")!;
        var hasResult = signature.ReturnType != typeof(void);
        var typeArguments = signature.GetParameters().Select(parameter => parameter.ParameterType).ToList();
        if (hasResult) typeArguments.Add(signature.ReturnType);

        var name = hasResult ? nameof(LuaFunction.Invoke) : nameof(LuaFunction.Call);
        var overload = typeof(LuaFunction).GetMethods()
            .Single(method => method.Name == name && method.GetGenericArguments().Length == typeArguments.Count);
        return typeArguments.Count == 0 ? overload : overload.MakeGenericMethod([.. typeArguments]);
    }
}
