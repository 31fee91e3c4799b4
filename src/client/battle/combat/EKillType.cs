namespace Trelm.Battle;

/// <summary>Flags that define how a hit, or the death that it causes, is shown.</summary>
[Flags]
public enum EKillType
{
    eNormal = 0,

    /// <summary>The hit explodes, which can throw soldiers through the air.</summary>
    eExplode = 1,

    /// <summary>A unit of the player is involved. The camera then shakes when a vehicle dies.</summary>
    eShock = 2,

    /// <summary>The styles of the damage number that rises from the target. Without any of these flags, no number is shown.</summary>
    eDamageNumNormal = 4, eDamageNumFast = 8, eDamageNumBreak = 16, eDamageNumAoe = 32, eDamageNumSkill = 64, eDamageNumSkillRecover = 128,

    /// <summary>The damage number above the target's troop does not include this hit.</summary>
    eNotShowTroopDamage = 256,
}
