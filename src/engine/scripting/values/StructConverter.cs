using System.Linq.Expressions;
using System.Reflection;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Copies structs that are plain data into Lua tables with the same fields, and back. The names of fields begin with a small letter in Lua
/// if the struct belongs to the engine, like the x of a vector.
/// </summary>
sealed class StructConverter<T> : LuaConverter<T> where T : struct
{
    static readonly IReadOnlyList<MemberInfo> members = Members(typeof(T));
    static readonly ParameterExpression lua = Expression.Parameter(typeof(LuaStack)), place = Expression.Parameter(typeof(int)), source = Expression.Parameter(typeof(T));
    static readonly Func<LuaStack, int, T> read = Expression.Lambda<Func<LuaStack, int, T>>(Expression.MemberInit(Expression.New(typeof(T)),
        members.Select(member => Expression.Bind(member, Call(nameof(ReadField), member, lua, place, NameOf(member))))), lua, place).Compile();
    static readonly Action<LuaStack, T> write = Expression.Lambda<Action<LuaStack, T>>(Expression.Block(
        members.Select(member => Call(nameof(WriteField), member, lua, NameOf(member), Expression.MakeMemberAccess(source, member)))), lua, source).Compile();

    public override string Name => typeof(T).Name;

    /// <summary>
    /// Returns the public fields of a struct, or else the properties that anyone can set. The list is empty if the struct hides its data.
    /// </summary>
    public static IReadOnlyList<MemberInfo> Members(Type type)
    {
        var fields = type.GetFields(BindingFlags.Public | BindingFlags.Instance);
        if (fields.Length > 0) return fields;
        return [.. type.GetProperties(BindingFlags.Public | BindingFlags.Instance).Where(property => property is { CanRead: true, SetMethod.IsPublic: true })];
    }

    public override bool Fits(LuaStack lua, int index) => lua.Kind(index) == LuaKind.Table;

    public override T Read(LuaStack lua, int index) => Fits(lua, index) ? read(lua, index) : throw lua.Expected(index, Name);

    public override void Push(LuaStack lua, T value)
    {
        lua.PushShared(LuaSlot.NewTable);
        lua.PushNumber(0);
        lua.PushNumber(members.Count);
        lua.Make(2);
        write(lua, value);
    }

    static TField ReadField<TField>(LuaStack lua, int index, LuaName name)
    {
        name.Push(lua);
        lua_rawget(lua.L, index);
        try { return lua.GetOrDefault<TField>(lua.Count); }
        catch (LuaArgumentException problem) { throw problem.Inside(index, $"in field '{name}'"); }
        finally { lua_settop(lua.L, -2); }
    }

    static void WriteField<TField>(LuaStack lua, LuaName name, TField value)
    {
        name.Push(lua);
        lua.Push(value);
        // The new table has room for all fields, so setting one allocates nothing.
        lua_rawset(lua.L, -3);
    }

    static MethodCallExpression Call(string method, MemberInfo member, params Expression[] arguments) =>
        Expression.Call(typeof(StructConverter<T>), method, [member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType], arguments);

    static ConstantExpression NameOf(MemberInfo member) =>
        Expression.Constant(new LuaName(typeof(T).Namespace == typeof(Rect).Namespace ? char.ToLowerInvariant(member.Name[0]) + member.Name[1..] : member.Name));
}
