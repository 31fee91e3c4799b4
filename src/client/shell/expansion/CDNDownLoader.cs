using System.Diagnostics.CodeAnalysis;

namespace Trelm.Shell;

/// <summary>Downloads a large file over many frames and goes on from what is stored already.</summary>
public sealed class CDNDownLoader
{
    public const int oneReadLen = 16384;
    public const int ReadWriteTimeOut = 2000;
    public const int TimeOutWait = 5000;

    bool showTip;

    public double progress { get; private set; }
    public bool isDone { get; private set; }
    public bool isStop { get; private set; }

    public void Stop() => isStop = !isStop;

    /// <summary>Asks the server for a file's length without reading the file.</summary>
    public static IEnumerator<Wait> GetFileTotalLength(string url, Action<bool, long> callback)
    {
        var opening = Open(url, 0);
        yield return Wait.Until(() => opening.IsCompleted);
        if (Failed(opening, "GetFileTotalLengthError:"))
        {
            callback(false, 0);
            yield break;
        }
        using (opening.Result) { }
        callback(opening.Result.Length >= 0, Math.Max(opening.Result.Length, 0));
    }

    /// <param name="callback">Whether the file is complete, and if not, whether the user should be asked: an early end of the answer only calls for another start.</param>
    public IEnumerator<Wait> Start(string url, string filePath, Action<bool, bool> callback)
    {
        (isDone, showTip) = (false, !TryOpen(filePath, out var file));
        if (file != null)
        {
            using (file)
                foreach (var wait in Download(url, file)) yield return wait;
        }
        if (isDone) progress = 1;
        callback(isDone, showTip);
    }

    IEnumerable<Wait> Download(string url, FileStream file)
    {
        var opening = Open(url, file.Length);
        yield return Wait.Until(() => opening.IsCompleted);
        if (showTip = Failed(opening, "下载出错：")) yield break;
        using var stream = opening.Result;
        if (stream.IsPastEnd)
        {
            isDone = stream.FileLength == file.Length;
            // longer than the server's file: it can't be a part of it
            if (!isDone) file.SetLength(0);
            yield break;
        }
        // a server that ignores the range sends the file from its beginning
        if (stream.Start != file.Length) file.SetLength(0);
        file.Position = file.Length;
        var total = stream.Length < 0 ? long.MaxValue : file.Length + stream.Length;
        isDone = file.Length == total;
        var block = new byte[oneReadLen];
        while (!isDone)
        {
            var reading = stream.Read(block);
            yield return Wait.Until(() => reading.IsCompleted);
            if (showTip = Failed(reading, "下载出错：") || !TryWrite(file, block.AsSpan(0, reading.Result))) yield break;
            if (reading.Result == 0)
            {
                // without a stated length the end of the answer is the end of the file
                isDone = total == long.MaxValue;
                yield break;
            }
            isDone = file.Length == total;
            progress = (double)file.Length / total;
        }
    }

    static Task<HttpStream> Open(string url, long from)
    {
        try { return HttpStream.Open(url, from, TimeSpan.FromMilliseconds(TimeOutWait), TimeSpan.FromMilliseconds(ReadWriteTimeOut)); }
        catch (Exception exception) { return Task.FromException<HttpStream>(exception); }
    }

    static bool Failed(Task task, string text)
    {
        if (task.IsCompletedSuccessfully) return false;
        Log.Error(text + task.Exception?.GetBaseException().Message);
        return true;
    }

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

    static bool TryWrite(FileStream file, ReadOnlySpan<byte> block)
    {
        try
        {
            file.Write(block);
            return true;
        }
        catch (Exception exception) { return WriteFailed(exception); }
    }

    static bool WriteFailed(Exception exception)
    {
        Log.Error("写入文件错误：" + exception.Message);
        return false;
    }
}
