namespace Trelm.Content;

/// <summary>Finds the full path of a content file.</summary>
public interface IResourcePathQuery
{
    bool IsExist(string relativePath);

    /// <summary>Returns an empty string for a file that this query does not know.</summary>
    string GetFullPath(string relativePath);
}
