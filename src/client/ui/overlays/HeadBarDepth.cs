using System.Diagnostics.CodeAnalysis;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Lists the widgets of a sign, so that code finds them by index, and sets the depth of all of them together.</summary>
[Exposed]
public sealed class HeadBarDepth : Component
{
    /// <summary>Marks an entry without a depth: an object that is no widget, or a widget that keeps its own depth.</summary>
    public const int InvalidDepth = -9999;

    /// <summary>
    /// An object of the sign. Code finds it by its index in <see cref="infos"/>, so templates must keep the order of the entries.
    /// </summary>
    [Exposed]
    public sealed class Info
    {
        /// <summary>
        /// The object that code finds at this index. It must be a widget when a depth is given, and can be any component or game object
        /// otherwise.
        /// </summary>
        public EngineObject? obj;

        /// <summary>
        /// Depth of the widget, relative to the depth of the sign. <see cref="InvalidDepth"/> leaves the widget at its own depth.
        /// </summary>
        public int depth = InvalidDepth;
    }

    [Serialised, AllowNull] public List<Info> infos { get; set => field = value ?? []; } = [];

    /// <summary>Index of this sign in the list of signs that are updated in every frame, or -1 when it is not in the list.</summary>
    [NonSerialized] public int idxInAdvancedList = -1;

    /// <summary>
    /// Returns the object at an index. When the template has no object of this type at this index, logs an error and returns null.
    /// </summary>
    [NotExposed]
    public T? Get<T>(int index) where T : EngineObject
    {
        if (ObjectAt(index) is T found && found.IsAlive()) return found;
        DebugUtil.LogE($"HeadBarDepth Get Index:{index} Error!");
        return null;
    }

    /// <summary>Returns the object at an index, or null when its type is not exactly the given one.</summary>
    public EngineObject? Get(Type type, int index)
    {
        var found = ObjectAt(index);
        return found.IsAlive() && found.GetType() == type ? found : null;
    }

    /// <summary>Sets the depth of the sign, and with it the depths of all its widgets.</summary>
    public void UpdateDepth(int inDepth)
    {
        foreach (var info in infos)
        {
            if (info.depth == InvalidDepth) continue;
            if (info.obj is Widget widget && widget.IsAlive()) widget.depth = inDepth + info.depth;
        }
    }

    /// <summary>Returns the object at an index, or null when the index is out of range.</summary>
    EngineObject? ObjectAt(int index) => (uint)index < (uint)infos.Count ? infos[index].obj : null;
}
