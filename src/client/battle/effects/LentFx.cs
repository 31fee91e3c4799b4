using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// A reference to an effect from a pool. When the effect has ended, it returns to its pool by itself, and its object may be reused for
/// another effect. This reference then gives null instead of the object.
/// </summary>
public readonly struct LentFx(GameObject? spawned)
{
    /// <summary>The time at which the pool has last handed out the object. It changes when the object is reused.</summary>
    readonly float since = Since(spawned);

    /// <summary>The object of the effect, or null when the effect has ended.</summary>
    public GameObject? Object => spawned.IsAlive() && Since(spawned) == since ? spawned : null;

    static float Since(GameObject? spawned) => spawned?.Get<IPoolMarker>()?.lastUsedTime ?? 0f;
}
