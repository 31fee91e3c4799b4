namespace Trelm.Hexagons;

/// <summary>Tells a group in which phases it ticks; this one never does.</summary>
public class EnumUpdate
{
    public virtual int GetUpdateType() => (int)UpdateType.None;
}
