using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Converts script functions to delegates. The same function gives equal delegates, so that an event handler can be removed again.
/// </summary>
sealed class DelegateConverter<T> : LuaConverter<T> where T : Delegate
{
    /// <summary>
    /// The overload of Call or Invoke in <see cref="LuaFunction"/> that has the parameters and the result of the delegate.
    /// </summary>
    static readonly MethodInfo call = FindCall();

    public override string Name => "function";

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) is LuaKind.Nil or LuaKind.Function || lua.State.Objects.Get(lua.L, index) is T;

    public override T Read(LuaStack lua, int index)
    {
        if (lua.Kind(index) != LuaKind.Function) return lua.State.Objects.Get(lua.L, index) as T ?? throw lua.Expected(index, Name);
        return call.CreateDelegate<T>(lua.State.References.KeepHandler(lua, index));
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

    static MethodInfo FindCall()
    {
        var invoke = typeof(T).GetMethod("Invoke")!;
        var types = invoke.GetParameters().Select(parameter => parameter.ParameterType).ToList();
        var returns = invoke.ReturnType != typeof(void);
        if (returns) types.Add(invoke.ReturnType);
        var name = returns ? nameof(LuaFunction.Invoke) : nameof(LuaFunction.Call);
        var form = typeof(LuaFunction).GetMethods().Single(method => method.Name == name && method.GetGenericArguments().Length == types.Count);
        return types.Count == 0 ? form : form.MakeGenericMethod([.. types]);
    }
}
