using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Names the widgets of a sign for the code that fills them, and lays the whole sign before or behind its neighbours.</summary>
[Exposed]
public sealed class HeadBarDepth : Component
{
    /// <summary>Marks what has no depth, or keeps its own.</summary>
    public const int InvalidDepth = -9999;

    /// <summary>One thing in the sign: its index is what template and code agree on.</summary>
    [Exposed]
    public sealed class Info
    {
        /// <summary>A widget where a depth is given; else any component or object.</summary>
        public EngineObject? obj;

        /// <summary>Counts from the depth of the sign.</summary>
        public int depth = InvalidDepth;
    }

    public List<Info> infos = [];

    /// <summary>Its place among those that are stepped; -1 outside.</summary>
    [NonSerialized] public int idxInAdvancedList = -1;

    /// <summary>Null, and an error in the log, where the template has something else there.</summary>
    [NotExposed]
    public T? Get<T>(int index) where T : EngineObject
    {
        if ((uint)index < (uint)infos.Count && infos[index].obj is T found && found.IsAlive()) return found;
        DebugUtil.LogE($"HeadBarDepth Get Index:{index} Error!");
        return null;
    }

    /// <summary>Null where it is not exactly of the type.</summary>
    public EngineObject? Get(Type type, int index) =>
        (uint)index < (uint)infos.Count && infos[index].obj is { } found && found.IsAlive() && found.GetType() == type ? found : null;

    public void UpdateDepth(int inDepth)
    {
        foreach (var info in infos)
            if (info.depth != InvalidDepth && info.obj is Widget widget && widget.IsAlive()) widget.depth = inDepth + info.depth;
    }
}
