using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Shows the decorations of a node. Nodes and controllers know each other only by <see cref="MapNode.CreateCtrl(int, Vector2, World2D)"/> and RemoveCtrl.</summary>
public sealed class ForegroundCtrl : IReset, IDisposable
{
    /// <summary>The node's number in its map.</summary>
    public int nodeIdx = -1;

    /// <summary>The node's centre in the map.</summary>
    public Vector2 pivot;

    /// <summary>Its place among the large decorations; small ones have none.</summary>
    public QTElement? qtElem { get; private set; }

    byte runtimeFlags;

    /// <summary>The scripts have removed the forest: it is not shown.</summary>
    public bool isHidden { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>Shown, and not hidden since.</summary>
    public bool isVisible { get => BitSet.GetBit(runtimeFlags, 1) != 0; set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0); }

    /// <summary>The highest level at which a large decoration comes into view.</summary>
    public int lodLevel { get => BitSet.GetBits(runtimeFlags, 7, 2); set => BitSet.SetBits(ref runtimeFlags, 7, 2, value); }

    /// <summary>How many show the node; 7 at most.</summary>
    public int refCount { get => BitSet.GetBits(runtimeFlags, 7, 5); set => BitSet.SetBits(ref runtimeFlags, 7, 5, value); }

    /// <summary>Asks for the decorations, which come within the next frames, or takes them away at once.</summary>
    public void SetVisible(bool visible, MapInfo info) { }

    /// <summary>Lets decorations that are on their way come first.</summary>
    public void CheckJobFinished() { }

    /// <summary>Whether all templates are in memory.</summary>
    public bool IsForegroundLoad(MapInfo info) => true;

    public void AddForeground(float radius, TiledQuadTreeT<ForegroundCtrl> quadtree) => qtElem = quadtree.AddObject(this, pivot, radius);

    public void RemoveForeground(TiledQuadTreeT<ForegroundCtrl> quadtree)
    {
        if (qtElem is { } element) quadtree.RemoveObject(element);
        qtElem = null;
    }

    public void Reset() => isVisible = isHidden = false;
    public void Dispose() { }

    public static ForegroundCtrl Get() => ForegroundCtrlPool.Instance.Get();
    public static void Release(ForegroundCtrl ctrl) => ForegroundCtrlPool.Instance.Release(ctrl);
    public static void InitPool(int capacity) => ForegroundCtrlPool.Instance.Init(capacity);
    public static void DestroyPool() => ForegroundCtrlPool.Destroy();

    public sealed class ForegroundCtrlPool : ObjectPoolT<ForegroundCtrl, ForegroundCtrlPool>;
}
