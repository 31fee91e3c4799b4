namespace Trelm.Content;

/// <summary>Steps of an update in the order in which they run. The launch panel shows the current one.</summary>
public enum VersionUpdateStage
{
    None = 0,
    GetBackdoorInfo = 1,
    GetServerVersionInfo = 2,
    AnalysisPatchInfos = 3,
    DownloadPatches = 4,
    ApplayPatches = 5,
    Done = 6,
}
