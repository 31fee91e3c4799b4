namespace Trelm.Hexagons;

/// <summary>A component that belongs to the group of its type while it is enabled.</summary>
/// <typeparam name="T">The component type itself.</typeparam>
/// <typeparam name="E">Says in which phases it ticks.</typeparam>
public abstract class UpdatableT<T, E> : Updatable where T : UpdatableT<T, E> where E : EnumUpdate, new()
{
    protected override void OnEnabled() => UpdateGroupT<T, E>.Instance.Register(this);
    protected override void OnDisabled() => UpdateGroupT<T, E>.Instance.UnRegister(this);
}
