namespace Trelm.Battle;

/// <summary>The shields around a building.</summary>
[Exposed]
public sealed class BuildingDefenceShieldCtrl : Component
{
    public Renderer?[] m_ShieldRenders = [];

    public void SetShieldRendererColor(Color color) { }
}
