namespace Trelm.Hexagons;

/// <summary>As the type argument of <see cref="UpdatableT{T, E}"/>, ticks the components in both phases, update and late update.</summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override int GetUpdateType() => (int)(UpdateType.Update | UpdateType.LateUpdate);
}
