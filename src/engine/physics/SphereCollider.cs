namespace Trelm.Engine;

/// <summary>
/// A sphere that rays can hit, or a trigger. When the scale of the object differs between the axes, the largest one applies to the radius.
/// </summary>
public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f;

    /// <summary>
    /// True for a trigger that does not move while it is active. Overlaps between two such triggers are not reported, so that thousands of
    /// them cost little time.
    /// </summary>
    public bool IsStill;

    /// <summary>
    /// True for a trigger, which reports overlaps with other triggers to every <see cref="ITriggered"/> on its object. Rays pass through
    /// triggers.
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

    /// <summary>Number that increases when all overlaps of this trigger have to be reported again.</summary>
    internal int Epoch { get; private set; }

    /// <summary>Position of the centre in the world.</summary>
    public Vector3 WorldCenter => Transform.ToWorldPoint(Center);

    /// <summary>Radius in world units.</summary>
    public float WorldRadius
    {
        get
        {
            var scale = Vector3.Abs(Transform.WorldScale);
            return Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        }
    }

    /// <summary>Returns true when the ray hits the sphere. The distance is where the ray enters, or 0 when it starts inside.</summary>
    internal override bool Hit(in Ray ray, out float distance)
    {
        // Find the point of the ray that is closest to the centre. In the sphere, the ray forms a chord with this point in its middle. With
        // Pythagoras, half the length of the chord follows from the radius and the distance between this point and the centre.
        var toCenter = WorldCenter - ray.Origin;
        var distanceToClosest = Vector3.Dot(toCenter, ray.Direction);
        var closestToCenterSquared = toCenter.LengthSquared() - distanceToClosest * distanceToClosest;
        var radius = WorldRadius;
        var halfChordSquared = radius * radius - closestToCenterSquared;
        distance = 0f;
        if (halfChordSquared < 0f) return false;
        var halfChord = MathF.Sqrt(halfChordSquared);
        distance = MathF.Max(0f, distanceToClosest - halfChord);
        // The chord can also be entirely behind the start of the ray.
        return distanceToClosest + halfChord >= 0f;
    }

    /// <summary>
    /// Reports all current overlaps again in the next frame, first as ended and then as new. Use this when a listener has cleared its list
    /// of overlaps.
    /// </summary>
    public void ReportOverlapsAgain() => Epoch++;

    protected internal override void OnEnabled()
    {
        if (IsTrigger) Triggers.Add(this);
        else AddToAll();
    }

    /// <summary>Makes the sphere invisible to rays, or ends the overlaps of a trigger.</summary>
    protected internal override void OnDisabled()
    {
        if (!IsTrigger)
        {
            RemoveFromAll();
            return;
        }
        Triggers.Remove(this);
        // If this trigger is activated again before the next update, its overlaps would seem to have never ended, and would not be
        // reported.
        ReportOverlapsAgain();
    }
}
