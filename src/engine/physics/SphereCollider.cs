namespace Trelm.Engine;

/// <summary>A ball; it grows with the largest scale of its object.</summary>
public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f;

    /// <summary>As a trigger it stays where it is as long as it is switched on, and meets only those that move: thousands may stand about.</summary>
    public bool IsStill;

    /// <summary>Tells every <see cref="ITriggered"/> beside it which other triggers it overlaps, and lets rays pass.</summary>
    [Serialised]
    public bool IsTrigger
    {
        get;
        set
        {
            if (field == value) return;
            if (IsLive) OnDisabled();
            field = value;
            if (IsLive) OnEnabled();
        }
    }

    /// <summary>The triggers know of it.</summary>
    internal bool Listed { get; set; }

    /// <summary>Its place among those that stand still.</summary>
    internal Ball? StandsAt { get; set; }

    /// <summary>Grows when its overlaps begin anew.</summary>
    internal int Epoch { get; private set; }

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

    /// <summary>Ends its overlaps and reports those that still hold as new, in the next frame: for listeners that have forgotten them.</summary>
    public void ReportAnew() => Epoch++;

    protected internal override void OnEnabled()
    {
        if (IsTrigger) Triggers.Add(this);
        else JoinAll();
    }

    protected internal override void OnDisabled()
    {
        if (!IsTrigger)
        {
            LeaveAll();
            return;
        }
        Triggers.Remove(this);
        ReportAnew();
    }
}
