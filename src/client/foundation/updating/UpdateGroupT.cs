namespace Trelm.Hexagons;

/// <summary>
/// Ticks all components of one type. Each type has one such group, and the groups are ticked in the order in which they were first used.
/// </summary>
public sealed class UpdateGroupT<T, E> : UpdateGroup where T : Updatable where E : EnumUpdate, new()
{
    static UpdateGroupT<T, E>? _instance;

    readonly E enumChecker = new();

    static UpdateGroupT() => App.RunEnded += static () => _instance = null;

    public static UpdateGroupT<T, E> Instance
    {
        get
        {
            if (_instance is not null) return _instance;
            _instance = new();
            UpdateManager.Register(_instance);
            return _instance;
        }
    }

    public override void Tick()
    {
        if (Has(UpdateType.Update)) base.Tick();
    }

    public override void LateTick()
    {
        if (Has(UpdateType.LateUpdate)) base.LateTick();
    }

    bool Has(UpdateType phase) => (enumChecker.GetUpdateType() & (int)phase) != 0;
}
