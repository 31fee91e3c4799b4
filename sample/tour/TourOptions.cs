namespace Trelm.Sample.Tour;

/// <summary>The command-line options of this program. All other options are passed on to the game.</summary>
sealed record TourOptions
{
    /// <summary>
    /// True to run the steps of the scenes and check them. Otherwise, the program only opens the chosen scene. If no scene is chosen, it
    /// opens the game.
    /// </summary>
    public bool Tour { get; private init; }

    /// <summary>Folder of the installed content, or null for the folder beside the program.</summary>
    public string? Content { get; private init; }

    /// <summary>Folder for the screenshots of the tour, or null to save none.</summary>
    public string? Shots { get; private init; }

    /// <summary>Name of the chosen scene, or null for none.</summary>
    public string? Scene { get; private init; }

    /// <summary>All other words of the command line. They are passed on to the game.</summary>
    public string[] Game { get; private init; } = [];

    /// <summary>Reads the command line.</summary>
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
            // Options with a value consist of two words.
            words = words[(words is ["--content" or "--shots" or "--scene", _, ..] ? 2 : 1)..];
        }
        return options;
    }
}
