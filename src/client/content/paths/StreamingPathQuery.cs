namespace Trelm.Content;

/// <summary>Answers for the installed package, where every file is taken to be there.</summary>
public sealed class StreamingPathQuery : IResourcePathQuery
{
    public StreamingPathQuery(string prefixPath)
    {
        mPrefixPath = NormalPathQuery.WithSlash(prefixPath);
        mPrefixFullPath = VersionConst.StreamingPath + "/" + mPrefixPath;
    }

    public string mPrefixPath { get; }
    public string mPrefixFullPath { get; }

    public bool IsExist(string relativePath) => true;
    public string GetFullPath(string relativePath) => mPrefixFullPath + relativePath;
}
