namespace Trelm.Map;

/// <summary>What the player has uncovered. So far whether all is.</summary>
public static class FogOfWarUtil
{
    public static bool IsFullyVisible { get; private set; }

    /// <summary>Lifts the whole fog, or brings it back.</summary>
    public static void SetFogFullyVisible(bool fullyVisible) => IsFullyVisible = fullyVisible;
}
