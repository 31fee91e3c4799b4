namespace Trelm.Engine;

/// <summary>Converts host objects. An object is represented by the same Lua value each time, and a destroyed object becomes nil.</summary>
sealed class ObjectConverter<T> : LuaConverter<T>
{
    public override string Name => typeof(T).Name;

    public override bool Fits(LuaStack lua, int index) => lua.State.Objects.Get(lua.L, index) switch
    {
        T => true,
        null => TakesNil && (lua.IsNil(index) || lua.State.Objects.IsHostObject(lua.L, index)),
        _ => false,
    };

    public override T? Read(LuaStack lua, int index) => lua.State.Objects.Get(lua.L, index) switch
    {
        T target => target,
        null when TakesNil && lua.State.Objects.IsHostObject(lua.L, index) => default,
        _ => throw lua.Expected(index, Name),
    };

    public override void Push(LuaStack lua, T value)
    {
        if (value is null or EngineObject { IsDestroyed: true }) lua.PushNil();
        else lua.State.Objects.Push(lua, value);
    }
}
