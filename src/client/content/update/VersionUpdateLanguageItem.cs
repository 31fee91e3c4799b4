namespace Trelm.Content;

/// <summary>One text in every language that it was written in.</summary>
[Exposed]
public sealed class VersionUpdateLanguageItem
{
    public string id = "";
    public string CHS = "";
    public string ENG = "";
    public string CHT = "";
    public string FR = "";
    public string GE = "";

    /// <summary>Carried for its readers; the client shows English instead.</summary>
    public string RU = "";
}
