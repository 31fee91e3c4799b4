namespace Trelm.Map;

/// <summary>The wish to show a node's decorations.</summary>
public sealed class ForegroundJobParam
{
    /// <summary>Forgets all wishes, with the world that they were for.</summary>
    public static void Destroy() { }
}
