namespace Trelm.Hexagons;

/// <summary>Selects components that are ticked only in the update phase.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.Update;
}
