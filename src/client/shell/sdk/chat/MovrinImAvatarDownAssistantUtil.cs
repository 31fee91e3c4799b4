using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>Downloads the players' pictures, a few at a time, and keeps those that are shown.</summary>
[Exposed]
public sealed class MovrinImAvatarDownAssistantUtil : Component
{
    internal const string PlayerPrefsKey = "IMAvatarPath";

    const string _fileName = "headIcon";

    /// <summary>Downloads at the same time.</summary>
    const int MaxDownNum = 3;

    /// <summary>Seconds after which a picture that has not arrived makes room for others.</summary>
    const float TimeOut = 20f;

    /// <summary>Bytes of a picture file.</summary>
    const int MaxLength = 4 << 20;

    /// <summary>Checks that a picture survives while nobody shows it.</summary>
    const int TextureStrayTime = 30;

    /// <summary>Seconds between two checks.</summary>
    const float waitTime = 1f;

    static readonly Dictionary<string, Texture2D> _loadTextureDic = [];
    static readonly Dictionary<string, int> _uidTexRefCountDic = [], _uidTimeStayCountDic = [];
    static readonly List<string> _processingUidIconList = [], ending = [];

    /// <summary>Addresses by user, in the order of asking.</summary>
    static readonly OrderedDictionary<string, string> _needProcessDic = [];

    static string _targetPath => App.PersistentDataPath + "/headRoot";

    float m_timer;

    public static MovrinImAvatarDownAssistantUtil? Instance { get; private set; }

    /// <summary>Asks for a picture; one that is waiting already keeps its first address.</summary>
    public static void StartDown(string uid, string url)
    {
        // it becomes the name of a folder
        if (uid.AsSpan().ContainsAny('/', '\\') || uid.Contains("..", StringComparison.Ordinal)) DebugUtil.LogW($"'{uid}' is no user whose picture could be kept.");
        else _needProcessDic.TryAdd(uid, url);
    }

    public static void RemoveNeedProcessUid(string uid) => _needProcessDic.Remove(uid);
    public static void RemoveAllNeedProcessUid() => _needProcessDic.Clear();

    public static void SaveUidTextureInDic(string uid, Texture2D texture)
    {
        _loadTextureDic[uid] = texture;
        // from the file of an earlier run: without counts it would stay for good
        if (_uidTexRefCountDic.TryAdd(uid, 0)) _uidTimeStayCountDic[uid] = TextureStrayTime;
    }

    public static bool CheckHasTextureByUid(string uid) => _loadTextureDic.ContainsKey(uid);
    public static Texture2D? GetSaveTextureByUid(string uid) => _loadTextureDic.GetValueOrDefault(uid);
    public static void RemoveSaveTextureByUid(string uid) => _loadTextureDic.Remove(uid);

    public static void AddReferenceCount(string uid)
    {
        if (_uidTexRefCountDic.TryGetValue(uid, out var count)) _uidTexRefCountDic[uid] = count + 1;
    }

    /// <summary>Stops at 0: a count below would keep the picture for ever.</summary>
    public static void RemoveReferenceCount(string uid)
    {
        if (_uidTexRefCountDic.TryGetValue(uid, out var count) && count > 0) _uidTexRefCountDic[uid] = count - 1;
    }

    public static void ClearReferenceCount(string uid)
    {
        if (_uidTexRefCountDic.ContainsKey(uid)) _uidTexRefCountDic[uid] = 0;
    }

    /// <summary>Whether a path leads to one of the downloaded pictures.</summary>
    internal static bool IsKept(string path) => path.StartsWith(_targetPath + "/", StringComparison.Ordinal) && !path.Contains("..", StringComparison.Ordinal);

    protected override void OnCreated()
    {
        Instance = this;
        _loadTextureDic.Clear();
        _uidTexRefCountDic.Clear();
        _uidTimeStayCountDic.Clear();
        _processingUidIconList.Clear();
        _needProcessDic.Clear();
    }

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

    static void UnloadUnused()
    {
        foreach (var (uid, count) in _uidTexRefCountDic)
        {
            if (count != 0) continue;
            if (_uidTimeStayCountDic[uid] < 1) ending.Add(uid);
            else _uidTimeStayCountDic[uid]--;
        }
        foreach (var uid in ending)
        {
            _uidTexRefCountDic.Remove(uid);
            _uidTimeStayCountDic.Remove(uid);
            _loadTextureDic.Remove(uid);
        }
        ending.Clear();
    }

    static IEnumerator<Wait> Download(string uid, string url)
    {
        using var request = new HttpRequest(url) { TimeOut = TimeOut, MaxLength = MaxLength }.Send();
        yield return Wait.Until(() => request.IsDone);
        // an older picture is better than none, or than the login page of a public network
        if (request.Failed) DebugUtil.LogE("loading is faile" + request.Error);
        else if (Texture2D.CanLoad(request.Body, MovrinImAvatar.MaxSide)) Store(uid, request.Body);
        else DebugUtil.LogE($"loading is faile: {url} is no picture, or larger than {MovrinImAvatar.MaxSide} pixels");
        _uidTexRefCountDic[uid] = 0;
        _uidTimeStayCountDic[uid] = TextureStrayTime;
        _processingUidIconList.Remove(uid);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDownloadImgCallback, uid);
    }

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
