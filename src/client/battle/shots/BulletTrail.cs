namespace Trelm.Battle;

/// <summary>The ribbon behind a projectile.</summary>
public sealed class BulletTrail : Component
{
    /// <summary>A point is added after this distance.</summary>
    public float minDistance = 0.1f;
    public float width = 0.2f, alphaFactor = 1f;

    /// <summary>From its oldest point on; and over its life.</summary>
    public Gradient? colorOverTrail, colorOverTime;
    public Curve? widthFactorOverTime;

    /// <summary>Seconds, and how many of them come after the arrival.</summary>
    public float lifeTime = 0.6f, DelayRemoveTime = 0.6f;

    /// <summary>Rows of its texture, and which of them it shows.</summary>
    public int uvCount = 8, currentUVIndex;
    public float uvSpeed;

    /// <summary>Only its head shows, by these lengths in flight and after the arrival.</summary>
    public bool applyTrailDisOverTime;
    public Curve? trailDisLifeTime, trailDisDelayTime;

    /// <summary>The projectile that is seen; all on it that has to start over belongs below.</summary>
    public GameObject? BulletGameObject;

    public void SetActive(bool active) { }
}
