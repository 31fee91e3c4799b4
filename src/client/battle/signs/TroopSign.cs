namespace Trelm.Battle;

/// <summary>Base class for the bar above a troop. It shows nothing itself. The UI registers a subclass that shows the bar.</summary>
public class TroopSign
{
    /// <summary>Prepares the bar for a troop.</summary>
    /// <param name="monsterLv">Level of the monster, for a troop that belongs to no player.</param>
    /// <param name="military">Name of the sprite for the icon of the troop, which shows its kind.</param>
    /// <param name="relation">0 for the player's own troop, 1 for an enemy, 2 for an ally, 3 for a neutral one.</param>
    public virtual void Init(
        CombatTroopIns troop, string name, int curHp, int maxHp, Color nameColor, int monsterLv, string military, int power, int relation,
        bool isDisplayName, int soldierLv, string star, bool updateDepth) { }

    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <summary>Moves the bar to the troop. Called when the troop has moved.</summary>
    public virtual void UpdatePos() { }

    public virtual void SetEnable(bool enable) { }
    public virtual void SetName(string name) { }
    public virtual void SetHp(int curHp, int maxHp) { }
    public virtual void SetPower(int power) { }

    /// <param name="relation">0 for the player's own troop, 1 for an enemy, 2 for an ally, 3 for a neutral one.</param>
    public virtual void SetRelation(int relation, Color nameColor) { }

    public virtual void SetMilltary(string military) { }
    public virtual void SetTroopSoldierLv(int level) { }
    public virtual void UpdateMainOfficerIcon() { }
    public virtual void UpdateSubOfficerIcon() { }
    public virtual void ChangeHeadBarType(BarShowType type) { }
    public virtual void PlayOfficerSkillAnim(bool isMainOfficer) { }
    public virtual void PlayOfficerSkillTargetFx() { }
    public virtual void PlayOfficerSkillHintFx() { }
    public virtual void PlayHeadBarDestroyFX() { }
}
