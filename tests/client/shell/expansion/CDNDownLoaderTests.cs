using Trelm.Sample.Server;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the download of a large file from a server that can be made to fail.</summary>
public sealed class CDNDownLoaderTests : ContentFixture
{
    /// <summary>
    /// The possible results of a download. An interrupted download only has to be started again, but the player must be told when it
    /// failed.
    /// </summary>
    static readonly (bool IsComplete, bool HasFailed) complete = (true, false), interrupted = (false, false), failed = (false, true);

    readonly byte[] file = new byte[3 * CDNDownLoader.oneReadLen + 100];
    readonly CDNDownLoader loader = new();

    public CDNDownLoaderTests()
    {
        new Random(1).NextBytes(file);
        Served.SetExpansionFile(file);
    }

    string Url => Server.Url + "/main.obb";
    string Target => In("obb/main.obb");

    /// <summary>Downloads the part of the file that is not stored yet, and returns the result.</summary>
    (bool IsComplete, bool HasFailed) Load()
    {
        (bool, bool)? result = null;
        Routine.Start(loader.Start(Url, Target, (isComplete, hasFailed) => result = (isComplete, hasFailed)));
        RunUntil(() => result != null);
        return result!.Value;
    }

    [Fact]
    public void Interrupted_download_continues_where_it_ended()
    {
        // The server closes the connection in the middle of the file.
        Server.Faults.Set("/main.obb", Fault.CutBody, times: 1);
        Assert.Equal(interrupted, Load());
        Assert.Equal(file[..(file.Length / 2)], File.ReadAllBytes(Target));
        Assert.InRange(loader.progress, 0.4, 0.6);

        // The next start requests only the second half.
        Assert.Equal(complete, Load());
        Assert.Equal(file, File.ReadAllBytes(Target));
        Assert.Equal((true, 1.0), (loader.isDone, loader.progress));
        Assert.Contains($"GET /main.obb bytes={file.Length / 2}-", Server.Requests);
    }

    [Fact]
    public void Complete_file_is_not_downloaded_again()
    {
        Load();
        // The server reports that the file has no more bytes than the stored ones.
        Assert.Equal(complete, Load());
        Assert.Equal(file, File.ReadAllBytes(Target));
    }

    /// <param name="stored">Number of bytes that are stored before the download. They differ from those of the server.</param>
    [Theory]
    // The server sends the whole file instead of the missing part. It replaces the stored data at once.
    [InlineData(Fault.IgnoredRange, 100)]
    // The stored data is longer than the file of the server. The first download only discards this data, and the second one is complete.
    [InlineData(null, 1_000_000)]
    public void Stored_data_that_does_not_match_is_replaced(Fault? fault, int stored)
    {
        Directory.CreateDirectory(In("obb"));
        File.WriteAllBytes(Target, new byte[stored]);
        if (fault is { } kind) Server.Faults.Set("/main.obb", kind);
        if (!Load().IsComplete) Assert.Equal(complete, Load());
        Assert.Equal(file, File.ReadAllBytes(Target));
    }

    [Fact]
    public void Failed_download_is_reported_and_keeps_the_received_part()
    {
        Server.Faults.Set("/main.obb", Fault.NotFound, times: 1);
        Assert.Equal(failed, Load());
        // The server first stops after half of the file. Then, instead of the second half, a login page arrives.
        foreach (var fault in (Fault[])[Fault.Stall, Fault.LoginPage])
        {
            Server.Faults.Set("/main.obb", fault, times: 1);
            Assert.Equal(failed, Load());
            Assert.Equal(file.Length / 2, new FileInfo(Target).Length);
        }
        Assert.Equal(complete, Load());

        // A file cannot be written where there is a folder.
        Directory.CreateDirectory(Target + ".folder");
        (bool, bool)? result = null;
        Routine.Start(loader.Start(Url, Target + ".folder", (isComplete, hasFailed) => result = (isComplete, hasFailed)));
        Assert.Equal(failed, result);
    }

    [Fact]
    public void File_length_is_read_without_a_download()
    {
        var answers = new List<(bool IsKnown, long Length)>();
        Routine.Start(CDNDownLoader.GetFileTotalLength(Url, (ok, length) => answers.Add((ok, length))));
        RunUntil(() => answers.Count == 1);
        // The server has no file with this name.
        Routine.Start(CDNDownLoader.GetFileTotalLength(Server.Url + "/none", (ok, length) => answers.Add((ok, length))));
        RunUntil(() => answers.Count == 2);
        Assert.Equal([(true, (long)file.Length), (false, 0)], answers);
    }
}
