using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The box around a vehicle's hull that shots can hit. In local coordinates the box stands on the ground, with x to the right and z
/// forward.
/// </summary>
public sealed class CombatUnitBoxInstanced
{
    /// <summary>The corners of the box: front left, front right, back left and back right.</summary>
    public enum EBoxVerTexType { A, B, C, D }

    /// <summary>The axis along which a side of the box runs.</summary>
    public enum EAxis { X, Z }

    readonly Vector3[] m_BoxVertexts = new Vector3[4];

    /// <summary>Length, width and height, or null for a vehicle that has no box.</summary>
    List<float>? m_BoundSize;
    Vector3 m_Position, m_Scale = Vector3.One;
    Quaternion m_Rotation = Quaternion.Identity;

    /// <param name="boundSize">Length, width and height.</param>
    public void Init(List<float>? boundSize) => m_BoundSize = boundSize is { Count: >= 3 } ? boundSize : null;

    public void UpdateTransform(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        m_Position = position;
        m_Rotation = rotation;
        m_Scale = scale;
    }

    public void UpdatePosition(Vector3 position) => m_Position = position;
    public void UpdateRotation(Quaternion rotation) => m_Rotation = rotation;
    public void UpdateScale(Vector3 scale) => m_Scale = scale;

    /// <summary>
    /// Finds a random point on a side that faces the attacker. Returns false when the vehicle has no box or the attacker is above it; the
    /// point is then meaningless.
    /// </summary>
    public bool GetHitOnSurface(Vector3 attackerPos, out CombatBoxHit hit)
    {
        hit = default;
        if (m_BoundSize is null) return false;
        UpdateBox();
        var localAttackerPos = Vector3.Transform(attackerPos - m_Position, Quaternion.Conjugate(m_Rotation));
        var nearestCorner = FindNearestCorner(localAttackerPos);
        var cornerPos = CornerAt(nearestCorner);
        var isAheadOrBehind = MathF.Abs(localAttackerPos.Z) > MathF.Abs(cornerPos.Z);
        var isBeside = MathF.Abs(localAttackerPos.X) > MathF.Abs(cornerPos.X);
        // An attacker who stands off a corner sees two sides, so choose one of them at random.
        var seesTwoSides = isAheadOrBehind && isBeside;
        var hitsFrontOrBack = seesTwoSides ? RandomSource.Range(1, 3) == 1 : isAheadOrBehind;
        var axis = hitsFrontOrBack ? EAxis.X : EAxis.Z;
        var otherCorner = GetNearVertexWithAxis(nearestCorner, axis);
        var localHitPoint = GetRandomHitPoint(nearestCorner, otherCorner);
        hit.Point = m_Position + Vector3.Transform(localHitPoint, m_Rotation);
        var isHit = isAheadOrBehind || isBeside;
        if (isHit) hit.Normal = Vector3.Transform(GetNormalByHitDir(nearestCorner, axis), m_Rotation);
        return isHit;
    }

    /// <summary>Like <see cref="GetHitOnSurface"/>, and also computes the direction in which the shot would be deflected.</summary>
    public bool GetHitDetailOnSurface(Vector3 attackerPos, out CombatBoxHit hit)
    {
        if (!GetHitOnSurface(attackerPos, out hit)) return false;
        hit.Reflect = Vector3.Reflect((hit.Point - attackerPos).Normalised(), hit.Normal);
        return true;
    }

    /// <summary>The other end of the side that starts at a corner and runs along an axis.</summary>
    public static EBoxVerTexType GetNearVertexWithAxis(EBoxVerTexType corner, EAxis axis) => (corner, axis) switch
    {
        (EBoxVerTexType.A, EAxis.X) or (EBoxVerTexType.D, EAxis.Z) => EBoxVerTexType.B,
        (EBoxVerTexType.A, EAxis.Z) or (EBoxVerTexType.D, EAxis.X) => EBoxVerTexType.C,
        (EBoxVerTexType.B, EAxis.Z) or (EBoxVerTexType.C, EAxis.X) => EBoxVerTexType.D,
        _ => EBoxVerTexType.A,
    };

    /// <summary>The two corners next to the given one.</summary>
    public static (EBoxVerTexType, EBoxVerTexType) GetNearTwoPoint(EBoxVerTexType corner) =>
        corner is EBoxVerTexType.A or EBoxVerTexType.D ? (EBoxVerTexType.B, EBoxVerTexType.C) : (EBoxVerTexType.A, EBoxVerTexType.D);

    /// <summary>The outward normal of the side that runs from a corner along an axis, in local coordinates.</summary>
    public Vector3 GetNormalByHitDir(EBoxVerTexType corner, EAxis axis)
    {
        var cornerPos = CornerAt(corner);
        return axis == EAxis.Z ? new(cornerPos.X > 0f ? 1f : -1f, 0f, 0f) : new(0f, 0f, cornerPos.Z > 0f ? 1f : -1f);
    }

    /// <summary>A random point on the side between two neighbouring corners, in local coordinates.</summary>
    public Vector3 GetRandomHitPoint(EBoxVerTexType corner1, EBoxVerTexType corner2)
    {
        var pos1 = CornerAt(corner1);
        var pos2 = CornerAt(corner2);
        // The corners lie at half the height of the box.
        var height = RandTool.RandRangeFloat(0f, 2f * pos1.Y);
        var runsAlongZ = pos1.X == pos2.X;
        return runsAlongZ
            ? new(pos1.X, height, RandomSource.Range(pos1.Z, pos2.Z))
            : new(RandTool.RandRangeFloat(pos1.X, pos2.X), height, pos1.Z);
    }

    static EBoxVerTexType FindNearestCorner(Vector3 localPos)
    {
        var isLeft = localPos.X <= 0f;
        if (localPos.Z >= 0f) return isLeft ? EBoxVerTexType.A : EBoxVerTexType.B;
        return isLeft ? EBoxVerTexType.C : EBoxVerTexType.D;
    }

    Vector3 CornerAt(EBoxVerTexType corner) => m_BoxVertexts[(int)corner];

    void UpdateBox()
    {
        var halfLength = m_BoundSize![0] * m_Scale.Z / 2f;
        var halfWidth = m_BoundSize[1] * m_Scale.X / 2f;
        var halfHeight = m_BoundSize[2] * m_Scale.Y / 2f;
        m_BoxVertexts[(int)EBoxVerTexType.A] = new(-halfWidth, halfHeight, halfLength);
        m_BoxVertexts[(int)EBoxVerTexType.B] = new(halfWidth, halfHeight, halfLength);
        m_BoxVertexts[(int)EBoxVerTexType.C] = new(-halfWidth, halfHeight, -halfLength);
        m_BoxVertexts[(int)EBoxVerTexType.D] = new(halfWidth, halfHeight, -halfLength);
    }
}
