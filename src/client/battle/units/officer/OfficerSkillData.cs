namespace Trelm.Battle;

/// <summary>A skill of an officer: the figures that act it out.</summary>
[Exposed]
public sealed class OfficerSkillData
{
    public uint Id;
    public Dictionary<string, OfficerSkillMeshData> MeshData = [];
}
