namespace Trelm.Hexagons;

/// <summary>As the type argument of <see cref="UpdatableT{T, E}"/>, ticks the components only in the late update phase.</summary>
public sealed class EnumOnlyLateUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.LateUpdate;
}
