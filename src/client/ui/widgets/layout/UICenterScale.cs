namespace Trelm.UI;

/// <summary>Enlarges the children of a scrolled row while they are close to the centre.</summary>
public sealed class UICenterScale : Component
{
    /// <summary>Limits of the scale.</summary>
    public float MaxScale = 1.5f, MinScale = 1f;

    /// <summary>Scale of a child in the centre.</summary>
    public float scaleB = 1.2f;

    /// <summary>
    /// Change of the scale for each UI unit of distance from the centre. It is negative, so that distant children are smaller.
    /// </summary>
    public float scaleK = -0.001f;

    /// <summary>The transform that moves when the row is scrolled.</summary>
    public Transform? target;

    /// <summary>Scales each child according to its distance from the centre.</summary>
    protected override void OnFrame()
    {
        if (target == null) return;
        // The centre is at x = 0 in the space of the scrolled object's parent.
        var rowPosition = target!.LocalPosition.X + Transform.LocalPosition.X;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.Child(i);
            var distanceFromCenter = MathF.Abs(rowPosition + child.LocalPosition.X);
            // scaleB is the scale in the centre, and scaleK its change for each unit of distance.
            var scale = distanceFromCenter * scaleK + scaleB;
            child.LocalScale = new(MathF.Min(MathF.Max(MinScale, scale), MaxScale));
        }
    }
}
