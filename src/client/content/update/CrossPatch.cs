namespace Trelm.Content;

/// <summary>The way from one version to another, by an archive of its own.</summary>
public sealed class CrossPatch
{
    public AppVersion Version;
    public PatchInfo Patch = new();
}
