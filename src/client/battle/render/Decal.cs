namespace Trelm.Battle;

/// <summary>A flat picture on the ground. Decals in a higher layer cover those in a lower one.</summary>
[Exposed]
public sealed class Decal : Component
{
    /// <summary>The layers of decals, from the lowest to the topmost.</summary>
    public enum DecalLayer { Bot_Layer, Ground_0, Ground_1, Ground_2, Building_0, Building_1, Building_2, Top_Layer }

    /// <summary>Render queue of the lowest layer. Decals are drawn after the ground and before transparent objects.</summary>
    const int LowestQueue = 2450;

    [Serialised] DecalLayer m_drawLayer = DecalLayer.Ground_0;
    MeshRenderer? render;

    /// <summary>The layer of this decal. Setting it changes the shared material, and so moves all decals with the same material.</summary>
    public DecalLayer drawLayer
    {
        get => m_drawLayer;
        set
        {
            m_drawLayer = value;
            if (render == null) return;
            var material = render.SharedMaterial;
            if (material != null) material.RenderQueue = LowestQueue + (int)value;
        }
    }

    /// <summary>True when the decal keeps the render queue of its material until <see cref="drawLayer"/> is set.</summary>
    [Serialised] public bool customRenderQueue { get; set; }

    public MeshRenderer? GetDecalRender() => render;

    /// <summary>Prepares the renderer: decals receive shadows but cast none.</summary>
    protected override void OnCreated()
    {
        render = Object.Get<MeshRenderer>();
        if (render is null) return;
        render.CastsShadows = false;
        render.ReceivesShadows = true;
        if (!customRenderQueue) drawLayer = m_drawLayer;
    }
}
