namespace Trelm.UI.Kivu;

/// <summary>
/// Second type argument of <see cref="UpdatableT{T,E}"/> for components that are ticked twice per frame: in the update phase and in the
/// late update phase.
/// </summary>
public sealed class EnumUpdateAll : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.Update | UpdateType.LateUpdate;
}
