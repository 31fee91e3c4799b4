using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// On a path over a bridge, the figures of a troop march in a column, one behind the other, because there is water on both sides.
/// </summary>
public partial class InstancedCombatUnit
{
    /// <summary>A figure beside the path heads for the point on the path that lies this far ahead.</summary>
    const float LookAhead = 4f;

    static readonly List<InstancedCombatUnit> column = [];

    internal bool isWayNarrow;

    /// <summary>Length of the column in front of this figure.</summary>
    float roomAhead;

    (int Points, float Distance, uint Id) wayLeft;

    /// <summary>
    /// True while the figure marches in a column. This ends when the troop has arrived: then each figure goes to its place in the
    /// formation.
    /// </summary>
    internal bool IsInColumn => isWayNarrow && _moveTargetPoses is { Count: > 0 } && _troop is { } troop && Vector3.Distance(troop.GetPosition(), _finalFindPath) > 1f;

    /// <summary>
    /// Checks whether a new path leads over a bridge. A figure that has fallen behind its troop may also have to cross a bridge that the
    /// troop has already passed, so the line between them is checked, too.
    /// </summary>
    internal void LookForBridges()
    {
        isWayNarrow = AreaUtil.IsBridgeBetween(m_position, GetTroopPos());
        foreach (var area in _moveTargetAreaId) isWayNarrow |= AreaUtil.IsBridge(area);
    }

    /// <summary>
    /// Returns the direction in which to follow the path. In a column this direction also leads back to the middle of the path.
    /// </summary>
    internal Vector3 KeepToWay(Vector3 way)
    {
        way = way.Normalised();
        if (!IsInColumn) return way;
        var next = _moveTargetPoses[0] - m_position;
        return (way + (next - way * Vector3.Dot(next, way)) / LookAhead).Normalised();
    }

    /// <summary>Gives the figures of a troop their places in the column. The figure with the shortest remaining path goes first.</summary>
    internal static void FormColumn(List<InstancedCombatUnit> troop)
    {
        if (!troop.Exists(static unit => unit.IsInColumn)) return;
        foreach (var unit in troop) unit.wayLeft = (unit._moveTargetPoses.Count, Vector3.Distance(unit.m_position, unit.GetMoveTargetPos(withOffset: false)), unit.id);
        column.AddRange(troop);
        column.Sort(static (one, other) => one.wayLeft.CompareTo(other.wayLeft));
        var room = 0f;
        foreach (var unit in column)
        {
            unit.roomAhead = room;
            if (unit.IsAlive) room += 2f * unit.MeshDataProxy.IdleSize;
        }
        column.Clear();
    }

    /// <summary>
    /// Longest distance that a figure in a column moves in one frame. Without this limit, a long frame could take the figure past a bend
    /// and into the water. The limit is at least 1, so that a figure does not get stuck at a very close path point.
    /// </summary>
    float LongestStep => MathF.Max(1f, Vector3.Distance(_moveTargetPoses[0], m_position));

    /// <summary>Returns the speed factor that brings the figure to its place in the column.</summary>
    float KeepDistance(Vector3 way) => Math.Clamp(
        1f + (Vector3.Dot(_troop!.GetPosition() - m_position, way) - roomAhead) * ConstantDefine.kUnitMoveChaseFactor, SlowestChase, ConstantDefine.kUnitMoveChaseMaxPercent);
}
