using System.Text;

namespace Trelm.Engine.Tests;

/// <summary>Base class of tests that need bundles. Closes the bundles after each test.</summary>
public abstract class ContentFixture : RunTest
{
    readonly List<Bundle> bundles = [];

    public override void Dispose()
    {
        foreach (var bundle in bundles) bundle.Unload();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Writes a bundle of texts and opens it.</summary>
    protected Bundle Open(string name, params (string Path, string Text)[] assets) =>
        Open(name, [.. assets.Select(asset => (asset.Path, Encoding.UTF8.GetBytes(asset.Text)))]);

    /// <summary>Writes a bundle of files and opens it.</summary>
    protected Bundle Open(string name, params (string Path, byte[] Bytes)[] assets)
    {
        Write(name, assets);
        var bundle = Bundle.Open($"{Folder}/{name}")!;
        bundles.Add(bundle);
        return bundle;
    }

    /// <summary>Writes a bundle to the folder of the test.</summary>
    protected void Write(string name, params (string Path, byte[] Bytes)[] assets)
    {
        var writer = new BundleWriter(name);
        foreach (var (path, bytes) in assets) writer.Add(path, bytes);
        writer.Write($"{Folder}/{name}");
    }
}
