using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Where the way leads over a bridge, the figures of a troop march one behind another: beside them there is water.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>Who is beside the way heads for its middle this far ahead.</summary>
    const float LookAhead = 4f;

    static readonly List<InstancedCombatUnit> column = [];

    internal bool isWayNarrow;

    /// <summary>What the figures ahead of it take of the column.</summary>
    float roomAhead;

    (int Points, float Distance, uint Id) wayLeft;

    /// <summary>Until its troop has arrived: then it goes to its place in the formation.</summary>
    internal bool IsInColumn => isWayNarrow && _moveTargetPoses is { Count: > 0 } && _troop is { } troop && Vector3.Distance(troop.GetPosition(), _finalFindPath) > 1f;

    /// <summary>A new way begins, perhaps on a bridge: who marches behind has yet to cross what lies between him and his troop.</summary>
    internal void LookForBridges()
    {
        isWayNarrow = AreaUtil.IsBridgeBetween(m_position, GetTroopPos());
        foreach (var area in _moveTargetAreaId) isWayNarrow |= AreaUtil.IsBridge(area);
    }

    /// <summary>The direction of the way; in a column also back to its middle.</summary>
    internal Vector3 KeepToWay(Vector3 way)
    {
        way = way.Normalised();
        if (!IsInColumn) return way;
        var next = _moveTargetPoses[0] - m_position;
        return (way + (next - way * Vector3.Dot(next, way)) / LookAhead).Normalised();
    }

    /// <summary>Gives the figures of a troop their places in the column: who has the least of the way left goes first.</summary>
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

    /// <summary>A long frame leads nobody past a bend into the water; the next point may be as near as can be.</summary>
    float LongestStep => MathF.Max(1f, Vector3.Distance(_moveTargetPoses[0], m_position));

    /// <summary>How fast it goes to come to its place in the column.</summary>
    float KeepDistance(Vector3 way) => Math.Clamp(
        1f + (Vector3.Dot(_troop!.GetPosition() - m_position, way) - roomAhead) * ConstantDefine.kUnitMoveChaseFactor, SlowestChase, ConstantDefine.kUnitMoveChaseMaxPercent);
}
