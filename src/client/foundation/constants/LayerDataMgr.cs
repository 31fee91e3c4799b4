namespace Trelm.Foundation;

/// <summary>The game's layers as bit masks. Call <see cref="Init"/> after <see cref="GameLayers.Define"/> to fill them.</summary>
public static class LayerDataMgr
{
    public static int layerUI, layer3DUI, layerTerrain, layerDecal, layerDefault, layerMap,
        layerUIMainBaseOri, layerUIGuideHint, layerMinimapIcon, layerMaskVegetation;

    /// <summary>Index of the vegetation layer. Unlike the other fields it is not a bit mask.</summary>
    public static int layerVegetation;

    public static void Init()
    {
        layerUI = Mask("UI");
        layer3DUI = Mask("3DUI");
        layerTerrain = Mask("Terrain");
        layerDecal = Mask("Decal");
        layerDefault = Mask("Default");
        layerMap = Mask("Map");
        layerUIMainBaseOri = Mask("UIMainBaseOri");
        layerUIGuideHint = Mask("UIGuideHint");
        layerMinimapIcon = Mask("MinimapIcon");
        layerMaskVegetation = Mask("Vegetation");
        layerVegetation = Layers.IndexOf("Vegetation");
    }

    /// <summary>Returns the bit mask of a layer. For an unknown layer this is the highest bit, which no named layer should use.</summary>
    static int Mask(string layer) => 1 << Layers.IndexOf(layer);
}
