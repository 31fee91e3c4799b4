namespace Trelm.Content;

/// <summary>
/// Downloads several files at the same time. Each file is checked by its size and its MD5 hash, and downloaded again if something is wrong.
/// </summary>
public sealed class NetLoadSystem
{
    /// <summary>Download state of one file.</summary>
    public sealed class LoadInfo
    {
        public NetLoadParam LoadParam;
        public ulong DownloadedBytes;

        /// <summary>Number of attempts left after the current one.</summary>
        public int LeftTryCount;
    }

    /// <summary>Shortest time in seconds over which the download speed is measured.</summary>
    const float SpeedInterval = 1f;

    /// <summary>The downloads and their state.</summary>
    readonly Dictionary<NetLoadTask, LoadInfo> mLoadInfos = [];

    /// <summary>
    /// Finished downloads. They are removed in the next frame, because the list of downloads must not change while <see cref="Update"/>
    /// goes through it.
    /// </summary>
    readonly List<NetLoadTask> mNeedRemoveTasks = [];

    /// <summary>Number of bytes that were received so far.</summary>
    ulong mTotalLoadedBytes;

    /// <summary>Size of all files in bytes, or 0 if it is unknown.</summary>
    ulong mReuestLoadTotalBytes;

    /// <summary>Number of bytes that were received between the last two measurements of the speed.</summary>
    ulong mSpeed;

    /// <summary>Number of bytes that were received since the last measurement of the speed.</summary>
    ulong mTotalLoadBytesInSec;

    /// <summary>Time of the last measurement of the speed, in seconds since the start of the program.</summary>
    float mCheckSpeedTimeStamp;

    /// <summary>Number of files that were downloaded and checked.</summary>
    int mTotalLoadedCount;

    /// <summary>Number of files that have to be downloaded.</summary>
    int mRequestLoadCount;

    /// <summary>Finished part of all files, from 0 to 1.</summary>
    float mProgress;

    /// <summary>True while <see cref="Update"/> goes through the list of downloads, which must not change then.</summary>
    bool mIsUpdate;

    /// <summary>Raised when all files have been downloaded.</summary>
    public event Action? NetAllFinishEvent;

    /// <summary>Raised when a file has been downloaded and checked. The handler may keep the byte array.</summary>
    public event Action<NetLoadParam, byte[]>? NetOneFinishEvent;

    /// <summary>
    /// Raised during the download. The first value is the finished part of all files, from 0 to 1, and never decreases. The second one is
    /// the number of bytes that were received in about the last second.
    /// </summary>
    public event Action<float, ulong>? NetProgressEvent;

    /// <summary>Raised when all attempts for a file have failed. The other downloads continue.</summary>
    public event Action<NetLoadParam>? NetErrorEvent;

    /// <summary>Adds a file to the downloads. They begin when <see cref="Start"/> is called.</summary>
    public NetLoadTask AddTask(NetLoadParam param)
    {
        var task = new NetLoadTask(param.Url, param.Size, OnFinish, (task, _, bytes) => OnProgress(task, bytes), (task, _) => Retry(task));
        mLoadInfos.Add(task, new LoadInfo { LoadParam = param, LeftTryCount = param.MaxTryCount - 1 });
        return task;
    }

    /// <summary>Starts all downloads.</summary>
    public void Start()
    {
        // This only resets the counters. The list of downloads stays.
        Clear();
        foreach (var (task, info) in mLoadInfos)
        {
            task.Start();
            mReuestLoadTotalBytes += info.LoadParam.Size;
        }
    }

    /// <summary>
    /// Resets the numbers of received files and bytes, and counts the files that have to be downloaded. <see cref="Start"/> adds up their
    /// sizes afterwards.
    /// </summary>
    public void Clear()
    {
        mTotalLoadedBytes = 0;
        mSpeed = 0;
        mTotalLoadBytesInSec = 0;
        mReuestLoadTotalBytes = 0;
        mTotalLoadedCount = 0;
        mRequestLoadCount = mLoadInfos.Count;
        mCheckSpeedTimeStamp = Clock.RealTime;
    }

    /// <summary>Returns true when all files have been downloaded.</summary>
    public bool IsFinish() => mTotalLoadedCount == mRequestLoadCount;

    /// <summary>Advances all downloads. Call this once per frame.</summary>
    public void Update()
    {
        if (IsFinish()) return;
        foreach (var task in mNeedRemoveTasks) mLoadInfos.Remove(task);
        mNeedRemoveTasks.Clear();
        mIsUpdate = true;
        try
        {
            foreach (var task in mLoadInfos.Keys) task.Update();
        }
        finally { mIsUpdate = false; }
        if (IsFinish()) Reset();
    }

    /// <summary>
    /// Stops all downloads and removes them. If an event handler calls this during <see cref="Update"/>, they are only stopped.
    /// </summary>
    public void Reset()
    {
        foreach (var task in mLoadInfos.Keys) task.Reset();
        if (mIsUpdate) return;
        mLoadInfos.Clear();
        mNeedRemoveTasks.Clear();
        Clear();
    }

    /// <summary>Checks a file that was received completely. Returns true if it is damaged and is downloaded again.</summary>
    bool OnFinish(NetLoadTask task, ulong downloadedBytes)
    {
        var param = mLoadInfos[task].LoadParam;
        var body = task.GetDownloadData()!;
        var isIntact = downloadedBytes == param.Size && HasExpectedHash(param, body);
        if (!isIntact) return Retry(task);
        FinishTask(task, param, body);
        return false;
    }

    /// <summary>Returns true when the file has the expected MD5 hash, or when no hash is given.</summary>
    static bool HasExpectedHash(NetLoadParam param, byte[] body) =>
        string.IsNullOrEmpty(param.Md5) || ZipHelper.GetMD5HashFromFile(body) == param.Md5;

    /// <summary>Counts a file as downloaded, and passes it to the event handlers.</summary>
    void FinishTask(NetLoadTask task, NetLoadParam param, byte[] body)
    {
        mNeedRemoveTasks.Add(task);
        mTotalLoadedCount++;
        OnProgress(task, (ulong)body.Length);
        NetOneFinishEvent?.Invoke(param, body);
        if (IsFinish()) NetAllFinishEvent?.Invoke();
    }

    /// <summary>Starts the next attempt to download a file. Returns false and reports an error if no attempt is left.</summary>
    bool Retry(NetLoadTask task)
    {
        var info = mLoadInfos[task];
        if (info.LeftTryCount <= 0)
        {
            mNeedRemoveTasks.Add(task);
            NetErrorEvent?.Invoke(info.LoadParam);
            return false;
        }
        // The file is downloaded from its start again.
        mTotalLoadedBytes -= info.DownloadedBytes;
        info.DownloadedBytes = 0;
        info.LeftTryCount--;
        task.Restart();
        return true;
    }

    /// <summary>Updates the progress and the speed after a file has received more data.</summary>
    void OnProgress(NetLoadTask task, ulong downloadedBytes)
    {
        if (!mLoadInfos.TryGetValue(task, out var info)) return;
        var newBytes = downloadedBytes - info.DownloadedBytes;
        info.DownloadedBytes = downloadedBytes;
        mTotalLoadedBytes += newBytes;
        mTotalLoadBytesInSec += newBytes;
        // If the sizes are unknown, calculate the progress from the number of files.
        var finishedShare = mReuestLoadTotalBytes > 0
            ? (float)mTotalLoadedBytes / mReuestLoadTotalBytes
            : (float)mTotalLoadedCount / mRequestLoadCount;
        mProgress = MathF.Min(MathF.Max(finishedShare, mProgress), 1f);
        // Measure the speed once per second. While it is 0, measure at every call, so that the first value appears at once.
        if (mSpeed == 0 || Clock.RealTime - mCheckSpeedTimeStamp >= SpeedInterval)
        {
            mSpeed = mTotalLoadBytesInSec;
            mTotalLoadBytesInSec = 0;
            mCheckSpeedTimeStamp = Clock.RealTime;
        }
        NetProgressEvent?.Invoke(mProgress, mSpeed);
    }
}
