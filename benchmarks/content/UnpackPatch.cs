using System.IO.Compression;
using Trelm.Content;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures unpacking a patch of 2,000 files to an empty folder and over an earlier patch. The baseline is the extraction of the .NET
/// framework.
/// </summary>
[MemoryDiagnoser]
public class UnpackPatch
{
    const int Files = 2000;

    readonly string root = Directory.CreateTempSubdirectory().FullName;
    string folder = "";

    string Archive => root + "/patch.zip";

    /// <summary>True when the folder already contains the files of an earlier patch.</summary>
    [Params(false, true)]
    public bool Again { get; set; }

    /// <summary>Makes a patch with files of different sizes.</summary>
    [GlobalSetup]
    public void MakeArchive()
    {
        var random = new Random(1);
        using var zip = new ZipArchive(File.Create(Archive), ZipArchiveMode.Create);
        for (var i = 0; i < Files; i++)
        {
            // Only half of each file is random, so that the archive compresses about as well as real content.
            var content = new byte[random.Next(1_000, 40_000)];
            random.NextBytes(content.AsSpan(content.Length / 2));
            using var entry = zip.CreateEntry($"assets/trelm/{i % 40}/{i}.bytes").Open();
            entry.Write(content);
        }
    }

    [IterationSetup]
    public void MakeRoom()
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, true);
        folder = $"{root}/{Guid.NewGuid()}";
        if (Again) ZipFile.ExtractToDirectory(Archive, folder);
        else Directory.CreateDirectory(folder);
    }

    [GlobalCleanup]
    public void Clean() => Directory.Delete(root, true);

    [Benchmark(Baseline = true)]
    public void Framework() => ZipFile.ExtractToDirectory(Archive, folder, overwriteFiles: true);

    [Benchmark]
    public void Ours() => ZipHelper.UnZip(Archive, folder, overWrite: true);
}
