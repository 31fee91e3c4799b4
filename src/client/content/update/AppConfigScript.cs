namespace Trelm.Content;

/// <summary>
/// Build channel of the package. The first scene reads it from here, because no asset is loaded yet. This file is generated
/// by <see cref="AppConfig.SaveAppConfig"/>.
/// </summary>
public static class AppConfigScript
{
    public static string backdoorMode = "Backdoor";
}
