namespace Trelm.Engine;

/// <summary>
/// A number that the game sets while a sound plays. Its curves turn the number into factors for the volume and the pitch.
/// </summary>
public sealed class SoundParameter
{
    [Serialised] public string Name { get; set; } = "";

    /// <summary>The value that applies until the game sets another one.</summary>
    [Serialised] public float Value { get; set; }

    [Serialised] public Curve? Volume { get; set; }
    [Serialised] public Curve? Pitch { get; set; }
}
