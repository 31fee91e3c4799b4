namespace Trelm.Map;

/// <summary>How far the player's camera is from the ground, in levels from 1 (nearest, with most detail) to 5.</summary>
public static class CamLayerUtil
{
    public const int Layer1 = 1, Layer2 = 2, Layer3 = 3, Layer4 = 4, Layer5 = 5;

    static CamLayerUtil() => App.RunEnded += static () => ReportedLayer = null;

    /// <summary>The level that the scripts have reported, where the game keeps it.</summary>
    public static Func<int>? ReportedLayer { get; set; }

    /// <summary>Taken as it comes: a level below or above all others is possible.</summary>
    public static int CurLayer => ReportedLayer?.Invoke() ?? Layer1;
}
