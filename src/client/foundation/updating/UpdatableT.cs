namespace Trelm.Hexagons;

/// <summary>
/// Base of components that are ticked in each frame while they are enabled. All components of the same type form a group and are ticked
/// one after the other.
/// </summary>
/// <typeparam name="T">The class that derives from this one.</typeparam>
/// <typeparam name="E">Selects the phases in which the components are ticked.</typeparam>
public abstract class UpdatableT<T, E> : Updatable where T : UpdatableT<T, E> where E : EnumUpdate, new()
{
    protected override void OnEnabled() => UpdateGroupT<T, E>.Instance.Register(this);
    protected override void OnDisabled() => UpdateGroupT<T, E>.Instance.UnRegister(this);
}
