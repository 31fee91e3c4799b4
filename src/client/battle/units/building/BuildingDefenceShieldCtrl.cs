using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Sets the colour of the shields around a building.</summary>
[Exposed]
public sealed class BuildingDefenceShieldCtrl : Component
{
    /// <summary>Passes the colour to the renderers. All instances can share this object, because each renderer copies the values.</summary>
    static readonly PropertyBlock values = new();

    public Renderer?[] m_ShieldRenders = [];

    public void SetShieldRendererColor(Color color)
    {
        values.SetColor(MapShader.TintColor, color);
        foreach (var shield in m_ShieldRenders)
            if (shield.IsAlive()) shield.SetBlock(values);
    }
}
