namespace Trelm.UI;

/// <summary>Animates the scale of the object.</summary>
public sealed class ScaleTween : Tween
{
    public Vector3 from = Vector3.One, to = Vector3.One;

    protected override void Apply(float factor) => Transform.LocalScale = Maths.LerpUnclamped(from, to, factor);
}
