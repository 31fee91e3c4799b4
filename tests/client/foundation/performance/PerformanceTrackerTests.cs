using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class PerformanceTrackerTests : RunTest, PerformanceTracker.IReportor
{
    readonly List<string> reports = [];
    readonly PerformanceTracker tracker;

    public PerformanceTrackerTests()
    {
        Clock.Stepped = true;
        PerformanceTracker.Create();
        tracker = PerformanceTracker.Instance!;
    }

    void PerformanceTracker.IReportor.Report(
        PerformanceTracker tracker, PerformanceTracker.TrackerData samples, List<PerformanceTracker.TrackerTag> tags) =>
        reports.Add($"{samples.name} {samples.deltaTimeMean:0} {string.Join(" ", tags.Select(tag => tag.name + tag.count))}".TrimEnd());

    void PerformanceTracker.IReportor.ReportSystemInfo(PerformanceTracker tracker) { }

    [Fact]
    public void Before_the_start_tags_are_ignored_and_the_frame_rate_is_30()
    {
        tracker.AddTag("early", autoRemoveOnNextFrame: false);
        Assert.Equal(30f, tracker.currFPS);
        Start();
        Run(15, 0.03f);
        Run(15, 0.05f);
        tracker.StopTracker("MAIN");
        // Half of the frames took 30 milliseconds and half of them 50, so the mean in the report is 40. This is a rate of 25. With the tag,
        // the report would end with "early1".
        Assert.Equal(["MAIN 40"], reports);
        Assert.Equal((25f, 25f), (MathF.Round(tracker.currFPS, 3), MathF.Round(tracker.lastFPS, 3)));
    }

    [Theory]
    [InlineData(0.045f, true)]
    [InlineData(0.040f, false)]
    public void A_tracker_other_than_the_main_one_reports_only_slow_periods(float laterFrameTime, bool isReported)
    {
        // The mean frame time of the main tracker is 35 milliseconds. The ten later frames hardly change it.
        Start();
        Run(300, 0.035f);
        // The second tracker measures only the later frames. It reports if their mean is above that of the main tracker, divided by 0.8.
        // This is about 35 / 0.8 = 44 milliseconds.
        tracker.StartTracker("AUTO", sampleInterval: 3f, autoReportThreshold: 0.8f, mainTracker: false);
        reports.Clear();
        Run(10, laterFrameTime);
        tracker.StopTracker("AUTO");
        Assert.Equal(isReported, reports.Count > 0);
    }

    [Fact]
    public void A_very_long_frame_counts_in_the_histogram_but_not_in_the_mean()
    {
        PerformanceTracker.TrackerData? results = null;
        Start(new Probe(samples => results = samples));
        Run(10, 1f / 30f);
        Run(1, 0.2f);
        tracker.StopTracker("MAIN");
        // The long frame takes six times the target frame time. Bin 16 goes from four to eight times.
        Assert.Equal((1, 200f), (results!.deltaTimeHists[16], MathF.Round(results.deltaTimeMax)));
        // Frames of at least four times the target frame time are left out of the mean, and totalFrames does not count them. The ten other
        // frames all take 33.3 milliseconds, so this is the mean, and there is no deviation from it.
        Assert.Equal(10, results.totalFrames);
        Assert.Equal(33.3f, results.deltaTimeMean, 1);
        Assert.Equal(0f, results.deltaTimeStdVar, 3);
        // The length of the period includes the long frame.
        Assert.Equal(10 * 33.3f + 200f, results.totalTime, 1f);
    }

    [Fact]
    public void Measuring_continues_after_a_report_has_failed()
    {
        // A period takes 30 seconds. The report at its end fails, and the next periods measure the frame rate as before.
        Start(new Probe(_ => throw new InvalidOperationException("The report cannot be sent.")));
        Run(40, 1f);
        Assert.Equal(1f, tracker.currFPS, 3);
        Run(400, 0.1f);
        Assert.Equal(10f, tracker.currFPS, 3);
    }

    [Fact]
    public void A_pause_shortens_only_the_period_in_which_it_happened()
    {
        PerformanceTracker.TrackerData? results = null;
        Start(new Probe(samples => results = samples));
        Run(1, 0.1f);
        tracker.StopTracker("MAIN");
        // Pause for 20 milliseconds. Until the next period starts, a pause belongs to the latest one, which has just been stopped here. So
        // the pause is subtracted from its 100 milliseconds.
        MethodCalls.Notify(tracker.Object, "OnAppPause", true);
        Thread.Sleep(20);
        MethodCalls.Notify(tracker.Object, "OnAppPause", false);
        Assert.True(results!.totalTime < 90f);

        // The next period has no pause.
        tracker.StartTracker("MAIN", sampleInterval: 30f, autoReportThreshold: 1f, mainTracker: true);
        Run(1, 0.1f);
        tracker.StopTracker("MAIN");
        Assert.Equal(100f, results.totalTime, 1f);
    }

    [Fact]
    public void Reports_name_an_activity_until_it_has_ended()
    {
        Start();
        // Reports contain the name of each activity, and how often it has started before it was reported for the first time.
        for (var i = 0; i < 3; i++) tracker.AddTag("window", autoRemoveOnNextFrame: false);
        tracker.AddTag("spawn", autoRemoveOnNextFrame: true);
        // "spawn" ends automatically in the first of these frames, but the next report still names it.
        Run(frames: 3, secondsPerFrame: 0.03f);
        AssertReportedTags("window3 spawn1");

        // Later reports do not name "spawn" any more. The fourth start of "window" comes after the first report, so it does not count.
        tracker.AddTag("window", autoRemoveOnNextFrame: false);
        AssertReportedTags("window3");

        // The first report after the end still names the window. Later ones do not.
        tracker.RemoveTag("window");
        AssertReportedTags("window3");
        AssertReportedTags("");
    }

    [Fact]
    public void An_activity_that_ends_while_nothing_is_measured_is_not_reported_later()
    {
        Start();
        tracker.AddTag("window", autoRemoveOnNextFrame: false);
        tracker.Deinit();
        tracker.RemoveTag("window");
        Start();
        AssertReportedTags("");
    }

    /// <summary>Ends a period after one frame of 30 milliseconds, and checks which tags its report contains.</summary>
    void AssertReportedTags(string tags)
    {
        reports.Clear();
        Run(1, 0.03f);
        tracker.StopTracker("MAIN");
        Assert.Equal([$"MAIN 30 {tags}".TrimEnd()], reports);
    }

    /// <summary>Starts to measure with a main tracker. Its reports go to this test, unless another reporter is given.</summary>
    void Start(PerformanceTracker.IReportor? reportor = null)
    {
        tracker.Init(reportor ?? this);
        tracker.StartTracker("MAIN", sampleInterval: 30f, autoReportThreshold: 1f, mainTracker: true);
    }

    /// <summary>Runs several frames of the same length.</summary>
    static void Run(int frames, float secondsPerFrame)
    {
        for (var i = 0; i < frames; i++) GameLoop.Step(secondsPerFrame);
    }

    /// <summary>Passes the results of each period to an action.</summary>
    sealed class Probe(Action<PerformanceTracker.TrackerData> onReport) : PerformanceTracker.IReportor
    {
        public void Report(
            PerformanceTracker tracker, PerformanceTracker.TrackerData samples, List<PerformanceTracker.TrackerTag> tags) =>
            onReport(samples);
        public void ReportSystemInfo(PerformanceTracker tracker) { }
    }
}
