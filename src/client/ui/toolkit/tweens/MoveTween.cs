namespace Trelm.UI;

/// <summary>Moves the object in its parent's space.</summary>
public sealed class MoveTween : Tween
{
    public Vector3 from, to;

    protected override void Apply(float factor) => Transform.LocalPosition = Maths.LerpUnclamped(from, to, factor);
}
