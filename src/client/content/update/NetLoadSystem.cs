namespace Trelm.Content;

/// <summary>Downloads a set of files at the same time, each checked by size and digest and tried again when it fails.</summary>
public sealed class NetLoadSystem
{
    /// <summary>How far one file has come.</summary>
    public sealed class LoadInfo
    {
        public NetLoadParam LoadParam;
        public ulong DownloadedBytes;

        /// <summary>Attempts allowed after the current one.</summary>
        public int LeftTryCount;
    }

    const float SpeedWindow = 1f;

    readonly Dictionary<NetLoadTask, LoadInfo> mLoadInfos = [];
    readonly List<NetLoadTask> mNeedRemoveTasks = [];
    ulong mTotalLoadedBytes, mReuestLoadTotalBytes, mSpeed, mTotalLoadBytesInSec;
    int mTotalLoadedCount, mRequestLoadCount;
    float mCheckSpeedTimeStamp, mProgress;
    bool mIsUpdate;

    public event Action? NetAllFinishEvent;

    /// <summary>A file has passed its checks; the body belongs to the handler.</summary>
    public event Action<NetLoadParam, byte[]>? NetOneFinishEvent;

    /// <summary>Share of the whole, never falling, and the bytes received in the last window of at least a second.</summary>
    public event Action<float, ulong>? NetProgressEvent;

    /// <summary>A file has used up its attempts; the others go on.</summary>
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
        mTotalLoadedBytes = mSpeed = mTotalLoadBytesInSec = mReuestLoadTotalBytes = 0;
        mTotalLoadedCount = 0;
        mRequestLoadCount = mLoadInfos.Count;
        mCheckSpeedTimeStamp = Clock.RealTime;
    }

    public bool IsFinish() => mTotalLoadedCount == mRequestLoadCount;

    /// <summary>One step, to be called once a frame.</summary>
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

    /// <summary>Stops every download; asked for by a handler during a step it leaves the set as it is.</summary>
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
        if (downloadedBytes != param.Size || !string.IsNullOrEmpty(param.Md5) && ZipHelper.GetMD5HashFromFile(body) != param.Md5) return Retry(task);
        FinishTask(task, param, body);
        return false;
    }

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
        var delta = downloadedBytes - info.DownloadedBytes;
        info.DownloadedBytes = downloadedBytes;
        mTotalLoadedBytes += delta;
        mTotalLoadBytesInSec += delta;
        var share = mReuestLoadTotalBytes > 0 ? (float)mTotalLoadedBytes / mReuestLoadTotalBytes : (float)mTotalLoadedCount / mRequestLoadCount;
        mProgress = MathF.Min(MathF.Max(share, mProgress), 1f);
        if (mSpeed == 0 || Clock.RealTime - mCheckSpeedTimeStamp >= SpeedWindow)
        {
            mSpeed = mTotalLoadBytesInSec;
            mTotalLoadBytesInSec = 0;
            mCheckSpeedTimeStamp = Clock.RealTime;
        }
        NetProgressEvent?.Invoke(mProgress, mSpeed);
    }
}
