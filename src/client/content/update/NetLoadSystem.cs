namespace Trelm.Content;

/// <summary>
/// Downloads several files at the same time. Checks the size and digest of each file and tries again if a download fails.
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

    readonly Dictionary<NetLoadTask, LoadInfo> mLoadInfos = [];
    readonly List<NetLoadTask> mNeedRemoveTasks = [];
    ulong mTotalLoadedBytes, mReuestLoadTotalBytes, mSpeed, mTotalLoadBytesInSec;
    int mTotalLoadedCount, mRequestLoadCount;
    float mCheckSpeedTimeStamp, mProgress;
    bool mIsUpdate;

    public event Action? NetAllFinishEvent;

    /// <summary>Raised when a file has been downloaded and checked. The handler may keep the byte array.</summary>
    public event Action<NetLoadParam, byte[]>? NetOneFinishEvent;

    /// <summary>
    /// Raised during the download with the finished share (0 to 1, never decreasing) and the number of
    /// bytes received in the last second or so.
    /// </summary>
    public event Action<float, ulong>? NetProgressEvent;

    /// <summary>Raised when all attempts for a file have failed. The other downloads continue.</summary>
    public event Action<NetLoadParam>? NetErrorEvent;

    public NetLoadTask AddTask(NetLoadParam param)
    {
        var task = new NetLoadTask(param.Url, param.Size, OnFinish, (task, _, bytes) => OnProgress(task, bytes), (task, _) => Retry(task));
        mLoadInfos.Add(task, new LoadInfo { LoadParam = param, LeftTryCount = param.MaxTryCount - 1 });
        return task;
    }

    public void Start()
    {
        Clear();
        foreach (var (task, info) in mLoadInfos)
        {
            task.Start();
            mReuestLoadTotalBytes += info.LoadParam.Size;
        }
    }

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

    public bool IsFinish() => mTotalLoadedCount == mRequestLoadCount;

    /// <summary>Called once per frame.</summary>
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

    bool OnFinish(NetLoadTask task, ulong downloadedBytes)
    {
        var param = mLoadInfos[task].LoadParam;
        var body = task.GetDownloadData()!;
        var isIntact = downloadedBytes == param.Size && HasExpectedDigest(param, body);
        if (!isIntact) return Retry(task);
        FinishTask(task, param, body);
        return false;
    }

    static bool HasExpectedDigest(NetLoadParam param, byte[] body) =>
        string.IsNullOrEmpty(param.Md5) || ZipHelper.GetMD5HashFromFile(body) == param.Md5;

    void FinishTask(NetLoadTask task, NetLoadParam param, byte[] body)
    {
        mNeedRemoveTasks.Add(task);
        mTotalLoadedCount++;
        OnProgress(task, (ulong)body.Length);
        NetOneFinishEvent?.Invoke(param, body);
        if (IsFinish()) NetAllFinishEvent?.Invoke();
    }

    bool Retry(NetLoadTask task)
    {
        var info = mLoadInfos[task];
        if (info.LeftTryCount <= 0)
        {
            mNeedRemoveTasks.Add(task);
            NetErrorEvent?.Invoke(info.LoadParam);
            return false;
        }
        mTotalLoadedBytes -= info.DownloadedBytes;
        info.DownloadedBytes = 0;
        info.LeftTryCount--;
        task.Restart();
        return true;
    }

    void OnProgress(NetLoadTask task, ulong downloadedBytes)
    {
        if (!mLoadInfos.TryGetValue(task, out var info)) return;
        var newBytes = downloadedBytes - info.DownloadedBytes;
        info.DownloadedBytes = downloadedBytes;
        mTotalLoadedBytes += newBytes;
        mTotalLoadBytesInSec += newBytes;
        var finishedShare = mReuestLoadTotalBytes > 0
            ? (float)mTotalLoadedBytes / mReuestLoadTotalBytes
            : (float)mTotalLoadedCount / mRequestLoadCount;
        mProgress = MathF.Min(MathF.Max(finishedShare, mProgress), 1f);
        if (mSpeed == 0 || Clock.RealTime - mCheckSpeedTimeStamp >= SpeedInterval)
        {
            mSpeed = mTotalLoadBytesInSec;
            mTotalLoadBytesInSec = 0;
            mCheckSpeedTimeStamp = Clock.RealTime;
        }
        NetProgressEvent?.Invoke(mProgress, mSpeed);
    }
}
