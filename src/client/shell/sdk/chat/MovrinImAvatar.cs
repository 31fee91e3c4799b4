using Trelm.Foundation;
using Trelm.UI;
using Cache = Trelm.Shell.MovrinImAvatarDownAssistantUtil;

namespace Trelm.Shell;

/// <summary>Shows a player's picture on the image beside it.</summary>
[Exposed]
public sealed class MovrinImAvatar : Component
{
    const int Default = 1, Download = 2;

    /// <summary>Other players choose these pictures: nobody needs larger ones here.</summary>
    internal const int MaxSide = 2048;

    /// <summary>As large as images show them.</summary>
    const int ShownSide = 256;

    string _downUrl = "", _saveUidPath = "";
    EHeadIconType _curHeadIconType = EHeadIconType.Default;

    bool ShowsDownload => _curHeadIconType == EHeadIconType.Download;

    public void SetSaveUidPath(string? uid) => _saveUidPath = uid ?? "";

    /// <summary>The next load reads the file again.</summary>
    public void SetDownImgUrl(string? url)
    {
        _downUrl = url ?? "";
        if (ShowsDownload) Cache.RemoveSaveTextureByUid(_saveUidPath);
    }

    public void StartDownloadImg()
    {
        if (_downUrl.Length > 0) Cache.StartDown(_saveUidPath, _downUrl);
    }

    /// <param name="type">1 a picture of the game, 2 a downloaded one; any other changes nothing.</param>
    public void SetCurHeadIconType(int type)
    {
        if (type == Default) _curHeadIconType = EHeadIconType.Default;
        else if (type == Download) _curHeadIconType = EHeadIconType.Download;
    }

    public void SetDefaultTexture(Texture? texture)
    {
        if (ShowsDownload && Cache.GetSaveTextureByUid(_saveUidPath).IsAlive())
        {
            Cache.ClearReferenceCount(_saveUidPath);
            Cache.RemoveSaveTextureByUid(_saveUidPath);
        }
        _curHeadIconType = EHeadIconType.Default;
        if (Object.Get<UIImage>() is { } image) image.mainTexture = texture;
    }

    /// <summary>Shows the downloaded picture; without one the image keeps what it shows.</summary>
    public void StartLoadTextureAndSet()
    {
        if (Cache.GetSaveTextureByUid(_saveUidPath) is { } cached && cached.IsAlive())
        {
            Show(cached);
            return;
        }
        var path = KeyValueStore.GetText($"{Cache.PlayerPrefsKey}_{_saveUidPath}");
        // scripts could write any path there, and some files never end
        if (!Cache.IsKept(path) || !File.Exists(path)) return;
        var texture = new Texture2D(128, 128);
        if (!texture.LoadImage(File.ReadAllBytes(path), MaxSide, ShownSide))
        {
            DebugUtil.LogE($"Texture存在但生成Texture失败: {path} is damaged, or larger than {MaxSide} pixels");
            EngineObject.Destroy(texture);
        }
        else if (Object.Get<UIImage>() is null)
        {
            DebugUtil.LogE("texture is null");
            EngineObject.Destroy(texture);
        }
        else
        {
            if (Cache.Instance.IsAlive()) Cache.SaveUidTextureInDic(_saveUidPath, texture);
            Show(texture);
        }
    }

    public void UnloadIconTexture()
    {
        if (ShowsDownload && Cache.Instance.IsAlive()) Cache.RemoveReferenceCount(_saveUidPath);
    }

    protected override void OnDestroyed() => UnloadIconTexture();

    void Show(Texture2D texture)
    {
        if (Object.Get<UIImage>() is { } image) image.mainTexture = texture;
        Cache.AddReferenceCount(_saveUidPath);
        _curHeadIconType = EHeadIconType.Download;
    }
}
