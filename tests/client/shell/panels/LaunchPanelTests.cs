using Trelm.Content;
using Trelm.Foundation;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the panel of the content update and the loading screen.</summary>
public sealed class LaunchPanelTests : RunTest
{
    readonly PreloadPanelCtrl preload = new GameObject("preload").Add<PreloadPanelCtrl>(panel =>
    {
        panel.VersionUpdateTip = Label();
        panel.VersionUpdateProgressLabel = Label();
        panel.VersionUpdateProgressBar = new GameObject("bar").Add<UIImage>();
        panel.loginPopupRootTrans = new("popup");
        panel.loginPopupTitleLabel = Label();
        panel.loginPopupContentLabel = Label();
        panel.loginPopupLeftBtnListener = new GameObject("left").Add<UIEventListener>();
        panel.loginPopupRightBtnListener = new GameObject("right").Add<UIEventListener>();
    });

    /// <summary>Sets the texts of the launch panels.</summary>
    public LaunchPanelTests()
    {
        VersionUpdateLanguage.currLang = LangDefine.ENG;
        // Each text is the same as its key.
        string[] keys =
        [
            "Day", "Hour", "Minute", "Second", "LeftTime", "CheckingVersionUpdate",
            "PatchUpdateError", "ApplyPatchError", "ChangePackageNotice", "GotoDownloadPackage",
        ];
        VersionUpdateLanguage.Current = new()
        {
            Items = [.. keys.Select(static key => new VersionUpdateLanguageItem { id = key, ENG = key })],
        };
    }

    static UILabel Label() => new GameObject("label").Add<UILabel>();

    [Theory]
    [InlineData(0f, "15%")]
    [InlineData(0.5f, "57%")]      // The fraction is cut, not rounded.
    [InlineData(1f, "100%")]
    public void Download_progress_starts_at_15_percent(float percent, string shown)
    {
        preload.ProgressEvent(percent, 0);
        Assert.Equal(shown, preload.VersionUpdateProgressLabel!.text);
        Assert.Equal(0.15f + percent * 0.85f, preload.VersionUpdateProgressBar!.fillAmount, 4);
    }

    [Theory]
    [InlineData(86400 + 3600 + 60 + 1, "01Day01Hour")]
    [InlineData(3600 + 5, "01Hour05Second")]    // Units that are zero do not count.
    [InlineData(59, "59Second")]
    [InlineData(-5, "")]
    public void Remaining_time_shows_its_two_largest_units(long seconds, string text) =>
        Assert.Equal(text, PreloadPanelCtrl.LeftTimeText(seconds));

    [Fact]
    public void Dots_behind_the_text_change_twice_per_second()
    {
        // The next frame after the event shows three dots, and then they begin again with a single one. They change when at least half a
        // second has passed since their last change. Each frame takes 0.26 seconds here, so they change in every second frame.
        Clock.Stepped = true;
        GameLoop.Step(1f);
        preload.StageEvent(VersionUpdateStage.GetBackdoorInfo);
        var shown = new List<string>();
        for (var i = 0; i < 8; i++)
        {
            GameLoop.Step(0.26f);
            shown.Add(preload.VersionUpdateTip!.text["CheckingVersionUpdate".Length..]);
            // Another stage with the same text must not restart the dots.
            preload.StageEvent(VersionUpdateStage.AnalysisPatchInfos);
        }
        Assert.Equal(["...", "...", ".", ".", "..", "..", "...", "..."], shown);
        preload.StageEvent(VersionUpdateStage.Done);
        Assert.False(preload.VersionUpdateTip!.Object.ActiveSelf);
    }

    /// <param name="hasChoice">True when the player can choose between retrying and quitting.</param>
    [Theory]
    [InlineData(VersionUpdateError.DownloadPatches, "PatchUpdateError", true)]
    [InlineData(VersionUpdateError.ApplayPatches, "ApplyPatchError", true)]
    [InlineData(VersionUpdateError.NeedForceUpdate, "GotoDownloadPackage", false)]
    [InlineData(VersionUpdateError.NeedChangePackage, "ChangePackageNotice", false)]
    [InlineData(VersionUpdateError.ServerNotOpen, "", false)]   // These tests define no text for this error.
    public void Every_error_shows_a_dialog_from_which_the_player_can_quit(VersionUpdateError error, string content, bool hasChoice)
    {
        preload.ErrorEvent(error, null);
        Assert.True(preload.loginPopupRootTrans!.ActiveSelf);
        Assert.Equal(content, preload.loginPopupContentLabel!.text);
        // The right button always quits the game. It is in the middle when the player cannot choose to retry, and beside it otherwise.
        const float DistanceFromMiddle = 201f;
        var (left, right) = (preload.loginPopupLeftBtnListener!, preload.loginPopupRightBtnListener!);
        Assert.Equal((hasChoice, true), (left.Object.ActiveSelf, right.Object.ActiveSelf));
        Assert.Equal(hasChoice ? DistanceFromMiddle : 0f, right.Transform.LocalPosition.X);
        right.onClick!(right.Object);
        Assert.True(App.QuitRequested);
    }

    [Fact]
    public void Outdated_package_leads_to_the_download_page()
    {
        // This address is invalid, so the log shows that the client has tried to open it.
        preload.ErrorEvent(VersionUpdateError.NeedForceUpdate, new BackdoorInfo { PackageUrl = "no page" });
        preload.loginPopupRightBtnListener!.onClick!(preload.loginPopupRightBtnListener.Object);
        Assert.Contains(Errors, error => error.StartsWith("'no page' cannot be opened"));
    }

    [Fact]
    public void Update_continues_when_the_server_opens()
    {
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        preload.ErrorEvent(VersionUpdateError.ServerNotOpen, new BackdoorInfo { ServerOpenTime = now });
        Assert.False(preload.loginPopupRootTrans!.ActiveSelf);
        Assert.Equal("CheckingVersionUpdate", preload.VerstionStageTip);
    }

    /// <param name="factor">Converts seconds to the unit of the opening time. The largest number stands for the far future.</param>
    /// <param name="left">A part of the remaining time that the dialog shows.</param>
    [Theory]
    [InlineData(1, "01Hour")]
    [InlineData(1000, "01Hour")]        // The time is given in milliseconds.
    [InlineData(long.MaxValue, "Day")]  // The time is in the far future, so many days are left.
    public void Opening_time_may_be_given_in_seconds_or_milliseconds(long factor, string left)
    {
        // The server opens in an hour. The additional seconds allow for the time that the test takes.
        var seconds = DateTimeOffset.UtcNow.ToUnixTimeSeconds() + 3600 + 5;
        var openTime = factor == long.MaxValue ? factor : seconds * factor;
        preload.ErrorEvent(VersionUpdateError.ServerNotOpen, new BackdoorInfo { ServerOpenTime = openTime });
        Assert.Contains(left, preload.loginPopupContentLabel!.text);
    }

    [Fact]
    public void Loading_bar_moves_back_only_when_forced()
    {
        var loading = new GameObject("loading").Add<LoadingPanelCtrl>(panel => panel.LoadingProcess = new GameObject("bar").Add<UIImage>());
        loading.SetProcessVal(0.3f);
        Assert.Equal(0.3f, Progress());
        loading.SetProcessVal(0.2f);
        Assert.Equal(0.3f, Progress());
        loading.ForceSetProcessVal(0.1f);
        Assert.Equal(0.1f, Progress());

        // Gradual progress stops at the target value.
        loading.SetTargetProcessVal(0.4f);
        loading.AddProcessVal(0.5f);
        Assert.Equal(0.4f, Progress());

        // Each restart of the game begins with a tenth of the bar, whatever it has shown before.
        const float RestartProgress = 0.1f;
        loading.OnRestartGame();
        Assert.Equal(RestartProgress, Progress());

        float Progress() => loading.LoadingProcess!.fillAmount;
    }
}
