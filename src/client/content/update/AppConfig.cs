using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Configuration of the installed package. It names the build channel, which decides from where the game is updated.</summary>
public sealed class AppConfig
{
    /// <summary>Build channel: the name of a <see cref="Trelm.Content.BackdoorMode"/> value.</summary>
    public string BackdoorMode = "";

    /// <summary>Path of the source file of <see cref="AppConfigScript"/>, which the build generates.</summary>
    public static string ScriptSourcePath { get; set; } = $"{App.DataPath}/Trelm/Scripts/AppConfigScript.cs";

    /// <summary>
    /// Reads the configuration from the package. If it is missing, the package has no build channel and is never updated.
    /// </summary>
    public static AppConfig LoadAppConfig() =>
        BuiltIn.Load<TextAsset>("AppConfig")?.Text is { } text ? Json.Read<AppConfig>(text) : new AppConfig();

    public bool EnableBackdoor() =>
        BackdoorMode != "" && !BackdoorMode.Equals("None", StringComparison.OrdinalIgnoreCase);

    /// <summary>Used by the build: writes the channel to a content file and to the source file of <see cref="AppConfigScript"/>.</summary>
    public static void SaveAppConfig(AppConfig config)
    {
        FileUtils.CreateDirectory(GameConst.GameResourceRootDir);
        FileUtils.WriteFile($"{GameConst.GameResourceRootDir}/{VersionConst.AppConfigFileName}", Json.Write(config, indent: true));
        SaveAppConfigScript(config);
    }

    public static void SaveAppConfigScript(AppConfig? config)
    {
        if (File.Exists(ScriptSourcePath))
        {
            var attributes = File.GetAttributes(ScriptSourcePath);
            File.SetAttributes(ScriptSourcePath, attributes & ~FileAttributes.ReadOnly);
        }
        FileUtils.CreateDirectory(Path.GetDirectoryName(ScriptSourcePath)!);
        FileUtils.WriteFile(ScriptSourcePath, $$"""
            namespace Trelm.Content;

            /// <summary>
            /// Build channel of the package. The first scene reads it from here, because no asset is loaded yet. This file is generated
            /// by <see cref="AppConfig.SaveAppConfig"/>.
            /// </summary>
            public static class AppConfigScript
            {
                public static string backdoorMode = {{Json.Write(config?.BackdoorMode ?? "None")}};
            }

            """);
    }
}
