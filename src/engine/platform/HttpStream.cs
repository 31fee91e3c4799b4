using System.Net;
using System.Net.Http.Headers;

namespace Trelm.Engine;

/// <summary>An HTTP response that is read piece by piece, for files that are too large for memory.</summary>
public sealed class HttpStream : IDisposable
{
    readonly HttpResponseMessage response;
    readonly Stream body;
    readonly TimeSpan readTimeOut;

    HttpStream(HttpResponseMessage response, Stream body, TimeSpan readTimeOut)
    {
        this.response = response;
        this.body = body;
        this.readTimeOut = readTimeOut;
    }

    /// <summary>Length of the response body in bytes, or -1 when the server does not say.</summary>
    public long Length => response.Content.Headers.ContentLength ?? -1;

    /// <summary>The position in the file at which the body begins. It is 0 when the server ignored the requested position.</summary>
    public long Start
    {
        get
        {
            if (response.StatusCode != HttpStatusCode.PartialContent) return 0;
            return response.Content.Headers.ContentRange?.From ?? 0;
        }
    }

    /// <summary>True when the file ends before or at the requested position.</summary>
    public bool IsPastEnd => response.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable;

    /// <summary>Length of the whole file in bytes, or -1 when the response does not tell it.</summary>
    public long FileLength =>
        response.Content.Headers.ContentRange is { } range ? range.Length ?? -1 : Length;

    /// <summary>
    /// Sends the request and reads the headers of the response. Throws when the connection fails or takes too long, when the response is a
    /// web page, and for every error status except the one that <see cref="IsPastEnd"/> stands for.
    /// </summary>
    public static async Task<HttpStream> Open(string url, long from, TimeSpan connectTimeOut, TimeSpan readTimeOut)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(url, UriKind.Absolute));
        if (from > 0) request.Headers.Range = new RangeHeaderValue(from, null);
        using var limit = new CancellationTokenSource(connectTimeOut);
        HttpResponseMessage? response = null;
        try
        {
            response = await HttpRequest.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token)
                .ConfigureAwait(false);
            if (response.StatusCode != HttpStatusCode.RequestedRangeNotSatisfiable)
            {
                response.EnsureSuccessStatusCode();
                // Public networks answer every request with their login page until the user has logged in. Do not take this page for the
                // file.
                var isWebPage = response.Content.Headers.ContentType?.MediaType == "text/html";
                if (isWebPage) throw new InvalidDataException($"{url} answers with a web page.");
            }
            var body = await response.Content.ReadAsStreamAsync(limit.Token).ConfigureAwait(false);
            return new HttpStream(response, body, readTimeOut);
        }
        catch (Exception exception)
        {
            response?.Dispose();
            if (exception is not OperationCanceledException) throw;
            throw new TimeoutException($"{url} did not answer within {connectTimeOut.TotalSeconds} s.");
        }
    }

    /// <summary>
    /// Reads the next bytes and returns their number, or 0 at the end, even when the connection ended too early. Throws when nothing
    /// arrives within the time limit.
    /// </summary>
    public async Task<int> Read(Memory<byte> buffer)
    {
        using var limit = new CancellationTokenSource(readTimeOut);
        try { return await body.ReadAsync(buffer, limit.Token).ConfigureAwait(false); }
        catch (HttpIOException exception) when (exception.HttpRequestError == HttpRequestError.ResponseEnded) { return 0; }
        catch (OperationCanceledException) { throw new TimeoutException($"No data came for {readTimeOut.TotalSeconds} s."); }
    }

    /// <summary>Closes the connection, even when the body was not read to its end.</summary>
    public void Dispose() => response.Dispose();
}
