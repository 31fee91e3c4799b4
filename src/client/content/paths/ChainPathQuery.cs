namespace Trelm.Content;

/// <summary>Combines two queries for content files. The second one is used for files that the first one does not find.</summary>
public sealed class ChainPathQuery(IResourcePathQuery? first, IResourcePathQuery? backup) : IResourcePathQuery
{
    public IResourcePathQuery? mFirstPathQuery { get; } = first;
    public IResourcePathQuery? mBackupQueryer { get; } = backup;

    public static ChainPathQuery Create(IResourcePathQuery? pathQuery, IResourcePathQuery? backupQueryer) => new(pathQuery, backupQueryer);

    public ChainPathQuery Append(IResourcePathQuery query) => new(this, query);

    public bool IsExist(string relativePath) =>
        mFirstPathQuery?.IsExist(relativePath) == true || mBackupQueryer?.IsExist(relativePath) == true;

    public string GetFullPath(string relativePath)
    {
        var path = mFirstPathQuery?.GetFullPath(relativePath);
        if (!string.IsNullOrEmpty(path)) return path;
        return mBackupQueryer?.GetFullPath(relativePath) ?? "";
    }
}
