using System.Diagnostics;
using System.Text;

namespace Trelm.Engine;

/// <summary>
/// An HTTP request whose whole response is kept in memory. After <see cref="Send"/>, the main thread checks <see cref="IsDone"/> in every
/// frame.
/// </summary>
public sealed class HttpRequest : IDisposable
{
    /// <summary>The client for all requests. It has no time limit of its own, because each request sets its limits.</summary>
    internal static readonly HttpClient Client =
        new(new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5), Proxy = new OutsideProxy() })
        {
            Timeout = Timeout.InfiniteTimeSpan,
        };

    readonly CancellationTokenSource cancellation = new();
    readonly HttpRequestMessage message;
    volatile bool isDone;
    long downloadedBytes, expectedBytes;
    bool isSent;

    /// <summary>Time at which the request was sent, as a timestamp of <see cref="Stopwatch"/>.</summary>
    long sendTime;

    public HttpRequest(string url, string method = "GET", byte[]? body = null)
    {
        Url = url;
        message = new HttpRequestMessage { Method = new HttpMethod(method) };
        if (body != null) message.Content = new ByteArrayContent(body);
    }

    public string Url { get; }

    /// <summary>
    /// Time limit for the whole request, in seconds since <see cref="Send"/>. A request that takes longer is cancelled. 0 means no limit.
    /// </summary>
    public float TimeOut { get; set; }

    /// <summary>
    /// The request is cancelled when no data arrives for this number of seconds. 0 means no limit. Use this instead of <see
    /// cref="TimeOut"/> for large files.
    /// </summary>
    public float IdleTimeOut { get; set; }

    /// <summary>
    /// Greatest accepted length of the response body in bytes. A longer body makes the request fail, so that a server cannot fill the
    /// memory.
    /// </summary>
    public long MaxLength { get; set; } = 16 << 20;

    /// <summary>True when the response has arrived or the request has failed.</summary>
    public bool IsDone => isDone;
    public ulong DownloadedBytes => (ulong)Interlocked.Read(ref downloadedBytes);

    /// <summary>The share of the body that has been received, from 0 to 1. It stays 0 while the length of the body is unknown.</summary>
    public float Progress
    {
        get
        {
            if (isDone) return 1f;
            var length = Interlocked.Read(ref expectedBytes);
            return length > 0 ? (float)((double)DownloadedBytes / length) : 0f;
        }
    }

    /// <summary>True if no complete response arrived.</summary>
    public bool IsNetworkError { get; private set; }

    /// <summary>True if the server answered with a status of 400 or more.</summary>
    public bool IsHttpError { get; private set; }

    /// <summary>Description of the error, or null if there is none.</summary>
    public string? Error { get; private set; }

    public bool Failed => isDone && (IsNetworkError || IsHttpError || !string.IsNullOrEmpty(Error));

    /// <summary>The HTTP status code of the response, or 0 if none arrived.</summary>
    public int Status { get; private set; }
    public byte[] Body { get; private set; } = [];

    /// <summary>The body as UTF-8, without a byte order mark.</summary>
    public string Text => Encoding.UTF8.GetString(Body.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Body.AsSpan(3) : Body);

    /// <summary>Adds a header and returns this request.</summary>
    public HttpRequest Header(string name, string value)
    {
        // Headers that describe the body, such as Content-Type, are only accepted by the content.
        if (!message.Headers.TryAddWithoutValidation(name, value))
            (message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value);
        return this;
    }

    /// <summary>Starts the request and returns it. An invalid address does not throw an exception, but makes the request fail.</summary>
    public HttpRequest Send()
    {
        if (isSent) throw new InvalidOperationException($"The request to {Url} has been sent already. Make a new request instead.");
        isSent = true;
        sendTime = Stopwatch.GetTimestamp();
        RestartTimeOut();
        _ = Task.Run(Run);
        return this;
    }

    /// <summary>Cancels the request if it is still running.</summary>
    public void Dispose() => cancellation.Cancel();

    /// <summary>
    /// Cancels the request after <see cref="IdleTimeOut"/> from now, or earlier when <see cref="TimeOut"/> has passed since it was sent.
    /// </summary>
    void RestartTimeOut()
    {
        var remaining = IdleTimeOut > 0f ? IdleTimeOut : double.PositiveInfinity;
        if (TimeOut > 0f) remaining = Math.Min(remaining, TimeOut - Stopwatch.GetElapsedTime(sendTime).TotalSeconds);
        if (double.IsFinite(remaining)) cancellation.CancelAfter(TimeSpan.FromSeconds(Math.Max(0.0, remaining)));
    }

    /// <summary>Sends the request and receives the response. Runs on other threads.</summary>
    async Task Run()
    {
        try
        {
            message.RequestUri = new Uri(Url, UriKind.Absolute);
            using var response =
                await Client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, cancellation.Token).ConfigureAwait(false);
            Status = (int)response.StatusCode;
            IsHttpError = Status >= 400;
            if (IsHttpError) Error = $"HTTP/1.1 {Status} {response.ReasonPhrase}";
            Body = await ReadBody(response).ConfigureAwait(false);
        }
        catch (Exception exception)
        {
            IsNetworkError = true;
            Error ??= exception is OperationCanceledException ? "Request timeout" : exception.GetBaseException().Message;
        }
        finally
        {
            message.Dispose();
            isDone = true;
        }
    }

    /// <summary>Returns the whole body of the response.</summary>
    async Task<byte[]> ReadBody(HttpResponseMessage response)
    {
        var length = response.Content.Headers.ContentLength ?? 0;
        Interlocked.Exchange(ref expectedBytes, length);
        CheckLength(length);
        await using var source = await response.Content.ReadAsStreamAsync(cancellation.Token).ConfigureAwait(false);
        // If the length is known, create the buffer in its final size: growing it would need twice the memory for a large file. If the
        // server announces too great a length, the unused part is never written and takes no physical memory.
        var body = new byte[length > 0 ? length : 1024];
        var count = 0;
        while (true)
        {
            if (count == body.Length)
            {
                if (count == length) break;
                // One byte more than allowed is enough to notice that the body is too long.
                Array.Resize(ref body, checked((int)Math.Min(2L * count, MaxLength + 1)));
            }
            var read = await source.ReadAsync(body.AsMemory(count), cancellation.Token).ConfigureAwait(false);
            if (read == 0) break;
            RestartTimeOut();
            count += read;
            CheckLength(count);
            Interlocked.Exchange(ref downloadedBytes, count);
        }
        return count == body.Length ? body : body[..count];
    }

    /// <summary>Throws if the body is longer than <see cref="MaxLength"/>.</summary>
    void CheckLength(long length)
    {
        if (length > MaxLength) throw new InvalidDataException($"{Url} answers with more than {MaxLength} bytes");
    }
}
