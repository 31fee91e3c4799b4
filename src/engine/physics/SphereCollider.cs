namespace Trelm.Engine;

/// <summary>A ball; it grows with the largest scale of its object.</summary>
public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f;

    /// <summary>Tells every <see cref="ITriggered"/> beside it which other triggers it overlaps.</summary>
    [Serialised]
    public bool IsTrigger
    {
        get;
        set
        {
            field = value;
            List();
        }
    }

    /// <summary>The triggers know of it.</summary>
    internal bool Listed { get; set; }

    public Vector3 WorldCenter => Transform.ToWorldPoint(Center);

    public float WorldRadius
    {
        get
        {
            var scale = Vector3.Abs(Transform.WorldScale);
            return Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        }
    }

    internal override bool Hit(in Ray ray, out float distance)
    {
        var toCenter = WorldCenter - ray.Origin;
        var along = Vector3.Dot(toCenter, ray.Direction);
        float radius = WorldRadius, missSquared = toCenter.LengthSquared() - along * along, depthSquared = radius * radius - missSquared;
        distance = depthSquared < 0f ? 0f : MathF.Max(0f, along - MathF.Sqrt(depthSquared));
        return depthSquared >= 0f && along + MathF.Sqrt(depthSquared) >= 0f;
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        List();
    }

    void List()
    {
        if (!IsTrigger || !IsLive || Listed) return;
        Listed = true;
        Triggers.Add(this);
    }
}
