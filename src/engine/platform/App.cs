using System.ComponentModel;
using System.Diagnostics;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>The running program: where its files lie, and how the system is to treat it.</summary>
public static class App
{
    static string ProgramName => Assembly.GetEntryAssembly()?.GetName().Name ?? "trelm";

    /// <summary>The installed content; folders beside it carry its name as a prefix.</summary>
    public static string DataPath { get; set; } = Path.Combine(AppContext.BaseDirectory, "app");

    /// <summary>The folder of this user that outlives runs and new versions.</summary>
    public static string PersistentDataPath { get; set; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), ProgramName);

    public static RuntimePlatform Platform { get; set; } =
        OperatingSystem.IsWindows() ? RuntimePlatform.Windows
        : OperatingSystem.IsMacOS() ? RuntimePlatform.MacOs
        : OperatingSystem.IsAndroid() ? RuntimePlatform.Android
        : OperatingSystem.IsIOS() ? RuntimePlatform.IPhone
        : OperatingSystem.IsBrowser() ? RuntimePlatform.WebGl
        : RuntimePlatform.Linux;

    /// <summary>The package's name in stores.</summary>
    public static string Identifier { get; set; } = ProgramName;

    /// <summary>Runs as a game; tools and tests that only arrange objects may switch it off.</summary>
    public static bool IsPlaying { get; set; } = true;

    public static bool IsDebugBuild { get; set; } = Debugger.IsAttached;

    /// <summary>Frames a second; 0 or less runs as fast as it can.</summary>
    public static int TargetFrameRate { get; set; } = 30;

    /// <summary>Goes on while another window has the focus.</summary>
    public static bool RunInBackground { get; set; } = true;

    /// <summary><see cref="NeverSleep"/> keeps the screen awake; otherwise the system decides when an idle one may sleep.</summary>
    public static int SleepTimeout
    {
        get;
        set
        {
            field = value;
            if (Window.Main is { } window) window.KeepsAwake = value == NeverSleep;
        }
    } = SystemSleep;

    public const int NeverSleep = -1, SystemSleep = -2;

    /// <summary>The program ends after this frame.</summary>
    public static bool QuitRequested { get; private set; }

    public static SystemLanguage Language { get; set; } = SystemLanguages.Detect();

    /// <summary>Why the program had to end by itself, in a sentence for whoever started it; null when it did not.</summary>
    public static string? Failure { get; private set; }

    /// <summary>The run is over, but the process goes on with another one: whoever keeps services, caches or settings in statics begins anew.</summary>
    public static event Action? RunEnded;

    public static void Quit() => QuitRequested = true;

    /// <summary>Ends the program as <see cref="Quit"/> does, but not as if all were well.</summary>
    public static void Fail(string reason)
    {
        Failure ??= reason;
        Quit();
    }

    /// <summary>Lets the next run begin as the first one did, once the objects of this one are destroyed.</summary>
    public static void EndRun()
    {
        // what ends may wake what has ended before it: hence the second round
        for (var round = 0; round < 2; round++)
            foreach (var end in Delegate.EnumerateInvocationList(RunEnded))
            {
                try { end(); }
                catch (Exception exception) { Log.Exception(exception); }
            }
        (QuitRequested, Failure, SleepTimeout) = (false, null, SystemSleep);
    }

    /// <summary>Whose addresses the store of this device opens; null on a desktop, which has none.</summary>
    static string? StoreScheme => Platform switch { RuntimePlatform.Android => "market", RuntimePlatform.IPhone => "itms-apps", _ => null };

    /// <summary>Shows a page in the browser, or in the store of the device.</summary>
    /// <returns>False when the text is no such address, or nothing can show it.</returns>
    public static bool OpenUrl(string url)
    {
        try
        {
            // it may come from a server or another player, and any other scheme starts some program with what they wrote
            if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https") && address.Scheme != StoreScheme)
                throw new FormatException("it is no address of a page");
            using var _ = Process.Start(new ProcessStartInfo(address.AbsoluteUri) { UseShellExecute = true });
            return true;
        }
        catch (Exception exception) when (exception is FormatException or Win32Exception)
        {
            Log.Warning($"'{url}' cannot be opened: {exception.Message}");
            return false;
        }
    }
}
