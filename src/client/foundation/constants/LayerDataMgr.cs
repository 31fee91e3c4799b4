namespace Trelm.Foundation;

/// <summary>
/// The layers of the game as bit masks, with one bit for each layer. <see cref="Init"/> fills them and has to be called after
/// <see cref="GameLayers.Define"/>.
/// </summary>
public static class LayerDataMgr
{
    public static int layerUI, layer3DUI, layerTerrain, layerDecal, layerDefault, layerMap,
        layerUIMainBaseOri, layerUIGuideHint, layerMinimapIcon, layerMaskVegetation;

    /// <summary>Index of the vegetation layer. Unlike the other fields it is not a bit mask.</summary>
    public static int layerVegetation;

    /// <summary>Calculates the bit masks and the index of the vegetation layer. The layers must already have their names.</summary>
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
        // This field is an index and not a bit mask, because it is compared with the layers of objects.
        layerVegetation = Layers.IndexOf("Vegetation");
    }

    /// <summary>
    /// Returns the bit mask of a layer. The index of an unknown layer is -1, which gives the highest bit, so no layer should use that bit.
    /// </summary>
    static int Mask(string layer) => 1 << Layers.IndexOf(layer);
}
