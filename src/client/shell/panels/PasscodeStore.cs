using System.ComponentModel;
using System.Diagnostics;

namespace Trelm.Shell;

/// <summary>Keeps the passcode of the desktop login in the system's key store; where there is none, only as long as the program runs.</summary>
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

    /// <summary>The secret goes through the pipe, never among the arguments, which other programs can see.</summary>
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
