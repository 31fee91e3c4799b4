namespace Trelm.Hexagons;

/// <summary>As the type argument of <see cref="UpdatableT{T, E}"/>, ticks the components only in the update phase.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override int GetUpdateType() => (int)UpdateType.Update;
}
