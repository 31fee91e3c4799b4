namespace Trelm.UI.Kivu;

/// <summary>
/// Base class of ticked components.
/// A component is in the group of its type T while it is enabled, and E selects the phases in which this group is ticked.
/// </summary>
public abstract class UpdatableT<T, E> : Updatable where E : EnumUpdate, new()
{
    protected override void OnEnabled() => UpdateGroupT<T, E>.Instance.Register(this);
    protected override void OnDisabled() => UpdateGroupT<T, E>.Instance.UnRegister(this);
}
