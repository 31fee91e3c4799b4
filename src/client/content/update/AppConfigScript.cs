namespace Trelm.Content;

/// <summary>The build channel for the first scene, which runs before any asset is loaded; written by <see cref="AppConfig.SaveAppConfig"/>.</summary>
public static class AppConfigScript
{
    public static string backdoorMode = "Backdoor";
}
