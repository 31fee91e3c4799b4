namespace Trelm.Battle;

/// <summary>The bar above a troop, as the troop needs it. This one shows nothing: the overlays put theirs in its place.</summary>
public class TroopSign
{
    public virtual void Init(
        CombatTroopIns troop, string name, int curHp, int maxHp, Color nameColor, int monsterLv, string military, int power, int relation,
        bool isDisplayName, int soldierLv, string star, bool updateDepth) { }

    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <summary>The troop has moved.</summary>
    public virtual void UpdatePos() { }

    public virtual void SetEnable(bool enable) { }
    public virtual void SetName(string name) { }
    public virtual void SetHp(int curHp, int maxHp) { }
    public virtual void SetPower(int power) { }

    /// <param name="relation">0 the player's own, 1 enemy, 2 ally, 3 neutral.</param>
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
