namespace Trelm.Content;

/// <summary>Entry of the patch list for one version, with its newest revision and its patches.</summary>
public sealed class VersionUpdateItem
{
    public AppVersion Version;
    public List<BuildInfo> buildInfo = [];
    public List<PatchInfo> Patches = [];

    /// <summary>
    /// The next version, and the patch that leads to it. If there is no next version, this field contains the version of the entry itself.
    /// </summary>
    public CrossPatch CrossPatchInfo = new();

    /// <summary>Returns true when there is a patch to a next version.</summary>
    public bool ExistCrossPatch() => !CrossPatchInfo.Version.IsSameVersionSame(Version);
}
