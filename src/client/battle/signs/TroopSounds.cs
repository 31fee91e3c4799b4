namespace Trelm.Battle;

/// <summary>The one moving and the one firing sound of a troop, whatever its size. These are silent: the sound manager's folder puts its own in their place.</summary>
public class TroopSounds
{
    public virtual void Init(CombatTroopIns troop) { }
    public virtual void Destroy() { }
    public virtual void UpdatePos(Vector3 position) { }

    public virtual void AddMoving(string evt, uint unitId) { }
    public virtual void RemoveMoving(uint unitId) { }
    public virtual void AddAttack(string evt, uint unitId) { }
    public virtual void RemoveAttack(uint unitId) { }

    /// <summary>How many figures share the firing sound.</summary>
    public virtual int GetAttackNum() => 0;
}
