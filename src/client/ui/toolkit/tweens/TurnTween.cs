namespace Trelm.UI;

/// <summary>Animates the rotation of the object. Both ends are angles in degrees, so the object can make more than one full turn.</summary>
public sealed class TurnTween : Tween
{
    public Vector3 from, to;

    protected override void Apply(float factor) => Transform.LocalRotation = Rotation.Euler(Maths.LerpUnclamped(from, to, factor));
}
