namespace Trelm.Engine;

/// <summary>A script value that the host holds on to. Once released, or when its state has closed, it is dead and any use is a plain error.</summary>
public abstract class LuaReference : IDisposable
{
    int id;

    internal LuaReference(LuaState state, int id)
    {
        State = state;
        this.id = id;
    }

    ~LuaReference() => State.References.Drop(id);

    public LuaState State { get; }
    public bool IsAlive => id != 0 && State.IsOpen;

    /// <summary>Its place in the registry.</summary>
    internal int Id => IsAlive ? id : throw new ObjectDisposedException(GetType().Name, "The script value was released, or its Lua state has closed.");

    /// <summary>Lets go of the value, from any thread.</summary>
    public void Dispose()
    {
        if (id == 0) return;
        State.References.Drop(id);
        id = 0;
        GC.SuppressFinalize(this);
    }
}
