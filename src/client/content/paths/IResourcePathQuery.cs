namespace Trelm.Content;

/// <summary>Answers where a file of the content lies.</summary>
public interface IResourcePathQuery
{
    bool IsExist(string relativePath);

    /// <summary>Empty for a file that this query does not know.</summary>
    string GetFullPath(string relativePath);
}
