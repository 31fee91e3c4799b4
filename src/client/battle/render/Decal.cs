namespace Trelm.Battle;

/// <summary>A flat picture on the ground, in one of several layers.</summary>
[Exposed]
public sealed class Decal : Component
{
    /// <summary>The order in which pictures lie on each other.</summary>
    public enum DecalLayer { Bot_Layer, Ground_0, Ground_1, Ground_2, Building_0, Building_1, Building_2, Top_Layer }

    /// <summary>After the ground, before what is clear.</summary>
    const int LowestQueue = 2450;

    [Serialised] DecalLayer m_drawLayer = DecalLayer.Ground_0;
    MeshRenderer? render;

    /// <summary>All that share the material move with it.</summary>
    public DecalLayer drawLayer
    {
        get => m_drawLayer;
        set
        {
            m_drawLayer = value;
            if (render != null && render.SharedMaterial is { } material && material != null) material.RenderQueue = LowestQueue + (int)value;
        }
    }

    /// <summary>The material's own place in the order of drawing holds until a layer is set.</summary>
    [Serialised] public bool customRenderQueue { get; set; }

    public MeshRenderer? GetDecalRender() => render;

    protected override void OnCreated()
    {
        render = Object.Get<MeshRenderer>();
        if (render is null) return;
        (render.CastsShadows, render.ReceivesShadows) = (false, true);
        if (!customRenderQueue) drawLayer = m_drawLayer;
    }
}
