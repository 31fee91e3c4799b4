using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// A reference to an effect from a pool. The effect returns to its pool by itself, and its object can then be used for something else. This
/// reference notices that and no longer returns the object.
/// </summary>
public readonly struct LentFx(GameObject? spawned)
{
    readonly float since = Since(spawned);

    /// <summary>The object of the effect, or null when the effect has ended.</summary>
    public GameObject? Object => spawned.IsAlive() && Since(spawned) == since ? spawned : null;

    static float Since(GameObject? spawned) => spawned?.Get<IPoolMarker>()?.lastUsedTime ?? 0f;
}
