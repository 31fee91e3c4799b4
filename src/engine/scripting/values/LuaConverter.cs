namespace Trelm.Engine;

/// <summary>How values of one host type look to the scripts.</summary>
abstract class LuaConverter<T>
{
    public static readonly LuaConverter<T> Instance = (LuaConverter<T>)LuaConverters.Make(typeof(T));

    /// <summary>What an error calls the kind of value that is expected here.</summary>
    public abstract string Name { get; }

    /// <summary>Whether nil stands for a T.</summary>
    public virtual bool TakesNil => default(T) is null;

    /// <summary>Whether the value would be read without an error; looks no further than needed to tell overloads apart.</summary>
    public abstract bool Fits(LuaStack lua, int index);

    /// <summary>Reads a value that is not nil. Null means an object that has been destroyed.</summary>
    public abstract T? Read(LuaStack lua, int index);

    public abstract void Push(LuaStack lua, T value);
}
