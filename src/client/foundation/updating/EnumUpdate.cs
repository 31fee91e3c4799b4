namespace Trelm.Hexagons;

/// <summary>Tells a group in which phases it ticks; this one never does.</summary>
public class EnumUpdate
{
    public virtual int GetUpdateType() => (int)UpdateType.None;
}

/// <summary>Ticks in the update phase only.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.Update;
}

/// <summary>Ticks in the late phase only.</summary>
public sealed class EnumOnlyLateUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.LateUpdate;
}

/// <summary>Ticks in both phases.</summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override int GetUpdateType() => (int)(UpdateType.Update | UpdateType.LateUpdate);
}
