using System.Linq.Expressions;
using System.Reflection;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Copies structs that only contain data into Lua tables with the same fields, and back. The fields of the engine's own structs begin with
/// a small letter in Lua, such as the x of a rectangle.
/// </summary>
sealed class StructConverter<T> : LuaConverter<T> where T : struct
{
    static readonly IReadOnlyList<MemberInfo> members = Members(typeof(T));
    static readonly Func<LuaStack, int, T> readFields = CompileReader();
    static readonly Action<LuaStack, T> writeFields = CompileWriter();

    public override string Name => typeof(T).Name;

    /// <summary>
    /// Returns the members that are copied: the public fields of a struct or, if there are none, the properties with a public setter.
    /// </summary>
    public static IReadOnlyList<MemberInfo> Members(Type type)
    {
        var fields = type.GetFields(BindingFlags.Public | BindingFlags.Instance);
        if (fields.Length > 0) return fields;
        var properties = type.GetProperties(BindingFlags.Public | BindingFlags.Instance);
        return [.. properties.Where(property => property is { CanRead: true, SetMethod.IsPublic: true })];
    }

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) == LuaKind.Table;

    public override T Read(LuaStack lua, int index) => Fits(lua, index) ? readFields(lua, index) : throw lua.Expected(index, Name);

    public override void Push(LuaStack lua, T value)
    {
        lua.PushTable(itemCount: 0, fieldCount: members.Count);
        writeFields(lua, value);
    }

    /// <summary>
    /// Compiles a function such as (lua, index) => new T { X = ReadField(lua, index, "x"), Y = ReadField(lua, index, "y") }.
    /// </summary>
    static Func<LuaStack, int, T> CompileReader()
    {
        var lua = Expression.Parameter(typeof(LuaStack));
        var index = Expression.Parameter(typeof(int));
        var fields = members.Select(member => Expression.Bind(member, Call(nameof(ReadField), member, lua, index, NameInLua(member))));
        var result = Expression.MemberInit(Expression.New(typeof(T)), fields);
        return Expression.Lambda<Func<LuaStack, int, T>>(result, lua, index).Compile();
    }

    /// <summary>Compiles a function such as (lua, source) => { WriteField(lua, "x", source.X); WriteField(lua, "y", source.Y); }.</summary>
    static Action<LuaStack, T> CompileWriter()
    {
        var lua = Expression.Parameter(typeof(LuaStack));
        var source = Expression.Parameter(typeof(T));
        var calls = members.Select(member =>
            Call(nameof(WriteField), member, lua, NameInLua(member), Expression.MakeMemberAccess(source, member)));
        return Expression.Lambda<Action<LuaStack, T>>(Expression.Block(calls), lua, source).Compile();
    }

    /// <summary>Reads a field of the table at an index of the Lua stack.</summary>
    static TField ReadField<TField>(LuaStack lua, int index, LuaName name)
    {
        name.Push(lua);
        lua_rawget(lua.L, index);
        try { return lua.GetOrDefault<TField>(lua.Count); }
        catch (LuaArgumentException error) { throw error.Inside(index, $"in field '{name}'"); }
        finally { lua_pop(lua.L, 1); }
    }

    /// <summary>Sets a field of the table that has just been pushed.</summary>
    static void WriteField<TField>(LuaStack lua, LuaName name, TField value)
    {
        name.Push(lua);
        lua.Push(value);
        // The new table has room for all fields, so this needs no Lua memory. If it did, a lack of memory would end the process here.
        lua_rawset(lua.L, -3);
    }

    /// <summary>Returns a call of ReadField or WriteField for the type of the member.</summary>
    static MethodCallExpression Call(string method, MemberInfo member, params Expression[] arguments)
    {
        var memberType = member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;
        return Expression.Call(typeof(StructConverter<T>), method, [memberType], arguments);
    }

    /// <summary>Returns the name that a member has in the Lua table.</summary>
    static ConstantExpression NameInLua(MemberInfo member)
    {
        var isEngineType = typeof(T).Namespace == typeof(Rect).Namespace;
        var name = isEngineType ? char.ToLowerInvariant(member.Name[0]) + member.Name[1..] : member.Name;
        return Expression.Constant(new LuaName(name));
    }
}
