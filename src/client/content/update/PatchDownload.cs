using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Downloads all patch archives of an update at the same time, and stores them until they are unpacked.</summary>
sealed class PatchDownload
{
    const int MaxTryCount = 3;

    readonly NetLoadSystem queue = new();

    /// <summary>Prepares the download of all archives. It begins when <see cref="Start"/> is called.</summary>
    /// <exception cref="UpdateFailure">An archive has no MD5 hash, so the scripts in it cannot be verified.</exception>
    public PatchDownload(IEnumerable<VersionUpdateItem> items)
    {
        queue.NetOneFinishEvent += Store;
        queue.NetAllFinishEvent += () => IsDone = true;
        queue.NetProgressEvent += (share, speed) => Progress?.Invoke(share, speed);
        queue.NetErrorEvent += param => Failed?.Invoke(VersionUpdateError.DownloadPatches, param.FileName);
        // If there are no archives, IsDone stays true.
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

    /// <summary>
    /// Raised during the download. The first value is the finished part of all archives, from 0 to 1. The second one is the number of bytes
    /// that were received in about the last second.
    /// </summary>
    public event Action<float, ulong>? Progress;

    /// <summary>Raised when an archive cannot be downloaded or stored. The second value is the name of its file.</summary>
    public event Action<VersionUpdateError, string>? Failed;

    /// <summary>Total size of all archives in bytes.</summary>
    public ulong Size { get; }

    /// <summary>True when all archives have been downloaded, or when there are none.</summary>
    public bool IsDone { get; private set; }

    public void Start() => queue.Start();

    /// <summary>Advances the download. Call this once per frame.</summary>
    public void Update() => queue.Update();

    /// <summary>Stops the download. No more events are raised.</summary>
    public void Stop()
    {
        Progress = null;
        Failed = null;
        queue.Reset();
    }

    /// <summary>Writes a downloaded archive to the folder for archives that have to be unpacked.</summary>
    void Store(NetLoadParam param, byte[] body)
    {
        DebugUtil.LogI("one patch download finish:" + param.Url);
        var isStored = FileUtils.WriteFile($"{VersionConst.PatchTmpRoot}/{param.FileName}", body);
        if (!isStored) Failed?.Invoke(VersionUpdateError.SavePatchError, param.FileName);
    }
}
