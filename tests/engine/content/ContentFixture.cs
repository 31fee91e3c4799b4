using System.Text;

namespace Trelm.Engine.Tests;

/// <summary>A folder for bundles that vanishes with the test, and the errors that were logged.</summary>
public abstract class ContentFixture : IDisposable
{
    protected readonly string Folder = Directory.CreateTempSubdirectory("trelm-content-").FullName;
    protected readonly List<string> Errors = [];
    readonly List<Bundle> bundles = [];

    protected ContentFixture()
    {
        Log.Output = null;
        Log.Entry += Note;
    }

    public virtual void Dispose()
    {
        Log.Entry -= Note;
        foreach (var bundle in bundles) bundle.Unload();
        Scenes.Clear();
        Directory.Delete(Folder, recursive: true);
    }

    /// <summary>Writes a bundle of texts and opens it.</summary>
    protected Bundle Open(string name, params (string Path, string Text)[] assets) => Open(name, [.. assets.Select(asset => (asset.Path, Encoding.UTF8.GetBytes(asset.Text)))]);

    protected Bundle Open(string name, params (string Path, byte[] Bytes)[] assets)
    {
        Write(name, assets);
        var bundle = Bundle.Open($"{Folder}/{name}")!;
        bundles.Add(bundle);
        return bundle;
    }

    protected void Write(string name, params (string Path, byte[] Bytes)[] assets)
    {
        var writer = new BundleWriter(name);
        foreach (var (path, bytes) in assets) writer.Add(path, bytes);
        writer.Write($"{Folder}/{name}");
    }

    void Note(string text, string trace, LogKind kind)
    {
        if (kind != LogKind.Info) Errors.Add(text);
    }
}
