namespace Trelm.Hexagons;

/// <summary>Selects components that are ticked only in the late update phase.</summary>
public sealed class EnumOnlyLateUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.LateUpdate;
}
