using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A vehicle's hull, where shots hit it. In its own frame it stands on the ground, x to the right and z ahead.</summary>
public sealed class CombatUnitBoxInstanced
{
    /// <summary>The upper corners: left and right ahead, left and right behind.</summary>
    public enum EBoxVerTexType { A, B, C, D }

    /// <summary>Along which a side runs.</summary>
    public enum EAxis { X, Z }

    readonly Vector3[] m_BoxVertexts = new Vector3[4];

    /// <summary>Length, width and height; null for a hull that nothing hits.</summary>
    List<float>? m_BoundSize;
    Vector3 m_Position, m_Scale = Vector3.One;
    Quaternion m_Rotation = Quaternion.Identity;

    /// <param name="boundSize">Length, width and height.</param>
    public void Init(List<float>? boundSize) => m_BoundSize = boundSize is { Count: >= 3 } ? boundSize : null;

    public void UpdateTransform(Vector3 position, Quaternion rotation, Vector3 scale) => (m_Position, m_Rotation, m_Scale) = (position, rotation, scale);
    public void UpdatePosition(Vector3 position) => m_Position = position;
    public void UpdateRotation(Quaternion rotation) => m_Rotation = rotation;
    public void UpdateScale(Vector3 scale) => m_Scale = scale;

    /// <summary>A random point on the side that faces the attacker. False for one above the hull, for whom the point means nothing, and for a hull without a size.</summary>
    public bool GetHitOnSurface(Vector3 attackerPos, out CombatBoxHit hit)
    {
        hit = default;
        if (m_BoundSize is null) return false;
        UpdateBox();
        var from = Vector3.Transform(attackerPos - m_Position, Quaternion.Conjugate(m_Rotation));
        var near = from.Z >= 0f ? from.X <= 0f ? EBoxVerTexType.A : EBoxVerTexType.B : from.X <= 0f ? EBoxVerTexType.C : EBoxVerTexType.D;
        var corner = CornerAt(near);
        bool isAheadOrBehind = MathF.Abs(from.Z) > MathF.Abs(corner.Z), isBeside = MathF.Abs(from.X) > MathF.Abs(corner.X);
        // who stands off a corner sees two sides
        var axis = isAheadOrBehind && (!isBeside || RandomSource.Range(1, 3) == 1) ? EAxis.X : EAxis.Z;
        var isHit = isAheadOrBehind || isBeside;
        hit.Point = m_Position + Vector3.Transform(GetRandomHitPoint(near, GetNearVertexWithAxis(near, axis)), m_Rotation);
        if (isHit) hit.Normal = Vector3.Transform(GetNormalByHitDir(near, axis), m_Rotation);
        return isHit;
    }

    /// <summary>The same, and where the shot would glance off to.</summary>
    public bool GetHitDetailOnSurface(Vector3 attackerPos, out CombatBoxHit hit)
    {
        if (!GetHitOnSurface(attackerPos, out hit)) return false;
        hit.Reflect = Vector3.Reflect((hit.Point - attackerPos).Normalised(), hit.Normal);
        return true;
    }

    /// <summary>The other corner of a side.</summary>
    public static EBoxVerTexType GetNearVertexWithAxis(EBoxVerTexType corner, EAxis axis) => (corner, axis) switch
    {
        (EBoxVerTexType.A, EAxis.X) or (EBoxVerTexType.D, EAxis.Z) => EBoxVerTexType.B,
        (EBoxVerTexType.A, EAxis.Z) or (EBoxVerTexType.D, EAxis.X) => EBoxVerTexType.C,
        (EBoxVerTexType.B, EAxis.Z) or (EBoxVerTexType.C, EAxis.X) => EBoxVerTexType.D,
        _ => EBoxVerTexType.A,
    };

    /// <summary>Both corners that share a side with one.</summary>
    public static (EBoxVerTexType, EBoxVerTexType) GetNearTwoPoint(EBoxVerTexType corner) =>
        corner is EBoxVerTexType.A or EBoxVerTexType.D ? (EBoxVerTexType.B, EBoxVerTexType.C) : (EBoxVerTexType.A, EBoxVerTexType.D);

    /// <summary>Where a side looks to, in the hull's frame.</summary>
    public Vector3 GetNormalByHitDir(EBoxVerTexType corner, EAxis axis) =>
        axis == EAxis.Z ? new(CornerAt(corner).X > 0f ? 1f : -1f, 0f, 0f) : new(0f, 0f, CornerAt(corner).Z > 0f ? 1f : -1f);

    /// <summary>Anywhere on the side between two corners, in the hull's frame.</summary>
    public Vector3 GetRandomHitPoint(EBoxVerTexType corner1, EBoxVerTexType corner2)
    {
        Vector3 a = CornerAt(corner1), b = CornerAt(corner2);
        var height = RandTool.RandRangeFloat(0f, 2f * a.Y);
        return a.X == b.X ? new(a.X, height, RandomSource.Range(a.Z, b.Z)) : new(RandTool.RandRangeFloat(a.X, b.X), height, a.Z);
    }

    Vector3 CornerAt(EBoxVerTexType corner) => m_BoxVertexts[(int)corner];

    void UpdateBox()
    {
        var (length, width, height) = (m_BoundSize![0] * m_Scale.Z / 2f, m_BoundSize[1] * m_Scale.X / 2f, m_BoundSize[2] * m_Scale.Y / 2f);
        m_BoxVertexts[0] = new(-width, height, length);
        m_BoxVertexts[1] = new(width, height, length);
        m_BoxVertexts[2] = new(-width, height, -length);
        m_BoxVertexts[3] = new(width, height, -length);
    }
}
