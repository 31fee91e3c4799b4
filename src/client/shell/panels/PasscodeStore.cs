using System.ComponentModel;
using System.Diagnostics;

namespace Trelm.Shell;

/// <summary>
/// Saves the passcode of the desktop login in the system's key store. Without a key store, it is kept until the program ends.
/// </summary>
static class PasscodeStore
{
    const string Tool = "secret-tool";
    const int Patience = 2000;

    static readonly string[] entry = ["application", "trelm", "kind", "passcode"];
    static string? passcode;

    public static string Read() => passcode ??= Ask(["lookup", .. entry], "") ?? "";

    public static void Write(string value)
    {
        if (value == Read()) return;
        passcode = value;
        if (value.Length > 0) Ask(["store", "--label=Trelm", .. entry], value);
        else Ask(["clear", .. entry], "");
    }

    /// <summary>
    /// Runs the command-line tool of the key store and returns its output, or null when it failed. The secret is passed through standard
    /// input, because other programs can see the arguments.
    /// </summary>
    static string? Ask(string[] arguments, string secret)
    {
        try
        {
            using var tool = Process.Start(new ProcessStartInfo(Tool, arguments) { RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true })!;
            tool.StandardInput.Write(secret);
            tool.StandardInput.Close();
            var answer = tool.StandardOutput.ReadToEndAsync();
            if (tool.WaitForExit(Patience)) return tool.ExitCode == 0 ? answer.Result : null;
            tool.Kill();
            return null;
        }
        catch (Exception exception) when (exception is Win32Exception or IOException) { return null; }
    }
}
