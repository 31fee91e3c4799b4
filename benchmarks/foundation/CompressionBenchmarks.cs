using System.IO.Compression;
using Trelm.Foundation;

namespace Trelm.Benchmarks.Foundation;

/// <summary>
/// Measures compressing and decompressing a map tile of 40,000 bytes, in the gzip format of files and in the raw format of the server. The
/// baseline is the .NET framework.
/// </summary>
[GroupBenchmarksBy(BenchmarkDotNet.Configs.BenchmarkLogicalGroupRule.ByCategory)]
public class CompressionBenchmarks
{
    readonly byte[] tile = new byte[40000];
    byte[] packed = null!, plain = null!, packedTile = null!;
    int packedLength;

    [Params(true, false)]
    public bool Gzip;

    /// <summary>Makes a tile in which every fourth byte is random, as data that compresses only in part, and its compressed form.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        MathUtils.Random random = new(1);
        for (var i = 0; i < tile.Length; i++) tile[i] = (byte)(i % 4 == 0 ? random.GetRange(0, 16) : i / 1000);
        packed = new byte[tile.Length];
        plain = new byte[tile.Length];
        packedTile = new byte[tile.Length];
        packedLength = MiscUtil.Compress(tile, 0, tile.Length, ref packedTile!, Gzip);
    }

    /// <summary>Compresses the tile with the .NET framework, and returns the compressed size.</summary>
    [Benchmark(Baseline = true), BenchmarkCategory("Compress")]
    public long FrameworkCompress()
    {
        MemoryStream sink = new(packed);
        Stream stream = Gzip
            ? new GZipStream(sink, CompressionLevel.Optimal, leaveOpen: true)
            : new DeflateStream(sink, CompressionLevel.Optimal, leaveOpen: true);
        using (stream) stream.Write(tile);
        return sink.Position;
    }

    [Benchmark, BenchmarkCategory("Compress")]
    public int Compress() => MiscUtil.Compress(tile, 0, tile.Length, ref packed!, Gzip);

    /// <summary>Decompresses the tile with the .NET framework, and returns its size.</summary>
    [Benchmark(Baseline = true), BenchmarkCategory("Decompress")]
    public int FrameworkDecompress()
    {
        MemoryStream source = new(packedTile, 0, packedLength);
        using Stream stream = Gzip
            ? new GZipStream(source, CompressionMode.Decompress)
            : new DeflateStream(source, CompressionMode.Decompress);
        return stream.ReadAtLeast(plain, plain.Length);
    }

    [Benchmark, BenchmarkCategory("Decompress")]
    public int Decompress() => MiscUtil.Decompress(packedTile, 0, packedLength, 0, ref plain!, Gzip);
}
