namespace Trelm.Content;

/// <summary>One text in all its languages.</summary>
[Exposed]
public sealed class VersionUpdateLanguageItem
{
    public string id = "";
    public string CHS = "";
    public string ENG = "";
    public string CHT = "";
    public string FR = "";
    public string GE = "";

    /// <summary>Present in the file but not used: Russian players see the English text.</summary>
    public string RU = "";
}
