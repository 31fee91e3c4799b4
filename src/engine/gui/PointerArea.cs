namespace Trelm.Engine;

/// <summary>An invisible flat rectangle that receives pointer events.</summary>
public class PointerArea : Collider
{
    /// <summary>Width and height of the rectangle in the space of its object. The object is in the middle.</summary>
    public Vector2 Size = new(100f);

    internal override bool Hit(in Ray ray, out float distance)
    {
        if (!Plane.Through(Transform.Position, Transform.Forward).Intersects(ray, out distance)) return false;
        var distanceFromCenter = Vector3.Abs(Transform.ToLocalPoint(ray.At(distance)));
        return distanceFromCenter.X * 2f <= Size.X && distanceFromCenter.Y * 2f <= Size.Y;
    }
}
