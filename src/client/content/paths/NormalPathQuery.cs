namespace Trelm.Content;

/// <summary>Finds the content files that exist in one folder.</summary>
public sealed class NormalPathQuery(string baseDir) : IResourcePathQuery
{
    public string mBaseDir { get; } = WithSlash(baseDir);

    public bool IsExist(string relativePath) => File.Exists(mBaseDir + relativePath);
    public string GetFullPath(string relativePath) => IsExist(relativePath) ? mBaseDir + relativePath : "";

    /// <summary>Returns the folder's path with forward slashes and a slash at the end.</summary>
    internal static string WithSlash(string folder)
    {
        folder = folder.Replace('\\', '/');
        return folder.EndsWith('/') ? folder : folder + "/";
    }
}
