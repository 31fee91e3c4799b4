namespace Trelm.Hexagons;

/// <summary>Ticks in both phases.</summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override int GetUpdateType() => (int)(UpdateType.Update | UpdateType.LateUpdate);
}
