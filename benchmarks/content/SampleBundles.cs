using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Benchmarks;

/// <summary>
/// Makes a temporary installation with many small assets, and uses it as this program's content. Half of the assets are templates, the
/// others are pictures and texts.
/// </summary>
sealed class SampleBundles : IDisposable
{
    /// <summary>Number of assets in each bundle.</summary>
    const int BundleSize = 100;

    readonly string root = Directory.CreateTempSubdirectory("trelm-").FullName;

    /// <summary>Writes the bundles with their assets, and the lists from which the client learns where each asset is.</summary>
    public SampleBundles(int count)
    {
        MainThread.Claim();
        (App.DataPath, App.PersistentDataPath) = ($"{root}/app", $"{root}/player");
        var picture = new Texture2D(64, 64);
        for (var i = 0; i < 4096; i++) picture.SetPixel(i % 64, i / 64, Color.FromHsv(i / 4096f, 1f, 1f));
        var png = picture.EncodePng();

        var records = new List<string>();
        BundleWriter? writer = null;
        for (var i = 0; i < count; i++)
        {
            var bundle = $"sample/bundle{i / BundleSize}";
            writer ??= new(bundle);
            var (path, bytes) = (i % 4) switch
            {
                0 => ($"assets/sample/picture{i}.png", png),
                2 => ($"assets/sample/text{i}.txt", "a line of text"u8.ToArray()),
                _ => ($"assets/sample/object{i}.prefab", System.Text.Encoding.UTF8.GetBytes($$"""
                    {
                      "position": [1, 2, 3],
                      "ShaderLOD": { "lodlevel": {{i}} },
                      "children": { "Body": { "MeshRenderer": { "SharedMaterials": [] } }, "Head": { "rotation": [0, 90, 0] } }
                    }
                    """)),
            };
            writer.Add(path, bytes);
            // Each record names the asset, the number of the build that made it, and its bundle.
            records.Add($"{path}|0|{bundle}");
            Paths.Add(path);
            var isBundleComplete = i % BundleSize == BundleSize - 1 || i == count - 1;
            if (!isBundleComplete) continue;
            writer.Write($"{VersionConst.StreamingVersionPath}/{bundle}");
            writer = null;
        }
        var manifest = new BundleWriter(GameConst.OsDir);
        var noDependencies = new Dictionary<string, string[]>();
        manifest.Add(new AssetEntry(BundleManifest.AssetName, BundleManifest.KindName), BundleManifest.Write(noDependencies));
        manifest.Write($"{VersionConst.StreamingVersionPath}/{GameConst.OsDir}");
        Directory.CreateDirectory(GameConst.GameResourceRootDir);
        File.WriteAllText($"{GameConst.GameResourceRootDir}/{VersionConst.RawFileRecordName}", string.Join('\n', records));
        BuiltIn.Folder = GameConst.GameResourceRootDir;
    }

    /// <summary>The paths of all assets.</summary>
    public List<string> Paths { get; } = [];

    public void Dispose()
    {
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
        BuiltIn.Folder = "";
        Directory.Delete(root, recursive: true);
    }
}
