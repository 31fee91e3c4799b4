namespace Trelm.Battle;

/// <summary>The configuration of an officer's skill: the figures that show it.</summary>
[Exposed]
public sealed class OfficerSkillData
{
    public uint Id;
    public Dictionary<string, OfficerSkillMeshData> MeshData = [];
}
