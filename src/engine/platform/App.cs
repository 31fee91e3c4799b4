using System.ComponentModel;
using System.Diagnostics;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>The running program: its folders, its settings for the operating system, and how it ends.</summary>
public static class App
{
    static string ProgramName => Assembly.GetEntryAssembly()?.GetName().Name ?? "trelm";

    /// <summary>Path of the installed content. Other content folders lie beside it, and their names begin with this one.</summary>
    public static string DataPath { get; set; } = Path.Combine(AppContext.BaseDirectory, "app");

    /// <summary>The user's own folder for settings and downloads. It survives restarts and new versions of the program.</summary>
    public static string PersistentDataPath { get; set; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        ProgramName);

    public static RuntimePlatform Platform { get; set; } =
        OperatingSystem.IsWindows() ? RuntimePlatform.Windows
        : OperatingSystem.IsMacOS() ? RuntimePlatform.MacOs
        : OperatingSystem.IsAndroid() ? RuntimePlatform.Android
        : OperatingSystem.IsIOS() ? RuntimePlatform.IPhone
        : OperatingSystem.IsBrowser() ? RuntimePlatform.WebGl
        : RuntimePlatform.Linux;

    /// <summary>The name of the program's package in app stores.</summary>
    public static string Identifier { get; set; } = ProgramName;

    /// <summary>True while the game runs. Tools and tests that only arrange objects may set it to false.</summary>
    public static bool IsPlaying { get; set; } = true;

    public static bool IsDebugBuild { get; set; } = Debugger.IsAttached;

    /// <summary>Frames per second that the game aims at. 0 or less means as many as possible.</summary>
    public static int TargetFrameRate { get; set; } = 30;

    /// <summary>True when the game goes on while another window has the focus.</summary>
    public static bool RunInBackground { get; set; } = true;

    /// <summary>
    /// Controls whether the screen may sleep. <see cref="NeverSleep"/> keeps it on; with any other value the system decides.
    /// </summary>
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

    /// <summary>True when the program ends after this frame.</summary>
    public static bool QuitRequested { get; private set; }

    public static SystemLanguage Language { get; set; } = SystemLanguages.Detect();

    /// <summary>The reason why the program had to end by itself, as a sentence for the user, or null.</summary>
    public static string? Failure { get; private set; }

    /// <summary>
    /// Raised when this run of the game is over but the process goes on with another one. Everything that keeps services, caches or
    /// settings in static fields resets them here.
    /// </summary>
    public static event Action? RunEnded;

    public static void Quit() => QuitRequested = true;

    /// <summary>Ends the program like <see cref="Quit"/>, but reports a failure.</summary>
    public static void Fail(string reason)
    {
        Failure ??= reason;
        Quit();
    }

    /// <summary>
    /// Resets everything static, so that the next run begins like the first one. The objects of this run have to be destroyed before.
    /// </summary>
    public static void EndRun()
    {
        // Call all handlers twice: a handler may use a class that has been reset before it, which then has to be reset again.
        for (var round = 0; round < 2; round++)
            foreach (var end in Delegate.EnumerateInvocationList(RunEnded))
            {
                try { end(); }
                catch (Exception exception) { Log.Exception(exception); }
            }
        QuitRequested = false;
        Failure = null;
        SleepTimeout = SystemSleep;
    }

    /// <summary>The scheme of addresses that open the app store of this device, or null on a desktop, which has none.</summary>
    static string? StoreScheme => Platform switch
    {
        RuntimePlatform.Android => "market",
        RuntimePlatform.IPhone => "itms-apps",
        _ => null,
    };

    static bool IsPageScheme(string scheme) => scheme is "http" or "https" || scheme == StoreScheme;

    /// <summary>Opens a page in the browser or in the app store of the device.</summary>
    /// <returns>False when the text is not an address of such a page, or when no program can open it.</returns>
    public static bool OpenUrl(string url)
    {
        try
        {
            // Allow only these schemes. The address may come from a server or another player, and any other scheme would start a program
            // with their input.
            if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !IsPageScheme(address.Scheme))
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
