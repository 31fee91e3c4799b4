namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Receives the measurements of the trackers.</summary>
    public interface IReportor
    {
        /// <param name="tags">The activities that ran during the period. The list is valid only during the call.</param>
        void Report(PerformanceTracker tracker, TrackerData samples, List<TrackerTag> tags);

        void ReportSystemInfo(PerformanceTracker tracker);
    }
}
