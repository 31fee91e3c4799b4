using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The shields around a building.</summary>
[Exposed]
public sealed class BuildingDefenceShieldCtrl : Component
{
    /// <summary>One for all: each renderer keeps a copy.</summary>
    static readonly PropertyBlock values = new();

    public Renderer?[] m_ShieldRenders = [];

    public void SetShieldRendererColor(Color color)
    {
        values.SetColor(MapShader.TintColor, color);
        foreach (var shield in m_ShieldRenders)
            if (shield.IsAlive()) shield.SetBlock(values);
    }
}
