namespace Trelm.Engine.Tests;

/// <summary>Listens to what the mixer makes: the loopback device stands in for the card.</summary>
static class Ear
{
    /// <summary>The loudness of the next frame at the left and the right.</summary>
    public static (float Left, float Right) Hear(float seconds = 0.1f)
    {
        GameLoop.Step(seconds);
        float left = 0f, right = 0f;
        var mixed = Sound.Device.Mixed;
        for (var i = 0; i < mixed.Length; i += 2)
        {
            left = MathF.Max(left, MathF.Abs(mixed[i]));
            right = MathF.Max(right, MathF.Abs(mixed[i + 1]));
        }
        return (left, right);
    }
}
