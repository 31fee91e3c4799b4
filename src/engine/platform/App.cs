using System.ComponentModel;
using System.Diagnostics;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>The running program: its folders, its settings for the operating system, and how it ends.</summary>
public static class App
{
    /// <summary>The name of the program's main assembly.</summary>
    static string ProgramName => Assembly.GetEntryAssembly()?.GetName().Name ?? "trelm";

    /// <summary>
    /// Path of the installed content. Other versions of the content are in folders beside it, whose names begin with the name of this
    /// folder.
    /// </summary>
    public static string DataPath { get; set; } = Path.Combine(AppContext.BaseDirectory, "app");

    /// <summary>The folder for the settings and downloads of the user. It is kept when the program is updated.</summary>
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

    /// <summary>True while the game runs. Tools and tests that only arrange objects can set it to false.</summary>
    public static bool IsPlaying { get; set; } = true;

    public static bool IsDebugBuild { get; set; } = Debugger.IsAttached;

    /// <summary>Number of frames per second that the game tries to show. 0 or less means as many as possible.</summary>
    public static int TargetFrameRate { get; set; } = 30;

    /// <summary>True if the game continues while another window has the focus.</summary>
    public static bool RunInBackground { get; set; } = true;

    /// <summary>
    /// Determines whether the screen may turn off. <see cref="NeverSleep"/> keeps it on; with any other value the system decides.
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

    /// <summary>True if the program ends after this frame.</summary>
    public static bool QuitRequested { get; private set; }

    public static SystemLanguage Language { get; set; } = SystemLanguages.Detect();

    /// <summary>The reason why the program ends because of an error, as a sentence for the user. Null if there is none.</summary>
    public static string? Failure { get; private set; }

    /// <summary>
    /// Raised when the game ends but the process continues, for example with the next test. Every class with services, caches or settings
    /// in static fields resets them here, so that the next run of the game begins like the first one.
    /// </summary>
    public static event Action? RunEnded;

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => QuitRequested = true;

    /// <summary>Ends the program after this frame and tells the user the reason.</summary>
    public static void Fail(string reason)
    {
        Failure ??= reason;
        Quit();
    }

    /// <summary>Resets all static fields with <see cref="RunEnded"/>. The objects of this run have to be destroyed before.</summary>
    public static void EndRun()
    {
        // Call all handlers twice. A handler may use a class whose handler was called before, and this class then has to be reset again.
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

    /// <summary>The scheme of addresses that open the app store of the device, or null on a desktop, which has no such store.</summary>
    static string? StoreScheme => Platform switch
    {
        RuntimePlatform.Android => "market",
        RuntimePlatform.IPhone => "itms-apps",
        _ => null,
    };

    /// <summary>Returns true when addresses with this scheme open a web page or a page of the app store.</summary>
    static bool IsPageScheme(string scheme) => scheme is "http" or "https" || scheme == StoreScheme;

    /// <summary>Opens a page in the browser or in the app store of the device.</summary>
    /// <returns>False if the text is not the address of such a page, or if no program can open it.</returns>
    public static bool OpenUrl(string url)
    {
        try
        {
            // Accept no other schemes. The address may come from a server or another player, who could otherwise start any program on this
            // machine.
            if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !IsPageScheme(address.Scheme))
                throw new FormatException("it is not the address of a page");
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
