using System.Reflection;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts values of the type object, each according to its actual type.</summary>
sealed class AnyConverter : LuaConverter<object>
{
    static readonly MethodInfo pushAs = typeof(AnyConverter).GetMethod(nameof(PushAs), BindingFlags.NonPublic | BindingFlags.Static)!;
    /// <summary>Greatest depth of lists inside lists. Each level takes some of the few places that a call has on the Lua stack.</summary>
    const int MostNested = 4;

    readonly ObjectConverter<object> objects = new();
    readonly Dictionary<Type, Action<LuaStack, object>> pushers = [];
    int nested;

    public override string Name => "value";

    public override bool Fits(LuaStack lua, int index) => true;

    public override object? Read(LuaStack lua, int index) => lua.Kind(index) switch
    {
        LuaKind.Boolean => lua.Get<bool>(index),
        LuaKind.Number => lua.Number(index),
        LuaKind.String => lua.Get<string>(index),
        LuaKind.NativeData => lua.Get<long>(index),
        LuaKind.Function => lua.Get<LuaFunction>(index),
        LuaKind.Table => ReadTable(lua, index),
        LuaKind.Userdata => objects.Read(lua, index),
        _ => throw lua.Expected(index, Name),
    };

    public override void Push(LuaStack lua, object? value)
    {
        if (value is null)
        {
            lua.PushNil();
            return;
        }
        var type = value is Type ? typeof(Type) : value.GetType();
        if (!pushers.TryGetValue(type, out var push)) pushers[type] = push = pushAs.MakeGenericMethod(type).CreateDelegate<Action<LuaStack, object>>();
        if (nested == MostNested) throw new InvalidOperationException($"Scripts take values that are nested {MostNested} deep at most.");
        nested++;
        try { push(lua, value); }
        finally { nested--; }
    }

    /// <summary>
    /// Reads vectors, quaternions and colours as host values, which remain valid when the Lua state closes. For other tables it returns a
    /// reference.
    /// </summary>
    static object ReadTable(LuaStack lua, int index)
    {
        if (lua_getmetatable(lua.L, index) == 0) return lua.Get<LuaTable>(index);
        lua_settop(lua.L, -2);
        if (lua.Fits<Vector3>(index)) return lua.Get<Vector3>(index);
        if (lua.Fits<Vector2>(index)) return lua.Get<Vector2>(index);
        if (lua.Fits<Vector4>(index)) return lua.Get<Vector4>(index);
        if (lua.Fits<Quaternion>(index)) return lua.Get<Quaternion>(index);
        return lua.Fits<Color>(index) ? lua.Get<Color>(index) : lua.Get<LuaTable>(index);
    }

    static void PushAs<T>(LuaStack lua, object value) => LuaConverter<T>.Instance.Push(lua, (T)value);
}
