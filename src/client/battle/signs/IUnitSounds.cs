namespace Trelm.Battle;

/// <summary>Plays sounds at positions in the battle.</summary>
public interface IUnitSounds
{
    /// <summary>
    /// Plays a sound at the position of a figure. The sound can depend on how many figures of the same kind the troop has.
    /// </summary>
    /// <param name="evt">Name of the sound.</param>
    /// <returns>The id with which the sound can be stopped.</returns>
    int Play3D(string evt, InstancedCombatUnit unit, bool isLoop);

    /// <summary>Plays a sound at a position.</summary>
    /// <param name="evt">Name of the sound.</param>
    /// <param name="unitsCount">Number of figures that make the sound together.</param>
    /// <param name="minDist">Not used, like the next two values, because the sound itself defines them.</param>
    /// <returns>The id with which the sound can be stopped.</returns>
    int Play3D(
        string evt, Vector3 position, int unitsCount = 1, bool isLoop = false, float minDist = 0f, float maxDist = 60f, float volume = 1f);

    /// <summary>Stops a sound.</summary>
    /// <returns>Always -1, which the caller can store in place of the old id.</returns>
    int Stop(string evt, int id);

    /// <summary>Moves a sound that is playing.</summary>
    void SetAudioPostion(string evt, int id, Vector3 position);
}
