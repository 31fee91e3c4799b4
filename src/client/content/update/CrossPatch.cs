namespace Trelm.Content;

/// <summary>Patch that leads from one version to another, with the version that it leads to.</summary>
public sealed class CrossPatch
{
    public AppVersion Version;
    public PatchInfo Patch = new();
}
