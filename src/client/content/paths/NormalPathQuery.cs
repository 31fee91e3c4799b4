namespace Trelm.Content;

/// <summary>Knows the files that are there in a folder.</summary>
public sealed class NormalPathQuery(string baseDir) : IResourcePathQuery
{
    public string mBaseDir { get; } = WithSlash(baseDir);

    public bool IsExist(string relativePath) => File.Exists(mBaseDir + relativePath);
    public string GetFullPath(string relativePath) => IsExist(relativePath) ? mBaseDir + relativePath : "";

    /// <summary>With forward slashes and one at the end.</summary>
    internal static string WithSlash(string folder)
    {
        folder = folder.Replace('\\', '/');
        return folder.EndsWith('/') ? folder : folder + "/";
    }
}
