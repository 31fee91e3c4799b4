namespace Trelm.Battle;

/// <summary>The state of the cooldown of an officer's skill.</summary>
public enum SkillType
{
    None,

    /// <summary>The cooldown is running.</summary>
    SkillRun,

    /// <summary>The cooldown is paused.</summary>
    SkillPause,

    /// <summary>The skill has just been used, so the whole cooldown is left.</summary>
    SkillClear,
}
