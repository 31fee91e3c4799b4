namespace Trelm.Content;

/// <summary>The patch list.</summary>
public sealed class VersionUpdateInfo
{
    public List<VersionUpdateItem> VersionUpdateItems = [];
}
