namespace Trelm.Content;

/// <summary>Asks one query and, where that knows nothing, another.</summary>
public sealed class ChainPathQuery(IResourcePathQuery? first, IResourcePathQuery? backup) : IResourcePathQuery
{
    public IResourcePathQuery? mFirstPathQuery { get; } = first;
    public IResourcePathQuery? mBackupQueryer { get; } = backup;

    public static ChainPathQuery Create(IResourcePathQuery? pathQuery, IResourcePathQuery? backupQueryer) => new(pathQuery, backupQueryer);

    public ChainPathQuery Append(IResourcePathQuery query) => new(this, query);

    public bool IsExist(string relativePath) =>
        mFirstPathQuery?.IsExist(relativePath) == true || mBackupQueryer?.IsExist(relativePath) == true;

    public string GetFullPath(string relativePath) =>
        mFirstPathQuery?.GetFullPath(relativePath) is { Length: > 0 } path ? path : mBackupQueryer?.GetFullPath(relativePath) ?? "";
}
