namespace Trelm.Battle;

/// <summary>An officer of a troop, with the figures that act out the skill.</summary>
[Exposed]
public sealed class CombatOfficerIns
{
    public uint ownerId, uniqueId, areaId;

    /// <summary>One for each figure of the skill.</summary>
    public readonly List<InstancedOfficer> m_Units = [];

    public CombatTroopIns? Troop { get; private set; }
    public SkillType skillType { get; private set; }
    public string OfficerIcon { get; private set; } = "";

    /// <inheritdoc cref="CombatTroopIns.UpdateOfficer"/>
    public void InitOfficer(
        CombatTroopIns troop, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, uint guildId, string icon) { }

    /// <inheritdoc cref="CombatTroopIns.UpdateOfficer"/>
    public void UpdateOfficerCD(int skillType, uint startTime, float leftTime, float allTime) { }

    /// <param name="change">Milliseconds.</param>
    public void AddOfficerSkillCDChange(float change) { }

    /// <summary>How far the skill has recovered, from 0 to 1.</summary>
    public float GetSkillCDPercent() => 0f;

    public void PlaySkill(InstancedCombatUnit? target, int damage, List<uint>? deathIds) { }
    public void PlaySkillRecover(BaseUnit? target, int healHp, int troopHealHp) { }
    public bool Update(float dt, bool isDraw) => true;

    /// <summary>A <see cref="BattleConst.DamageNumType"/>; 0 without figures.</summary>
    public int GetSkillDamageNum() => 0;

    /// <summary>Releases the figures.</summary>
    public void OnDestroy() { }
}
