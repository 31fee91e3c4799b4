using Trelm.Sample.Server;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed class CDNDownLoaderTests : ContentFixture
{
    readonly byte[] file = new byte[3 * CDNDownLoader.oneReadLen + 100];
    readonly CDNDownLoader loader = new();

    public CDNDownLoaderTests()
    {
        new Random(1).NextBytes(file);
        Served.SetExpansionFile(file);
    }

    string Url => Server.Url + "/main.obb";
    string Target => In("obb/main.obb");

    (bool IsEnd, bool ShowTip) Load()
    {
        (bool, bool)? end = null;
        Routine.Start(loader.Start(Url, Target, (isEnd, showTip) => end = (isEnd, showTip)));
        RunUntil(() => end != null);
        return end!.Value;
    }

    [Fact]
    public void An_interrupted_download_goes_on_where_it_ended()
    {
        Server.Faults.Set("/main.obb", Fault.CutBody, 1);
        Assert.Equal((false, false), Load());
        Assert.Equal(file[..(file.Length / 2)], File.ReadAllBytes(Target));
        Assert.InRange(loader.progress, 0.4, 0.6);

        Assert.Equal((true, false), Load());
        Assert.Equal(file, File.ReadAllBytes(Target));
        Assert.Equal((true, 1.0), (loader.isDone, loader.progress));
        Assert.Contains($"GET /main.obb bytes={file.Length / 2}-", Server.Requests);
    }

    [Fact]
    public void A_complete_file_is_left_as_it_is()
    {
        Load();
        Assert.Equal((true, false), Load()); // the server has nothing behind its end
        Assert.Equal(file, File.ReadAllBytes(Target));
    }

    [Theory]
    [InlineData(Fault.IgnoredRange, 100)]
    [InlineData(null, 1_000_000)] // what is stored can't be a part of the file
    public void Stored_bytes_that_do_not_fit_are_replaced(Fault? fault, int stored)
    {
        Directory.CreateDirectory(In("obb"));
        File.WriteAllBytes(Target, new byte[stored]);
        if (fault is { } kind) Server.Faults.Set("/main.obb", kind);
        if (!Load().IsEnd) Assert.Equal((true, false), Load());
        Assert.Equal(file, File.ReadAllBytes(Target));
    }

    [Fact]
    public void Failures_ask_the_user_and_keep_what_came()
    {
        Server.Faults.Set("/main.obb", Fault.NotFound, 1);
        Assert.Equal((false, true), Load());
        foreach (var fault in (Fault[])[Fault.Stall, Fault.LoginPage])
        {
            Server.Faults.Set("/main.obb", fault, 1);
            Assert.Equal((false, true), Load());
            Assert.Equal(file.Length / 2, new FileInfo(Target).Length);
        }
        Assert.Equal((true, false), Load());
        Directory.CreateDirectory(Target + ".folder");
        (bool, bool)? end = null;
        Routine.Start(loader.Start(Url, Target + ".folder", (isEnd, showTip) => end = (isEnd, showTip)));
        Assert.Equal((false, true), end);
    }

    [Fact]
    public void The_length_is_known_without_the_file()
    {
        var answers = new List<(bool, long)>();
        Routine.Start(CDNDownLoader.GetFileTotalLength(Url, (ok, length) => answers.Add((ok, length))));
        RunUntil(() => answers.Count == 1);
        Routine.Start(CDNDownLoader.GetFileTotalLength(Server.Url + "/none", (ok, length) => answers.Add((ok, length))));
        RunUntil(() => answers.Count == 2);
        Assert.Equal([(true, (long)file.Length), (false, 0)], answers);
    }
}
