namespace Trelm.UI.Kivu;

/// <summary>Second type argument of <see cref="UpdatableT{T,E}"/> for components that are ticked only in the update phase.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.Update;
}
