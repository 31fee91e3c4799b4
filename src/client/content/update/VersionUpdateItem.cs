namespace Trelm.Content;

/// <summary>Entry of the patch list for one version, with its newest revision and its patches.</summary>
public sealed class VersionUpdateItem
{
    public AppVersion Version;
    public List<BuildInfo> buildInfo = [];
    public List<PatchInfo> Patches = [];

    /// <summary>Patch that leads to the next version. If there is no next version, it names the version of this entry.</summary>
    public CrossPatch CrossPatchInfo = new();

    public bool ExistCrossPatch() => !CrossPatchInfo.Version.IsSameVersionSame(Version);
}
