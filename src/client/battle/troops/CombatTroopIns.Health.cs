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

    /// <summary>The current hit points of the whole troop, as its bar shows them.</summary>
    public int TroopCurHp;

    /// <summary>The reloading time in seconds for the troop's bar, or -1 to use the time from the weapon's configuration.</summary>
    public float ClipReloadTime = -1f;

    public BarShowType m_barShowType = BarShowType.Army;

    /// <summary>The bar above the troop; null until the scripts call <see cref="InitHeadBar"/>.</summary>
    public TroopSign? m_troopHeadBarRoot;

    /// <summary>The damage numbers that rise above the troop; null until the scripts call <see cref="InitHeadBar"/>.</summary>
    public TroopNumbers? troopDamageNum;

    /// <summary>Creates the bar above the troop and the object that shows its damage numbers, or updates an existing bar.</summary>
    /// <param name="monsterLv">Level of the monster, for a troop that belongs to no player.</param>
    /// <param name="military">Name of the sprite for the icon of the troop, which shows its kind.</param>
    /// <param name="relation">0 for the player's own troop, 1 for an enemy, 2 for an ally, 3 for a neutral one.</param>
    /// <param name="star">Number of stars and, after a point, the steps towards the next star, for example "3.2".</param>
    /// <param name="updateDepth">True for a troop that moves, so that the depth of its bar follows its position.</param>
    public void InitHeadBar(
        string? name, int monsterLv, string? military, int relation, bool isDisplayName, int soldierLv, string star, Color nameColor,
        bool updateDepth)
    {
        m_troopHeadBarRoot ??= Cache.Get<TroopSign>();
        m_troopHeadBarRoot.Init(
            this, name ?? "", TroopCurHp, TroopMaxHp, nameColor, monsterLv, military ?? "", GetPower(), relation, isDisplayName, soldierLv,
            star, updateDepth);
        if (troopDamageNum is not null) return;
        troopDamageNum = Cache.Get<TroopNumbers>();
        troopDamageNum.Init(this);
    }

    public void SetHeadBarEnable(bool enable) => m_troopHeadBarRoot?.SetEnable(enable);
    public void SetName(string? name) => m_troopHeadBarRoot?.SetName(name ?? "");
    public void SetMilltary(string? military) => m_troopHeadBarRoot?.SetMilltary(military ?? "");
    public void SetTroopSoldierLv(int level) => m_troopHeadBarRoot?.SetTroopSoldierLv(level);
    public void SetRelation(int relation, Color nameColor) => m_troopHeadBarRoot?.SetRelation(relation, nameColor);

    public void ChangeHeadBarType(BarShowType type)
    {
        m_barShowType = type;
        m_troopHeadBarRoot?.ChangeHeadBarType(type);
    }

    public void UpdateHeadBarPower() => m_troopHeadBarRoot?.SetPower(GetPower());

    /// <summary>Returns the combat power of the troop: that of one figure, multiplied by the number of living figures.</summary>
    public int GetPower() => _bindedArmy is { } army ? army.SinglePower * AliveUnitNum : 0;

    /// <summary>Sets the hit points that the troop's bar shows.</summary>
    public void SetHp(int curHp)
    {
        TroopCurHp = curHp;
        m_troopHeadBarRoot?.SetHp(curHp, TroopMaxHp);
    }

    /// <summary>Changes the hit points that the troop's bar shows. A negative <paramref name="delta"/> is damage.</summary>
    public void ChangeLeaderHp(int delta) => SetHp(Math.Clamp(TroopCurHp + delta, 0, TroopMaxHp));

    /// <summary>Adds a change of one figure's hit points to those of the troop. A negative <paramref name="delta"/> is damage.</summary>
    public void AddTroopLeaderHP(int delta, bool showNum)
    {
        ChangeLeaderHp(delta);
        if (delta >= 0) return;
        if (showNum) troopDamageNum?.AddDamage(-delta);
        m_infantryBunker?.Hurt();
    }

    /// <summary>Like <see cref="AddTroopLeaderHP"/>, for the effect of an officer's skill. Healing is shown as a number, too.</summary>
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
    /// Adds the healing that the figures have not shown yet to the health bar of the troop, but only up to the full hit points of each
    /// figure. Returns the sum of all healing, for the number that is shown above the troop.
    /// </summary>
    public int AddSkillRecoverHp()
    {
        var allHealing = 0;
        var healingUpToMaxHp = 0;
        foreach (var unit in m_units ?? [])
        {
            allHealing += unit.CacheHealHp;
            healingUpToMaxHp += unit.HealingToShow;
        }
        // ChangeLeaderHp changes the health bar of the whole troop.
        ChangeLeaderHp(healingUpToMaxHp);
        return allHealing;
    }

    /// <summary>Adds the pending healing of each figure to the hit points that players see, and shows it as rising numbers.</summary>
    /// <param name="hpChange">Not used: each figure knows how much it was healed.</param>
    /// <param name="troopHpChange">The healing of the whole troop, which is shown as a number above the troop.</param>
    /// <param name="damageNumType">The style of the numbers, a <see cref="BattleConst.DamageNumType"/>.</param>
    /// <param name="isShow">False changes the hit points without showing numbers.</param>
    public void ShowHpChangeNum(int hpChange, int troopHpChange, int damageNumType, bool isShow)
    {
        // The numbers expect an EKillType. Nobody is killed here, so it contains only the style of the numbers.
        var killType = InstancedCombatUnit.GetKillType(isFry: false, isShock: false, damageNumType);
        // The number above the troop is seen from far away, the numbers above the figures from nearby.
        if (isShow) ShowTroopDamageNum(troopHpChange, killType);
        // A bunker hides its soldiers, so only the first one shows a number, which is the sum for all of them.
        var showsNumberOfEachUnit = isShow && !isInfantryBunker;
        var showsSingleNumber = isShow && isInfantryBunker;
        foreach (var unit in m_units ?? [])
        {
            if (showsNumberOfEachUnit) unit.ShowDamageNum(unit.CacheHealHp, killType);
            unit.AddCacheHealHp(killType);
        }
        if (showsSingleNumber && m_units is [var firstUnit, ..]) firstUnit.ShowDamageNum(troopHpChange, killType);
    }

    /// <summary>
    /// Sets the full strength of the troop: its number of figures, and the hit points of each. The shown hit points of the troop never
    /// exceed the new maximum.
    /// </summary>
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
            // This updates the figure's bar. With isActive: false, a hidden bar stays hidden, because the figure was not hit.
            unit.RefreshHP(isActive: false);
        }
    }
}
