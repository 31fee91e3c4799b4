using System.Globalization;

namespace Trelm.Foundation;

/// <summary>Measures frame times over sampling periods, and tells a reporter how they went and what ran meanwhile.</summary>
[Exposed]
public sealed partial class PerformanceTracker : MonoSingletonT<PerformanceTracker>
{
    const float DefaultFPS = 30f;
    const int DefaultTargetRate = 60, HitchFrames = 4;

    /// <summary>Upper edges of the histogram's bins as fractions of the target frame time.</summary>
    static readonly float[] m_percList =
        [0.9f, 0.95f, 0.98f, 1f, 1.02f, 1.04f, 1.06f, 1.08f, 1.1f, 1.15f, 1.2f, 1.4f, 1.6f, 1.8f, 2f, 4f, 8f, 16f, 32f, float.PositiveInfinity];

    readonly float[] m_deltaTimeHistBins = new float[m_percList.Length];
    readonly Dictionary<string, TrackerData> m_trackers = [];
    float m_targetFrameRate, m_targetFrameTime;
    IReportor? m_reportor;
    TrackerData? m_mainTracker;
    Routine? sampling;
    int m_lastSampleFrame = -1;
    bool m_inited;

    /// <summary>What the device says of itself, for the reports.</summary>
    public string operatingSystem { get; private set; } = "";

    /// <inheritdoc cref="operatingSystem"/>
    public string deviceModel { get; private set; } = "";

    /// <inheritdoc cref="operatingSystem"/>
    public string graphicsDeviceName { get; private set; } = "";

    /// <summary>In MB.</summary>
    public string systemMemorySize { get; private set; } = "";

    public float targetFrameRate => m_targetFrameRate;

    /// <summary>The main tracker's frame rate in this period; 30 while nothing measures.</summary>
    public float currFPS => m_mainTracker is { } main ? 1000f / main.deltaTimeMean : DefaultFPS;

    /// <summary>The main tracker's frame rate in its last report.</summary>
    public float lastFPS => m_mainTracker?.lastReportFPS ?? DefaultFPS;

    /// <summary>Whole pictures a second: screens say 59.94 where they mean 60.</summary>
    static int RefreshRate => (int)MathF.Round(Screen.RefreshRate);

    /// <summary>Milliseconds since the start.</summary>
    static float Now => Clock.RealTime * 1000f;

    /// <summary>Starts to sample every frame; trackers are started afterwards.</summary>
    public void Init(IReportor? reportor)
    {
        m_reportor = reportor ?? new DefaultReportor();
        CheckFrameRate();
        m_inited = true;
        sampling?.Stop();
        sampling = Run(Sample());
    }

    /// <summary>Forgets every tracker, and what ran: nobody says any more when that ends.</summary>
    public void Deinit()
    {
        m_inited = false;
        sampling?.Stop();
        ForgetTags();
        m_trackers.Clear();
        m_mainTracker = null;
    }

    /// <param name="sampleInterval">Length of a period in seconds; 0 never ends by itself.</param>
    /// <param name="autoReportThreshold">A side tracker reports only a frame time above the main tracker's divided by this.</param>
    public void StartTracker(string name, float sampleInterval, float autoReportThreshold, bool mainTracker)
    {
        if (!m_trackers.TryGetValue(name, out var tracker)) m_trackers.Add(name, tracker = new(name, this));
        tracker.sampleInterval = sampleInterval * 1000f;
        tracker.reportThreshold = 1f / autoReportThreshold;
        tracker.Start();
        if (!mainTracker) return;
        m_mainTracker = tracker;
        tracker.isMain = true;
        tracker.deltaTimeSkip = HitchFrames * m_targetFrameTime;
    }

    /// <summary>Adds a tracker without a period.</summary>
    public void StartTracker(string name) => m_trackers.TryAdd(name, new(name, this));

    /// <summary>Ends the tracker's period now.</summary>
    public void StopTracker(string name) => m_trackers.GetValueOrDefault(name)?.End();

    public void ReportSystemInfo() => m_reportor?.ReportSystemInfo(this);

    /// <summary>Timers are not part of the reports.</summary>
    public void AddTimer(string? timer) { }

    /// <inheritdoc cref="AddTimer"/>
    public void RemoveTimer(string? timer) { }

    protected override void OnCreated()
    {
        base.OnCreated();
        operatingSystem = Device.OperatingSystem;
        deviceModel = Device.Model;
        graphicsDeviceName = Graphics.DeviceName;
        systemMemorySize = Device.MemorySize.ToString(CultureInfo.InvariantCulture);
        TrackerTagPool.Instance.Init(64);
    }

    protected override void OnDestroyed()
    {
        Deinit();
        base.OnDestroyed();
    }

    protected override void OnAppPause(bool paused)
    {
        foreach (var tracker in m_trackers.Values)
        {
            if (paused) tracker.pauseTimer.Start();
            else tracker.pauseTimer.Stop();
        }
    }

    /// <summary>Takes the target frame time and the histogram's edges from the settings; false where the rate is still the same.</summary>
    bool CheckFrameRate()
    {
        var refresh = RefreshRate;
        var target = App.TargetFrameRate > 0 ? App.TargetFrameRate : DefaultTargetRate;
        var sync = Screen.SwapInterval == 2 ? refresh / 2 : refresh;
        var rate = Math.Min(target, sync > 0 ? sync : DefaultTargetRate);
        if (rate == m_targetFrameRate) return false;
        m_targetFrameRate = rate;
        m_targetFrameTime = 1000f / rate;
        for (var i = 0; i < m_percList.Length; i++) m_deltaTimeHistBins[i] = m_percList[i] * m_targetFrameTime;
        return true;
    }

    IEnumerator<Wait> Sample()
    {
        while (m_inited)
        {
            yield return Wait.EndOfFrame;
            var frame = Clock.Frame;
            // a second start in one frame must not count it twice
            if (frame == m_lastSampleFrame) continue;
            m_lastSampleFrame = frame;
            UpdateAutoRemoveTag(frame);
            var delta = Clock.UnscaledDelta * 1000f;
            foreach (var tracker in m_trackers.Values) tracker.Update(delta, Now);
        }
    }

    /// <summary>The bin of a frame time; one on an edge counts above it.</summary>
    int BinOf(float milliseconds)
    {
        var bin = 0;
        while (bin < m_deltaTimeHistBins.Length - 1 && milliseconds >= m_deltaTimeHistBins[bin]) bin++;
        return bin;
    }
}
