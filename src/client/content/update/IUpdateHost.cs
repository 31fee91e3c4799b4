namespace Trelm.Content;

/// <summary>What the update needs of the application around it.</summary>
public interface IUpdateHost
{
    /// <summary>The remote configuration was read.</summary>
    void ReportUAFinishBackdoor();
    void ReportUAStartDownloadPatch();
    void ReportUAFinishApplyPatch();

    /// <summary>Runs the verified chunk "LuaHotfix" in the current script state and hands its table to the scripts; throws when that fails.</summary>
    void InstallLuaHotfix(string chunk);
}
