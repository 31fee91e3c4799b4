namespace Trelm.Battle;

/// <summary>Flags that decide how a hit or a death is shown.</summary>
[Flags]
public enum EKillType
{
    eNormal = 0,

    /// <summary>The hit explodes, which can throw soldiers through the air.</summary>
    eExplode = 1,

    /// <summary>A unit of the player is involved. The camera then shakes when a vehicle dies.</summary>
    eShock = 2,

    /// <summary>Styles of the number that rises from the target.</summary>
    eDamageNumNormal = 4, eDamageNumFast = 8, eDamageNumBreak = 16, eDamageNumAoe = 32, eDamageNumSkill = 64, eDamageNumSkillRecover = 128,

    /// <summary>Leaves this hit out of the number that the troop shows.</summary>
    eNotShowTroopDamage = 256,
}
