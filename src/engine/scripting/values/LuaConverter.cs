namespace Trelm.Engine;

/// <summary>Converts the values of one host type to Lua values, and back.</summary>
abstract class LuaConverter<T>
{
    /// <summary>The only converter for this type.</summary>
    public static readonly LuaConverter<T> Instance = (LuaConverter<T>)LuaConverters.Make(typeof(T));

    /// <summary>Name of the expected type in error messages.</summary>
    public abstract string Name { get; }

    /// <summary>True when nil can be converted to a T.</summary>
    public virtual bool TakesNil => default(T) is null;

    /// <summary>
    /// Returns true when the value looks like a T. This check is only good enough to choose between overloads, so reading the value may
    /// still fail.
    /// </summary>
    public abstract bool Fits(LuaStack lua, int index);

    /// <summary>Reads a value that is not nil. Returns null for an object that has been destroyed.</summary>
    public abstract T? Read(LuaStack lua, int index);

    /// <summary>Pushes a value to the Lua stack.</summary>
    public abstract void Push(LuaStack lua, T value);
}
