namespace Trelm.Content;

/// <summary>A build note of the patch list; carried for its readers, not used by the update.</summary>
public sealed class BuildInfo
{
    public string name = "";
    public string data = "";
    public int RevisionNum;
}
