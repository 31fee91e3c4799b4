namespace Trelm.Content;

/// <summary>The steps of an update, as the launch panel shows them.</summary>
public enum VersionUpdateStage { None = 0, GetBackdoorInfo = 1, GetServerVersionInfo = 2, AnalysisPatchInfos = 3, DownloadPatches = 4, ApplayPatches = 5, Done = 6 }
