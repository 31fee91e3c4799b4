namespace Trelm.Battle;

/// <summary>Hit points of the troop, and the bar above it.</summary>
public partial class CombatTroopIns
{
    /// <summary>Hit points of the whole troop at full strength.</summary>
    public int TroopMaxHp;

    /// <summary>Number of figures at full strength.</summary>
    public int unitMaxNum;

    /// <summary>Hit points of one figure at full strength.</summary>
    public int unitSingleHp;

    /// <summary>Hit points of the whole troop that players see now.</summary>
    public int TroopCurHp;

    /// <summary>Seconds of reloading that the troop's bar shows, or -1 to take them from the record of the weapon.</summary>
    public float ClipReloadTime = -1f;

    public BarShowType m_barShowType = BarShowType.Army;

    /// <summary>The bar above the troop; null until the scripts call <see cref="InitHeadBar"/>.</summary>
    public TroopSign? m_troopHeadBarRoot;
    public TroopNumbers? troopDamageNum;

    /// <summary>Creates the bar above the troop, and the numbers that show its damage.</summary>
    public void InitHeadBar(
        string name, int monsterLv, string military, int relation, bool isDisplayName, int soldierLv, string star, Color nameColor,
        bool updateDepth)
    {
        m_troopHeadBarRoot ??= Cache.Get<TroopSign>();
        m_troopHeadBarRoot.Init(
            this, name, TroopCurHp, TroopMaxHp, nameColor, monsterLv, military, GetPower(), relation, isDisplayName, soldierLv, star,
            updateDepth);
        if (troopDamageNum is not null) return;
        troopDamageNum = Cache.Get<TroopNumbers>();
        troopDamageNum.Init(this);
    }

    public void SetHeadBarEnable(bool enable) => m_troopHeadBarRoot?.SetEnable(enable);
    public void SetName(string name) => m_troopHeadBarRoot?.SetName(name);
    public void SetMilltary(string military) => m_troopHeadBarRoot?.SetMilltary(military);
    public void SetTroopSoldierLv(int level) => m_troopHeadBarRoot?.SetTroopSoldierLv(level);
    public void SetRelation(int relation, Color nameColor) => m_troopHeadBarRoot?.SetRelation(relation, nameColor);

    public void ChangeHeadBarType(BarShowType type)
    {
        m_barShowType = type;
        m_troopHeadBarRoot?.ChangeHeadBarType(type);
    }

    public void UpdateHeadBarPower() => m_troopHeadBarRoot?.SetPower(GetPower());
    public int GetPower() => _bindedArmy is { } army ? army.SinglePower * AliveUnitNum : 0;

    public void SetHp(int curHp)
    {
        TroopCurHp = curHp;
        m_troopHeadBarRoot?.SetHp(curHp, TroopMaxHp);
    }

    public void ChangeLeaderHp(int delta) => SetHp(Math.Clamp(TroopCurHp + delta, 0, TroopMaxHp));

    /// <summary>Adds the change of one figure's hit points to those of the troop.</summary>
    public void AddTroopLeaderHP(int delta, bool showNum)
    {
        ChangeLeaderHp(delta);
        if (delta >= 0) return;
        if (showNum) troopDamageNum?.AddDamage(-delta);
        m_infantryBunker?.Hurt();
    }

    public void AddTroopLeaderHpBySkill(int delta, EKillType killType, bool showNum)
    {
        ChangeLeaderHp(delta);
        if (showNum) ShowTroopDamageNum(delta, killType);
        if (delta < 0) m_infantryBunker?.Hurt();
    }

    /// <inheritdoc cref="TroopNumbers.ShowTroopSkillNum"/>
    public void ShowTroopDamageNum(int change, EKillType killType)
    {
        if (change != 0) troopDamageNum?.ShowTroopSkillNum(change, killType);
    }

    /// <summary>
    /// Shows the healing that its figures have received but not shown yet in the troop's bar, as far as it fits. Returns its full amount.
    /// </summary>
    public int AddSkillRecoverHp()
    {
        var receivedHealing = 0;
        var shownHealing = 0;
        foreach (var unit in m_units ?? [])
        {
            receivedHealing += unit.CacheHealHp;
            shownHealing += unit.HealingToShow;
        }
        ChangeLeaderHp(shownHealing);
        return receivedHealing;
    }

    /// <summary>Shows healing as numbers, and adds it to the visible hit points of the figures.</summary>
    /// <param name="hpChange">Not used: each figure knows how much it was healed.</param>
    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>.</param>
    public void ShowHpChangeNum(int hpChange, int troopHpChange, int damageNumType, bool isShow)
    {
        var killType = InstancedCombatUnit.GetKillType(isFry: false, isShock: false, damageNumType);
        if (isShow) ShowTroopDamageNum(troopHpChange, killType);
        // A bunker hides its soldiers, so the first one shows the number for all of them.
        var showsNumberOfEachUnit = isShow && !isInfantryBunker;
        var showsSingleNumber = isShow && isInfantryBunker;
        foreach (var unit in m_units ?? [])
        {
            if (showsNumberOfEachUnit) unit.ShowDamageNum(unit.CacheHealHp, killType);
            unit.AddCacheHealHp(killType);
        }
        if (showsSingleNumber && m_units is [var firstUnit, ..]) firstUnit.ShowDamageNum(troopHpChange, killType);
    }

    public void UpdateMaxHp(int unitCount, int singleHp)
    {
        if (unitMaxNum == unitCount && unitSingleHp == singleHp) return;
        unitMaxNum = unitCount;
        unitSingleHp = singleHp;
        TroopMaxHp = unitCount * singleHp;
        TroopCurHp = Math.Min(TroopCurHp, TroopMaxHp);
        foreach (var unit in m_units ?? [])
        {
            unit.SetMaxHp(singleHp);
            unit.RefreshHP(isActive: false);
        }
    }
}
