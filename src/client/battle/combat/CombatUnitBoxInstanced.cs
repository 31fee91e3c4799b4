using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The box around the hull of a vehicle, used to find the point where a shot hits it. In the local coordinates of the box, x points to the
/// right and z forward, and its bottom lies at height 0.
/// </summary>
public sealed class CombatUnitBoxInstanced
{
    /// <summary>The vertical edges of the box, as seen from above: front left, front right, back left and back right.</summary>
    public enum EBoxVerTexType { A, B, C, D }

    /// <summary>The horizontal axis to which a side of the box is parallel: X for front and back, Z for left and right.</summary>
    public enum EAxis { X, Z }

    /// <summary>The local position of the middle of each vertical edge, which is at half the height of the box.</summary>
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
    /// Chooses a random point on a side of the box that faces the attacker. Returns false when there is no such side, because the vehicle
    /// has no box or the attacker is above it. Then the hit is not valid.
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
        // An attacker who is diagonally in front of or behind the vehicle sees two sides. Choose one of them at random: the end of the
        // range is not included, so the number is 1 or 2.
        var seesTwoSides = isAheadOrBehind && isBeside;
        var hitsFrontOrBack = seesTwoSides ? RandomSource.Range(1, 3) == 1 : isAheadOrBehind;
        // The front and the back are parallel to the x axis, and the left and the right side to the z axis.
        var axis = hitsFrontOrBack ? EAxis.X : EAxis.Z;
        var otherCorner = GetNearVertexWithAxis(nearestCorner, axis);
        var localHitPoint = GetRandomHitPoint(nearestCorner, otherCorner);
        hit.Point = m_Position + Vector3.Transform(localHitPoint, m_Rotation);
        // An attacker above the vehicle sees none of the four sides.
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

    /// <summary>
    /// Returns the neighbouring corner in the direction of an axis. A is front left, B front right, C back left and D back right.
    /// </summary>
    public static EBoxVerTexType GetNearVertexWithAxis(EBoxVerTexType corner, EAxis axis) => (corner, axis) switch
    {
        (EBoxVerTexType.A, EAxis.X) or (EBoxVerTexType.D, EAxis.Z) => EBoxVerTexType.B,
        (EBoxVerTexType.A, EAxis.Z) or (EBoxVerTexType.D, EAxis.X) => EBoxVerTexType.C,
        (EBoxVerTexType.B, EAxis.Z) or (EBoxVerTexType.C, EAxis.X) => EBoxVerTexType.D,
        _ => EBoxVerTexType.A,
    };

    /// <summary>Returns the two corners that share a side with the given one.</summary>
    public static (EBoxVerTexType, EBoxVerTexType) GetNearTwoPoint(EBoxVerTexType corner) =>
        corner is EBoxVerTexType.A or EBoxVerTexType.D ? (EBoxVerTexType.B, EBoxVerTexType.C) : (EBoxVerTexType.A, EBoxVerTexType.D);

    /// <summary>Returns the outward normal of a side, in local coordinates.</summary>
    /// <param name="corner">A corner of the side.</param>
    /// <param name="axis">The axis to which the side is parallel.</param>
    public Vector3 GetNormalByHitDir(EBoxVerTexType corner, EAxis axis)
    {
        var cornerPos = CornerAt(corner);
        if (axis == EAxis.Z) return new(cornerPos.X > 0f ? 1f : -1f, 0f, 0f);
        return new(0f, 0f, cornerPos.Z > 0f ? 1f : -1f);
    }

    /// <summary>Returns a random point on the side between two neighbouring corners, in local coordinates.</summary>
    public Vector3 GetRandomHitPoint(EBoxVerTexType corner1, EBoxVerTexType corner2)
    {
        var pos1 = CornerAt(corner1);
        var pos2 = CornerAt(corner2);
        // The stored positions are at half the height of the box, so its top is twice as high.
        var height = RandTool.RandRangeFloat(0f, 2f * pos1.Y);
        // RandomSource and RandTool have separate seeds. Keep both calls, or the same seeds would lead to other hits than before.
        var isParallelToZ = pos1.X == pos2.X;
        if (isParallelToZ) return new(pos1.X, height, RandomSource.Range(pos1.Z, pos2.Z));
        return new(RandTool.RandRangeFloat(pos1.X, pos2.X), height, pos1.Z);
    }

    static EBoxVerTexType FindNearestCorner(Vector3 localPos)
    {
        var isLeft = localPos.X <= 0f;
        if (localPos.Z >= 0f) return isLeft ? EBoxVerTexType.A : EBoxVerTexType.B;
        return isLeft ? EBoxVerTexType.C : EBoxVerTexType.D;
    }

    Vector3 CornerAt(EBoxVerTexType corner) => m_BoxVertexts[(int)corner];

    /// <summary>
    /// Computes the middle of each vertical edge from the size of the box and the scale of the vehicle. Its height is half that of the box,
    /// because the bottom of the box lies at height 0.
    /// </summary>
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
