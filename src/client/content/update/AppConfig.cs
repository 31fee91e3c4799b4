using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>The build channel that the package belongs to.</summary>
public sealed class AppConfig
{
    /// <summary>Name of a <see cref="Trelm.Content.BackdoorMode"/>.</summary>
    public string BackdoorMode = "";

    /// <summary>Where the build keeps the source of <see cref="AppConfigScript"/>.</summary>
    public static string ScriptSourcePath { get; set; } = $"{App.DataPath}/Trelm/Scripts/AppConfigScript.cs";

    /// <summary>Without the built-in text the package has no channel and the update is off.</summary>
    public static AppConfig LoadAppConfig() =>
        BuiltIn.Load<TextAsset>("AppConfig")?.Text is { } text ? Json.Read<AppConfig>(text) : new AppConfig();

    public bool EnableBackdoor() =>
        BackdoorMode != "" && !BackdoorMode.Equals("None", StringComparison.OrdinalIgnoreCase);

    /// <summary>For the build: stores the channel as content and as source.</summary>
    public static void SaveAppConfig(AppConfig config)
    {
        FileUtils.CreateDirectory(GameConst.GameResourceRootDir);
        FileUtils.WriteFile($"{GameConst.GameResourceRootDir}/{VersionConst.AppConfigFileName}", Json.Write(config, indent: true));
        SaveAppConfigScript(config);
    }

    public static void SaveAppConfigScript(AppConfig? config)
    {
        if (File.Exists(ScriptSourcePath)) File.SetAttributes(ScriptSourcePath, File.GetAttributes(ScriptSourcePath) & ~FileAttributes.ReadOnly);
        FileUtils.CreateDirectory(Path.GetDirectoryName(ScriptSourcePath)!);
        FileUtils.WriteFile(ScriptSourcePath, $$"""
            namespace Trelm.Content;

            /// <summary>The build channel for the first scene, which runs before any asset is loaded; written by <see cref="AppConfig.SaveAppConfig"/>.</summary>
            public static class AppConfigScript
            {
                public static string backdoorMode = {{Json.Write(config?.BackdoorMode ?? "None")}};
            }

            """);
    }
}
