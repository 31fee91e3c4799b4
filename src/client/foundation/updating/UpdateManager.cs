using Trelm.Foundation;

namespace Trelm.Hexagons;

/// <summary>Ticks all groups of components in every frame, in the order in which the groups were registered.</summary>
public sealed class UpdateManager : MonoSingletonT<UpdateManager>
{
    // Static, because the groups are static too and outlive this component.
    static readonly List<UpdateGroup> groups = new(128);

    static UpdateManager() => App.RunEnded += groups.Clear;

    public static void Register(UpdateGroup group)
    {
        groups.Add(group);
        _ = Instance;
    }

    public static void UnRegister(UpdateGroup group) => groups.Remove(group);

    protected override void OnFrame()
    {
        for (var i = 0; i < groups.Count; i++) groups[i].Tick();
    }

    protected override void OnLateFrame()
    {
        for (var i = 0; i < groups.Count; i++) groups[i].LateTick();
    }
}
