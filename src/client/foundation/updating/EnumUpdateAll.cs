namespace Trelm.Hexagons;

/// <summary>Selects components that are ticked in both phases, update and late update.</summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override int GetUpdateType() => (int)(UpdateType.Update | UpdateType.LateUpdate);
}
