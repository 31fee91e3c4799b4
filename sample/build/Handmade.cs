namespace Trelm.Sample.Build;

/// <summary>
/// Converts the source formats that are written by hand, such as drawings and texts that describe a model, to assets that the engine can
/// read.
/// </summary>
static class Handmade
{
    static readonly Dictionary<string, Func<SourceFile, IEnumerable<SourceFile>>> kinds = new(StringComparer.OrdinalIgnoreCase)
    {
        [".svg"] = One(".png", Drawing.ToPng),
        [".model"] = One(".glb", ModelText.ToGlb),
        [".tone"] = One(".wav", SoundText.ToWave),
        [".scenery"] = Scenery.AssetsOf,
        [".island"] = IslandMap.AssetsOf,
        [".continent"] = Continent.AssetsOf,
    };

    /// <summary>Returns the assets that are made from a source file, or the file itself if it has none of these formats.</summary>
    public static IEnumerable<SourceFile> AssetsOf(SourceFile source) =>
        kinds.TryGetValue(Path.GetExtension(source.Path), out var become) ? become(source) : [source];

    static Func<SourceFile, IEnumerable<SourceFile>> One(string ending, Func<byte[], byte[]> convert) => source =>
        [source with { Path = Path.ChangeExtension(source.Path, ending), Make = () => convert(source.Make()), StandsAlone = true }];
}
