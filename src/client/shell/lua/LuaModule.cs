namespace Trelm.Shell;

/// <summary>The running scripts as panels and behaviours see them.</summary>
public sealed class LuaModule
{
    public LuaModule(LuaState state)
    {
        State = state;
        Instance = this;
    }

    public static LuaModule? Instance { get; private set; }
    public LuaState State { get; }
}
