using System.Diagnostics;

namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>One named tracker and what it has measured in this period; times are in milliseconds.</summary>
    public sealed class TrackerData(string name, PerformanceTracker tracker)
    {
        public readonly string name = name;
        public readonly PerformanceTracker tracker = tracker;
        public readonly int[] deltaTimeHists = new int[m_percList.Length];

        /// <summary>Runs while the application is paused.</summary>
        public readonly Stopwatch pauseTimer = new();

        public bool isMain;

        /// <summary>0 never ends the period.</summary>
        public float sampleInterval;

        /// <summary>A factor on the main tracker's mean.</summary>
        public float reportThreshold;

        /// <summary>Frames at least this long do not count in the mean; 0 leaves none out.</summary>
        public float deltaTimeSkip;

        public float deltaTimeMin, deltaTimeMax, deltaTimeMean;

        /// <summary>Running sum of the squared deviations from the mean.</summary>
        public float deltaTimeSumS;

        /// <summary>The frames that count in the mean.</summary>
        public int totalFrames;

        public int frameStart, frameEnd;
        public float timeStart, timeEnd;
        public long memUsageStart, memUsageEnd, memUsagePeek;
        public float lastReportFPS = DefaultFPS;

        public float totalTime => timeEnd - timeStart - (float)pauseTimer.Elapsed.TotalMilliseconds;
        public int sampleFrames => frameEnd - frameStart;
        public float deltaTimeStdVar => totalFrames > 1 ? MathF.Sqrt(deltaTimeSumS / (totalFrames - 1)) : 0f;

        /// <summary>Begins a period.</summary>
        public void Start()
        {
            frameStart = Clock.Frame;
            timeStart = timeEnd = Now;
            deltaTimeMin = float.MaxValue;
            deltaTimeMax = float.MinValue;
            deltaTimeSumS = 0f;
            deltaTimeMean = Clock.UnscaledDelta * 1000f;
            totalFrames = 0;
            Array.Clear(deltaTimeHists);
            memUsagePeek = 0;
            memUsageStart = DebugUtil.GetMemAllocated();
            // pauses of earlier periods are not part of this one
            if (pauseTimer.IsRunning) pauseTimer.Restart();
            else pauseTimer.Reset();
        }

        internal void Update(float delta, float now)
        {
            deltaTimeHists[tracker.BinOf(delta)]++;
            deltaTimeMin = MathF.Min(deltaTimeMin, delta);
            deltaTimeMax = MathF.Max(deltaTimeMax, delta);
            if (deltaTimeSkip <= 0f || delta < deltaTimeSkip) AddToMean(delta);
            memUsagePeek = Math.Max(memUsagePeek, DebugUtil.GetMemAllocated());
            if (sampleInterval <= 0f || now - timeStart <= sampleInterval) return;
            End();
            Start();
        }

        /// <summary>Ends the period; the main tracker reports it, another one only when it was slow.</summary>
        public void End()
        {
            frameEnd = Clock.Frame;
            timeEnd = Now;
            memUsageEnd = DebugUtil.GetMemAllocated();
            if (!isMain && (tracker.m_mainTracker is not { } main || deltaTimeMean <= reportThreshold * main.deltaTimeMean)) return;
            try { tracker.m_reportor?.Report(tracker, this, tracker.GetReportTags(frameEnd)); }
            catch (Exception exception) { Log.Exception(exception); }
            lastReportFPS = 1000f / deltaTimeMean;
        }

        /// <summary>Mean and deviation in one pass, which stays exact over many frames.</summary>
        void AddToMean(float delta)
        {
            if (totalFrames++ == 0)
            {
                deltaTimeMean = delta;
                deltaTimeSumS = 0f;
                return;
            }
            var off = delta - deltaTimeMean;
            deltaTimeMean += off / totalFrames;
            deltaTimeSumS += off * (delta - deltaTimeMean);
        }
    }
}
