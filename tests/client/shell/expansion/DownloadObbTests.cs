using Trelm.Sample.Server;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class DownloadObbTests : ContentFixture, IAndroidSystem
{
    readonly byte[] file = new byte[CDNDownLoader.oneReadLen * 2];
    readonly Func<string, SceneAsset?> source;
    int asked, started;

    public DownloadObbTests()
    {
        new Random(1).NextBytes(file);
        Served.SetExpansionFile(file);
        Served.Save();
        Network.Assumed = NetworkReachability.Local;
        Scenes.Sources.Add(source = name =>
        {
            if (name == "BattleMap") asked++;
            return null;
        });
    }

    public override void Dispose()
    {
        Scenes.Sources.Remove(source);
        Graphics.SupportsInstancing = true;
        base.Dispose();
    }

    string Target => In("storage/Android/obb/org.trelm/main.7.org.trelm.obb");

    string IAndroidSystem.ExternalStorageState => "mounted";
    string IAndroidSystem.ExternalStorageDirectory => In("storage");
    string IAndroidSystem.PackageName => "org.trelm";
    int IAndroidSystem.VersionCode => 7;
    void IAndroidSystem.CheckObbPermission() { }
    void IAndroidSystem.DoRestart() { }
    void IAndroidSystem.LaunchDummyActivity() => started++;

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

    static void ExpectTip(DownloadObb scene, string text)
    {
        RunUntil(() => scene.UpdateTipUI!.ActiveSelf);
        Assert.Equal(text, scene.UpdateTipLabel!.text);
    }

    [Fact]
    public void On_a_desktop_the_game_goes_on_after_the_configuration()
    {
        var scene = Open();
        RunUntil(() => asked > 0);
        scene.HandlerRestart();
        for (var i = 0; i < 5; i++) GameLoop.Step();
        Assert.Equal(1, asked);
    }

    [Fact]
    public void A_missing_file_is_offered_downloaded_and_mounted()
    {
        ObbAndroidImpl.System = this;
        Directory.CreateDirectory(Path.GetDirectoryName(Target)!);
        File.WriteAllText(Target, "damaged");
        var scene = Open();
        ExpectTip(scene, "New update detected. Size: 0.00MB. Tap to proceed with download.");
        Assert.False(File.Exists(Target));

        Server.Faults.Set("/main.obb", Fault.NotFound, 1);
        scene.OnOkClick();
        ExpectTip(scene, DownloadObb.m_DownLoadErrorTip);
        Server.Faults.Set("/main.obb", Fault.CutBody, 1); // goes on by itself
        scene.OnOkClick();
        RunUntil(() => started == 1);
        Assert.Equal((file.Length, 0), ((int)new FileInfo(Target).Length, asked));
        Assert.InRange(scene.progressImg!.fillAmount, 0.5f, 1f);
        MethodCalls.Notify(scene.Object, "OnAppPause", false); // the activity has started anew
        RunUntil(() => asked == 1);

        Scenes.Clear();
        Open(); // the next start finds it intact
        RunUntil(() => asked == 2);
        scene.OnCancelClick();
        Assert.True(App.QuitRequested);
    }

    [Fact]
    public void A_download_with_the_wrong_digest_is_asked_for_again()
    {
        ObbAndroidImpl.System = this;
        Server.Faults.Set("/main.obb", Fault.WrongDigest, 2); // the first request is for the size
        var scene = Open();
        ExpectTip(scene, "New update detected. Size: 0.00MB. Tap to proceed with download.");
        scene.OnOkClick();
        ExpectTip(scene, DownloadObb.m_ObbMd5ErrorTip);
        Assert.False(File.Exists(Target));
    }

    [Fact]
    public void Without_network_or_configuration_the_user_can_try_again()
    {
        Network.Assumed = NetworkReachability.None;
        var scene = Open();
        ExpectTip(scene, DownloadObb.m_NetWorkErrorTip);
        Network.Assumed = NetworkReachability.MobileData;
        Server.Faults.Set("/AndroidBackdoor.json", Fault.NotFound, 1);
        scene.OnOkClick();
        ExpectTip(scene, DownloadObb.m_DownLoadErrorTip);
        scene.OnOkClick();
        RunUntil(() => asked == 1);
    }

    [Fact]
    public void Without_a_digest_an_installed_file_is_left_alone()
    {
        ObbAndroidImpl.System = this;
        Served.Configuration.AndroidObbMd5 = "";
        Served.Save();
        Directory.CreateDirectory(Path.GetDirectoryName(Target)!);
        File.WriteAllBytes(Target, file);
        var scene = Open();
        ExpectTip(scene, DownloadObb.m_DownLoadErrorTip);
        scene.CheckObbOnStart(); // the platform may ask at any time
        Assert.True(File.Exists(Target));
    }

    [Fact]
    public void A_device_that_cannot_draw_the_game_says_so_in_its_language()
    {
        Graphics.SupportsInstancing = false;
        App.Language = SystemLanguage.Turkish;
        var scene = Open();
        GameLoop.Step();
        Assert.True(scene.ErrorTipUI!.ActiveSelf);
        Assert.StartsWith("Oyun bu cihazda", scene.ErrorTipLabel!.text);
        Assert.Empty(Server.Requests);
    }
}
