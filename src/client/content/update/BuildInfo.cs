namespace Trelm.Content;

/// <summary>Note about a build in the patch list. It is meant for people who read the list, and the update does not use it.</summary>
public sealed class BuildInfo
{
    public string name = "";
    public string data = "";
    public int RevisionNum;
}
