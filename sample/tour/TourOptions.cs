namespace Trelm.Sample.Tour;

/// <summary>What the command line asks of this program; the game understands the rest.</summary>
sealed record TourOptions
{
    public bool Tour { get; private init; }

    /// <summary>The folder of the installed content; the one beside the program when null.</summary>
    public string? Content { get; private init; }
    public string? Shots { get; private init; }
    public string? Scene { get; private init; }
    public string[] Game { get; private init; } = [];

    public static TourOptions Parse(ReadOnlySpan<string> words)
    {
        var options = new TourOptions();
        while (!words.IsEmpty)
        {
            options = words switch
            {
                ["--tour", ..] => options with { Tour = true },
                ["--content", var folder, ..] => options with { Content = folder },
                ["--shots", var folder, ..] => options with { Shots = folder },
                ["--scene", var name, ..] => options with { Scene = name },
                _ => options with { Game = [.. options.Game, words[0]] },
            };
            words = words[(words is ["--content" or "--shots" or "--scene", _, ..] ? 2 : 1)..];
        }
        return options;
    }
}
