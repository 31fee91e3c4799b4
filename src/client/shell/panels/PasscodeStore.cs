using System.ComponentModel;
using System.Diagnostics;

namespace Trelm.Shell;

/// <summary>
/// Saves the passcode of the desktop login in the system's key store. Without a key store, it is kept until the program ends.
/// </summary>
static class PasscodeStore
{
    const string Tool = "secret-tool";
    const int TimeOutMilliseconds = 2000;

    /// <summary>Names and values by which the key store finds the passcode.</summary>
    static readonly string[] attributes = ["application", "trelm", "kind", "passcode"];

    /// <summary>The passcode as it was last read or written, or null before the first use.</summary>
    static string? passcode;

    /// <summary>Returns the saved passcode, or an empty text when there is none.</summary>
    public static string Read() => passcode ??= RunTool(["lookup", .. attributes], "") ?? "";

    /// <summary>Saves a passcode. An empty text deletes the saved one.</summary>
    public static void Write(string value)
    {
        if (value == Read()) return;
        passcode = value;
        if (value.Length > 0) RunTool(["store", "--label=Trelm", .. attributes], value);
        else RunTool(["clear", .. attributes], "");
    }

    /// <summary>
    /// Runs the command-line tool of the key store and returns its output, or null when it failed. The secret is passed through standard
    /// input, because other programs can see the arguments.
    /// </summary>
    static string? RunTool(string[] arguments, string secret)
    {
        var startInfo = new ProcessStartInfo(Tool, arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        try
        {
            using var tool = Process.Start(startInfo)!;
            tool.StandardInput.Write(secret);
            tool.StandardInput.Close();
            var output = tool.StandardOutput.ReadToEndAsync();
            if (tool.WaitForExit(TimeOutMilliseconds)) return tool.ExitCode == 0 ? output.Result : null;
            tool.Kill();
            return null;
        }
        catch (Exception exception) when (exception is Win32Exception or IOException) { return null; }
    }
}
