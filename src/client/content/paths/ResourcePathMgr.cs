using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Defines where content files are searched: in the patch folder first, then in the installed package.</summary>
public sealed class ResourcePathMgr
{
    static ResourcePathMgr? instance;

    static ResourcePathMgr() => App.RunEnded += Forget;

    public static ResourcePathMgr Instance => instance ??= new();

    /// <summary>Finds files in the patch folder.</summary>
    public IResourcePathQuery PersistentQuery { get; set; } = new NormalPathQuery(VersionConst.PatchResourceRoot);

    /// <summary>Finds files in the installed package.</summary>
    public IResourcePathQuery StreamingQuery { get; set; } = new StreamingPathQuery(GameConst.OsDir);

    /// <summary>Finds files in the patch folder first, and then in the installed package.</summary>
    public IResourcePathQuery HotFixQuery { get; set; }

    ResourcePathMgr() => HotFixQuery = ChainPathQuery.Create(PersistentQuery, StreamingQuery);

    /// <summary>Discards the instance. The next use creates the path queries again, from the current folders of the program.</summary>
    internal static void Forget() => instance = null;
}
