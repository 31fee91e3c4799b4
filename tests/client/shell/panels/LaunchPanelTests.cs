using Trelm.Content;
using Trelm.Foundation;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class LaunchPanelTests : RunTest
{
    readonly PreloadPanelCtrl preload = new GameObject("preload").Add<PreloadPanelCtrl>(panel =>
    {
        panel.VersionUpdateTip = Label();
        panel.VersionUpdateProgressLabel = Label();
        panel.VersionUpdateProgressBar = new GameObject("bar").Add<UIImage>();
        panel.loginPopupRootTrans = new("popup");
        (panel.loginPopupTitleLabel, panel.loginPopupContentLabel) = (Label(), Label());
        (panel.loginPopupLeftBtnListener, panel.loginPopupRightBtnListener) = (new GameObject("left").Add<UIEventListener>(), new GameObject("right").Add<UIEventListener>());
    });

    public LaunchPanelTests()
    {
        VersionUpdateLanguage.currLang = LangDefine.ENG;
        VersionUpdateLanguage.Current = new()
        {
            Items = [.. ((string[])["Day", "Hour", "Minute", "Second", "CheckingVersionUpdate", "PatchUpdateError", "ApplyPatchError", "ChangePackageNotice", "GotoDownloadPackage", "LeftTime"])
                .Select(key => new VersionUpdateLanguageItem { id = key, ENG = key })],
        };
    }

    static UILabel Label() => new GameObject("label").Add<UILabel>();

    [Theory]
    [InlineData(0f, "15%")]
    [InlineData(0.5f, "57%")]      // the fraction is cut
    [InlineData(1f, "100%")]
    public void A_download_fills_the_bar_from_its_first_part_on(float percent, string shown)
    {
        preload.ProgressEvent(percent, 0);
        Assert.Equal(shown, preload.VersionUpdateProgressLabel!.text);
        Assert.Equal(0.15f + percent * 0.85f, preload.VersionUpdateProgressBar!.fillAmount, 4);
    }

    [Theory]
    [InlineData(90061, "01Day01Hour")]
    [InlineData(3605, "01Hour05Second")]
    [InlineData(59, "59Second")]
    [InlineData(-5, "")]
    public void The_time_left_is_told_in_its_two_largest_units(long seconds, string text) => Assert.Equal(text, PreloadPanelCtrl.LeftTimeText(seconds));

    [Fact]
    public void Dots_move_behind_the_stage_twice_a_second()
    {
        Clock.Stepped = true;
        GameLoop.Step(1f);
        preload.StageEvent(VersionUpdateStage.GetBackdoorInfo);
        var shown = new List<string>();
        for (var i = 0; i < 8; i++)
        {
            GameLoop.Step(0.26f);
            shown.Add(preload.VersionUpdateTip!.text["CheckingVersionUpdate".Length..]);
            // the same text again changes nothing
            preload.StageEvent(VersionUpdateStage.AnalysisPatchInfos);
        }
        Assert.Equal(["...", "...", ".", ".", "..", "..", "...", "..."], shown);
        preload.StageEvent(VersionUpdateStage.Done);
        Assert.False(preload.VersionUpdateTip!.Object.ActiveSelf);
    }

    [Theory]
    [InlineData(VersionUpdateError.DownloadPatches, "PatchUpdateError", true)]
    [InlineData(VersionUpdateError.ApplayPatches, "ApplyPatchError", true)]
    [InlineData(VersionUpdateError.NeedForceUpdate, "GotoDownloadPackage", false)]
    [InlineData(VersionUpdateError.NeedChangePackage, "ChangePackageNotice", false)]
    [InlineData(VersionUpdateError.ServerNotOpen, "", false)]
    public void Every_error_ends_in_a_dialog_that_leaves_a_way(VersionUpdateError error, string content, bool hasChoice)
    {
        preload.ErrorEvent(error, null);
        Assert.True(preload.loginPopupRootTrans!.ActiveSelf);
        Assert.Equal(content, preload.loginPopupContentLabel!.text);
        var (left, right) = (preload.loginPopupLeftBtnListener!, preload.loginPopupRightBtnListener!);
        Assert.Equal((hasChoice, true), (left.Object.ActiveSelf, right.Object.ActiveSelf));
        Assert.Equal(hasChoice ? 201f : 0f, right.Transform.LocalPosition.X);
        right.onClick!(right.Object);
        Assert.True(App.QuitRequested);
    }

    [Fact]
    public void Who_needs_a_new_package_is_led_to_it()
    {
        preload.ErrorEvent(VersionUpdateError.NeedForceUpdate, new BackdoorInfo { PackageUrl = "no page" });
        preload.loginPopupRightBtnListener!.onClick!(preload.loginPopupRightBtnListener.Object);
        Assert.Contains(Errors, error => error.StartsWith("'no page' cannot be opened"));
    }

    [Fact]
    public void The_check_goes_on_by_itself_once_the_server_is_open()
    {
        preload.ErrorEvent(VersionUpdateError.ServerNotOpen, new BackdoorInfo { ServerOpenTime = DateTimeOffset.UtcNow.ToUnixTimeSeconds() });
        Assert.False(preload.loginPopupRootTrans!.ActiveSelf);
        Assert.Equal("CheckingVersionUpdate", preload.VerstionStageTip);
    }

    [Theory]
    [InlineData(1, "01Hour")]
    [InlineData(1000, "01Hour")]        // written in milliseconds
    [InlineData(long.MaxValue, "Day")]
    public void However_the_opening_time_is_written_the_player_sees_when_it_is(long factor, string left)
    {
        var opens = DateTimeOffset.UtcNow.ToUnixTimeSeconds() + 3605;
        preload.ErrorEvent(VersionUpdateError.ServerNotOpen, new BackdoorInfo { ServerOpenTime = factor == long.MaxValue ? factor : opens * factor });
        Assert.Contains(left, preload.loginPopupContentLabel!.text);
    }

    [Fact]
    public void The_loading_bar_goes_back_only_by_force()
    {
        var loading = new GameObject("loading").Add<LoadingPanelCtrl>(panel => panel.LoadingProcess = new GameObject("bar").Add<UIImage>());
        var shown = new List<float>();
        foreach (var move in (Action[])
        [
            () => loading.SetProcessVal(0.3f), () => loading.SetProcessVal(0.2f), () => loading.ForceSetProcessVal(0.1f),
            () => { loading.SetTargetProcessVal(0.4f); loading.AddProcessVal(0.5f); }, loading.OnRestartGame,
        ])
        {
            move();
            shown.Add(loading.LoadingProcess!.fillAmount);
        }
        Assert.Equal([0.3f, 0.3f, 0.1f, 0.4f, 0.1f], shown);
    }
}
