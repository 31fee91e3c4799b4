namespace Trelm.Content;

/// <summary>Functions of the application that the content update calls.</summary>
public interface IUpdateHost
{
    /// <summary>Reports that the remote configuration has been read.</summary>
    void ReportUAFinishBackdoor();
    void ReportUAStartDownloadPatch();
    void ReportUAFinishApplyPatch();

    /// <summary>
    /// Runs the verified Lua hot fix in the current script state and passes the resulting table to the
    /// scripts. Throws an exception if that fails.
    /// </summary>
    void InstallLuaHotfix(string chunk);
}
