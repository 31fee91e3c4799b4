using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>An officer of a troop, with the figures that show the officer's skill.</summary>
[Exposed]
public sealed class CombatOfficerIns
{
    const float MillisecondsPerSecond = 1000f;

    /// <summary>The cooldown bar fills in steps of this size, as a fraction of the whole bar.</summary>
    const float BarStep = 0.2f;

    /// <summary>From this value on, the cooldown bar is shown as full.</summary>
    const float AlmostFull = 0.95f;

    /// <summary>The ids of the troop's army: its owner, the army itself, and the map node on which it stands.</summary>
    public uint ownerId, uniqueId, areaId;

    /// <summary>The figures that show the skill.</summary>
    public readonly List<InstancedOfficer> m_Units = [];

    /// <summary>Seconds of the cooldown that were left when the server last reported it.</summary>
    float _leftTime;

    /// <summary>Seconds of the whole cooldown.</summary>
    float _allCDTime;

    /// <summary>The game time at which the server last reported the cooldown.</summary>
    float _updateCDTime;

    public CombatTroopIns? Troop { get; private set; }
    public SkillType skillType { get; private set; }
    public string OfficerIcon { get; private set; } = "";

    /// <summary>Initialises the officer of a troop, and creates the figures that show the officer's skill.</summary>
    /// <inheritdoc cref="CombatTroopIns.UpdateOfficer"/>
    public void InitOfficer(
        CombatTroopIns troop, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, uint guildId,
        string? icon)
    {
        Troop = troop;
        OfficerIcon = icon ?? "";
        // A troop that belongs to no army has its own ids.
        var army = troop.BindedArmy;
        ownerId = army?.ownerId ?? troop.ownerId;
        uniqueId = army?.uniqueId ?? troop.uniqueId;
        areaId = army?.AreaId ?? troop._areaId;
        UpdateOfficerCD(skillType, startTime, leftTime, allTime);
        if (DataCacheUtil.TryGetOfficerSkillData(skillId) is not { } skill) return;
        foreach (var figure in skill.MeshData.Values)
        {
            var unit = EntityAdminUtil.Cache.Get<InstancedOfficer>();
            unit.InitOfficer(this, figure, guildId);
            m_Units.Add(unit);
        }
    }

    /// <summary>Stores the state of the skill's cooldown that the server has reported. All times are in milliseconds.</summary>
    /// <inheritdoc cref="CombatTroopIns.UpdateOfficer"/>
    public void UpdateOfficerCD(int skillType, uint startTime, float leftTime, float allTime)
    {
        this.skillType = (SkillType)skillType;
        // SkillClear means that the skill has just been used, so the whole cooldown is left.
        _leftTime = (this.skillType == SkillType.SkillClear ? allTime : leftTime) / MillisecondsPerSecond;
        _allCDTime = allTime / MillisecondsPerSecond;
        _updateCDTime = Clock.GameTime;
    }

    /// <summary>Makes the cooldown of the skill longer or shorter.</summary>
    /// <param name="change">The change in milliseconds.</param>
    public void AddOfficerSkillCDChange(float change)
    {
        _leftTime += change / MillisecondsPerSecond;
        _allCDTime += change / MillisecondsPerSecond;
    }

    /// <summary>Returns how much of the cooldown is over, from 0 to 1, rounded down to a step of the cooldown bar.</summary>
    public float GetSkillCDPercent()
    {
        if (_allCDTime <= 0f) return 0f;
        // The cooldown runs only in the state SkillRun. In all other states, the time that was reported is still left.
        var leftTime = _leftTime;
        if (skillType == SkillType.SkillRun)
        {
            var timeSinceReport = Clock.GameTime - _updateCDTime;
            leftTime = MathF.Max(0f, _leftTime - timeSinceReport);
        }
        var progress = 1f - leftTime / _allCDTime;
        if (progress > AlmostFull) return 1f;
        return progress - progress % BarStep;
    }

    /// <summary>Shows a skill that damages a troop. Each figure applies its share of the damage.</summary>
    /// <param name="target">A figure of the troop that is hit.</param>
    /// <param name="deathIds">Ids of the figures that the skill kills. The last figure of the skill applies these deaths.</param>
    public void PlaySkill(InstancedCombatUnit? target, int damage, List<uint>? deathIds)
    {
        if (target is null) return;
        if (m_Units.Count == 0) ShowAtOnce(target, deathIds);
        // Iterate over a copy: the last figure applies the deaths, and scripts that react to a death can release this officer, which
        // empties m_Units.
        foreach (var unit in m_Units.Copied())
        {
            var isLast = unit == m_Units[^1];
            unit.PlaySkill(target, damage, isLast ? deathIds : null);
        }
    }

    /// <summary>Shows a skill that heals a troop or building.</summary>
    /// <param name="healHp">Has no effect, because each figure of the target already knows how much it was healed.</param>
    /// <param name="troopHealHp">Has no effect, because the sum is computed from the healing of the figures.</param>
    public void PlaySkillRecover(BaseUnit? target, int healHp, int troopHealHp)
    {
        if (target is null) return;
        if (m_Units.Count == 0) target.RecoverHp(healHp, troopHealHp, (int)BattleConst.DamageNumType.eSkillRecover);
        foreach (var unit in m_Units.Copied()) unit.PlaySkillRecover(target, healHp, troopHealHp);
    }

    /// <summary>Updates the figures that show the skill. The result is always true.</summary>
    public bool Update(float dt, bool isDraw)
    {
        // Iterate over a copy: the update of a figure can apply damage, and scripts that react to a death may release this officer.
        foreach (var unit in m_Units.Copied())
            if (m_Units.Contains(unit)) unit.Update(dt, isDraw);
        return true;
    }

    /// <summary>Returns the <see cref="BattleConst.DamageNumType"/> of the skill, or 0 if no figures show it.</summary>
    public int GetSkillDamageNum() => m_Units is [var first, ..] ? first.GetWeaponData().EDamageNumType : 0;

    /// <summary>Releases the figures. A figure that is still visible stays until it has faded out.</summary>
    public void OnDestroy()
    {
        foreach (var unit in m_Units) unit.OnDestroy();
        m_Units.Clear();
        Troop = null;
    }

    /// <summary>
    /// Applies and shows the result of a skill at once. This is for skills that are missing in the configuration, so that there are no
    /// figures to show them.
    /// </summary>
    static void ShowAtOnce(InstancedCombatUnit target, List<uint>? deathIds)
    {
        // The damage is already subtracted from the current hit points, so apply only the deaths, and then show the current hit points.
        MapUnitUtil.GetUnit(target.ownerId, target.uniqueId)?.SetBattleMsgImmediate(targetUnitId: 0, newHp: 0, aoeDamage: 0, deathIds);
        if (target.Troop?.m_units is not { } victims) target.ShowCurrentHp();
        else foreach (var victim in victims) victim.ShowCurrentHp();
    }
}
