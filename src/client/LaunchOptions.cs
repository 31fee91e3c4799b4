namespace Trelm;

/// <summary>The options given on the command line.</summary>
sealed record LaunchOptions
{
    /// <summary>Folder of the installed content, or null for the one beside the program.</summary>
    public string? Content { get; private init; }

    /// <summary>Address of the content server, or null for the one that the installed package names.</summary>
    public string? Server { get; private init; }

    /// <summary>True to run without a visible window and without sound.</summary>
    public bool OffScreen { get; private init; }

    /// <summary>True to start as on a phone, where the player accepts terms and logs in through the platform's library.</summary>
    public bool Device { get; private init; }

    /// <summary>True to skip the content update and play with the installed content only.</summary>
    public bool Offline { get; private init; }

    /// <summary>Reads the options from the arguments of the command line.</summary>
    /// <exception cref="ArgumentException">An argument is unknown or lacks its value.</exception>
    public static LaunchOptions Parse(ReadOnlySpan<string> arguments)
    {
        var options = new LaunchOptions();
        while (!arguments.IsEmpty)
        {
            options = arguments switch
            {
                ["--offscreen", ..] => options with { OffScreen = true },
                ["--device", ..] => options with { Device = true },
                ["--offline", ..] => options with { Offline = true },
                ["--content", var folder, ..] => options with { Content = folder },
                ["--server", var address, ..] => options with { Server = address },
                _ => throw new ArgumentException($"'{arguments[0]}' is not a known option, or its value is missing."),
            };
            var hasValue = arguments[0] is "--content" or "--server";
            arguments = arguments[(hasValue ? 2 : 1)..];
        }
        return options;
    }
}
