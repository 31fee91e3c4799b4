namespace Trelm.Engine;

/// <summary>What a number of the game does to a sound: curves from its value to factors.</summary>
public sealed class SoundParameter
{
    [Serialised] public string Name { get; set; } = "";

    /// <summary>Until the game sets one.</summary>
    [Serialised] public float Value { get; set; }

    [Serialised] public Curve? Volume { get; set; }
    [Serialised] public Curve? Pitch { get; set; }
}
