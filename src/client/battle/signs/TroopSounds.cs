namespace Trelm.Battle;

/// <summary>
/// Base class for the sounds of a troop. All moving units of a troop share one sound, and so do all firing units. This class plays nothing
/// itself; the UI registers a subclass that does.
/// </summary>
public class TroopSounds
{
    public virtual void Init(CombatTroopIns troop) { }
    public virtual void Destroy() { }
    public virtual void UpdatePos(Vector3 position) { }

    public virtual void AddMoving(string evt, uint unitId) { }
    public virtual void RemoveMoving(uint unitId) { }
    public virtual void AddAttack(string evt, uint unitId) { }
    public virtual void RemoveAttack(uint unitId) { }

    /// <summary>Returns how many units share the firing sound.</summary>
    public virtual int GetAttackNum() => 0;
}
