namespace Trelm.UI;

/// <summary>Animates the local position of the object.</summary>
public sealed class MoveTween : Tween
{
    public Vector3 from, to;

    protected override void Apply(float factor) => Transform.LocalPosition = Maths.LerpUnclamped(from, to, factor);
}
