using System.Net;
using System.Net.Http.Headers;

namespace Trelm.Engine;

/// <summary>An HTTP answer that is read piece by piece, for files too large for memory.</summary>
public sealed class HttpStream : IDisposable
{
    readonly HttpResponseMessage response;
    readonly Stream body;
    readonly TimeSpan readTimeOut;

    HttpStream(HttpResponseMessage response, Stream body, TimeSpan readTimeOut) =>
        (this.response, this.body, this.readTimeOut) = (response, body, readTimeOut);

    /// <summary>Length of the body that follows, or -1 when the server doesn't say.</summary>
    public long Length => response.Content.Headers.ContentLength ?? -1;

    /// <summary>Where in the file the body begins: 0 when the server ignored the range.</summary>
    public long Start => response.StatusCode == HttpStatusCode.PartialContent ? response.Content.Headers.ContentRange?.From ?? 0 : 0;

    /// <summary>The server has no bytes from the asked position on.</summary>
    public bool IsPastEnd => response.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable;

    /// <summary>Length of the whole file as far as the answer tells it, or -1.</summary>
    public long FileLength =>
        response.Content.Headers.ContentRange is { } range ? range.Length ?? -1 : Length;

    /// <summary>Connects and reads the headers. Throws on a failed connection, a time-out, a web page and every error status but "no such range".</summary>
    public static async Task<HttpStream> Open(string url, long from, TimeSpan connectTimeOut, TimeSpan readTimeOut)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(url, UriKind.Absolute));
        if (from > 0) request.Headers.Range = new RangeHeaderValue(from, null);
        using var limit = new CancellationTokenSource(connectTimeOut);
        HttpResponseMessage? response = null;
        try
        {
            response = await HttpRequest.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
            if (response.StatusCode != HttpStatusCode.RequestedRangeNotSatisfiable)
            {
                response.EnsureSuccessStatusCode();
                // public networks answer in place of others until somebody logs in: their page is no file
                if (response.Content.Headers.ContentType?.MediaType == "text/html") throw new InvalidDataException($"{url} answers with a web page.");
            }
            return new HttpStream(response, await response.Content.ReadAsStreamAsync(limit.Token).ConfigureAwait(false), readTimeOut);
        }
        catch (Exception exception)
        {
            response?.Dispose();
            if (exception is not OperationCanceledException) throw;
            throw new TimeoutException($"{url} did not answer within {connectTimeOut.TotalSeconds} s.");
        }
    }

    /// <summary>Gives the number of bytes read, 0 at the end, be it early or not; throws when nothing arrives within the time-out.</summary>
    public async Task<int> Read(Memory<byte> buffer)
    {
        using var limit = new CancellationTokenSource(readTimeOut);
        try { return await body.ReadAsync(buffer, limit.Token).ConfigureAwait(false); }
        catch (HttpIOException exception) when (exception.HttpRequestError == HttpRequestError.ResponseEnded) { return 0; }
        catch (OperationCanceledException) { throw new TimeoutException($"No data came for {readTimeOut.TotalSeconds} s."); }
    }

    /// <summary>Closes the connection, whatever is left of the body.</summary>
    public void Dispose() => response.Dispose();
}
