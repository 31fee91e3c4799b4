using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The officers who lead the troop. Calls for an unknown officer change nothing and return neutral values.</summary>
public partial class CombatTroopIns
{
    const int MainOfficerIndex = 1;

    /// <summary>
    /// Used for the skill of an officer whom the scripts have not added with <see cref="UpdateOfficer"/>. This officer has no figures that
    /// could show the skill, so the result is applied at once.
    /// </summary>
    static readonly CombatOfficerIns unknownOfficer = new();

    /// <summary>The officers by their ids.</summary>
    [NotExposed] public readonly Dictionary<string, CombatOfficerIns> m_officers = [];
    public string? m_mainOfficerId = "", m_subOfficerId = "";

    CombatOfficerIns? MainOfficer => GetOfficer(m_mainOfficerId);

    /// <summary>Adds an officer to the troop, or replaces the one with the same id.</summary>
    /// <param name="index">1 for the main officer, any other number for the second one.</param>
    /// <param name="skillType">The state of the skill, a <see cref="SkillType"/>.</param>
    /// <param name="startTime">Not used.</param>
    /// <param name="leftTime">Remaining cooldown of the skill in milliseconds.</param>
    /// <param name="allTime">Whole cooldown of the skill in milliseconds.</param>
    public void UpdateOfficer(
        int index, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, uint guildId, string? icon)
    {
        var former = GetOfficer(officerId);
        var officer = Cache.Get<CombatOfficerIns>();
        officer.InitOfficer(this, officerId, skillId, skillType, startTime, leftTime, allTime, guildId, icon);
        m_officers[officerId] = officer;
        if (index == MainOfficerIndex)
        {
            m_mainOfficerId = officerId;
            m_troopHeadBarRoot?.UpdateMainOfficerIcon();
        }
        else
        {
            m_subOfficerId = officerId;
            m_troopHeadBarRoot?.UpdateSubOfficerIcon();
        }
        // Release the previous officer last: this can apply the remaining damage of a running skill at once, which can kill and release the
        // whole troop.
        if (former is not null) Release(former);
    }

    /// <summary>Updates the cooldown of an officer's skill.</summary>
    /// <inheritdoc cref="UpdateOfficer"/>
    public void UpdateOfficerCD(string? officerId, int skillType, uint startTime, float leftTime, float allTime) =>
        GetOfficer(officerId)?.UpdateOfficerCD(skillType, startTime, leftTime, allTime);

    /// <summary>Removes all officers.</summary>
    public void ClearOfficer()
    {
        // Iterate over a copy of the ids. Releasing an officer can apply the remaining damage of a running skill, and scripts that react to
        // it may release this troop, which removes officers, too.
        foreach (var officerId in m_officers.Keys.Copied())
            if (m_officers.Remove(officerId, out var officer)) Release(officer);
    }

    public CombatOfficerIns? GetOfficer(string? officerId) => officerId is null ? null : m_officers.GetValueOrDefault(officerId);

    /// <summary>Shows how an officer of this troop attacks a target with a skill.</summary>
    /// <param name="deathIds">Ids of the figures that the skill kills.</param>
    public void PlayOfficerSkillDamage(string? officerId, InstancedCombatUnit? target, int damage, List<uint>? deathIds)
    {
        var officer = GetOfficer(officerId) ?? unknownOfficer;
        officer.PlaySkill(target, damage, deathIds);
        m_troopHeadBarRoot?.PlayOfficerSkillAnim(officerId == m_mainOfficerId);
        target?.Troop?.m_troopHeadBarRoot?.PlayOfficerSkillTargetFx();
    }

    /// <summary>Shows how an officer of this troop heals a target with a skill.</summary>
    /// <param name="healHp">Has no effect, because each figure of the target already knows how much it was healed.</param>
    /// <param name="troopHealHp">Has no effect, because the sum is computed from the healing of the figures.</param>
    public void PlayOfficerSkillRecover(string? officerId, BaseUnit? target, int healHp, int troopHealHp)
    {
        var officer = GetOfficer(officerId) ?? unknownOfficer;
        officer.PlaySkillRecover(target, healHp, troopHealHp);
        m_troopHeadBarRoot?.PlayOfficerSkillAnim(officerId == m_mainOfficerId);
    }

    /// <summary>Makes the skill cooldown of the main officer longer or shorter by the given number of milliseconds.</summary>
    public void AddOfficerSkillCDChange(float change) => MainOfficer?.AddOfficerSkillCDChange(change);

    /// <summary>Returns the state of the main officer's skill, a <see cref="SkillType"/>.</summary>
    public int GetTroopSkillType() => (int)(MainOfficer?.skillType ?? 0);

    /// <summary>Returns how much of the main officer's skill cooldown is over, from 0 to 1.</summary>
    public float GetSkillCDPercent() => MainOfficer?.GetSkillCDPercent() ?? 0f;
    public bool IsHaveOfficer() => MainOfficer is not null;
    public string GetOfficerIcon(string? officerId) => GetOfficer(officerId)?.OfficerIcon ?? "";
    public string GetMainOfficerIcon() => GetOfficerIcon(m_mainOfficerId);
    public string GetSubOfficerIcon() => GetOfficerIcon(m_subOfficerId);

    /// <summary>Returns the style of the damage numbers that an officer's skill shows, a <see cref="BattleConst.DamageNumType"/>.</summary>
    public int GetOfficerSkillDamageNum(string? officerId) =>
        GetOfficer(officerId)?.GetSkillDamageNum() ?? (int)BattleConst.DamageNumType.eNormal;

    static void Release(CombatOfficerIns officer)
    {
        officer.OnDestroy();
        EntityAdminUtil.PushLater(officer);
    }
}
