namespace Trelm.Content;

/// <summary>One version of the patch list, at its newest revision.</summary>
public sealed class VersionUpdateItem
{
    public AppVersion Version;
    public List<BuildInfo> buildInfo = [];
    public List<PatchInfo> Patches = [];

    /// <summary>Names the item's own version when no other follows it.</summary>
    public CrossPatch CrossPatchInfo = new();

    public bool ExistCrossPatch() => !CrossPatchInfo.Version.IsSameVersionSame(Version);
}
