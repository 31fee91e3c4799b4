using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Where the files of the content are looked for: patched ones first, then those of the package.</summary>
public sealed class ResourcePathMgr
{
    static ResourcePathMgr? instance;

    static ResourcePathMgr() => App.RunEnded += Forget;

    public static ResourcePathMgr Instance => instance ??= new();

    public IResourcePathQuery PersistentQuery { get; set; } = new NormalPathQuery(VersionConst.PatchResourceRoot);
    public IResourcePathQuery StreamingQuery { get; set; } = new StreamingPathQuery(GameConst.OsDir);
    public IResourcePathQuery HotFixQuery { get; set; }

    ResourcePathMgr() => HotFixQuery = ChainPathQuery.Create(PersistentQuery, StreamingQuery);

    /// <summary>Makes the next use look at the program's folders anew.</summary>
    internal static void Forget() => instance = null;
}
