using System.Net;
using System.Text;
using Trelm.Sample.Server;

namespace Trelm.Engine.Tests;

public sealed class HttpTests : RunTest
{
    readonly ContentServer server;

    public HttpTests()
    {
        File.WriteAllBytes(Folder + "/file", [.. Enumerable.Range(0, 100).Select(i => (byte)i)]);
        File.WriteAllText(Folder + "/marked.txt", "名 at {server}", new UTF8Encoding(encoderShouldEmitUTF8Identifier: true));
        server = ContentServer.Start(Folder);
    }

    public override void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    static HttpRequest Finish(HttpRequest request)
    {
        request.Send();
        WaitFor(() => request.IsDone);
        return request;
    }

    [Fact]
    public void An_answer_is_whole_when_the_request_is_done()
    {
        var request = Finish(new HttpRequest(server.Url + "/file"));
        Assert.Equal((false, 100ul, 1f, 99), (request.Failed, request.DownloadedBytes, request.Progress, request.Body[99]));
        Assert.Equal($"名 at {server.Url}", Finish(new HttpRequest(server.Url + "/marked.txt")).Text);
    }

    [Fact]
    public void No_proxy_stands_before_a_server_on_this_machine()
    {
        var proxy = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new WebProxy("127.0.0.1", 9);
        var request = Finish(new HttpRequest(server.Url + "/file"));
        HttpClient.DefaultProxy = proxy;
        Assert.False(request.Failed);
    }

    [Fact]
    public void Methods_headers_and_bodies_arrive()
    {
        string url = server.Url + "/v3/schedules", login = "Basic eDp5";
        Assert.True(Finish(new HttpRequest(url)).IsHttpError);
        Finish(new HttpRequest(url, "POST", "{\"name\":\"wake\"}"u8.ToArray()).Header("Authorization", login).Header("Content-Type", "application/json"));
        var id = Finish(new HttpRequest(url + "?page=1").Header("Authorization", login)).Text.Split('"').First(text => text.Length == 36);
        Assert.False(Finish(new HttpRequest($"{url}/{id}", "DELETE").Header("Authorization", login)).Failed);
        Assert.Contains("\"total_count\":0", Finish(new HttpRequest(url).Header("Authorization", login)).Text);
    }

    [Theory]
    [InlineData("/none", null, false, true)]
    [InlineData("/file", Fault.CutBody, true, false)]
    [InlineData("/file", Fault.Stall, true, false)]
    [InlineData("not an address", null, true, false)]
    public void Each_failure_shows_its_sign(string path, Fault? fault, bool network, bool http)
    {
        if (fault is { } kind) server.Faults.Set(path, kind);
        var request = Finish(new HttpRequest(path[0] == '/' ? server.Url + path : path) { TimeOut = fault == Fault.Stall ? 0.3f : 0f });
        Assert.Equal((network, http, true), (request.IsNetworkError, request.IsHttpError, !string.IsNullOrEmpty(request.Error)));
    }

    [Fact]
    public void An_answer_beyond_the_expected_length_is_not_taken_in()
    {
        Assert.False(Finish(new HttpRequest(server.Url + "/file") { MaxLength = 100 }).Failed);
        var request = Finish(new HttpRequest(server.Url + "/file") { MaxLength = 99 });
        Assert.Equal((true, 0ul), (request.IsNetworkError, request.DownloadedBytes));

        // nobody said how long it may be
        File.WriteAllBytes(Folder + "/endless", new byte[(16 << 20) + 1]);
        Assert.Contains("/endless", Finish(new HttpRequest(server.Url + "/endless")).Error);
    }

    [Fact]
    public void A_request_can_be_given_up_when_nothing_more_comes()
    {
        server.Faults.Set("/file", Fault.Stall);
        HttpRequest request;
        var patience = 0.5f;
        // a busy machine may take longer to begin its answer
        do request = Finish(new HttpRequest(server.Url + "/file") { IdleTimeOut = patience });
        while (request.DownloadedBytes == 0 && (patience *= 2f) < 60f);
        Assert.Equal((true, 50ul), (request.IsNetworkError, request.DownloadedBytes));
    }

    [Fact]
    public void Time_limit_of_a_request_also_holds_with_an_idle_time_limit()
    {
        server.Faults.Set("/file", Fault.Stall);
        Assert.True(Finish(new HttpRequest(server.Url + "/file") { TimeOut = 0.3f, IdleTimeOut = 600f }).IsNetworkError);
    }

    [Fact]
    public void Disposing_ends_a_request_without_time_out()
    {
        server.Faults.Set("/file", Fault.Stall);
        var request = new HttpRequest(server.Url + "/file").Send();
        WaitFor(() => request.DownloadedBytes == 50);
        Assert.Equal(0.5f, request.Progress);
        request.Dispose();
        WaitFor(() => request.IsDone);
    }

    [Theory]
    [InlineData(null, 40, 40, 60, 100)]
    [InlineData(Fault.IgnoredRange, 40, 0, 100, 100)]
    public void A_stream_tells_where_the_body_begins(Fault? fault, long from, long start, long length, long whole) => Wait(async () =>
    {
        if (fault is { } kind) server.Faults.Set("/file", kind);
        using var stream = await Open(from);
        Assert.Equal((start, length, whole), (stream.Start, stream.Length, stream.FileLength));
        var buffer = new byte[8];
        Assert.Equal(8, await stream.Read(buffer));
        Assert.Equal(start, buffer[0]);
    });

    [Fact]
    public void A_range_behind_the_end_and_an_early_end_are_no_failures() => Wait(async () =>
    {
        using var past = await Open(100);
        Assert.Equal((true, 100), (past.IsPastEnd, past.FileLength));
        server.Faults.Set("/file", Fault.CutBody);
        using var cut = await Open(0);
        var (count, buffer) = (0, new byte[30]);
        while (await cut.Read(buffer) is > 0 and var read) count += read;
        Assert.Equal(50, count);
        server.Faults.Set("/file", Fault.Stall);
        using var stalled = await Open(0, patience: 0.3);
        await Assert.ThrowsAsync<TimeoutException>(async () => { while (await stalled.Read(buffer) > 0) { } });
    });

    /// <summary>An asynchronous test would bring those after it onto another thread than the main one.</summary>
    static void Wait(Func<Task> test) => Task.Run(test).GetAwaiter().GetResult();

    Task<HttpStream> Open(long from, double patience = 60) => HttpStream.Open(server.Url + "/file", from, TimeSpan.FromMinutes(1), TimeSpan.FromSeconds(patience));
}
