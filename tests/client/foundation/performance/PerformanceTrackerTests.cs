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

    void PerformanceTracker.IReportor.Report(PerformanceTracker tracker, PerformanceTracker.TrackerData samples, List<PerformanceTracker.TrackerTag> tags) =>
        reports.Add($"{samples.name} {samples.deltaTimeMean:0} {string.Join(" ", tags.Select(tag => tag.name + tag.count))}".TrimEnd());

    void PerformanceTracker.IReportor.ReportSystemInfo(PerformanceTracker tracker) { }

    [Fact]
    public void Before_it_starts_tags_are_ignored_and_the_rate_is_30()
    {
        tracker.AddTag("early", false);
        Assert.Equal(30f, tracker.currFPS);
        Start();
        Run(15, 0.03f);
        Run(15, 0.05f);
        tracker.StopTracker("MAIN");
        Assert.Equal(["MAIN 40"], reports);
        Assert.Equal((25f, 25f), (MathF.Round(tracker.currFPS, 3), MathF.Round(tracker.lastFPS, 3)));
    }

    [Theory]
    [InlineData(0.035f, 0.045f, true)]
    [InlineData(0.035f, 0.040f, false)]
    public void A_side_tracker_reports_only_slow_periods(float usual, float lately, bool reported)
    {
        Start();
        Run(300, usual);
        tracker.StartTracker("AUTO", 3f, 0.8f, false);
        reports.Clear();
        Run(10, lately);
        tracker.StopTracker("AUTO");
        Assert.Equal(reported, reports.Count > 0);
    }

    [Fact]
    public void A_hitch_counts_in_the_histogram_but_not_in_the_mean()
    {
        PerformanceTracker.TrackerData? seen = null;
        Start(new Probe(samples => seen = samples));
        Run(10, 1f / 30f);
        Run(1, 0.2f);
        tracker.StopTracker("MAIN");
        Assert.Equal((10, 1, 200f), (seen!.totalFrames, seen.deltaTimeHists[16], MathF.Round(seen.deltaTimeMax)));
        Assert.Equal(33.3f, seen.deltaTimeMean, 1);
        Assert.Equal(0f, seen.deltaTimeStdVar, 3);
        Assert.Equal(533f, seen.totalTime, 1f);
    }

    [Fact]
    public void A_report_that_fails_ends_no_measuring()
    {
        Start(new Probe(_ => throw new InvalidOperationException("no way to the maker")));
        Run(40, 1f);
        Assert.Equal(1f, tracker.currFPS, 3);
        Run(400, 0.1f);
        Assert.Equal(10f, tracker.currFPS, 3);
    }

    [Fact]
    public void A_pause_is_left_out_of_its_own_period_only()
    {
        PerformanceTracker.TrackerData? seen = null;
        Start(new Probe(samples => seen = samples));
        Run(1, 0.1f);
        tracker.StopTracker("MAIN");
        MethodCalls.Notify(tracker.Object, "OnAppPause", true);
        Thread.Sleep(20);
        MethodCalls.Notify(tracker.Object, "OnAppPause", false);
        Assert.True(seen!.totalTime < 90f);

        tracker.StartTracker("MAIN", 30f, 1f, true);
        Run(1, 0.1f);
        tracker.StopTracker("MAIN");
        Assert.Equal(100f, seen.totalTime, 1f);
    }

    [Fact]
    public void Tags_are_reported_until_they_end()
    {
        Start();
        for (var i = 0; i < 3; i++) tracker.AddTag("window", false);
        tracker.AddTag("spawn", true);
        Run(3, 0.03f);
        Report("window3 spawn1");
        tracker.AddTag("window", false);
        Report("window3");
        tracker.RemoveTag("window");
        Report("window3");
        Report("");
    }

    [Fact]
    public void What_ends_while_nothing_measures_is_in_no_later_report()
    {
        Start();
        tracker.AddTag("window", false);
        tracker.Deinit();
        tracker.RemoveTag("window");
        Start();
        Report("");
    }

    void Report(string tags)
    {
        reports.Clear();
        Run(1, 0.03f);
        tracker.StopTracker("MAIN");
        Assert.Equal([$"MAIN 30 {tags}".TrimEnd()], reports);
    }

    void Start(PerformanceTracker.IReportor? reportor = null)
    {
        tracker.Init(reportor ?? this);
        tracker.StartTracker("MAIN", 30f, 1f, true);
    }

    static void Run(int frames, float seconds)
    {
        for (var i = 0; i < frames; i++) GameLoop.Step(seconds);
    }

    sealed class Probe(Action<PerformanceTracker.TrackerData> see) : PerformanceTracker.IReportor
    {
        public void Report(PerformanceTracker tracker, PerformanceTracker.TrackerData samples, List<PerformanceTracker.TrackerTag> tags) => see(samples);
        public void ReportSystemInfo(PerformanceTracker tracker) { }
    }
}
