using System.Globalization;

namespace Trelm.Foundation;

/// <summary>
/// Measures frame times, period by period. After each period, a reporter receives the results and the activities that ran meanwhile.
/// </summary>
[Exposed]
public sealed partial class PerformanceTracker : MonoSingletonT<PerformanceTracker>
{
    const float DefaultFPS = 30f;
    const int DefaultTargetRate = 60;

    /// <summary>Multiple of the target frame time from which on a frame is left out of the main tracker's mean.</summary>
    const int HitchFrames = 4;

    /// <summary>Upper limits of the histogram's bins, as multiples of the target frame time.</summary>
    static readonly float[] m_percList =
    [
        0.9f, 0.95f, 0.98f, 1f, 1.02f, 1.04f, 1.06f, 1.08f, 1.1f, 1.15f, 1.2f, 1.4f, 1.6f, 1.8f, 2f, 4f, 8f, 16f, 32f,
        float.PositiveInfinity,
    ];

    /// <summary>Upper limits of the histogram's bins, in milliseconds.</summary>
    readonly float[] m_deltaTimeHistBins = new float[m_percList.Length];
    readonly Dictionary<string, TrackerData> m_trackers = [];
    float m_targetFrameRate;

    /// <summary>Time of a frame at the target frame rate, in milliseconds.</summary>
    float m_targetFrameTime;
    IReportor? m_reportor;
    TrackerData? m_mainTracker;
    Routine? sampling;
    int m_lastSampleFrame = -1;
    bool m_inited;

    /// <summary>Name of the operating system, for the reports.</summary>
    public string operatingSystem { get; private set; } = "";

    /// <summary>Model of the device, for the reports.</summary>
    public string deviceModel { get; private set; } = "";

    /// <summary>Name of the graphics card, for the reports.</summary>
    public string graphicsDeviceName { get; private set; } = "";

    /// <summary>Size of the memory in megabytes, for the reports.</summary>
    public string systemMemorySize { get; private set; } = "";

    public float targetFrameRate => m_targetFrameRate;

    /// <summary>Frame rate that the main tracker has measured in the current period, or 30 if there is no main tracker.</summary>
    public float currFPS => m_mainTracker is { } main ? 1000f / main.deltaTimeMean : DefaultFPS;

    /// <summary>Frame rate in the last report of the main tracker, or 30 before that.</summary>
    public float lastFPS => m_mainTracker?.lastReportFPS ?? DefaultFPS;

    /// <summary>Refresh rate of the screen, rounded because many screens report 59.94 for 60.</summary>
    static int RefreshRate => (int)MathF.Round(Screen.RefreshRate);

    /// <summary>Time since the start, in milliseconds.</summary>
    static float Now => Clock.RealTime * 1000f;

    /// <summary>Starts to measure every frame. Add trackers after this call.</summary>
    public void Init(IReportor? reportor)
    {
        m_reportor = reportor ?? new DefaultReportor();
        CheckFrameRate();
        m_inited = true;
        sampling?.Stop();
        sampling = Run(Sample());
    }

    /// <summary>
    /// Stops measuring, and removes all trackers and tags. Tags cannot stay, because the ends of their activities are not noted any more.
    /// </summary>
    public void Deinit()
    {
        m_inited = false;
        sampling?.Stop();
        ForgetTags();
        m_trackers.Clear();
        m_mainTracker = null;
    }

    /// <summary>Adds a tracker, or changes the one with this name, and starts a new period.</summary>
    /// <param name="sampleInterval">Length of a period in seconds. With 0, the period does not end by itself.</param>
    /// <param name="autoReportThreshold">
    /// A share of the main tracker's frame rate. Any other tracker reports only if its frame rate is lower than this. For example, with 0.8
    /// and 60 frames per second in the main tracker, it reports below 48.
    /// </param>
    /// <param name="mainTracker">True for the tracker with which all others are compared.</param>
    public void StartTracker(string name, float sampleInterval, float autoReportThreshold, bool mainTracker)
    {
        if (!m_trackers.TryGetValue(name, out var tracker))
        {
            tracker = new(name, this);
            m_trackers.Add(name, tracker);
        }
        tracker.sampleInterval = sampleInterval * 1000f;
        // The trackers compare frame times, which are the inverse of frame rates.
        tracker.reportThreshold = 1f / autoReportThreshold;
        tracker.Start();
        if (!mainTracker) return;
        m_mainTracker = tracker;
        tracker.isMain = true;
        // The other trackers are compared with the mean of the main one, so leave single very long frames out of it.
        tracker.deltaTimeSkip = HitchFrames * m_targetFrameTime;
    }

    /// <summary>Adds a tracker, but does not start a period. Does nothing if a tracker with this name exists.</summary>
    public void StartTracker(string name) => m_trackers.TryAdd(name, new(name, this));

    /// <summary>Ends the current period of a tracker.</summary>
    public void StopTracker(string name) => m_trackers.GetValueOrDefault(name)?.End();

    public void ReportSystemInfo() => m_reportor?.ReportSystemInfo(this);

    /// <summary>Does nothing, because timers are not part of the reports.</summary>
    public void AddTimer(string? timer) { }

    /// <inheritdoc cref="AddTimer"/>
    public void RemoveTimer(string? timer) { }

    /// <summary>Reads facts about the device, which the reports contain.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        operatingSystem = Device.OperatingSystem;
        deviceModel = Device.Model;
        graphicsDeviceName = Graphics.DeviceName;
        systemMemorySize = Device.MemorySize.ToString(CultureInfo.InvariantCulture);
        TrackerTagPool.Instance.Init(capacity: 64);
    }

    protected override void OnDestroyed()
    {
        Deinit();
        base.OnDestroyed();
    }

    /// <summary>Measures the length of pauses, so that they do not count as a part of the measured period.</summary>
    protected override void OnAppPause(bool paused)
    {
        foreach (var tracker in m_trackers.Values)
        {
            if (paused) tracker.pauseTimer.Start();
            else tracker.pauseTimer.Stop();
        }
    }

    /// <summary>
    /// Reads the target frame rate from the settings, and adapts the limits of the histogram. Returns false if the rate is the same as
    /// before.
    /// </summary>
    bool CheckFrameRate()
    {
        var refreshRate = RefreshRate;
        var wantedRate = App.TargetFrameRate > 0 ? App.TargetFrameRate : DefaultTargetRate;
        // With a swap interval of 2, the screen shows a new picture only in every second refresh.
        var screenRate = Screen.SwapInterval == 2 ? refreshRate / 2 : refreshRate;
        if (screenRate <= 0) screenRate = DefaultTargetRate;
        var rate = Math.Min(wantedRate, screenRate);
        if (rate == m_targetFrameRate) return false;
        m_targetFrameRate = rate;
        m_targetFrameTime = 1000f / rate;
        for (var i = 0; i < m_percList.Length; i++) m_deltaTimeHistBins[i] = m_percList[i] * m_targetFrameTime;
        return true;
    }

    /// <summary>Routine that passes the time of each frame to all trackers.</summary>
    IEnumerator<Wait> Sample()
    {
        while (m_inited)
        {
            yield return Wait.EndOfFrame;
            var frame = Clock.Frame;
            // A second call of Init in the same frame starts this routine again. Do not count the frame twice.
            if (frame == m_lastSampleFrame) continue;
            m_lastSampleFrame = frame;
            UpdateAutoRemoveTag(frame);
            var delta = Clock.UnscaledDelta * 1000f;
            foreach (var tracker in m_trackers.Values) tracker.Update(delta, Now);
        }
    }

    /// <summary>
    /// Returns the histogram bin of a frame time. A time that equals the limit between two bins belongs to the upper one.
    /// </summary>
    int BinOf(float milliseconds)
    {
        var bin = 0;
        while (bin < m_deltaTimeHistBins.Length - 1 && milliseconds >= m_deltaTimeHistBins[bin]) bin++;
        return bin;
    }
}
