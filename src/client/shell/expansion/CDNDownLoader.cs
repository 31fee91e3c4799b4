using System.Diagnostics.CodeAnalysis;

namespace Trelm.Shell;

/// <summary>Downloads a large file over many frames, and continues a download that was interrupted.</summary>
public sealed class CDNDownLoader
{
    /// <summary>Largest number of bytes that are read at once.</summary>
    public const int oneReadLen = 16384;

    /// <summary>Milliseconds to wait for the next data.</summary>
    public const int ReadWriteTimeOut = 2000;

    /// <summary>Milliseconds to wait for the connection.</summary>
    public const int TimeOutWait = 5000;

    /// <summary>Beginning of the log entries about a failed download. It means "Download error:".</summary>
    const string DownloadError = "下载出错：";

    /// <summary>True when the last download has failed with an error that the player has to be told.</summary>
    bool showTip;

    /// <summary>Stored part of the file, from 0 to 1.</summary>
    public double progress { get; private set; }

    /// <summary>True when the file is complete.</summary>
    public bool isDone { get; private set; }

    public bool isStop { get; private set; }

    /// <summary>Changes <see cref="isStop"/>, which has no effect on the download.</summary>
    public void Stop() => isStop = !isStop;

    /// <summary>Requests the length of a file from the server without downloading the file.</summary>
    /// <param name="callback">Called with two values: whether the server has told the length, and the length in bytes.</param>
    public static IEnumerator<Wait> GetFileTotalLength(string url, Action<bool, long> callback)
    {
        var opening = Open(url, from: 0);
        yield return Wait.Until(() => opening.IsCompleted);
        if (Failed(opening, "GetFileTotalLengthError:"))
        {
            callback(false, 0);
            yield break;
        }
        // The length comes from the headers of the response, so it can be read after the stream was closed.
        var stream = opening.Result;
        stream.Dispose();
        var isLengthKnown = stream.Length >= 0;
        callback(isLengthKnown, Math.Max(stream.Length, 0));
    }

    /// <summary>Downloads the part of a file that is not stored yet.</summary>
    /// <param name="callback">
    /// Called with two values: whether the file is complete, and whether the player has to be told of an error. If both are false, the
    /// download only has to be started again, for example because the connection was closed early.
    /// </param>
    public IEnumerator<Wait> Start(string url, string filePath, Action<bool, bool> callback)
    {
        isDone = false;
        showTip = !TryOpen(filePath, out var file);
        if (file != null)
        {
            using (file)
                foreach (var wait in Download(url, file)) yield return wait;
        }
        if (isDone) progress = 1;
        callback(isDone, showTip);
    }

    /// <summary>Appends the missing part of the server's file to the stored one, block by block.</summary>
    IEnumerable<Wait> Download(string url, FileStream file)
    {
        var opening = Open(url, file.Length);
        yield return Wait.Until(() => opening.IsCompleted);
        showTip = Failed(opening, DownloadError);
        if (showTip) yield break;
        using var stream = opening.Result;
        // The server has no data after the stored part. So this part is either the whole file or longer than it.
        if (stream.IsPastEnd)
        {
            isDone = stream.FileLength == file.Length;
            // Data that is longer than the server's file cannot be a part of it. Discard it, so that the next start begins anew.
            if (!isDone) file.SetLength(0);
            yield break;
        }
        // If the server ignores the requested position and sends the whole file, discard the part that is already stored.
        if (stream.Start != file.Length) file.SetLength(0);
        file.Position = file.Length;
        var isLengthKnown = stream.Length >= 0;
        // Without a known length, the loop ends only when the server's response ends.
        var totalLength = isLengthKnown ? file.Length + stream.Length : long.MaxValue;
        isDone = file.Length == totalLength;
        var block = new byte[oneReadLen];
        while (!isDone)
        {
            var reading = stream.Read(block);
            yield return Wait.Until(() => reading.IsCompleted);
            showTip = Failed(reading, DownloadError) || !TryWrite(file, block.AsSpan(0, reading.Result));
            if (showTip) yield break;
            if (reading.Result == 0)
            {
                // The response has ended. Without a known length, this is the end of the file. Otherwise, the connection was closed too
                // early, and the callback of Start() has to start the download again.
                isDone = !isLengthKnown;
                yield break;
            }
            isDone = file.Length == totalLength;
            progress = (double)file.Length / totalLength;
        }
    }

    /// <summary>Requests a file from the given byte on. If this fails, the returned task contains the error.</summary>
    static Task<HttpStream> Open(string url, long from)
    {
        var connectTimeOut = TimeSpan.FromMilliseconds(TimeOutWait);
        var readTimeOut = TimeSpan.FromMilliseconds(ReadWriteTimeOut);
        try { return HttpStream.Open(url, from, connectTimeOut, readTimeOut); }
        catch (Exception exception) { return Task.FromException<HttpStream>(exception); }
    }

    /// <summary>Returns true when a task has failed, and logs its error after the given text.</summary>
    static bool Failed(Task task, string text)
    {
        if (task.IsCompletedSuccessfully) return false;
        Log.Error(text + task.Exception?.GetBaseException().Message);
        return true;
    }

    /// <summary>Opens the stored part of the file, or creates an empty file. Logs an error and returns false when this fails.</summary>
    static bool TryOpen(string path, [NotNullWhen(true)] out FileStream? file)
    {
        file = null;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            file = new FileStream(path, FileMode.OpenOrCreate, FileAccess.Write);
            return true;
        }
        catch (Exception exception) { return WriteFailed(exception); }
    }

    /// <summary>Writes a block to the file. Logs an error and returns false when this fails.</summary>
    static bool TryWrite(FileStream file, ReadOnlySpan<byte> block)
    {
        try
        {
            file.Write(block);
            return true;
        }
        catch (Exception exception) { return WriteFailed(exception); }
    }

    /// <summary>Logs that the file could not be written. Always returns false, so that callers can return its result.</summary>
    static bool WriteFailed(Exception exception)
    {
        // "Error when writing the file:"
        Log.Error("写入文件错误：" + exception.Message);
        return false;
    }
}
