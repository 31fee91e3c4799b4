namespace Trelm.Battle;

/// <summary>Where the figure of a skill appears: at the officer's own troop or at the target.</summary>
public enum SkillMeshLocationType { None, ESelf, ETarget }
