using System.Diagnostics;

namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>A named tracker, and what it has measured in the current period. All times are in milliseconds.</summary>
    public sealed class TrackerData(string name, PerformanceTracker tracker)
    {
        public readonly string name = name;
        public readonly PerformanceTracker tracker = tracker;

        /// <summary>Number of frames in each bin of the histogram of frame times.</summary>
        public readonly int[] deltaTimeHists = new int[m_percList.Length];

        /// <summary>Measures how long the application was paused in this period.</summary>
        public readonly Stopwatch pauseTimer = new();

        public bool isMain;

        /// <summary>
        /// Milliseconds after which the tracker reports its results and starts to measure again. With 0, this does not happen by itself.
        /// </summary>
        public float sampleInterval;

        /// <summary>
        /// A tracker other than the main one reports only if its mean frame time is above that of the main tracker, multiplied by this
        /// factor.
        /// </summary>
        public float reportThreshold;

        /// <summary>Frames that take at least this number of milliseconds are left out of the mean. With 0, none are left out.</summary>
        public float deltaTimeSkip;

        public float deltaTimeMin, deltaTimeMax, deltaTimeMean;

        /// <summary>Sum of the squared deviations from the mean.</summary>
        public float deltaTimeSumS;

        /// <summary>Number of frames that are part of the mean.</summary>
        public int totalFrames;

        public int frameStart, frameEnd;
        public float timeStart, timeEnd;
        public long memUsageStart, memUsageEnd, memUsagePeek;
        public float lastReportFPS = DefaultFPS;

        public float totalTime => timeEnd - timeStart - (float)pauseTimer.Elapsed.TotalMilliseconds;
        public int sampleFrames => frameEnd - frameStart;

        /// <summary>Standard deviation of the frame times, in milliseconds.</summary>
        public float deltaTimeStdVar => totalFrames > 1 ? MathF.Sqrt(deltaTimeSumS / (totalFrames - 1)) : 0f;

        /// <summary>Starts a period.</summary>
        public void Start()
        {
            frameStart = Clock.Frame;
            timeStart = Now;
            timeEnd = timeStart;
            deltaTimeMin = float.MaxValue;
            deltaTimeMax = float.MinValue;
            deltaTimeSumS = 0f;
            // Until the first frame of the period is measured, the mean is the time of the latest frame.
            deltaTimeMean = Clock.UnscaledDelta * 1000f;
            totalFrames = 0;
            Array.Clear(deltaTimeHists);
            memUsagePeek = 0;
            memUsageStart = DebugUtil.GetMemAllocated();
            // Pauses in earlier periods do not count, so the timer starts from zero. It keeps running if the application is paused right
            // now.
            if (pauseTimer.IsRunning) pauseTimer.Restart();
            else pauseTimer.Reset();
        }

        /// <summary>
        /// Adds the time of a frame to the results. Ends the period and starts the next one when the period is long enough.
        /// </summary>
        internal void Update(float delta, float now)
        {
            deltaTimeHists[tracker.BinOf(delta)]++;
            deltaTimeMin = MathF.Min(deltaTimeMin, delta);
            deltaTimeMax = MathF.Max(deltaTimeMax, delta);
            // A single very long frame would distort the mean.
            if (deltaTimeSkip <= 0f || delta < deltaTimeSkip) AddToMean(delta);
            memUsagePeek = Math.Max(memUsagePeek, DebugUtil.GetMemAllocated());
            if (sampleInterval <= 0f) return;
            if (now - timeStart <= sampleInterval) return;
            End();
            Start();
        }

        /// <summary>
        /// Ends the measured period and reports the results. A tracker other than the main one reports them only if its frames took clearly
        /// longer than those of the main tracker.
        /// </summary>
        public void End()
        {
            frameEnd = Clock.Frame;
            timeEnd = Now;
            memUsageEnd = DebugUtil.GetMemAllocated();
            if (!isMain)
            {
                if (tracker.m_mainTracker is not { } main) return;
                var isFastEnough = deltaTimeMean <= reportThreshold * main.deltaTimeMean;
                if (isFastEnough) return;
            }
            try { tracker.m_reportor?.Report(tracker, this, tracker.GetReportTags(frameEnd)); }
            catch (Exception exception) { Log.Exception(exception); }
            lastReportFPS = 1000f / deltaTimeMean;
        }

        /// <summary>
        /// Adds the time of a frame to the mean and to the sum of squared deviations, by Welford's algorithm. It needs no list of all
        /// frames and stays exact over many of them.
        /// </summary>
        void AddToMean(float delta)
        {
            totalFrames++;
            if (totalFrames == 1)
            {
                deltaTimeMean = delta;
                deltaTimeSumS = 0f;
                return;
            }
            var deviation = delta - deltaTimeMean;
            deltaTimeMean += deviation / totalFrames;
            deltaTimeSumS += deviation * (delta - deltaTimeMean);
        }
    }
}
