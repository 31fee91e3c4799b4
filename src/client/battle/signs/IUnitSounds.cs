namespace Trelm.Battle;

/// <summary>Plays sounds at positions in the battle.</summary>
public interface IUnitSounds
{
    /// <summary>
    /// Plays a sound at the position of a unit. It can sound different depending on how many units of the same kind the troop has.
    /// </summary>
    /// <returns>The id with which the sound can be stopped.</returns>
    int Play3D(string evt, InstancedCombatUnit unit, bool isLoop);

    int Play3D(
        string evt, Vector3 position, int unitsCount = 1, bool isLoop = false, float minDist = 0f, float maxDist = 60f, float volume = 1f);

    /// <summary>Stops a sound.</summary>
    /// <returns>Always -1, which the caller can store in place of the old id.</returns>
    int Stop(string evt, int id);

    void SetAudioPostion(string evt, int id, Vector3 position);
}
