namespace Trelm.Content;

/// <summary>The patch list, which contains all versions and their patches. Each update downloads it.</summary>
public sealed class VersionUpdateInfo
{
    public List<VersionUpdateItem> VersionUpdateItems = [];
}
