using Trelm.Sample.Server;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests the first scene, which downloads the expansion file on Android and then loads the main scene. The tests that set
/// <see cref="ObbAndroidImpl.System"/> simulate an Android device.
/// </summary>
public sealed class DownloadObbTests : ContentFixture, IAndroidSystem
{
    /// <summary>The question before the download. The file of these tests is much smaller than a megabyte.</summary>
    const string DownloadQuestion = "New update detected. Size: 0.00MB. Tap to proceed with download.";

    readonly byte[] file = new byte[CDNDownLoader.oneReadLen * 2];
    readonly Func<string, SceneAsset?> source;

    /// <summary>Number of times that the main scene was requested.</summary>
    int sceneRequestCount;

    /// <summary>Number of times that the client has restarted the application's activity, which mounts the expansion file.</summary>
    int mountCount;

    /// <summary>Puts an expansion file on the server, and counts the requests for the main scene.</summary>
    public DownloadObbTests()
    {
        new Random(1).NextBytes(file);
        Served.SetExpansionFile(file);
        Served.Save();
        // The tests need a network, even if this machine has none.
        Network.SimulatedReachability = NetworkReachability.Local;
        // Count the requests for the main scene, but load nothing.
        Scenes.Sources.Add(source = name =>
        {
            if (name == "BattleMap") sceneRequestCount++;
            return null;
        });
    }

    public override void Dispose()
    {
        Scenes.Sources.Remove(source);
        Graphics.SupportsInstancing = true;
        base.Dispose();
    }

    /// <summary>
    /// Path at which the client expects the expansion file. It contains the version code (7) and the name of the package.
    /// </summary>
    string Target => In("storage/Android/obb/org.trelm/main.7.org.trelm.obb");

    string IAndroidSystem.ExternalStorageState => "mounted";
    string IAndroidSystem.ExternalStorageDirectory => In("storage");
    string IAndroidSystem.PackageName => "org.trelm";
    int IAndroidSystem.VersionCode => 7;
    void IAndroidSystem.CheckObbPermission() { }
    void IAndroidSystem.DoRestart() { }
    void IAndroidSystem.LaunchDummyActivity() => mountCount++;

    /// <summary>Creates the first scene with hidden dialogs.</summary>
    static DownloadObb Open() => new GameObject("bootstrap").Add<DownloadObb>(scene =>
    {
        scene.UpdateTipUI = Hidden("tip");
        scene.ErrorTipUI = Hidden("fatal");
        scene.progressImg = new GameObject("bar").Add<UIImage>();
        scene.UpdateTipLabel = new GameObject("text").Add<UILabel>();
        scene.ErrorTipLabel = new GameObject("text").Add<UILabel>();
    });

    static GameObject Hidden(string name)
    {
        var dialog = new GameObject(name);
        dialog.SetActive(false);
        return dialog;
    }

    /// <summary>Waits until the scene shows a message, and checks its text.</summary>
    static void ExpectTip(DownloadObb scene, string text)
    {
        RunUntil(() => scene.UpdateTipUI!.ActiveSelf);
        Assert.Equal(text, scene.UpdateTipLabel!.text);
    }

    [Fact]
    public void Desktop_loads_the_main_scene_without_an_expansion_file()
    {
        var scene = Open();
        RunUntil(() => sceneRequestCount > 0);
        // Another request must not load the scene again.
        scene.HandlerRestart();
        for (var i = 0; i < 5; i++) GameLoop.Step();
        Assert.Equal(1, sceneRequestCount);
    }

    [Fact]
    public void Missing_expansion_file_is_downloaded_and_mounted()
    {
        // A damaged file is deleted, and the player is asked to download it.
        ObbAndroidImpl.System = this;
        Directory.CreateDirectory(Path.GetDirectoryName(Target)!);
        File.WriteAllText(Target, "damaged");
        var scene = Open();
        ExpectTip(scene, DownloadQuestion);
        Assert.False(File.Exists(Target));

        // The first download fails, and the player retries.
        Server.Faults.Set("/main.obb", Fault.NotFound, times: 1);
        scene.OnOkClick();
        ExpectTip(scene, DownloadObb.m_DownLoadErrorTip);

        // The connection closes in the middle of the second download, which continues without a question. When the file is complete, the
        // client restarts the application's activity, which mounts the file.
        Server.Faults.Set("/main.obb", Fault.CutBody, times: 1);
        scene.OnOkClick();
        RunUntil(() => mountCount == 1);
        Assert.Equal(file.Length, new FileInfo(Target).Length);
        Assert.Equal(0, sceneRequestCount);
        // When the download continued, half of the progress bar was full already.
        Assert.InRange(scene.progressImg!.fillAmount, 0.5f, 1f);

        // After the restart, the game is no longer paused. The file is mounted now, and the main scene can be loaded.
        MethodCalls.Notify(scene.Object, "OnAppPause", false);
        RunUntil(() => sceneRequestCount == 1);

        // The next start finds the undamaged file, and loads the main scene without a download.
        Scenes.Clear();
        var nextScene = Open();
        RunUntil(() => sceneRequestCount == 2);

        // The question about the download also has a button that quits the game. This start does not ask the question, so call the method
        // of the button directly.
        nextScene.OnCancelClick();
        Assert.True(App.QuitRequested);
    }

    [Fact]
    public void Download_with_a_wrong_hash_has_to_be_repeated()
    {
        ObbAndroidImpl.System = this;
        // The client sends two requests: one for the size of the file, and one for the file.
        Server.Faults.Set("/main.obb", Fault.WrongDigest, times: 2);
        var scene = Open();
        ExpectTip(scene, DownloadQuestion);
        scene.OnOkClick();
        ExpectTip(scene, DownloadObb.m_ObbMd5ErrorTip);
        Assert.False(File.Exists(Target));
    }

    [Fact]
    public void Player_can_retry_without_network_or_configuration()
    {
        Network.SimulatedReachability = NetworkReachability.None;
        var scene = Open();
        ExpectTip(scene, DownloadObb.m_NetWorkErrorTip);
        Network.SimulatedReachability = NetworkReachability.MobileData;
        // The network is available now, but the remote configuration cannot be downloaded at first.
        Server.Faults.Set("/AndroidBackdoor.json", Fault.NotFound, times: 1);
        scene.OnOkClick();
        ExpectTip(scene, DownloadObb.m_DownLoadErrorTip);
        // The second attempt succeeds, so the first scene requests the main scene.
        scene.OnOkClick();
        RunUntil(() => sceneRequestCount == 1);
    }

    [Fact]
    public void Installed_file_is_kept_when_the_expected_hash_is_missing()
    {
        // The remote configuration lacks the hash of the expansion file, and an undamaged file is installed. Without the hash, the client
        // cannot check this file, so it reports an error.
        ObbAndroidImpl.System = this;
        Served.Configuration.AndroidObbMd5 = "";
        Served.Save();
        Directory.CreateDirectory(Path.GetDirectoryName(Target)!);
        File.WriteAllBytes(Target, file);
        var scene = Open();
        ExpectTip(scene, DownloadObb.m_DownLoadErrorTip);
        // The platform can request another check at any time. This check must not take the file for a damaged one and delete it.
        scene.CheckObbOnStart();
        Assert.True(File.Exists(Target));
    }

    [Fact]
    public void Unsupported_device_shows_a_message_in_its_language()
    {
        // The game draws its units with instancing. Without it, the scene does not even ask the server for a configuration.
        Graphics.SupportsInstancing = false;
        App.Language = SystemLanguage.Turkish;
        var scene = Open();
        GameLoop.Step();
        Assert.True(scene.ErrorTipUI!.ActiveSelf);
        Assert.StartsWith("Oyun bu cihazda", scene.ErrorTipLabel!.text);
        Assert.Empty(Server.Requests);
    }
}
