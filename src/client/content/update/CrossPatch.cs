namespace Trelm.Content;

/// <summary>A patch that leads from one version to another, and the version to which it leads.</summary>
public sealed class CrossPatch
{
    public AppVersion Version;
    public PatchInfo Patch = new();
}
