namespace Trelm.Battle;

/// <summary>Hit points and the bar above the troop.</summary>
public partial class CombatTroopIns
{
    /// <summary>At full strength; of one figure; and what is shown.</summary>
    public int TroopMaxHp, unitMaxNum, unitSingleHp, TroopCurHp;

    /// <summary>-1 where the weapon says it.</summary>
    public float ClipReloadTime = -1f;

    public BarShowType m_barShowType = BarShowType.Army;

    /// <summary>Null before the scripts ask for a bar.</summary>
    public TroopSign? m_troopHeadBarRoot;
    public TroopNumbers? troopDamageNum;

    public void InitHeadBar(
        string name, int monsterLv, string military, int relation, bool isDisplayName, int soldierLv, string star, Color nameColor, bool updateDepth) { }

    public void SetHeadBarEnable(bool enable) => m_troopHeadBarRoot?.SetEnable(enable);
    public void SetName(string name) => m_troopHeadBarRoot?.SetName(name);
    public void SetMilltary(string military) => m_troopHeadBarRoot?.SetMilltary(military);
    public void SetTroopSoldierLv(int level) => m_troopHeadBarRoot?.SetTroopSoldierLv(level);
    public void SetRelation(int relation, Color nameColor) => m_troopHeadBarRoot?.SetRelation(relation, nameColor);
    public void ChangeHeadBarType(BarShowType type) { }
    public void UpdateHeadBarPower() { }
    public int GetPower() => 0;

    public void SetHp(int curHp) { }
    public void ChangeLeaderHp(int delta) { }

    /// <summary>One of its figures was hurt or healed.</summary>
    public void AddTroopLeaderHP(int delta, bool showNum) { }
    public void AddTroopLeaderHpBySkill(int delta, EKillType killType, bool showNum) { }

    /// <inheritdoc cref="TroopNumbers.ShowTroopSkillNum"/>
    public void ShowTroopDamageNum(int change, EKillType killType) { }

    /// <summary>Takes over the healing that the figures hold back, and tells how much.</summary>
    public int AddSkillRecoverHp() => 0;

    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>.</param>
    public void ShowHpChangeNum(int hpChange, int troopHpChange, int damageNumType, bool isShow) { }
    public void UpdateMaxHp(int unitCount, int singleHp) { }
}
