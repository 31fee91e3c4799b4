namespace Trelm.Battle;

/// <summary>How a hit or a death is shown.</summary>
[Flags]
public enum EKillType
{
    eNormal = 0,

    /// <summary>An explosion, which may throw a soldier.</summary>
    eExplode = 1,

    /// <summary>The player's own are involved: vehicles that die shake the camera.</summary>
    eShock = 2,

    /// <summary>Styles of the number that rises.</summary>
    eDamageNumNormal = 4, eDamageNumFast = 8, eDamageNumBreak = 16, eDamageNumAoe = 32, eDamageNumSkill = 64, eDamageNumSkillRecover = 128,

    /// <summary>The troop's own number leaves this hit out.</summary>
    eNotShowTroopDamage = 256,
}
