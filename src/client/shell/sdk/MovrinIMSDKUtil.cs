namespace Trelm.Shell;

/// <summary>The chat service: its messages wait here until the main loop hands them to the scripts.</summary>
public static class MovrinIMSDKUtil
{
    /// <summary>Hands the oldest waiting message to the scripts.</summary>
    public static void HandOverOne() { }
}
