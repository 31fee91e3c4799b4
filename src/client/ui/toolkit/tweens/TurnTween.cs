namespace Trelm.UI;

/// <summary>Turns the object, by angles in degrees, so that it may go round more than once.</summary>
public sealed class TurnTween : Tween
{
    public Vector3 from, to;

    protected override void Apply(float factor) => Transform.LocalRotation = Rotation.Euler(Maths.LerpUnclamped(from, to, factor));
}
