namespace Trelm.Battle;

/// <summary>Rotates its object from one angle to another. Both can be random.</summary>
public sealed class FX_Rotation : FX_Motion
{
    /// <summary>True when the target is added to the original rotation.</summary>
    public bool Addition;

    /// <summary>Target angles in degrees.</summary>
    public Vector3 Target;

    /// <summary>The progress of the rotation over the time: 0 is the start angle and 1 the target.</summary>
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    /// <summary>True when the start angle about the Z axis is random.</summary>
    public bool RandomStartRotation;

    /// <summary>True when a random angle about the Z axis is added to the target.</summary>
    public bool RandomEndRotation;

    /// <summary>Smallest and largest random start angle about the Z axis, in degrees.</summary>
    public Vector2 ZStartRotation;

    /// <summary>Smallest and largest random angle about the Z axis that is added to the target, in degrees.</summary>
    public Vector2 ZEndRotation;

    Vector3 m_OriginalLocalEuler, m_RandomZEndRotation;

    public override void RecordInit() => m_OriginalLocalEuler = Transform.LocalEuler;

    public override void Init()
    {
        base.Init();
        if (RandomStartRotation) m_OriginalLocalEuler.Z = RandomSource.Range(ZStartRotation.X, ZStartRotation.Y);
        Transform.LocalEuler = m_OriginalLocalEuler;
        m_RandomZEndRotation.Z = RandomEndRotation ? RandomSource.Range(ZEndRotation.X, ZEndRotation.Y) : 0f;
    }

    protected override void Move(float time)
    {
        var start = m_OriginalLocalEuler;
        var end = Addition ? start + Target : Target;
        Transform.LocalEuler = Maths.Lerp(start, end + m_RandomZEndRotation, Curve.Evaluate(time));
    }
}
