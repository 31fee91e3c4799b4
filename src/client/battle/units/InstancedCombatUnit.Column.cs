using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Marching in a column. On a path over a bridge, the figures of a troop go one behind the other, because there is water on both sides.
/// </summary>
public partial class InstancedCombatUnit
{
    /// <summary>
    /// A figure that is beside the path returns to it at an angle: it heads for the point on the path that lies this far ahead.
    /// </summary>
    const float LookAhead = 4f;

    /// <summary>The list in which <see cref="FormColumn"/> sorts the figures. It is reused to avoid allocations.</summary>
    static readonly List<InstancedCombatUnit> column = [];

    /// <summary>True while the current path leads over a bridge.</summary>
    internal bool isPathOverBridge;

    /// <summary>Length of the column in front of this figure.</summary>
    float columnLengthAhead;

    /// <summary>
    /// Sort key for the order in the column: how much of the path is left. The id decides between figures that are equally far.
    /// </summary>
    (int PointCount, float DistanceToNextPoint, uint Id) remainingPath;

    /// <summary>
    /// True while the figure marches in a column. This ends when the troop has arrived: then each figure goes to its place in the
    /// formation.
    /// </summary>
    internal bool IsInColumn
    {
        get
        {
            var isOnNarrowPath = isPathOverBridge && _moveTargetPoses is { Count: > 0 };
            if (!isOnNarrowPath || _troop is not { } troop) return false;
            const float ArrivalDistance = 1f;
            var troopDistanceToEnd = Vector3.Distance(troop.GetPosition(), _finalFindPath);
            var hasTroopArrived = troopDistanceToEnd <= ArrivalDistance;
            return !hasTroopArrived;
        }
    }

    /// <summary>
    /// Finds out whether a new path leads over a bridge, and stores the answer in <see cref="isPathOverBridge"/>. A figure that has fallen
    /// behind may still have to cross a bridge that its troop has already passed, so the line from the figure to the troop is checked, too.
    /// </summary>
    internal void LookForBridges()
    {
        isPathOverBridge = AreaUtil.NeedsBridgeBetween(m_position, GetTroopPos());
        foreach (var areaId in _moveTargetAreaId) isPathOverBridge |= AreaUtil.NeedsBridge(areaId);
    }

    /// <summary>
    /// Returns the direction in which the figure has to move to follow the path. In a column, this direction also leads a figure beside the
    /// path back to its middle.
    /// </summary>
    /// <param name="direction">The direction of the current section of the path.</param>
    internal Vector3 GetSteeringDirection(Vector3 direction)
    {
        direction = direction.Normalised();
        if (!IsInColumn) return direction;
        // Split the way to the next point into a part along the path and a part that leads from the figure back to the middle of the path.
        var toNextPoint = _moveTargetPoses[0] - m_position;
        var alongPath = direction * Vector3.Dot(toNextPoint, direction);
        var backToPath = toNextPoint - alongPath;
        // This is the direction to the point on the path that lies LookAhead in front of the figure.
        return (direction + backToPath / LookAhead).Normalised();
    }

    /// <summary>Gives the figures of a troop their places in the column. The figure with the shortest remaining path goes first.</summary>
    /// <param name="figures">All figures of the troop. If none of them marches in a column, nothing changes.</param>
    internal static void FormColumn(List<InstancedCombatUnit> figures)
    {
        if (!figures.Exists(static unit => unit.IsInColumn)) return;
        foreach (var unit in figures)
        {
            var distanceToNextPoint = Vector3.Distance(unit.m_position, unit.GetMoveTargetPos(withOffset: false));
            unit.remainingPath = (unit._moveTargetPoses.Count, distanceToNextPoint, unit.id);
        }
        // Sort a copy of the list, because the list of the troop must keep its order.
        column.AddRange(figures);
        column.Sort(static (one, other) => one.remainingPath.CompareTo(other.remainingPath));
        var columnLength = 0f;
        foreach (var unit in column)
        {
            unit.columnLengthAhead = columnLength;
            // IdleSize is a radius, so a figure takes up twice this length.
            if (unit.IsAlive) columnLength += 2f * unit.MeshDataProxy.IdleSize;
        }
        column.Clear();
    }

    /// <summary>
    /// Longest distance that a figure in a column moves in one frame. Without this limit, a long frame could take the figure past a bend
    /// and into the water. The limit is at least 1, so that a figure does not get stuck at a very close path point.
    /// </summary>
    float LongestStep => MathF.Max(1f, Vector3.Distance(_moveTargetPoses[0], m_position));

    /// <summary>
    /// Returns the speed factor that brings the figure to its place in the column. It is above 1 for a figure that is behind its place, and
    /// below 1 for one that is ahead. The distance from the troop's position back to this place is the length of all figures in front.
    /// </summary>
    float ColumnSpeedFactor(Vector3 direction)
    {
        var distanceBehindTroop = Vector3.Dot(_troop!.GetPosition() - m_position, direction);
        var distanceToPlace = distanceBehindTroop - columnLengthAhead;
        var factor = 1f + distanceToPlace * ConstantDefine.kUnitMoveChaseFactor;
        return Math.Clamp(factor, MinChaseFactor, ConstantDefine.kUnitMoveChaseMaxPercent);
    }
}
