namespace Trelm.Sample.Build;

/// <summary>
/// Converts the source formats that people write by hand, such as drawings and descriptions of models, to assets that the engine can read.
/// </summary>
static class SourceFormats
{
    /// <summary>For each file extension, the function that makes assets from a file.</summary>
    static readonly Dictionary<string, Func<SourceFile, IEnumerable<SourceFile>>> converters = new(StringComparer.OrdinalIgnoreCase)
    {
        [".svg"] = SingleAsset(".png", Drawing.ToPng),
        [".model"] = SingleAsset(".glb", ModelText.ToGlb),
        [".tone"] = SingleAsset(".wav", SoundText.ToWave),
        [".scenery"] = Scenery.AssetsOf,
        [".island"] = IslandMap.AssetsOf,
        [".continent"] = Continent.AssetsOf,
    };

    /// <summary>Returns the assets that are made from a source file, or the file itself if it has none of these formats.</summary>
    public static IEnumerable<SourceFile> Convert(SourceFile source) =>
        converters.TryGetValue(Path.GetExtension(source.Path), out var convert) ? convert(source) : [source];

    /// <summary>
    /// Returns the converter for a format whose files each become one asset. This asset has another extension and the converted content. It
    /// refers to no other asset.
    /// </summary>
    static Func<SourceFile, IEnumerable<SourceFile>> SingleAsset(string ending, Func<byte[], byte[]> convert) => source =>
        [source with { Path = Path.ChangeExtension(source.Path, ending), Make = () => convert(source.Make()), StandsAlone = true }];
}
