using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Shows the decorations of a node. Nodes and controllers know each other only by <see cref="MapNode.CreateCtrl(int, Vector2, World2D)"/> and RemoveCtrl.</summary>
public sealed class ForegroundCtrl : IReset, IDisposable
{
    /// <summary>Decorations stand a little above the ground.</summary>
    const float Height = 0.1f;

    const float DegreesPerStep = 60f;

    readonly List<GameObject> gameObjects = new(4);

    /// <summary>The node's number in its map.</summary>
    public int nodeIdx = -1;

    /// <summary>The node's centre in the map.</summary>
    public Vector2 pivot;

    /// <summary>The wish to show the decorations, while it waits.</summary>
    ListT<ICoroutine>.Node? jobNode;

    byte runtimeFlags;

    /// <summary>Its place among the large decorations; small ones have none.</summary>
    public QTElement? qtElem { get; private set; }

    /// <summary>The scripts have removed the forest: it is not shown.</summary>
    public bool isHidden { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>Shown, and not hidden since.</summary>
    public bool isVisible { get => BitSet.GetBit(runtimeFlags, 1) != 0; set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0); }

    /// <summary>Shown, or on the way.</summary>
    public bool isWanted => isVisible || jobNode is not null;

    /// <summary>The highest level at which a large decoration comes into view.</summary>
    public int lodLevel { get => BitSet.GetBits(runtimeFlags, 7, 2); set => BitSet.SetBits(ref runtimeFlags, 7, 2, value); }

    /// <summary>How many show the node; 7 at most.</summary>
    public int refCount { get => BitSet.GetBits(runtimeFlags, 7, 5); set => BitSet.SetBits(ref runtimeFlags, 7, 5, value); }

    /// <summary>Asks for the decorations, which come within the next frames, or takes them away at once.</summary>
    public void SetVisible(bool visible, MapInfo info)
    {
        if (visible) Ask(info);
        else Hide(info);
    }

    /// <summary>Fulfils a wish.</summary>
    public void SetVisible(ForegroundJobParam job)
    {
        jobNode = null;
        isVisible = job.isVisible;
        if (!isVisible || World2D.Instance?.mapInst is not { } map) return;
        if (gameObjects.Count == 0) Spawn(job.info!, map.worldPivot);
        else
            foreach (var decoration in gameObjects)
                if (decoration != null) decoration.SetActive(true);
    }

    /// <summary>Lets decorations that are on their way come first.</summary>
    public void CheckJobFinished()
    {
        if (!isHidden && jobNode is { value: ForegroundJobParam { isVisible: true } }) ForegroundJobParam.GetCoroutines(visible: true).MoveJobToFront(jobNode);
    }

    /// <summary>Whether all templates are in memory.</summary>
    public bool IsForegroundLoad(MapInfo info) => info.mapData?.GetNode(nodeIdx).IsForegroundLoad(info.foregroundInfo) ?? true;

    public void AddForeground(float radius, TiledQuadTreeT<ForegroundCtrl> quadtree) => qtElem = quadtree.AddObject(this, pivot, radius);

    public void RemoveForeground(TiledQuadTreeT<ForegroundCtrl> quadtree)
    {
        if (qtElem is { } element) quadtree.RemoveObject(element);
        qtElem = null;
    }

    public void Reset()
    {
        ReleaseObjects();
        isVisible = isHidden = false;
        jobNode = null;
    }

    public void Dispose() { }

    public static ForegroundCtrl Get() => ForegroundCtrlPool.Instance.Get();
    public static void Release(ForegroundCtrl ctrl) => ForegroundCtrlPool.Instance.Release(ctrl);
    public static void InitPool(int capacity) => ForegroundCtrlPool.Instance.Init(capacity);
    public static void DestroyPool() => ForegroundCtrlPool.Destroy();

    void Ask(MapInfo info)
    {
        if (isVisible || isHidden) return;
        var jobs = ForegroundJobParam.GetCoroutines(visible: true);
        if (jobNode is not null)
        {
            jobs.MoveJobToFront(jobNode);
            return;
        }
        info.mapData?.GetNode(nodeIdx).LoadForeground(info.foregroundInfo);
        var job = ForegroundJobParam.Get();
        (job.fctrl, job.info, job.isVisible) = (this, info, true);
        jobNode = jobs.AddJob(job);
    }

    void Hide(MapInfo info)
    {
        if (jobNode is { value: ForegroundJobParam job })
        {
            ForegroundJobParam.GetCoroutines(visible: true).RemoveJob(ref jobNode);
            ForegroundJobParam.Release(job);
        }
        isVisible = false;
        if (gameObjects.Count == 0) return;
        // they stay until the controller is given back
        if (info.mapData?.GetNode(nodeIdx).isValid != true) DebugUtil.LogW($"node {nodeIdx} is invalid, plz check if tile or sector is unloaded!");
        else ReleaseObjects();
    }

    void Spawn(MapInfo info, Vector2 mapPivot)
    {
        if (info.mapData is not { } map) return;
        Vector3 place = new(mapPivot.X + pivot.X, Height, mapPivot.Y + pivot.Y);
        var node = map.GetNode(nodeIdx);
        for (var i = 0; i < node.foregroundCount; i++)
        {
            var word = node.foregroundData[i];
            if (info.foregroundInfo.GetForegroundObject(word & ForegroundData.ID_MASK)?.GetForeground() is not { } decoration) continue;
            decoration.Transform.Position = place;
            decoration.Transform.Rotation = Rotation.Euler(0f, (word >> ForegroundData.ID_SIZE) * DegreesPerStep, 0f);
            gameObjects.Add(decoration);
        }
    }

    void ReleaseObjects()
    {
        foreach (var decoration in gameObjects) ForegroundObject.ReleaseForeground(decoration);
        gameObjects.Clear();
    }

    public sealed class ForegroundCtrlPool : ObjectPoolT<ForegroundCtrl, ForegroundCtrlPool>;
}
