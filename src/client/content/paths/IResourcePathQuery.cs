namespace Trelm.Content;

/// <summary>Finds the full path of a content file.</summary>
public interface IResourcePathQuery
{
    bool IsExist(string relativePath);

    /// <summary>Returns the full path of a file, or an empty text if this query does not know the file.</summary>
    string GetFullPath(string relativePath);
}
