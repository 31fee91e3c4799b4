namespace Trelm.Hexagons;

/// <summary>Ticks in the update phase only.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.Update;
}
