namespace Trelm.UI;

/// <summary>Enlarges those children of a strip that are near its middle.</summary>
public sealed class UICenterScale : Component
{
    public float MaxScale = 1.5f, MinScale = 1f;

    /// <summary>The scale at the middle, and its change for each unit away from it.</summary>
    public float scaleB = 1.2f, scaleK = -0.001f;

    /// <summary>What is scrolled.</summary>
    public Transform? target;

    protected override void OnFrame()
    {
        if (target == null) return;
        var middle = target!.LocalPosition.X + Transform.LocalPosition.X;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.Child(i);
            var distance = MathF.Abs(middle + child.LocalPosition.X);
            child.LocalScale = new(MathF.Min(MathF.Max(MinScale, distance * scaleK + scaleB), MaxScale));
        }
    }
}
