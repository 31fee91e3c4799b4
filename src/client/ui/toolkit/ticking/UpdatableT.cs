namespace Trelm.UI.Kivu;

/// <summary>Joins the group of T while it is enabled; E says in which phases that group is ticked.</summary>
public abstract class UpdatableT<T, E> : Updatable where E : EnumUpdate, new()
{
    protected override void OnEnabled() => UpdateGroupT<T, E>.Instance.Register(this);
    protected override void OnDisabled() => UpdateGroupT<T, E>.Instance.UnRegister(this);
}
