namespace Trelm.Content;

/// <summary>The functions of the application that the content update needs.</summary>
public interface IUpdateHost
{
    /// <summary>Reports that the remote configuration has been read.</summary>
    void ReportUAFinishBackdoor();

    /// <summary>Reports that the download of the patches starts.</summary>
    void ReportUAStartDownloadPatch();

    /// <summary>Reports that all patches have been unpacked.</summary>
    void ReportUAFinishApplyPatch();

    /// <summary>Runs the Lua hot fix and passes its result, a table, to the scripts. Throws an exception if that fails.</summary>
    void InstallLuaHotfix(string chunk);
}
