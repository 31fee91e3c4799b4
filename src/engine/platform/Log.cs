using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>
/// The log of the engine and the game. Entries are written to the console and passed to the listeners on the main thread.
/// </summary>
public static class Log
{
    static readonly Lock printing = new();
    static string printed = "";
    static int repeats;

    /// <summary>
    /// Raised for each entry with its text, stack trace and kind. The trace of an info entry is empty unless <see cref="TracesInfo"/> is
    /// on.
    /// </summary>
    public static event Action<string, string, LogKind>? Entry;

    /// <summary>Where entries are written, by default the console. Tests may set it to null.</summary>
    public static TextWriter? Output { get; set; } = Console.Error;

    /// <summary>True to add a stack trace to info entries too. This takes many times as long as the entry itself.</summary>
    public static bool TracesInfo { get; set; }

    public static void Info(string text) => Write(text, LogKind.Info);
    public static void Warning(string text) => Write(text, LogKind.Warning);
    public static void Error(string text) => Write(text, LogKind.Error);

    public static void Exception(Exception exception) =>
        Write($"{exception.GetType().Name}: {exception.Message}", LogKind.Exception, exception.ToString());

    public static void Write(string text, LogKind kind, string? trace = null)
    {
        trace ??= Entry is null || kind == LogKind.Info && !TracesInfo ? "" : new StackTrace(2, kind is LogKind.Error or LogKind.Assert).ToString();
        if (Output is { } output) Print(output, kind switch { LogKind.Info => text, LogKind.Exception => $"[{kind}] {text}\n{trace}", _ => $"[{kind}] {text}" });
        if (MainThread.IsCurrent) Raise(text, trace, kind);
        else MainThread.Post(() => Raise(text, trace, kind));
    }

    /// <summary>
    /// Writes an entry. An entry that repeats, perhaps in every frame, is written only once, and its repetitions are counted.
    /// </summary>
    static void Print(TextWriter output, string entry)
    {
        lock (printing)
        {
            if (entry == printed)
            {
                repeats++;
                return;
            }
            if (repeats > 0) output.WriteLine($"({repeats} times more)");
            (printed, repeats) = (entry, 0);
            output.WriteLine(entry.AsSpan().TrimEnd());
        }
    }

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
