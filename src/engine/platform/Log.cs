using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>
/// The log of the engine and the game. Entries are written to the console and passed to the listeners on the main thread.
/// </summary>
public static class Log
{
    static readonly Lock printLock = new();

    /// <summary>The entry that was written last.</summary>
    static string lastEntry = "";

    /// <summary>Number of times that the last entry was repeated without being written again.</summary>
    static int repeatCount;

    /// <summary>
    /// Raised on the main thread for each entry, with its text, stack trace and kind. Info entries have an empty stack trace unless <see
    /// cref="TracesInfo"/> is true.
    /// </summary>
    public static event Action<string, string, LogKind>? Entry;

    /// <summary>The writer that gets all entries, by default the console. Null to write none.</summary>
    public static TextWriter? Output { get; set; } = Console.Error;

    /// <summary>
    /// True to add a stack trace to info entries as well. Making the trace takes many times as long as writing the entry.
    /// </summary>
    public static bool TracesInfo { get; set; }

    public static void Info(string text) => Write(text, LogKind.Info);
    public static void Warning(string text) => Write(text, LogKind.Warning);
    public static void Error(string text) => Write(text, LogKind.Error);

    public static void Exception(Exception exception) =>
        Write($"{exception.GetType().Name}: {exception.Message}", LogKind.Exception, exception.ToString());

    /// <summary>Adds an entry to the log.</summary>
    /// <param name="text">The message.</param>
    /// <param name="kind">How serious the entry is.</param>
    /// <param name="trace">The stack trace, or null to use that of the caller.</param>
    public static void Write(string text, LogKind kind, string? trace = null)
    {
        // The trace begins after two calls: this method, and Info, Warning or Error, which called it. Only the trace of an error contains
        // file names, because they take longer to find.
        var needsTrace = Entry is not null && (kind != LogKind.Info || TracesInfo);
        trace ??= needsTrace ? new StackTrace(skipFrames: 2, fNeedFileInfo: kind is LogKind.Error or LogKind.Assert).ToString() : "";
        if (Output is { } output)
        {
            var entry = kind switch
            {
                LogKind.Info => text,
                LogKind.Exception => $"[{kind}] {text}\n{trace}",
                _ => $"[{kind}] {text}",
            };
            Print(output, entry);
        }
        if (MainThread.IsCurrent) Raise(text, trace, kind);
        else MainThread.Post(() => Raise(text, trace, kind));
    }

    /// <summary>
    /// Writes an entry to the console. If the same entry repeats, perhaps in every frame, it is written only once, followed by the number
    /// of repetitions.
    /// </summary>
    static void Print(TextWriter output, string entry)
    {
        lock (printLock)
        {
            if (entry == lastEntry)
            {
                repeatCount++;
                return;
            }
            if (repeatCount > 0) output.WriteLine($"({repeatCount} times more)");
            lastEntry = entry;
            repeatCount = 0;
            output.WriteLine(entry.AsSpan().TrimEnd());
        }
    }

    /// <summary>Passes an entry to all listeners.</summary>
    static void Raise(string text, string trace, LogKind kind)
    {
        if (Entry is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            // Write the error directly, because logging it would call the failing listener again.
            try { listener(text, trace, kind); }
            catch (Exception exception) { Output?.WriteLine($"[Exception] a log listener failed: {exception}"); }
        }
    }
}
