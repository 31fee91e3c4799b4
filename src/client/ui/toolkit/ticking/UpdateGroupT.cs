namespace Trelm.UI.Kivu;

/// <summary>The group of one component type. It is created and registered when it is first used.</summary>
public sealed class UpdateGroupT<T, E> : UpdateGroup where E : EnumUpdate, new()
{
    static UpdateGroupT<T, E>? _instance;

    /// <summary>Says in which phases the group is ticked.</summary>
    readonly E enumChecker = new();

    static UpdateGroupT() => App.RunEnded += static () => _instance = null;

    public static UpdateGroupT<T, E> Instance
    {
        get
        {
            if (_instance is null)
            {
                var manager = KivuUpdateMgr.Instance;
                _instance = new();
                manager.Register(_instance);
            }
            return _instance;
        }
    }

    public override void Tick()
    {
        if ((enumChecker.GetUpdateType() & UpdateType.Update) != 0) TickAll(static item => item.Tick());
    }

    public override void LateTick()
    {
        if ((enumChecker.GetUpdateType() & UpdateType.LateUpdate) != 0) TickAll(static item => item.LateTick());
    }
}
