namespace Trelm.Content;

/// <summary>The download of one file. Each call of <see cref="Start"/> begins a new attempt.</summary>
/// <param name="size">Highest number of bytes that are accepted.</param>
/// <param name="finish">
/// Called with the number of received bytes when the file was received. Returns true if it has started a new attempt.
/// </param>
/// <param name="progress">Called in each frame with the finished part, from 0 to 1, and the number of received bytes.</param>
/// <param name="error">Called with a message when an attempt has failed. Returns true if it has started a new attempt.</param>
public sealed class NetLoadTask(
    string url,
    ulong size,
    Func<NetLoadTask, ulong, bool> finish,
    Action<NetLoadTask, float, ulong> progress,
    Func<NetLoadTask, string, bool> error)
{
    /// <summary>The states of a download: not started, running, and completely received.</summary>
    public enum TaskProgress { Wait = 0, Run = 1, Finish = 2 }

    /// <summary>
    /// Seconds without any received data after which a download fails. The total time is not limited, because large files take long.
    /// </summary>
    internal static float IdleTimeOut = 15f;

    HttpRequest? request;

    static NetLoadTask() => App.RunEnded += static () => IdleTimeOut = 15f;

    public string mUrl { get; } = url;
    public TaskProgress mTaskProgress { get; private set; }

    public void Start()
    {
        Reset();
        mTaskProgress = TaskProgress.Run;
        request = new HttpRequest(mUrl) { IdleTimeOut = IdleTimeOut, MaxLength = (long)size }.Send();
    }

    public void Restart() => Start();

    public void Reset()
    {
        mTaskProgress = TaskProgress.Wait;
        DestroyWebRequest();
    }

    public void DestroyWebRequest()
    {
        request?.Dispose();
        request = null;
    }

    /// <summary>Returns the received file, or null if there is no request.</summary>
    public byte[]? GetDownloadData() => request?.Body;

    /// <summary>
    /// Checks the download once per frame, and calls one of the callbacks: for progress, for success, or for an error. If the callback has
    /// not started a new attempt, the request is no longer needed and is closed.
    /// </summary>
    public void Update()
    {
        if (mTaskProgress != TaskProgress.Run || request == null) return;
        if (!request.IsDone)
        {
            progress(this, request.Progress, request.DownloadedBytes);
            return;
        }
        if (request.Failed)
        {
            var isRestarted = error(this, request.Error ?? "");
            if (!isRestarted) Reset();
            return;
        }
        mTaskProgress = TaskProgress.Finish;
        var isRepeated = finish(this, request.DownloadedBytes);
        if (!isRepeated) DestroyWebRequest();
    }
}
