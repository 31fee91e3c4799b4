namespace Trelm.Content;

/// <summary>Returns paths in the installed package. Every file is assumed to exist there.</summary>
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
