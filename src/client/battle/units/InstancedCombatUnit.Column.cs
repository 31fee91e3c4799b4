using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Where the way leads over a bridge, the figures of a troop march one behind another: beside them there is water.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>Who is beside the way heads for its middle this far ahead.</summary>
    const float LookAhead = 4f;

    internal bool isWayNarrow;

    /// <summary>Until its troop has arrived: then it goes to its place in the formation.</summary>
    internal bool IsInColumn => isWayNarrow && _moveTargetPoses is { Count: > 0 } && _troop is { } troop && Vector3.Distance(troop.GetPosition(), _finalFindPath) > 1f;

    /// <summary>A new way begins.</summary>
    internal void LookForBridges()
    {
        isWayNarrow = false;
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

    /// <summary>How fast it goes to come to its place in the column, which the figures ahead of it leave free.</summary>
    float KeepDistance(Vector3 way)
    {
        var place = _troop!.GetPosition() - m_position;
        var ahead = 0f;
        foreach (var other in _troop.m_units ?? [])
            if (other != this && other.IsAlive && IsBehind(other, way)) ahead += 2f * other.MeshDataProxy.IdleSize;
        return Math.Clamp(1f + (Vector3.Dot(place, way) - ahead) * ConstantDefine.kUnitMoveChaseFactor, SlowestChase, ConstantDefine.kUnitMoveChaseMaxPercent);
    }

    bool IsBehind(InstancedCombatUnit other, Vector3 way)
    {
        if (other._moveTargetPoses.Count != _moveTargetPoses.Count) return other._moveTargetPoses.Count < _moveTargetPoses.Count;
        var gap = Vector3.Dot(other.m_position - m_position, way);
        return gap != 0f ? gap > 0f : other.id < id;
    }
}
