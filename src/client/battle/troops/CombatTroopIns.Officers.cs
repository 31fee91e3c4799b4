using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The officers who lead the troop. Calls for an unknown officer change nothing and return neutral values.</summary>
public partial class CombatTroopIns
{
    const int MainOfficerIndex = 1;

    /// <summary>
    /// Stands in for an officer that the scripts have not described. It has no figures, so its skill takes effect without being seen.
    /// </summary>
    static readonly CombatOfficerIns unknownOfficer = new();

    [NotExposed] public readonly Dictionary<string, CombatOfficerIns> m_officers = [];
    public string m_mainOfficerId = "", m_subOfficerId = "";

    CombatOfficerIns? MainOfficer => GetOfficer(m_mainOfficerId);

    /// <summary>Adds an officer to the troop, or replaces the one with the same id.</summary>
    /// <param name="index">1 for the main officer, any other number for the second one.</param>
    /// <param name="skillType">A <see cref="SkillType"/>.</param>
    /// <param name="leftTime">Milliseconds until the skill is ready again, out of <paramref name="allTime"/>.</param>
    public void UpdateOfficer(
        int index, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, uint guildId, string icon)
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
        // Release the former officer last: this may apply the rest of a running skill at once, which may end the whole troop.
        if (former is not null) Release(former);
    }

    /// <summary>Updates the time until an officer's skill is ready again.</summary>
    /// <inheritdoc cref="UpdateOfficer"/>
    public void UpdateOfficerCD(string officerId, int skillType, uint startTime, float leftTime, float allTime) =>
        GetOfficer(officerId)?.UpdateOfficerCD(skillType, startTime, leftTime, allTime);

    public void ClearOfficer()
    {
        // Iterate over a copy: releasing an officer may apply the rest of a running skill, and scripts that react to it may release this
        // troop.
        foreach (var officerId in m_officers.Keys.Copied())
            if (m_officers.Remove(officerId, out var officer)) Release(officer);
    }

    public CombatOfficerIns? GetOfficer(string officerId) => m_officers.GetValueOrDefault(officerId);

    public void PlayOfficerSkillDamage(string officerId, InstancedCombatUnit? target, int damage, List<uint>? deathIds)
    {
        var officer = GetOfficer(officerId) ?? unknownOfficer;
        officer.PlaySkill(target, damage, deathIds);
        m_troopHeadBarRoot?.PlayOfficerSkillAnim(officerId == m_mainOfficerId);
        target?.Troop?.m_troopHeadBarRoot?.PlayOfficerSkillTargetFx();
    }

    public void PlayOfficerSkillRecover(string officerId, BaseUnit? target, int healHp, int troopHealHp)
    {
        var officer = GetOfficer(officerId) ?? unknownOfficer;
        officer.PlaySkillRecover(target, healHp, troopHealHp);
        m_troopHeadBarRoot?.PlayOfficerSkillAnim(officerId == m_mainOfficerId);
    }

    public void AddOfficerSkillCDChange(float change) => MainOfficer?.AddOfficerSkillCDChange(change);

    public int GetTroopSkillType() => (int)(MainOfficer?.skillType ?? 0);
    public float GetSkillCDPercent() => MainOfficer?.GetSkillCDPercent() ?? 0f;
    public bool IsHaveOfficer() => MainOfficer is not null;
    public string GetOfficerIcon(string officerId) => GetOfficer(officerId)?.OfficerIcon ?? "";
    public string GetMainOfficerIcon() => GetOfficerIcon(m_mainOfficerId);
    public string GetSubOfficerIcon() => GetOfficerIcon(m_subOfficerId);
    public int GetOfficerSkillDamageNum(string officerId) => GetOfficer(officerId)?.GetSkillDamageNum() ?? 1;

    static void Release(CombatOfficerIns officer)
    {
        officer.OnDestroy();
        EntityAdminUtil.PushLater(officer);
    }
}
