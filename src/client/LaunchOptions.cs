namespace Trelm;

/// <summary>What the command line asks for.</summary>
sealed record LaunchOptions
{
    /// <summary>The folder of the installed content; the one beside the program when null.</summary>
    public string? Content { get; private init; }

    /// <summary>The address of the content server; the one that the package names when null.</summary>
    public string? Server { get; private init; }
    public bool OffScreen { get; private init; }

    /// <summary>Start as on a phone, with terms to accept and the platform's login.</summary>
    public bool Device { get; private init; }
    /// <summary>Ask for no content update: the installed content is all there is.</summary>
    public bool Offline { get; private init; }

    /// <exception cref="ArgumentException">Says which word is not understood.</exception>
    public static LaunchOptions Parse(ReadOnlySpan<string> words)
    {
        var options = new LaunchOptions();
        for (; !words.IsEmpty; words = words[1..])
        {
            options = words switch
            {
                ["--offscreen", ..] => options with { OffScreen = true },
                ["--device", ..] => options with { Device = true },
                ["--offline", ..] => options with { Offline = true },
                ["--content", var folder, ..] => options with { Content = folder },
                ["--server", var address, ..] => options with { Server = address },
                _ => throw new ArgumentException($"'{words[0]}' is no option, or lacks its value."),
            };
            if (words[0] is "--content" or "--server") words = words[1..];
        }
        return options;
    }
}
