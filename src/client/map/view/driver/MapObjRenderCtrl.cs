namespace Trelm.Map;

/// <summary>Tints an object on the map, and shows in colour whether the object is highlighted or under attack.</summary>
[Exposed]
public sealed class MapObjRenderCtrl : Component
{
    /// <summary>Values of the shader property <see cref="MapShader.StatusParam"/>, which gives the object another colour.</summary>
    const int Normal = 0, Highlighted = 1, Attacked = 2;

    public Renderer?[]? m_HighlightRenders;

    Color m_tintColor = Color.Grey;
    int m_statusParam;

    /// <summary>Material values shared by all objects. Each renderer keeps its own copy, so the block can be reused at once.</summary>
    public static PropertyBlock cachedHighlightMatProperty { get; } = new();

    public void SetTintColor(Color color)
    {
        m_tintColor = color;
        Apply();
    }

    public void SetHighlight(bool on) => SetStatus(on ? Highlighted : Normal);
    public void SetAttacked(bool on) => SetStatus(on ? Attacked : Normal);

    void SetStatus(int status)
    {
        if (m_HighlightRenders is null) return;
        m_statusParam = status;
        Apply();
    }

    /// <summary>Passes the tint to all renderers of the object, and whether the object is highlighted or under attack.</summary>
    void Apply()
    {
        if (m_HighlightRenders is null) return;
        cachedHighlightMatProperty.SetColor(MapShader.TintColor, m_tintColor);
        cachedHighlightMatProperty.SetFloat(MapShader.StatusParam, m_statusParam);
        foreach (var renderer in m_HighlightRenders)
            if (renderer.IsAlive()) renderer.SetBlock(cachedHighlightMatProperty);
    }
}
