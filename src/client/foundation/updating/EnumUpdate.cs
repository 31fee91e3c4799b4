namespace Trelm.Hexagons;

/// <summary>Tells a group of components in which phases of a frame it is ticked. This base class selects no phase.</summary>
public class EnumUpdate
{
    public virtual int GetUpdateType() => (int)UpdateType.None;
}
