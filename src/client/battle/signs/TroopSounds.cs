namespace Trelm.Battle;

/// <summary>
/// Base class for the sounds of a troop. All moving figures of a troop share one sound, and so do all firing ones. This class plays nothing
/// itself. The UI registers a subclass that plays the sounds.
/// </summary>
public class TroopSounds
{
    public virtual void Init(CombatTroopIns troop) { }
    public virtual void Destroy() { }
    public virtual void UpdatePos(Vector3 position) { }

    /// <summary>Counts a figure that starts to move.</summary>
    /// <param name="evt">Name of the sound.</param>
    public virtual void AddMoving(string evt, uint unitId) { }
    public virtual void RemoveMoving(uint unitId) { }

    /// <summary>Counts a figure that starts to fire.</summary>
    /// <param name="evt">Name of the sound.</param>
    public virtual void AddAttack(string evt, uint unitId) { }
    public virtual void RemoveAttack(uint unitId) { }

    /// <summary>Returns how many figures share the firing sound.</summary>
    public virtual int GetAttackNum() => 0;
}
