namespace Trelm.Battle;

/// <summary>Sounds that have a place in the battle.</summary>
public interface IUnitSounds
{
    /// <summary>Plays at a figure, by how many of its kind are in its troop; the number by which it is stopped.</summary>
    int Play3D(string evt, InstancedCombatUnit unit, bool isLoop);

    int Play3D(string evt, Vector3 position, int unitsCount = 1, bool isLoop = false, float minDist = 0f, float maxDist = 60f, float volume = 1f);

    /// <summary>Always -1, for the caller to keep as its number.</summary>
    int Stop(string evt, int id);

    void SetAudioPostion(string evt, int id, Vector3 position);
}
