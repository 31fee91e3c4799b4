using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Copies lists into Lua tables, where the first item has the number 1, and back. Also for interfaces that a list implements.
/// </summary>
sealed class ListConverter<TList, T> : LuaConverter<TList> where TList : class, IEnumerable<T>
{
    public override string Name => "table";

    public override bool Fits(LuaStack lua, int index) => LuaItems.Fit<T>(lua, index);

    public override TList Read(LuaStack lua, int index)
    {
        var items = new List<T>();
        CollectionsMarshal.SetCount(items, LuaItems.Count<T>(lua, index));
        LuaItems.Read(lua, index, CollectionsMarshal.AsSpan(items));
        return (TList)(object)items;
    }

    public override void Push(LuaStack lua, TList? value)
    {
        if (value is null) lua.PushNil();
        else LuaItems.Push<T>(lua, value is List<T> list ? CollectionsMarshal.AsSpan(list) : value.ToArray());
    }
}
