using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Component of the main camera that activates units when they come into view, and deactivates them when they are well out of view.
/// </summary>
/// <remarks>
/// The zone has two views: units are activated in the inner view, and deactivated when they leave the larger outer view. With a single
/// view, units at its edge would switch on and off all the time.
/// </remarks>
[Exposed]
public sealed class ObjectActivationZone : Component
{
    /// <summary>Squares of the quadtree are divided until the distance from their centre to their sides is at most this.</summary>
    const float SmallestSquare = 10f;

    /// <summary>The six planes that bound the inner view. Units are activated when they come into this view.</summary>
    readonly Plane[] m_innerPlanes = new Plane[6];

    /// <summary>The six planes that bound the outer view. Units are deactivated when they leave this view.</summary>
    readonly Plane[] m_outerPlanes = new Plane[6];

    /// <summary>The active units on the map.</summary>
    readonly HashSet<IActivationUnit> activeUnits = new(64);

    /// <summary>The quadtree elements of all added units, including units that are not on the current map.</summary>
    readonly Dictionary<IActivationUnit, QTElement> elements = new(64);

    /// <summary>Finds the units in view on the current map.</summary>
    TiledQuadTreeT<IActivationUnit>? m_tileQuadtree;

    /// <summary>The map for which the quadtree was created.</summary>
    SectorManagerInstance? map;

    /// <summary>Corner of the map when the quadtree was created. If the map's corner differs from it, the map has been moved.</summary>
    Vector2 mapCorner;
    Camera? m_camera;

    /// <summary>
    /// Distance by which the inner view starts in front of the camera, or behind it if the value is negative. Units that come into this
    /// view are activated.
    /// </summary>
    public float m_innerZOffset = -1f;

    /// <summary>
    /// Distance by which the outer view starts in front of the camera, or behind it if the value is negative. Units that leave this view
    /// are deactivated.
    /// </summary>
    public float m_outerZOffset = -5f;

    /// <summary>Factor by which the camera's field of view is multiplied for the inner view, which activates units.</summary>
    public float m_innerFOVScale = 1f;

    /// <summary>
    /// Factor by which the camera's field of view is multiplied for the outer view. Units that leave this view are deactivated.
    /// </summary>
    public float m_outerFOVScale = 1f;

    /// <summary>Angle in degrees by which the inner and the outer view are tilted down, compared to the view of the camera.</summary>
    public float m_additionalRotationTilt = 5f;

    /// <summary>True to show the quadtree and its units in the debug drawing.</summary>
    public bool showGizmos;

    /// <summary>An object that is activated when it comes into view, and deactivated when it is well out of view.</summary>
    public interface IActivationUnit
    {
        void Activate();
        void Deactivate();
        Bounds bounds { get; }
    }

    /// <summary>Returns true when a box is at least partly in the inner view, in which units are activated.</summary>
    public bool TestAABB(Bounds bounds) =>
        Utilities.TestPlanesAABBInternalFast(m_innerPlanes, bounds) != Utilities.TestPlanesResults.Outside;

    /// <summary>
    /// Creates the quadtree for the current map and moves all units to it. This is called when the current map has changed or was moved.
    /// All units are active at first, and the next frame deactivates those that are out of view.
    /// </summary>
    public void OnWorldInit()
    {
        if (World2D.Instance?.mapInst is not { } currentMap) return;
        map = currentMap;
        mapCorner = currentMap.worldMin;
        m_tileQuadtree = new();
        m_tileQuadtree.Init<FrustumIntersect>(mapCorner, currentMap.mapData.MapSize, currentMap.mapData.SectorSize, SmallestSquare);
        foreach (var (unit, element) in elements)
        {
            var isOnMap = m_tileQuadtree.TakeOver(element);
            // A unit outside of the map stays active, because nothing would activate it again.
            ActivateUnit(unit, deactivateOutOfView: isOnMap);
        }
    }

    /// <summary>
    /// Adds a unit, or updates a unit that was added before. The unit is active at first, and the next frame deactivates it if it is out of
    /// view. A unit outside of the map stays active, because nothing would activate it again.
    /// </summary>
    /// <returns>
    /// The quadtree element of the unit, which is needed to move or remove the unit. This is null for a new unit outside of the map. A unit
    /// that was added before keeps its element there.
    /// </returns>
    public QTElement? AddUnit(IActivationUnit unit, float x, float z, float radius)
    {
        UpdateMap();
        // Units add themselves, and scripts may add them again. In this case keep the element and only update it.
        if (elements.TryGetValue(unit, out var element))
        {
            element.m_position = new(x, z);
            element.m_radius = radius;
            var isOnMap = m_tileQuadtree!.TakeOver(element);
            ActivateUnit(unit, deactivateOutOfView: isOnMap);
            return element;
        }
        element = m_tileQuadtree?.AddObject(unit, new(x, z), radius);
        if (element is not null) elements.Add(unit, element);
        ActivateUnit(unit, deactivateOutOfView: element is not null);
        return element;
    }

    /// <summary>Updates the position of a unit, which is given by its quadtree element.</summary>
    /// <param name="element">
    /// The element is passed by reference as in <see cref="RemoveUnit"/>, but this method does not replace it.
    /// </param>
    public void UpdateUnit(ref QTElement? element, float x, float z)
    {
        if (element?.GetObject<IActivationUnit>() is not { } unit) return;
        var wasInTile = element.m_currentNode is not null;
        element.UpdatePosition(new(x, z), element.m_radius);
        var isInTile = element.m_currentNode is not null;
        // If the unit has left its tile, add it to the tile at its new position. AddUnit() finds its element in the dictionary (elements)
        // and keeps it, because scripts may hold a reference to it.
        if (wasInTile && !isInTile) AddUnit(unit, x, z, element.m_radius);
    }

    /// <summary>Removes a unit from the zone, and sets the reference to its element to null.</summary>
    public void RemoveUnit(ref QTElement? element)
    {
        // The element may be empty, because a script or the unit itself has already removed it.
        if (element?.GetObject<IActivationUnit>() is { } unit && elements.Remove(unit))
        {
            activeUnits.Remove(unit);
            // Do not return the element to the pool. A script may still hold a reference to the element. If another unit
            // got this element from the pool, the script would move or remove that unit.
            element.m_currentNode?.Drop(element);
            element.Reset();
        }
        element = null;
    }

    /// <summary>Does nothing, because the zone checks in every frame whether the map has changed.</summary>
    public void OnRestartGame() { }

    /// <inheritdoc cref="OnRestartGame"/>
    public void OnChangeMap() { }

    protected override void OnStarted() => m_camera = Get<Camera>();

    /// <summary>Activates units that have come into the inner view, and deactivates those that have left the outer view.</summary>
    protected override void OnFrame()
    {
        if (m_camera is not { } camera) return;
        CalculatePlanes(camera, m_innerFOVScale, m_innerZOffset, m_innerPlanes);
        CalculatePlanes(camera, m_outerFOVScale, m_outerZOffset, m_outerPlanes);
        UpdateMap();
        if (m_tileQuadtree is null) return;
        m_tileQuadtree.UpdateQuadtree(m_innerPlanes);
        foreach (var unit in activeUnits)
        {
            var isInOuterView = Utilities.TestPlanesAABBInternalFast(m_outerPlanes, unit.bounds) != Utilities.TestPlanesResults.Outside;
            if (isInOuterView) continue;
            // A HashSet allows removing entries during the loop.
            activeUnits.Remove(unit);
            unit.Deactivate();
        }
        foreach (var unit in m_tileQuadtree.activeObjs)
        {
            var wasInactive = activeUnits.Add(unit);
            if (wasInactive) unit.Activate();
        }
        if (showGizmos) m_tileQuadtree.DrawGizmos(Vector2.Zero);
    }

    /// <summary>Creates a new quadtree if the current map has changed or was moved.</summary>
    void UpdateMap()
    {
        if (World2D.Instance?.mapInst is not { } currentMap) return;
        if (currentMap != map || currentMap.worldMin != mapCorner) OnWorldInit();
    }

    /// <summary>Activates a unit.</summary>
    /// <param name="deactivateOutOfView">
    /// True for a unit on the current map: the next frame deactivates it if it is out of view. A unit outside of the map stays active,
    /// because nothing would activate it again.
    /// </param>
    void ActivateUnit(IActivationUnit unit, bool deactivateOutOfView)
    {
        if (deactivateOutOfView) activeUnits.Add(unit);
        else activeUnits.Remove(unit);
        unit.Activate();
    }

    /// <summary>
    /// Calculates the planes around the inner view, in which units are activated, or around the larger outer view, which they have to leave
    /// to be deactivated. Both are similar to the view of the camera, but tilted down.
    /// </summary>
    /// <param name="fieldOfViewScale">Factor by which the camera's field of view is multiplied.</param>
    /// <param name="zOffset">Distance by which the view starts in front of the camera, or behind the camera if it is negative.</param>
    void CalculatePlanes(Camera camera, float fieldOfViewScale, float zOffset, Plane[] planes)
    {
        // Compute the projection in every frame, because the window's aspect ratio can change. Wherever the view starts, it ends at the
        // same distance from the camera as the camera's own view.
        var projection = Matrix.Perspective(camera.FieldOfView * fieldOfViewScale, camera.Aspect, camera.Near, camera.Far - zOffset);
        var tilt = Rotation.Euler(m_additionalRotationTilt, 0f, 0f);
        // Mirror the z axis, because the projection expects a view along -z. Points in front of the camera then have a negative z, so
        // adding a positive offset brings them nearer, as if the view began farther ahead.
        var cameraToView = Matrix.Place(new(0f, 0f, zOffset), tilt, new(1f, 1f, -1f));
        // This component belongs to the same object as the camera, so both have the same transform.
        var worldToCamera = Transform.WorldToLocal;
        var worldToView = cameraToView * worldToCamera;
        Utilities.CalculateFrustumPlanes(projection * worldToView, planes);
    }
}
