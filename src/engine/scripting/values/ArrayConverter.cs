namespace Trelm.Engine;

/// <summary>Copies arrays into Lua tables, where the first item has the number 1, and back.</summary>
sealed class ArrayConverter<T> : LuaConverter<T[]>
{
    public override string Name => "table";

    public override bool Fits(LuaStack lua, int index) => LuaItems.Fit<T>(lua, index);

    public override T[] Read(LuaStack lua, int index)
    {
        var items = new T[LuaItems.Count<T>(lua, index)];
        LuaItems.Read(lua, index, items);
        return items;
    }

    public override void Push(LuaStack lua, T[]? value)
    {
        if (value is null) lua.PushNil();
        else LuaItems.Push<T>(lua, value);
    }
}
