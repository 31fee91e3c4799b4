namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Receives the results of each measured period, and facts about the device.</summary>
    public interface IReportor
    {
        /// <summary>Called at the end of a measured period.</summary>
        /// <param name="tags">The activities that ran during the period. The list is valid only during the call.</param>
        void Report(PerformanceTracker tracker, TrackerData samples, List<TrackerTag> tags);

        void ReportSystemInfo(PerformanceTracker tracker);
    }
}
