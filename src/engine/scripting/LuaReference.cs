namespace Trelm.Engine;

/// <summary>
/// A script value that the host keeps alive. After it has been disposed, or its Lua state has closed, every use throws an exception.
/// </summary>
public abstract class LuaReference : IDisposable
{
    int id;

    internal LuaReference(LuaState state, int id)
    {
        State = state;
        this.id = id;
    }

    /// <summary>Releases the value when the host has lost its last reference without disposing it.</summary>
    ~LuaReference() => State.References.Drop(id);

    /// <summary>The state to which the value belongs.</summary>
    public LuaState State { get; }

    /// <summary>True until the value is disposed or its state closes.</summary>
    public bool IsAlive => id != 0 && State.IsOpen;

    /// <summary>Index of the value in the Lua registry. Throws if the value can no longer be used.</summary>
    internal int Id =>
        IsAlive ? id : throw new ObjectDisposedException(GetType().Name, "The script value was released, or its Lua state has closed.");

    /// <summary>Releases the value. Any thread may call this.</summary>
    public void Dispose()
    {
        if (id == 0) return;
        State.References.Drop(id);
        id = 0;
        GC.SuppressFinalize(this);
    }
}
