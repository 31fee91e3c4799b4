namespace Trelm.Engine;

/// <summary>
/// A number that the game sets while a sound plays. Its curves turn the number into factors for the volume and the pitch.
/// </summary>
public sealed class SoundParameter
{
    [Serialised] public string Name { get; set; } = "";

    /// <summary>The value that applies until the game sets another one.</summary>
    [Serialised] public float Value { get; set; }

    /// <summary>Converts the value to a factor for the volume. Null when the parameter does not change the volume.</summary>
    [Serialised] public Curve? Volume { get; set; }

    /// <summary>Converts the value to a factor for the pitch and speed. Null when the parameter does not change them.</summary>
    [Serialised] public Curve? Pitch { get; set; }
}
