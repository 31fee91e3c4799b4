using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>Downloads the pictures that players have chosen, a few at a time, and unloads those that no image shows any more.</summary>
[Exposed]
public sealed class MovrinImAvatarDownAssistantUtil : Component
{
    /// <summary>Beginning of the key under which the path of a user's picture is stored. The user's id follows.</summary>
    internal const string PlayerPrefsKey = "IMAvatarPath";

    const string _fileName = "headIcon";

    /// <summary>Greatest number of simultaneous downloads.</summary>
    const int MaxDownNum = 3;

    /// <summary>Seconds after which a download is cancelled, so that others can start.</summary>
    const float TimeOut = 20f;

    /// <summary>Greatest size of a picture file in bytes.</summary>
    const int MaxLength = 4 << 20;

    /// <summary>A picture is unloaded after this number of checks at which no image has shown it.</summary>
    const int TextureStrayTime = 30;

    /// <summary>Seconds between two checks for unused pictures.</summary>
    const float waitTime = 1f;

    /// <summary>The loaded pictures, by user id.</summary>
    static readonly Dictionary<string, Texture2D> _loadTextureDic = [];

    /// <summary>For each user id, the number of images that show the picture.</summary>
    static readonly Dictionary<string, int> _uidTexRefCountDic = [];

    /// <summary>For each user id, after how many further checks the picture is unloaded if no image shows it.</summary>
    static readonly Dictionary<string, int> _uidTimeStayCountDic = [];

    /// <summary>Ids of the users whose pictures are being downloaded.</summary>
    static readonly List<string> _processingUidIconList = [];

    /// <summary>List that <see cref="UnloadUnused"/> uses again in every call. Empty between the calls.</summary>
    static readonly List<string> unusedUids = [];

    /// <summary>The requested downloads: each user's id with the address of the picture, in the order of the requests.</summary>
    static readonly OrderedDictionary<string, string> _needProcessDic = [];

    /// <summary>Folder of the downloaded pictures.</summary>
    static string _targetPath => App.PersistentDataPath + "/headRoot";

    /// <summary>Seconds since the last check for unused pictures.</summary>
    float m_timer;

    public static MovrinImAvatarDownAssistantUtil? Instance { get; private set; }

    /// <summary>Requests the download of a user's picture. If a request is waiting already, its address is kept.</summary>
    public static void StartDown(string uid, string url)
    {
        // The user's id becomes the name of a folder. Reject ids that would lead to a different place.
        var leadsElsewhere = uid.AsSpan().ContainsAny('/', '\\') || uid.Contains("..", StringComparison.Ordinal);
        if (leadsElsewhere) DebugUtil.LogW($"The picture of user '{uid}' is not downloaded, because the id cannot be a folder name.");
        else _needProcessDic.TryAdd(uid, url);
    }

    public static void RemoveNeedProcessUid(string uid) => _needProcessDic.Remove(uid);
    public static void RemoveAllNeedProcessUid() => _needProcessDic.Clear();

    /// <summary>Keeps a loaded picture, so that all images of the same user share it.</summary>
    public static void SaveUidTextureInDic(string uid, Texture2D texture)
    {
        _loadTextureDic[uid] = texture;
        // A picture that was downloaded in an earlier run has no counts yet. Without them it would never be unloaded.
        if (_uidTexRefCountDic.TryAdd(uid, 0)) _uidTimeStayCountDic[uid] = TextureStrayTime;
    }

    public static bool CheckHasTextureByUid(string uid) => _loadTextureDic.ContainsKey(uid);
    public static Texture2D? GetSaveTextureByUid(string uid) => _loadTextureDic.GetValueOrDefault(uid);
    public static void RemoveSaveTextureByUid(string uid) => _loadTextureDic.Remove(uid);

    /// <summary>Increases the number of images that show a user's picture.</summary>
    public static void AddReferenceCount(string uid)
    {
        if (_uidTexRefCountDic.TryGetValue(uid, out var count)) _uidTexRefCountDic[uid] = count + 1;
    }

    /// <summary>
    /// Decreases the number of images that show a picture, but never below 0, since only pictures with a count of 0 are unloaded.
    /// </summary>
    public static void RemoveReferenceCount(string uid)
    {
        if (_uidTexRefCountDic.TryGetValue(uid, out var count) && count > 0) _uidTexRefCountDic[uid] = count - 1;
    }

    public static void ClearReferenceCount(string uid)
    {
        if (_uidTexRefCountDic.ContainsKey(uid)) _uidTexRefCountDic[uid] = 0;
    }

    /// <summary>Returns true when a path leads into the folder of the downloaded pictures.</summary>
    internal static bool IsDownloadedPicture(string path) =>
        path.StartsWith(_targetPath + "/", StringComparison.Ordinal) && !path.Contains("..", StringComparison.Ordinal);

    /// <summary>Makes this component the running instance, and clears what an earlier instance has loaded or requested.</summary>
    protected override void OnCreated()
    {
        Instance = this;
        _loadTextureDic.Clear();
        _uidTexRefCountDic.Clear();
        _uidTimeStayCountDic.Clear();
        _processingUidIconList.Clear();
        _needProcessDic.Clear();
    }

    /// <summary>Checks for unused pictures once per second, and starts the next downloads.</summary>
    protected override void OnFrame()
    {
        m_timer += Clock.Delta;
        if (m_timer >= waitTime)
        {
            UnloadUnused();
            m_timer -= waitTime;
        }
        while (_needProcessDic.Count > 0 && _processingUidIconList.Count < MaxDownNum)
        {
            var (uid, url) = _needProcessDic.GetAt(0);
            _needProcessDic.RemoveAt(0);
            _processingUidIconList.Add(uid);
            Run(Download(uid, url));
        }
    }

    /// <summary>Unloads the pictures that no image has shown for long enough.</summary>
    static void UnloadUnused()
    {
        foreach (var (uid, count) in _uidTexRefCountDic)
        {
            // An image still shows this picture.
            if (count != 0) continue;
            // Keep an unused picture for some more checks, because an image may soon show it again.
            if (_uidTimeStayCountDic[uid] < 1) unusedUids.Add(uid);
            else _uidTimeStayCountDic[uid]--;
        }
        foreach (var uid in unusedUids)
        {
            _uidTexRefCountDic.Remove(uid);
            _uidTimeStayCountDic.Remove(uid);
            _loadTextureDic.Remove(uid);
        }
        unusedUids.Clear();
    }

    /// <summary>Downloads a user's picture and stores it as a file. Notifies the scripts when the download has ended or failed.</summary>
    static IEnumerator<Wait> Download(string uid, string url)
    {
        using var request = new HttpRequest(url) { TimeOut = TimeOut, MaxLength = MaxLength }.Send();
        yield return Wait.Until(() => request.IsDone);
        // Replace the stored picture only with a valid one. A public network, for example, may respond with its login page.
        if (request.Failed) DebugUtil.LogE("loading is faile" + request.Error);
        else if (Texture2D.CanLoad(request.Body, MovrinImAvatar.MaxSide)) Store(uid, request.Body);
        else DebugUtil.LogE($"loading is faile: {url} is no picture, or larger than {MovrinImAvatar.MaxSide} pixels");
        // The scripts that are called below show the stored picture in all images of this user, and each image is then counted again. So
        // start from 0. If this download has failed, the stored picture is that of an earlier download.
        _uidTexRefCountDic[uid] = 0;
        _uidTimeStayCountDic[uid] = TextureStrayTime;
        _processingUidIconList.Remove(uid);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDownloadImgCallback, uid);
    }

    /// <summary>Writes a picture to a file, and stores the path of this file for later runs.</summary>
    static void Store(string uid, byte[] picture)
    {
        var path = $"{_targetPath}/{uid}/{_fileName}.png";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, picture);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            DebugUtil.LogE("file write is not work" + exception.Message);
            return;
        }
        KeyValueStore.Set($"{PlayerPrefsKey}_{uid}", path);
        KeyValueStore.Save();
    }
}
