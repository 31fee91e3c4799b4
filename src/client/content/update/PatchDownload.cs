using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Fetches the archives of one update, all at the same time, and stores each until it is unpacked.</summary>
sealed class PatchDownload
{
    const int MaxTryCount = 3;

    readonly NetLoadSystem queue = new();

    /// <exception cref="UpdateFailure">An archive has no digest: it would carry scripts that nothing vouches for.</exception>
    public PatchDownload(IEnumerable<VersionUpdateItem> items)
    {
        queue.NetOneFinishEvent += Store;
        queue.NetAllFinishEvent += () => IsDone = true;
        queue.NetProgressEvent += (share, speed) => Progress?.Invoke(share, speed);
        queue.NetErrorEvent += param => Failed?.Invoke(VersionUpdateError.DownloadPatches, param.FileName);
        IsDone = true;
        foreach (var item in items)
        {
            foreach (var patch in item.Patches)
            {
                if (patch.Md5 == "") throw new UpdateFailure(VersionUpdateError.DownloadPatches, patch.PatchName);
                queue.AddTask(new()
                {
                    Url = $"{VersionConst.GetPatchUrl(item.Version)}/{patch.PatchName}",
                    FileName = patch.TmpName,
                    MaxTryCount = MaxTryCount,
                    Md5 = patch.Md5,
                    Size = patch.FileSize,
                });
                Size += patch.FileSize;
                IsDone = false;
            }
        }
    }

    public event Action<float, ulong>? Progress;

    /// <summary>The update cannot go on; the second value names the archive.</summary>
    public event Action<VersionUpdateError, string>? Failed;

    /// <summary>Bytes of all archives.</summary>
    public ulong Size { get; }

    /// <summary>Every archive is stored, or there was none.</summary>
    public bool IsDone { get; private set; }

    public void Start() => queue.Start();

    /// <summary>Once a frame.</summary>
    public void Update() => queue.Update();

    /// <summary>Nobody is told anything any more.</summary>
    public void Stop()
    {
        (Progress, Failed) = (null, null);
        queue.Reset();
    }

    void Store(NetLoadParam param, byte[] body)
    {
        DebugUtil.LogI("one patch download finish:" + param.Url);
        if (!FileUtils.WriteFile($"{VersionConst.PatchTmpRoot}/{param.FileName}", body)) Failed?.Invoke(VersionUpdateError.SavePatchError, param.FileName);
    }
}
