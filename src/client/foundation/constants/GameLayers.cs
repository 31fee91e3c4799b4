namespace Trelm.Foundation;

/// <summary>Names of the layers that the game's scenes and templates use.</summary>
public static class GameLayers
{
    static readonly string[] names =
    [
        "Default", "UI", "3DUI", "Terrain", "Decal", "Map", "WorldMap", "GroundFx", "Vegetation", "UIMainBaseOri", "UIGuideHint",
        "MinimapIcon", "Portrait",
    ];

    /// <summary>Gives the engine's layers their names. Call this once at start, before any content is loaded.</summary>
    public static void Define()
    {
        for (var i = 0; i < names.Length; i++) Layers.Define(i, names[i]);
    }
}
