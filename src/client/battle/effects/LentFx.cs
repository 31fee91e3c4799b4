using Trelm.Content;

namespace Trelm.Battle;

/// <summary>An effect that somebody follows for a while. Its pool takes it back by itself, and may lend the object to others.</summary>
public readonly struct LentFx(GameObject? spawned)
{
    readonly float since = Since(spawned);

    /// <summary>Null once the effect is over.</summary>
    public GameObject? Object => spawned.IsAlive() && Since(spawned) == since ? spawned : null;

    static float Since(GameObject? spawned) => spawned?.Get<IPoolMarker>()?.lastUsedTime ?? 0f;
}
