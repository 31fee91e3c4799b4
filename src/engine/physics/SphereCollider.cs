namespace Trelm.Engine;

/// <summary>A sphere. Its radius grows with the largest scale of its object.</summary>
public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f;

    /// <summary>
    /// True for a trigger that does not move while it is active. Such a trigger only notices moving ones, so that thousands of them cost
    /// little time.
    /// </summary>
    public bool IsStill;

    /// <summary>
    /// True for a trigger. It tells every <see cref="ITriggered"/> on its object which other triggers it overlaps, and rays pass through
    /// it.
    /// </summary>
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

    /// <summary>
    /// True while this trigger is in the list of <see cref="Triggers"/>, which holds the moving ones and those that were just activated.
    /// </summary>
    internal bool IsListed { get; set; }

    /// <summary>
    /// The position and radius under which this trigger is stored in the grid of those that do not move, or null when it is not in the
    /// grid.
    /// </summary>
    internal Ball? StoredBall { get; set; }

    /// <summary>Changes when all overlaps have to be reported again.</summary>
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
        // Find the point of the ray that is closest to the centre. The ray is inside the sphere from half a chord before it to half a chord
        // behind it.
        var toCenter = WorldCenter - ray.Origin;
        var distanceToClosest = Vector3.Dot(toCenter, ray.Direction);
        var missSquared = toCenter.LengthSquared() - distanceToClosest * distanceToClosest;
        var radius = WorldRadius;
        var halfChordSquared = radius * radius - missSquared;
        distance = 0f;
        if (halfChordSquared < 0f) return false;
        var halfChord = MathF.Sqrt(halfChordSquared);
        distance = MathF.Max(0f, distanceToClosest - halfChord);
        return distanceToClosest + halfChord >= 0f;
    }

    /// <summary>
    /// Ends all overlaps and reports those that still exist as new ones, in the next frame. Use it for listeners that have forgotten the
    /// overlaps they were told of.
    /// </summary>
    public void ReportAnew() => Epoch++;

    protected internal override void OnEnabled()
    {
        if (IsTrigger) Triggers.Add(this);
        else AddToAll();
    }

    protected internal override void OnDisabled()
    {
        if (!IsTrigger)
        {
            RemoveFromAll();
            return;
        }
        Triggers.Remove(this);
        ReportAnew();
    }
}
