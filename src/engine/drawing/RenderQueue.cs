namespace Trelm.Engine;

/// <summary>Common places in the order of drawing; lower queues come first, strictly.</summary>
public static class RenderQueue
{
    public const int Background = 1000;
    public const int Opaque = 2000;
    public const int Decals = 2450;

    /// <summary>Up to here opaque things are drawn; behind it come the blended ones, far ones first.</summary>
    public const int LastOpaque = 2500;
    public const int Transparent = 3000;
}
