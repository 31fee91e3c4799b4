namespace Trelm.Battle;

/// <summary>The ribbon that a projectile draws behind it. The ribbon is hidden while it has too few points, and when it is full.</summary>
public sealed class BulletTrail : Component
{
    /// <summary>The largest number of points.</summary>
    const int LineSize = 150;

    /// <summary>The smallest number of points with which the ribbon is drawn.</summary>
    const int FewestPoints = 3;

    /// <summary>Below this length, the front part of the ribbon counts as empty.</summary>
    const float ShortestFront = 0.01f;

    /// <summary>Distance after which the next point is added.</summary>
    public float minDistance = 0.1f;
    public float width = 0.2f, alphaFactor = 1f;

    /// <summary>Colours along the ribbon, starting at its oldest point.</summary>
    public Gradient? colorOverTrail;

    /// <summary>Colours of the whole ribbon over its lifetime.</summary>
    public Gradient? colorOverTime;
    public Curve? widthFactorOverTime;

    /// <summary>Lifetime of the ribbon in seconds.</summary>
    public float lifeTime = 0.6f;

    /// <summary>Seconds of the lifetime that follow the arrival of the projectile.</summary>
    public float DelayRemoveTime = 0.6f;

    /// <summary>Number of rows in the texture.</summary>
    public int uvCount = 8;

    /// <summary>Index of the texture row that this ribbon uses.</summary>
    public int currentUVIndex;
    public float uvSpeed;

    /// <summary>
    /// True to show only the front part of the ribbon. The curves give the length of this part during the flight and after the arrival.
    /// </summary>
    public bool applyTrailDisOverTime;
    public Curve? trailDisLifeTime, trailDisDelayTime;

    /// <summary>The visible projectile. Effects that have to restart with each flight must be children of this object.</summary>
    public GameObject? BulletGameObject;

    /// <summary>Index of this ribbon in <see cref="BulletTrailManager"/>, or -1 when it is not registered.</summary>
    [NonSerialized] public int idxInList = -1;

    readonly Vector3[] posCache = new Vector3[LineSize];
    Vector3 lastPosition;
    float currentTime, trailLength;
    int currentCount;
    bool m_Active;

    public float uvOffsetMin => (float)currentUVIndex / uvCount;
    public float uvOffsetMax => (float)(currentUVIndex + 1) / uvCount;

    /// <summary>Starts the ribbon for a flight of the given number of seconds. Returns the seconds until the ribbon has faded.</summary>
    public float Begin(float flightTime)
    {
        SetActive(true);
        lifeTime = flightTime + DelayRemoveTime;
        ShowBullet(true);
        return lifeTime;
    }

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
        if (distance > minDistance && currentCount < LineSize - 1)
        {
            posCache[currentCount] = position;
            currentCount++;
            lastPosition = position;
            if (currentCount > 1) trailLength += distance;
        }
        if (currentCount is >= FewestPoints and < LineSize - 1) Draw(vertices);
    }

    protected override void OnDestroyed() => BulletTrailManager.Existing?.UnRegistTrail(this);

    void Draw(RibbonVertices vertices)
    {
        var age = lifeTime > 0f ? MathF.Min(currentTime / lifeTime, 1f) : 1f;
        var ageColor = colorOverTime?.Evaluate(age) ?? Color.White;
        var halfWidth = width * (1f + (widthFactorOverTime?.Evaluate(age) ?? 0f)) * Transform.LocalScale.X;
        var frontLength = applyTrailDisOverTime ? GetFrontLength() : 0f;
        var distance = 0f;
        for (var i = 0; i < currentCount; i++)
        {
            var segment = i == 0 ? posCache[1] - posCache[0] : posCache[i] - posCache[i - 1];
            if (i > 0) distance += segment.Length();
            var partOfTrail = (float)i / currentCount;
            var u = applyTrailDisOverTime ? GetPartOfFront(distance, frontLength) : partOfTrail;
            var color = ageColor * (colorOverTrail?.Evaluate(partOfTrail) ?? Color.White);
            color.A *= alphaFactor;
            var side = segment.Normalised() * halfWidth;
            vertices.Add(posCache[i], side, u + currentTime * uvSpeed, uvOffsetMin, uvOffsetMax, color, isJoined: i > 0);
        }
    }

    /// <summary>The position of a point in the visible front part: 0 at its beginning and behind it, 1 at the projectile.</summary>
    float GetPartOfFront(float distance, float frontLength)
    {
        if (frontLength <= ShortestFront) return 0f;
        var distanceInFront = Math.Clamp(distance - (trailLength - frontLength), 0f, frontLength);
        return distanceInFront / frontLength;
    }

    float GetFrontLength()
    {
        var flightTime = lifeTime - DelayRemoveTime;
        if (currentTime < flightTime) return trailDisLifeTime?.Evaluate(currentTime / flightTime) ?? trailLength;
        var partOfFading = DelayRemoveTime > 0f ? 1f - (lifeTime - currentTime) / DelayRemoveTime : 1f;
        return trailDisDelayTime?.Evaluate(partOfFading) ?? trailLength;
    }
}
