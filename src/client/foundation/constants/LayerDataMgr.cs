namespace Trelm.Foundation;

/// <summary>The layers that the game asks for, as masks; filled once the layers have their names.</summary>
public static class LayerDataMgr
{
    public static int layerUI, layer3DUI, layerTerrain, layerDecal, layerDefault, layerMap,
        layerUIMainBaseOri, layerUIGuideHint, layerMinimapIcon, layerMaskVegetation;

    /// <summary>The index itself, not a mask.</summary>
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

    /// <summary>An unknown layer gives the topmost bit, which no named layer should use.</summary>
    static int Mask(string layer) => 1 << Layers.IndexOf(layer);
}
