namespace Trelm.Battle;

/// <summary>The state of the cooldown of an officer's skill.</summary>
public enum SkillType
{
    None, SkillRun, SkillPause,

    /// <summary>The skill has just been used, so the whole cooldown is left.</summary>
    SkillClear,
}
