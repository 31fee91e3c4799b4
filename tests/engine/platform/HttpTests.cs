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

    /// <summary>Sends a request and waits for its end.</summary>
    static HttpRequest Finish(HttpRequest request)
    {
        request.Send();
        WaitFor(() => request.IsDone);
        return request;
    }

    [Fact]
    public void Response_is_complete_when_the_request_is_done()
    {
        var request = Finish(new HttpRequest(server.Url + "/file"));
        // The file contains the bytes 0 to 99.
        Assert.Equal((false, 100ul, 1f, 99), (request.Failed, request.DownloadedBytes, request.Progress, request.Body[99]));
        // This file begins with a byte order mark, which the request leaves out of the text. The server has replaced "{server}" by its
        // address.
        Assert.Equal($"名 at {server.Url}", Finish(new HttpRequest(server.Url + "/marked.txt")).Text);
    }

    [Fact]
    public void Server_on_this_machine_is_reached_without_the_proxy()
    {
        var proxy = HttpClient.DefaultProxy;
        // Nothing answers at this port, so a request through the proxy would fail.
        HttpClient.DefaultProxy = new WebProxy("127.0.0.1", 9);
        var request = Finish(new HttpRequest(server.Url + "/file"));
        HttpClient.DefaultProxy = proxy;
        Assert.False(request.Failed);
    }

    [Fact]
    public void Method_headers_and_body_are_sent_to_the_server()
    {
        // The login is the user name "x" and the password "y", in Base64.
        string url = server.Url + "/v3/schedules", login = "Basic eDp5";
        // Without the header for the login, the server refuses the request.
        Assert.True(Finish(new HttpRequest(url)).IsHttpError);

        // Create an entry, find its id in the list, and delete it.
        var post = new HttpRequest(url, "POST", "{\"name\":\"wake\"}"u8.ToArray());
        Finish(post.Header("Authorization", login).Header("Content-Type", "application/json"));
        var list = Finish(new HttpRequest(url + "?page=1").Header("Authorization", login)).Text;
        // The id that the server has given to the new entry is the only text of this length.
        var id = list.Split('"').First(text => text.Length == 36);
        Assert.False(Finish(new HttpRequest($"{url}/{id}", "DELETE").Header("Authorization", login)).Failed);
        Assert.Contains("\"total_count\":0", Finish(new HttpRequest(url).Header("Authorization", login)).Text);
    }

    [Theory]
    [InlineData("/none", null, false, true)]
    [InlineData("/file", Fault.CutBody, true, false)]
    [InlineData("/file", Fault.Stall, true, false)]
    [InlineData("not an address", null, true, false)]
    public void Network_errors_and_http_errors_are_told_apart(string path, Fault? fault, bool isNetworkError, bool isHttpError)
    {
        if (fault is { } kind) server.Faults.Set(path, kind);
        // A stalled response never ends, so this request needs a time limit. A limit of 0 means none.
        var request = Finish(new HttpRequest(path[0] == '/' ? server.Url + path : path) { TimeOut = fault == Fault.Stall ? 0.3f : 0f });
        var hasMessage = !string.IsNullOrEmpty(request.Error);
        Assert.Equal((isNetworkError, isHttpError, true), (request.IsNetworkError, request.IsHttpError, hasMessage));
    }

    [Fact]
    public void Response_above_the_length_limit_fails()
    {
        // The file has 100 bytes.
        Assert.False(Finish(new HttpRequest(server.Url + "/file") { MaxLength = 100 }).Failed);
        var request = Finish(new HttpRequest(server.Url + "/file") { MaxLength = 99 });
        Assert.Equal((true, 0ul), (request.IsNetworkError, request.DownloadedBytes));

        // The default limit of 16 MB applies to requests that set no other.
        File.WriteAllBytes(Folder + "/endless", new byte[(16 << 20) + 1]);
        Assert.Contains("/endless", Finish(new HttpRequest(server.Url + "/endless")).Error);
    }

    [Fact]
    public void Request_fails_when_no_data_arrives_within_the_idle_time_limit()
    {
        server.Faults.Set("/file", Fault.Stall);
        HttpRequest request;
        var idleTimeOut = 0.5f;
        // A busy machine may need longer for the first bytes, so try again with more time.
        do request = Finish(new HttpRequest(server.Url + "/file") { IdleTimeOut = idleTimeOut });
        while (request.DownloadedBytes == 0 && (idleTimeOut *= 2f) < 60f);
        // With this fault, the server sends only half of the 100 bytes.
        Assert.Equal((true, 50ul), (request.IsNetworkError, request.DownloadedBytes));
    }

    [Fact]
    public void Time_limit_of_a_request_also_holds_with_an_idle_time_limit()
    {
        server.Faults.Set("/file", Fault.Stall);
        Assert.True(Finish(new HttpRequest(server.Url + "/file") { TimeOut = 0.3f, IdleTimeOut = 600f }).IsNetworkError);
    }

    [Fact]
    public void Disposing_cancels_a_running_request()
    {
        server.Faults.Set("/file", Fault.Stall);
        var request = new HttpRequest(server.Url + "/file").Send();
        // With this fault, the server sends only half of the 100 bytes.
        WaitFor(() => request.DownloadedBytes == 50);
        Assert.Equal(0.5f, request.Progress);
        request.Dispose();
        WaitFor(() => request.IsDone);
    }

    [Theory]
    [InlineData(null, 40, 40, 60, 100)]
    [InlineData(Fault.IgnoredRange, 40, 0, 100, 100)]      // The server sends the whole file.
    public void Stream_reports_where_the_body_begins(Fault? fault, long from, long start, long length, long fileLength) => Wait(async () =>
    {
        if (fault is { } kind) server.Faults.Set("/file", kind);
        using var stream = await Open(from);
        Assert.Equal((start, length, fileLength), (stream.Start, stream.Length, stream.FileLength));
        // Each byte of the file is equal to its position.
        var buffer = new byte[8];
        Assert.Equal(8, await stream.Read(buffer));
        Assert.Equal(start, buffer[0]);
    });

    [Fact]
    public void Position_after_the_end_and_an_early_end_of_the_body_do_not_throw() => Wait(async () =>
    {
        // The file has 100 bytes, so the last one is at position 99.
        using var past = await Open(100);
        Assert.Equal((true, 100), (past.IsPastEnd, past.FileLength));

        server.Faults.Set("/file", Fault.CutBody);
        using var cut = await Open(0);
        var count = 0;
        var buffer = new byte[30];
        while (await cut.Read(buffer) is > 0 and var read) count += read;
        // With this fault, the server sends only half of the 100 bytes.
        Assert.Equal(50, count);

        server.Faults.Set("/file", Fault.Stall);
        using var stalled = await Open(0, readTimeOut: 0.3);
        await Assert.ThrowsAsync<TimeoutException>(async () => { while (await stalled.Read(buffer) > 0) { } });
    });

    /// <summary>
    /// Runs an asynchronous test and waits for its end. If the test method itself were asynchronous, the next tests would no longer run on
    /// the main thread.
    /// </summary>
    static void Wait(Func<Task> test) => Task.Run(test).GetAwaiter().GetResult();

    Task<HttpStream> Open(long from, double readTimeOut = 60) =>
        HttpStream.Open(server.Url + "/file", from, TimeSpan.FromMinutes(1), TimeSpan.FromSeconds(readTimeOut));
}
