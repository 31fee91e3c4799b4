namespace Trelm.Sample.Build;

/// <summary>Sources that people write, and the assets of the engine's kinds that each becomes: one, or several that are made together.</summary>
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

    /// <summary>The file itself where its kind is none of these.</summary>
    public static IEnumerable<SourceFile> AssetsOf(SourceFile source) =>
        kinds.TryGetValue(Path.GetExtension(source.Path), out var become) ? become(source) : [source];

    static Func<SourceFile, IEnumerable<SourceFile>> One(string ending, Func<byte[], byte[]> convert) => source =>
        [source with { Path = Path.ChangeExtension(source.Path, ending), Make = () => convert(source.Make()), StandsAlone = true }];
}
