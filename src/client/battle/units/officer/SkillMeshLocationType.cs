namespace Trelm.Battle;

/// <summary>Where the figure of a skill appears.</summary>
public enum SkillMeshLocationType { None, ESelf, ETarget }
