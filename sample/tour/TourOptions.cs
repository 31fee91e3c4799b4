namespace Trelm.Sample.Tour;

/// <summary>The command-line options of this program. All other options are passed on to the game.</summary>
sealed record TourOptions
{
    public bool Tour { get; private init; }

    /// <summary>Folder of the installed content, or null for the folder beside the program.</summary>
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
