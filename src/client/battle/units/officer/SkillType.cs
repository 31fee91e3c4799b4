namespace Trelm.Battle;

/// <summary>How the skill of an officer recovers.</summary>
public enum SkillType
{
    None, SkillRun, SkillPause,

    /// <summary>Just used: all the time is ahead.</summary>
    SkillClear,
}
