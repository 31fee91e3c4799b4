using System.Net;
using System.Net.Http.Headers;

namespace Trelm.Engine;

/// <summary>An HTTP response that is read in small parts, for files that are too large for the memory.</summary>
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

    /// <summary>Length of the response body in bytes, or -1 if the server doesn't report it.</summary>
    public long Length => response.Content.Headers.ContentLength ?? -1;

    /// <summary>
    /// The position in the file at which the response body begins. It is 0 if the server ignored the requested position and sends the whole
    /// file.
    /// </summary>
    public long Start
    {
        get
        {
            if (response.StatusCode != HttpStatusCode.PartialContent) return 0;
            return response.Content.Headers.ContentRange?.From ?? 0;
        }
    }

    /// <summary>True if the requested position is at or after the end of the file.</summary>
    public bool IsPastEnd => response.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable;

    /// <summary>Length of the whole file in bytes, or -1 if the server doesn't report it.</summary>
    public long FileLength =>
        response.Content.Headers.ContentRange is { } range ? range.Length ?? -1 : Length;

    /// <summary>
    /// Requests a file and reads the headers of the response. Throws if the connection fails or takes too long, if the response is a web
    /// page, and for every error status except the one that <see cref="IsPastEnd"/> reports.
    /// </summary>
    /// <param name="url">The address of the file.</param>
    /// <param name="from">The position in the file at which the response should begin.</param>
    /// <param name="connectTimeOut">Time limit for the headers of the response.</param>
    /// <param name="readTimeOut">Time limit for each call of <see cref="Read"/>.</param>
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
                // Public networks answer every request with a login page until the user has logged in. Don't mistake this page for the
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
    /// Reads the next bytes and returns their number. Returns 0 at the end of the body, and also if the connection ends too early. Throws
    /// if nothing arrives within the time limit.
    /// </summary>
    public async Task<int> Read(Memory<byte> buffer)
    {
        using var limit = new CancellationTokenSource(readTimeOut);
        try { return await body.ReadAsync(buffer, limit.Token).ConfigureAwait(false); }
        catch (HttpIOException exception) when (exception.HttpRequestError == HttpRequestError.ResponseEnded) { return 0; }
        catch (OperationCanceledException) { throw new TimeoutException($"No data arrived for {readTimeOut.TotalSeconds} s."); }
    }

    /// <summary>Closes the connection, even when the body was not read to its end.</summary>
    public void Dispose() => response.Dispose();
}
