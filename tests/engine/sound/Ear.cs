namespace Trelm.Engine.Tests;

/// <summary>Measures the mixed sound. Tests use the loopback device instead of a sound card, which writes the sound to memory.</summary>
static class Ear
{
    /// <summary>Runs a frame, and returns the highest amplitude of its sound on the left and on the right.</summary>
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
