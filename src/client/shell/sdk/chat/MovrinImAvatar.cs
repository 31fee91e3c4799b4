using Trelm.Foundation;
using Trelm.UI;
using Cache = Trelm.Shell.MovrinImAvatarDownAssistantUtil;

namespace Trelm.Shell;

/// <summary>
/// Shows a player's picture in the <see cref="UIImage"/> of the same object: an uploaded picture, or one that comes with the game.
/// </summary>
[Exposed]
public sealed class MovrinImAvatar : Component
{
    /// <summary>Numbers by which scripts name the kinds of pictures.</summary>
    const int Default = 1, Download = 2;

    /// <summary>
    /// Largest accepted width and height in pixels. Other players choose these pictures, and a small file could unpack to gigabytes.
    /// </summary>
    internal const int MaxSide = 2048;

    /// <summary>Width and height in pixels to which larger pictures are reduced. No image shows them larger than this.</summary>
    const int ShownSide = 256;

    /// <summary>Address of the player's picture.</summary>
    string _downUrl = "";

    /// <summary>Id of the player, under which the downloaded picture is stored.</summary>
    string _saveUidPath = "";

    EHeadIconType _curHeadIconType = EHeadIconType.Default;

    bool ShowsDownload => _curHeadIconType == EHeadIconType.Download;

    /// <summary>Sets the player whose picture is shown.</summary>
    public void SetSaveUidPath(string? uid) => _saveUidPath = uid ?? "";

    /// <summary>
    /// Sets the address of the picture. A downloaded picture is removed from memory, so that the next load reads its file again.
    /// </summary>
    public void SetDownImgUrl(string? url)
    {
        _downUrl = url ?? "";
        if (ShowsDownload) Cache.RemoveSaveTextureByUid(_saveUidPath);
    }

    /// <summary>Starts to download the player's picture. It is shown only after <see cref="StartLoadTextureAndSet"/>.</summary>
    public void StartDownloadImg()
    {
        if (_downUrl.Length > 0) Cache.StartDown(_saveUidPath, _downUrl);
    }

    /// <summary>Sets whether a picture that comes with the game or a downloaded one is shown.</summary>
    /// <param name="type">1 for a picture that comes with the game, 2 for a downloaded one. Other values are ignored.</param>
    public void SetCurHeadIconType(int type)
    {
        if (type == Default) _curHeadIconType = EHeadIconType.Default;
        else if (type == Download) _curHeadIconType = EHeadIconType.Download;
    }

    /// <summary>Shows a picture that comes with the game. A downloaded picture that was shown before is removed from memory.</summary>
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

    /// <summary>Shows the downloaded picture. If there is none, the image stays unchanged.</summary>
    public void StartLoadTextureAndSet()
    {
        if (Cache.GetSaveTextureByUid(_saveUidPath) is { } cached && cached.IsAlive())
        {
            Show(cached);
            return;
        }
        var path = KeyValueStore.GetText($"{Cache.PlayerPrefsKey}_{_saveUidPath}");
        // Scripts can store any path under this key. Accept only downloaded pictures: reading certain system files would never end.
        if (!Cache.IsDownloadedPicture(path) || !File.Exists(path)) return;
        // LoadImage() replaces this size by that of the picture.
        var texture = new Texture2D(128, 128);
        if (!texture.LoadImage(File.ReadAllBytes(path), MaxSide, ShownSide))
        {
            // "The picture exists, but no texture could be created from it."
            DebugUtil.LogE($"Texture存在但生成Texture失败: {path} is damaged, or larger than {MaxSide} pixels");
            EngineObject.Destroy(texture);
            return;
        }
        if (Object.Get<UIImage>() is null)
        {
            // The message means that this object has no UIImage.
            DebugUtil.LogE("texture is null");
            EngineObject.Destroy(texture);
            return;
        }
        if (Cache.Instance.IsAlive()) Cache.SaveUidTextureInDic(_saveUidPath, texture);
        Show(texture);
    }

    /// <summary>Decreases the number of images that show the downloaded picture, so that it can be unloaded.</summary>
    public void UnloadIconTexture()
    {
        if (ShowsDownload && Cache.Instance.IsAlive()) Cache.RemoveReferenceCount(_saveUidPath);
    }

    protected override void OnDestroyed() => UnloadIconTexture();

    /// <summary>Shows a downloaded picture, and counts this image among those that show it.</summary>
    void Show(Texture2D texture)
    {
        if (Object.Get<UIImage>() is { } image) image.mainTexture = texture;
        Cache.AddReferenceCount(_saveUidPath);
        _curHeadIconType = EHeadIconType.Download;
    }
}
