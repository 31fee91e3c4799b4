using System.Reflection;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Converts values of the type object, each according to its actual type.</summary>
sealed class AnyConverter : LuaConverter<object>
{
    /// <summary>
    /// Greatest depth of nested lists and dictionaries. Each level needs some room on the Lua stack, which is limited during a call.
    /// </summary>
    const int MaxDepth = 4;

    static readonly MethodInfo pushAsMethod = typeof(AnyConverter).GetMethod(nameof(PushAs), BindingFlags.NonPublic | BindingFlags.Static)!;

    readonly ObjectConverter<object> objects = new();

    /// <summary>A delegate of <see cref="PushAs"/> for each type.</summary>
    readonly Dictionary<Type, Action<LuaStack, object>> pushers = [];

    /// <summary>Number of nested values that are being pushed.</summary>
    int depth;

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

    /// <summary>Pushes a value with the converter of its actual type, which is found once for each type.</summary>
    public override void Push(LuaStack lua, object? value)
    {
        if (value is null)
        {
            lua.PushNil();
            return;
        }
        // The actual type of a Type object is an internal class of .NET. Use the converter of Type instead.
        var type = value is Type ? typeof(Type) : value.GetType();
        if (!pushers.TryGetValue(type, out var push))
        {
            push = pushAsMethod.MakeGenericMethod(type).CreateDelegate<Action<LuaStack, object>>();
            pushers[type] = push;
        }
        if (depth == MaxDepth) throw new InvalidOperationException($"A value for scripts is nested more than {MaxDepth} levels deep.");
        depth++;
        try { push(lua, value); }
        finally { depth--; }
    }

    /// <summary>
    /// Reads vectors, quaternions and colours as host values, which remain valid when the Lua state closes. For other tables it returns a
    /// reference.
    /// </summary>
    static object ReadTable(LuaStack lua, int index)
    {
        var hasMetatable = lua_getmetatable(lua.L, index) != 0;
        if (!hasMetatable) return lua.Get<LuaTable>(index);
        // Remove the metatable, which lua_getmetatable has pushed.
        lua_pop(lua.L, 1);
        if (lua.Fits<Vector3>(index)) return lua.Get<Vector3>(index);
        if (lua.Fits<Vector2>(index)) return lua.Get<Vector2>(index);
        if (lua.Fits<Vector4>(index)) return lua.Get<Vector4>(index);
        if (lua.Fits<Quaternion>(index)) return lua.Get<Quaternion>(index);
        return lua.Fits<Color>(index) ? lua.Get<Color>(index) : lua.Get<LuaTable>(index);
    }

    /// <summary>Pushes a value with the converter of its type.</summary>
    static void PushAs<T>(LuaStack lua, object value) => LuaConverter<T>.Instance.Push(lua, (T)value);
}
