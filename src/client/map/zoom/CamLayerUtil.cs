namespace Trelm.Map;

/// <summary>The zoom level of the player's camera, from 1 (nearest to the ground, with the most detail) to 5.</summary>
public static class CamLayerUtil
{
    public const int Layer1 = 1, Layer2 = 2, Layer3 = 3, Layer4 = 4, Layer5 = 5;

    static CamLayerUtil() => App.RunEnded += static () => ReportedLayer = null;

    /// <summary>Returns the zoom level that the scripts have reported. The game sets this function, because it stores that level.</summary>
    public static Func<int>? ReportedLayer { get; set; }

    /// <summary>The current zoom level. The reported value is not limited, so it can lie below 1 or above 5.</summary>
    public static int CurLayer => ReportedLayer?.Invoke() ?? Layer1;
}
