namespace Trelm.Engine;

/// <summary>Common values for the drawing order. Everything in a lower queue is drawn before everything in a higher one.</summary>
public static class RenderQueue
{
    public const int Background = 1000;
    public const int Opaque = 2000;
    public const int Decals = 2450;

    /// <summary>The last queue for opaque objects. Objects in higher queues are blended, and drawn from far to near.</summary>
    public const int LastOpaque = 2500;
    public const int Transparent = 3000;
}
