namespace Trelm.UI;

/// <summary>Enlarges the children of a scrolled row while they are close to the centre.</summary>
public sealed class UICenterScale : Component
{
    public float MaxScale = 1.5f, MinScale = 1f;

    /// <summary>Scale of a child in the centre, and the change of its scale for each UI pixel of distance from there.</summary>
    public float scaleB = 1.2f, scaleK = -0.001f;

    /// <summary>The transform that moves when the row is scrolled.</summary>
    public Transform? target;

    protected override void OnFrame()
    {
        if (target == null) return;
        var rowPosition = target!.LocalPosition.X + Transform.LocalPosition.X;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.Child(i);
            var distanceFromCenter = MathF.Abs(rowPosition + child.LocalPosition.X);
            var scale = distanceFromCenter * scaleK + scaleB;
            child.LocalScale = new(MathF.Min(MathF.Max(MinScale, scale), MaxScale));
        }
    }
}
