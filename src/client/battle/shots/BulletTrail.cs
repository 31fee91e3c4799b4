namespace Trelm.Battle;

/// <summary>
/// The trail behind a projectile, drawn as a ribbon through the last positions of the projectile. <see cref="BulletTrailManager"/> draws
/// all ribbons together.
/// </summary>
public sealed class BulletTrail : Component
{
    /// <summary>Length of the array of points. Its last entry is not used.</summary>
    const int LineSize = 150;

    /// <summary>
    /// The largest number of points. With this number, the ribbon disappears, because it can no longer follow the projectile.
    /// </summary>
    const int MaxPoints = LineSize - 1;

    /// <summary>The ribbon is drawn only when it has at least this number of points.</summary>
    const int FewestPoints = 3;

    /// <summary>When the textured part of the ribbon is shorter than this, its length counts as 0.</summary>
    const float ShortestTexture = 0.01f;

    /// <summary>The next point is added when the projectile has moved by this distance.</summary>
    public float minDistance = 0.1f;

    /// <summary>Half the width of the ribbon.</summary>
    public float width = 0.2f;

    /// <summary>Factor for the opacity of the ribbon.</summary>
    public float alphaFactor = 1f;

    /// <summary>The colours along the ribbon, from its oldest point to the projectile.</summary>
    public Gradient? colorOverTrail;

    /// <summary>The colour of the whole ribbon over its lifetime. It is multiplied by that of <see cref="colorOverTrail"/>.</summary>
    public Gradient? colorOverTime;

    /// <summary>
    /// Makes the ribbon wider over its lifetime, which goes from 0 to 1. With the value v of this curve, the width is multiplied by 1 + v.
    /// </summary>
    public Curve? widthFactorOverTime;

    /// <summary>Lifetime of the ribbon in seconds: the flight and the time in which the ribbon fades afterwards.</summary>
    public float lifeTime = 0.6f;

    /// <summary>Seconds for which the ribbon still exists after the projectile has arrived.</summary>
    public float DelayRemoveTime = 0.6f;

    /// <summary>Number of rows in the texture. Each row is the image of another kind of ribbon.</summary>
    public int uvCount = 8;

    /// <summary>Index of the texture row that this ribbon uses.</summary>
    public int currentUVIndex;

    /// <summary>How fast the texture moves along the ribbon, in texture widths per second.</summary>
    public float uvSpeed;

    /// <summary>
    /// True to stretch the texture over only a part of the ribbon, which begins at the projectile. The length of this part is set by
    /// <see cref="trailDisLifeTime"/> and <see cref="trailDisDelayTime"/>.
    /// </summary>
    public bool applyTrailDisOverTime;

    /// <summary>
    /// Length of the textured part of the ribbon during the flight, in world units. The time axis goes from 0 (launch) to 1 (arrival).
    /// </summary>
    public Curve? trailDisLifeTime;

    /// <summary>
    /// Length of the textured part of the ribbon while it fades, in world units. The time axis goes from 0 (arrival) to 1 (removal).
    /// </summary>
    public Curve? trailDisDelayTime;

    /// <summary>The visible projectile. Effects that have to restart with each flight must be children of this object.</summary>
    public GameObject? BulletGameObject;

    /// <summary>Index of this ribbon in <see cref="BulletTrailManager"/>, or -1 when it is not registered.</summary>
    [NonSerialized] public int idxInList = -1;

    /// <summary>The points of the ribbon, the oldest one first.</summary>
    readonly Vector3[] posCache = new Vector3[LineSize];

    /// <summary>The newest point, or the start of the flight when there is no point yet.</summary>
    Vector3 lastPosition;

    /// <summary>Seconds since the start.</summary>
    float currentTime;

    /// <summary>Length of the ribbon.</summary>
    float trailLength;

    /// <summary>Number of points.</summary>
    int currentCount;
    bool m_Active;

    /// <summary>Texture coordinate of the lower edge of this ribbon's row.</summary>
    public float uvOffsetMin => (float)currentUVIndex / uvCount;

    /// <summary>Texture coordinate of the upper edge of this ribbon's row.</summary>
    public float uvOffsetMax => (float)(currentUVIndex + 1) / uvCount;

    /// <summary>Starts the ribbon. Returns the number of seconds until it has faded.</summary>
    /// <param name="flightTime">Duration of the flight in seconds.</param>
    public float Begin(float flightTime)
    {
        SetActive(true);
        lifeTime = flightTime + DelayRemoveTime;
        ShowBullet(true);
        return lifeTime;
    }

    /// <summary>Starts an empty ribbon, or ends it.</summary>
    public void SetActive(bool active)
    {
        if (m_Active == active) return;
        m_Active = active;
        if (!active)
        {
            BulletTrailManager.Existing?.UnRegistTrail(this);
            return;
        }
        currentTime = 0f;
        trailLength = 0f;
        currentCount = 0;
        lastPosition = Transform.Position;
        BulletTrailManager.Instance?.RegistTrail(this);
    }

    public void ShowBullet(bool isShown)
    {
        if (BulletGameObject != null) BulletGameObject.SetActive(isShown);
    }

    /// <summary>
    /// Adds a point if the projectile has moved far enough, and adds the ribbon to the mesh of all ribbons. Called once per frame.
    /// </summary>
    public void CustomUpdate(RibbonVertices vertices)
    {
        currentTime += Clock.Delta;
        var position = Transform.Position;
        var distance = Vector3.Distance(position, lastPosition);
        if (distance > minDistance && currentCount < MaxPoints)
        {
            posCache[currentCount] = position;
            currentCount++;
            lastPosition = position;
            // The ribbon begins at its first point, so this one adds no length.
            if (currentCount > 1) trailLength += distance;
        }
        // A full ribbon gets no more points, so it would end somewhere behind the projectile. Do not draw it any more.
        if (currentCount is >= FewestPoints and < MaxPoints) Draw(vertices);
    }

    protected override void OnDestroyed() => BulletTrailManager.Existing?.UnRegistTrail(this);

    /// <summary>Adds the ribbon to the mesh of all ribbons, with the width and colours for its current age.</summary>
    void Draw(RibbonVertices vertices)
    {
        var age = lifeTime > 0f ? MathF.Min(currentTime / lifeTime, 1f) : 1f;
        var ageColor = colorOverTime?.Evaluate(age) ?? Color.White;
        // How much wider than usual the ribbon is: 0 is the usual width, 1 is twice as wide.
        var widening = widthFactorOverTime?.Evaluate(age) ?? 0f;
        var halfWidth = width * (1f + widening) * Transform.LocalScale.X;
        // The texture covers either the whole ribbon or only a part that begins at the projectile.
        var texturedLength = applyTrailDisOverTime ? GetTexturedLength() : 0f;
        var distance = 0f;
        for (var i = 0; i < currentCount; i++)
        {
            // The ribbon has the direction of the segment that leads to the point. The first point uses that of the next segment.
            var segment = i == 0 ? posCache[1] - posCache[0] : posCache[i] - posCache[i - 1];
            if (i > 0) distance += segment.Length();
            var partOfTrail = (float)i / currentCount;
            var u = applyTrailDisOverTime ? GetPartOfTexture(distance, texturedLength) : partOfTrail;
            var color = ageColor * (colorOverTrail?.Evaluate(partOfTrail) ?? Color.White);
            color.A *= alphaFactor;
            var direction = segment.Normalised() * halfWidth;
            vertices.Add(posCache[i], direction, u + currentTime * uvSpeed, uvOffsetMin, uvOffsetMax, color, isJoined: i > 0);
        }
    }

    /// <summary>
    /// Returns the texture coordinate of a point on a ribbon that is only partly textured. It grows from 0 at the start of the textured
    /// part to 1 at the projectile, and is 0 on the rest of the ribbon.
    /// </summary>
    /// <param name="distance">Distance of the point from the oldest point, along the ribbon.</param>
    float GetPartOfTexture(float distance, float texturedLength)
    {
        if (texturedLength <= ShortestTexture) return 0f;
        var textureStart = trailLength - texturedLength;
        return Math.Clamp(distance - textureStart, 0f, texturedLength) / texturedLength;
    }

    /// <summary>Returns the current length of the textured part of the ribbon.</summary>
    float GetTexturedLength()
    {
        var flightTime = lifeTime - DelayRemoveTime;
        if (currentTime < flightTime) return trailDisLifeTime?.Evaluate(currentTime / flightTime) ?? trailLength;
        var partOfFading = DelayRemoveTime > 0f ? 1f - (lifeTime - currentTime) / DelayRemoveTime : 1f;
        return trailDisDelayTime?.Evaluate(partOfFading) ?? trailLength;
    }
}
