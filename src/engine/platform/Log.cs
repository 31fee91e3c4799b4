using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>
/// The log of the engine and the game. Entries are written to the console and passed to the listeners on the main thread.
/// </summary>
public static class Log
{
    static readonly Lock printLock = new();
    static string lastEntry = "";
    static int repeatCount;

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
        // The trace leaves out its first two calls: this method, and Info, Warning or Error, which called it. Only errors have file names.
        var needsTrace = Entry is not null && (kind != LogKind.Info || TracesInfo);
        trace ??= needsTrace ? new StackTrace(2, kind is LogKind.Error or LogKind.Assert).ToString() : "";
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
    /// Writes an entry. An entry that repeats, perhaps in every frame, is written only once, and its repetitions are counted.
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
