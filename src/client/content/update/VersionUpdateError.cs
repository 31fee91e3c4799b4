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

    /// <summary>The patch list is faulty, or an unexpected exception has ended the update.</summary>
    AnalysisPatchInfosError = 6,

    /// <summary>Players have to install a newer package.</summary>
    NeedForceUpdate = 7,

    /// <summary>Players have to install another app, which replaces this one.</summary>
    NeedChangePackage = 8,

    ServerNotOpen = 9,
    DownloadPatches = 10,
    SavePatchError = 11,
    ApplayPatches = 12,
    SavePatchVersion = 13,
}
