using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Tells what the main camera sees, and wakes the units that come into its view.</summary>
/// <remarks>Units fall asleep only out of a wider view, so that those at its edge don't switch on and off.</remarks>
[Exposed]
public sealed class ObjectActivationZone : Component
{
    /// <summary>Squares of the ground below this size are not divided.</summary>
    const float SmallestSquare = 10f;

    readonly Plane[] m_innerPlanes = new Plane[6], m_outerPlanes = new Plane[6];
    readonly HashSet<IActivationUnit> activeUnits = new(64);

    /// <summary>Of all units that it knows, also of those that stand on another map.</summary>
    readonly Dictionary<IActivationUnit, QTElement> places = new(64);
    TiledQuadTreeT<IActivationUnit>? m_tileQuadtree;
    SectorManagerInstance? map;

    /// <summary>Where the map lay when the tree was made.</summary>
    Vector2 corner;
    Camera? m_camera;

    /// <summary>How far the views begin before the camera.</summary>
    public float m_innerZOffset = -1f, m_outerZOffset = -5f;

    /// <summary>Factors on the camera's field of view.</summary>
    public float m_innerFOVScale = 1f, m_outerFOVScale = 1f;

    /// <summary>Degrees by which both views are tilted against the camera.</summary>
    public float m_additionalRotationTilt = 5f;

    /// <summary>Shows where units are in the debug drawing.</summary>
    public bool showGizmos;

    /// <summary>What the zone wakes when it comes into view, and sends to sleep when it is well out of it.</summary>
    public interface IActivationUnit
    {
        void Activate();
        void Deactivate();
        Bounds bounds { get; }
    }

    /// <summary>Whether any of a box is in view.</summary>
    public bool TestAABB(Bounds bounds) => Utilities.TestPlanesAABBInternalFast(m_innerPlanes, bounds) != Utilities.TestPlanesResults.Outside;

    /// <summary>Takes all units over to the current map, or to where it lies now.</summary>
    public void OnWorldInit()
    {
        if (World2D.Instance?.mapInst is not { } current) return;
        (map, corner) = (current, current.worldMin);
        m_tileQuadtree = new();
        m_tileQuadtree.Init<FrustumIntersect>(current.worldMin, current.mapData.MapSize, current.mapData.SectorSize, SmallestSquare);
        foreach (var (unit, place) in places) Begin(unit, hasPlace: m_tileQuadtree.TakeOver(place));
    }

    /// <summary>The unit's place in the zone, by which it is moved and removed; null outside the map.</summary>
    public QTElement? AddUnit(IActivationUnit unit, float x, float z, float radius)
    {
        FollowMap();
        // scripts may add a unit that has come by itself
        if (places.TryGetValue(unit, out var place))
        {
            (place.m_position, place.m_radius) = (new(x, z), radius);
            Begin(unit, hasPlace: m_tileQuadtree!.TakeOver(place));
            return place;
        }
        place = m_tileQuadtree?.AddObject(unit, new(x, z), radius);
        if (place is not null) places.Add(unit, place);
        Begin(unit, hasPlace: place is not null);
        return place;
    }

    public void UpdateUnit(ref QTElement? element, float x, float z)
    {
        if (element?.GetObject<IActivationUnit>() is not { } unit) return;
        var hadTile = element.m_currentNode is not null;
        element.UpdatePosition(new(x, z), element.m_radius);
        // over the edge of its tile it goes on in the next one, with the same place: a script may hold that, too
        if (hadTile && element.m_currentNode is null) AddUnit(unit, x, z, element.m_radius);
    }

    public void RemoveUnit(ref QTElement? element)
    {
        // it may have been given up already, by a script or by the unit
        if (element?.GetObject<IActivationUnit>() is { } unit && places.Remove(unit))
        {
            activeUnits.Remove(unit);
            // not back to the pool: whoever else holds it would move and remove the unit that gets it next
            element.m_currentNode?.Drop(element);
            element.Reset();
        }
        element = null;
    }

    /// <summary>The zone follows the camera and the map by itself: a restart leaves it nothing to do.</summary>
    public void OnRestartGame() { }

    /// <inheritdoc cref="OnRestartGame"/>
    public void OnChangeMap() { }

    protected override void OnStarted() => m_camera = Get<Camera>();

    protected override void OnFrame()
    {
        if (m_camera is not { } camera) return;
        Look(camera, m_innerFOVScale, m_innerZOffset, m_innerPlanes);
        Look(camera, m_outerFOVScale, m_outerZOffset, m_outerPlanes);
        FollowMap();
        if (m_tileQuadtree is null) return;
        m_tileQuadtree.UpdateQuadtree(m_innerPlanes);
        foreach (var unit in activeUnits)
            if (Utilities.TestPlanesAABBInternalFast(m_outerPlanes, unit.bounds) == Utilities.TestPlanesResults.Outside)
            {
                activeUnits.Remove(unit);
                unit.Deactivate();
            }
        foreach (var unit in m_tileQuadtree.activeObjs)
            if (activeUnits.Add(unit)) unit.Activate();
        if (showGizmos) m_tileQuadtree.DrawGizmos(Vector2.Zero);
    }

    void FollowMap()
    {
        if (World2D.Instance?.mapInst is { } current && (current != map || current.worldMin != corner)) OnWorldInit();
    }

    /// <summary>A unit is awake until the next frame shows whether it is in view; without a place on the map for good, as nobody would wake it.</summary>
    void Begin(IActivationUnit unit, bool hasPlace)
    {
        if (hasPlace) activeUnits.Add(unit);
        else activeUnits.Remove(unit);
        unit.Activate();
    }

    void Look(Camera camera, float scale, float offset, Plane[] planes)
    {
        // the window's shape changes while the game runs
        var projection = Matrix.Perspective(camera.FieldOfView * scale, camera.Aspect, camera.Near, camera.Far - offset);
        // like the camera's own, the view looks along -z
        var view = Matrix.Place(new(0f, 0f, offset), Rotation.Euler(m_additionalRotationTilt, 0f, 0f), new(1f, 1f, -1f)) * Transform.WorldToLocal;
        Utilities.CalculateFrustumPlanes(projection * view, planes);
    }
}
