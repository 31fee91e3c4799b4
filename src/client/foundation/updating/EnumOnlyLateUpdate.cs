namespace Trelm.Hexagons;

/// <summary>Ticks in the late phase only.</summary>
public sealed class EnumOnlyLateUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.LateUpdate;
}
