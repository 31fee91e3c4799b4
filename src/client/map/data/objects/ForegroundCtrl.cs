using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Shows and hides the decorations of a node, such as trees. Controllers are created with
/// <see cref="MapNode.CreateCtrl(int, Vector2, World2D)"/> and released with <see cref="MapNode.RemoveCtrl"/>.
/// </summary>
public sealed class ForegroundCtrl : IReset, IDisposable
{
    /// <summary>Height at which decorations are placed, slightly above the ground.</summary>
    const float Height = 0.1f;

    const float DegreesPerStep = 60f;

    /// <summary>The decorations that stand on the map.</summary>
    readonly List<GameObject> gameObjects = new(4);

    /// <summary>Index of the node in its map.</summary>
    public int nodeIdx = -1;

    /// <summary>Position of the node's centre in its map.</summary>
    public Vector2 pivot;

    /// <summary>The waiting job that will show the decorations, or null.</summary>
    ListT<ICoroutine>.Node? jobNode;

    /// <summary>Bit field that stores <see cref="isHidden"/>, <see cref="isVisible"/> and the properties after them.</summary>
    byte runtimeFlags;

    /// <summary>Element in the quadtree of large decorations. Null for small decorations.</summary>
    public QTElement? qtElem { get; private set; }

    /// <summary>True when scripts have removed the forest on this node, so that it must not be shown.</summary>
    public bool isHidden { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>True while the decorations are shown.</summary>
    public bool isVisible { get => BitSet.GetBit(runtimeFlags, 1) != 0; set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0); }

    /// <summary>True when the decorations are shown or will be shown soon.</summary>
    public bool isWanted => isVisible || jobNode is not null;

    /// <summary>Highest level of detail at which a large decoration appears. The level rises with the height of the camera.</summary>
    public int lodLevel
    {
        get => BitSet.GetBits(runtimeFlags, bitmask: 7, index: 2);
        set => BitSet.SetBits(ref runtimeFlags, bitmask: 7, index: 2, value);
    }

    /// <summary>Number of users that show the decorations. At most 7 can be counted.</summary>
    public int refCount
    {
        get => BitSet.GetBits(runtimeFlags, bitmask: 7, index: 5);
        set => BitSet.SetBits(ref runtimeFlags, bitmask: 7, index: 5, value);
    }

    /// <summary>Requests the decorations, which appear within the next frames, or hides them at once.</summary>
    public void SetVisible(bool visible, MapInfo info)
    {
        if (visible) RequestDecorations(info);
        else Hide(info);
    }

    /// <summary>
    /// Shows the decorations. This is called when it is the turn of the job that <see cref="SetVisible(bool, MapInfo)"/> has added.
    /// </summary>
    public void SetVisible(ForegroundJobParam job)
    {
        jobNode = null;
        // A job could also hide decorations, but there are no such jobs so far: SetVisible(false) hides them at once.
        isVisible = job.isVisible;
        if (!isVisible || World2D.Instance?.mapInst is not { } map) return;
        if (gameObjects.Count == 0)
        {
            Spawn(job.info!, map.worldPivot);
            return;
        }
        foreach (var decoration in gameObjects)
        {
            if (decoration != null) decoration.SetActive(true);
        }
    }

    /// <summary>If the decorations of this node are still waiting to be shown, moves them to the front of the queue.</summary>
    public void CheckJobFinished()
    {
        if (isHidden) return;
        if (jobNode is { value: ForegroundJobParam { isVisible: true } })
            ForegroundJobParam.GetCoroutines(visible: true).MoveJobToFront(jobNode);
    }

    /// <summary>Returns true when the templates of all decorations are loaded.</summary>
    public bool IsForegroundLoad(MapInfo info) => info.mapData?.GetNode(nodeIdx).IsForegroundLoad(info.foregroundInfo) ?? true;

    /// <summary>Adds large decorations to the quadtree that finds them when they come into view.</summary>
    public void AddForeground(float radius, TiledQuadTreeT<ForegroundCtrl> quadtree) => qtElem = quadtree.AddObject(this, pivot, radius);

    /// <summary>Removes large decorations from their quadtree.</summary>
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

    /// <summary>
    /// Adds a job that shows the decorations as soon as their templates are loaded. If there is such a job already, moves it to the front.
    /// </summary>
    void RequestDecorations(MapInfo info)
    {
        // Do nothing if the decorations are shown already, or if scripts have removed the forest here (isHidden).
        if (isVisible || isHidden) return;
        var jobs = ForegroundJobParam.GetCoroutines(visible: true);
        if (jobNode is not null)
        {
            jobs.MoveJobToFront(jobNode);
            return;
        }
        info.mapData?.GetNode(nodeIdx).LoadForeground(info.foregroundInfo);
        var job = ForegroundJobParam.Get();
        job.fctrl = this;
        job.info = info;
        job.isVisible = true;
        jobNode = jobs.AddJob(job);
    }

    /// <summary>Cancels the waiting job, and releases the decorations.</summary>
    void Hide(MapInfo info)
    {
        if (jobNode is { value: ForegroundJobParam job })
        {
            ForegroundJobParam.GetCoroutines(visible: true).RemoveJob(ref jobNode);
            ForegroundJobParam.Release(job);
        }
        isVisible = false;
        if (gameObjects.Count == 0) return;
        // The decorations of a node are hidden before the node is unloaded, so it should still be loaded here. If it is not, log this and
        // keep the objects. Reset() releases them when the controller returns to the pool.
        var isNodeLoaded = info.mapData?.GetNode(nodeIdx).isValid == true;
        if (isNodeLoaded) ReleaseObjects();
        else DebugUtil.LogW($"node {nodeIdx} is invalid, plz check if tile or sector is unloaded!");
    }

    /// <summary>Creates the decorations of the node and places them on the map.</summary>
    /// <param name="mapPivot">Position of the map's centre in the world.</param>
    void Spawn(MapInfo info, Vector2 mapPivot)
    {
        if (info.mapData is not { } map) return;
        var position = new Vector3(mapPivot.X + pivot.X, Height, mapPivot.Y + pivot.Y);
        var node = map.GetNode(nodeIdx);
        for (var i = 0; i < node.foregroundCount; i++)
        {
            node.GetForegroundIdAngle(i, out var id, out var angle);
            if (info.foregroundInfo.GetForegroundObject(id)?.GetForeground() is not { } decoration) continue;
            decoration.Transform.Position = position;
            decoration.Transform.Rotation = Rotation.Euler(0f, angle * DegreesPerStep, 0f);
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
