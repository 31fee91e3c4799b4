using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>The engine log: every entry goes to the console and, on the main thread, to the listeners.</summary>
public static class Log
{
    static readonly Lock printing = new();
    static string printed = "";
    static int repeats;

    /// <summary>Text, stack trace and kind of each entry; plain ones have a trace only while <see cref="TracesInfo"/> is on.</summary>
    public static event Action<string, string, LogKind>? Entry;

    /// <summary>Where entries are written besides the listeners; tests may set it to null.</summary>
    public static TextWriter? Output { get; set; } = Console.Error;

    /// <summary>Notes for plain entries too where they come from, which costs many times what the entry does.</summary>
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

    /// <summary>What comes again and again, in every frame perhaps, stands there once with its number.</summary>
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
            // a listener that fails must not log into itself
            try { listener(text, trace, kind); }
            catch (Exception exception) { Output?.WriteLine($"[Exception] a log listener failed: {exception}"); }
        }
    }
}
