namespace Trelm.Battle;

/// <summary>The officers who lead the troop. Who is asked for and isn't there has neutral answers.</summary>
public partial class CombatTroopIns
{
    [NotExposed] public readonly Dictionary<string, CombatOfficerIns> m_officers = [];
    public string m_mainOfficerId = "", m_subOfficerId = "";

    /// <param name="index">Main or sub officer.</param>
    /// <param name="skillType">A <see cref="SkillType"/>.</param>
    /// <param name="leftTime">Milliseconds, of <paramref name="allTime"/>.</param>
    public void UpdateOfficer(
        int index, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, uint guildId, string icon) { }

    /// <inheritdoc cref="UpdateOfficer"/>
    public void UpdateOfficerCD(string officerId, int skillType, uint startTime, float leftTime, float allTime) { }
    public void ClearOfficer() { }
    public CombatOfficerIns? GetOfficer(string officerId) => m_officers.GetValueOrDefault(officerId);

    public void PlayOfficerSkillDamage(string officerId, InstancedCombatUnit? target, int damage, List<uint>? deathIds) { }
    public void PlayOfficerSkillRecover(string officerId, BaseUnit? target, int healHp, int troopHealHp) { }
    public void AddOfficerSkillCDChange(float change) { }

    public int GetTroopSkillType() => 0;
    public float GetSkillCDPercent() => 0f;
    public bool IsHaveOfficer() => false;
    public string GetOfficerIcon(string officerId) => "";
    public string GetMainOfficerIcon() => GetOfficerIcon(m_mainOfficerId);
    public string GetSubOfficerIcon() => GetOfficerIcon(m_subOfficerId);
    public int GetOfficerSkillDamageNum(string officerId) => 1;
}
