namespace Trelm.Foundation;

/// <summary>The layers of the game's scenes and templates.</summary>
public static class GameLayers
{
    static readonly string[] names = ["Default", "UI", "3DUI", "Terrain", "Decal", "Map", "WorldMap", "GroundFx", "Vegetation", "UIMainBaseOri", "UIGuideHint", "MinimapIcon", "Portrait"];

    /// <summary>Gives the layers their names: once at start, before any content is read.</summary>
    public static void Define()
    {
        for (var i = 0; i < names.Length; i++) Layers.Define(i, names[i]);
    }
}
