namespace Trelm.Content;

/// <summary>Reasons why an update has ended early.</summary>
public enum VersionUpdateError
{
    None = 0,
    ReadPatchedVersionInfoError = 1,
    DownloadBackdoorError = 2,
    ParseBackdoorConfigError = 3,
    DownloadVersionInfoError = 4,
    ParseUpdateInfoError = 5,
    AnalysisPatchInfosError = 6,
    NeedForceUpdate = 7,
    NeedChangePackage = 8,
    ServerNotOpen = 9,
    DownloadPatches = 10,
    SavePatchError = 11,
    ApplayPatches = 12,
    SavePatchVersion = 13,
}
