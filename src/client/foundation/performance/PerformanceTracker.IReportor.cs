namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Takes the samples of the trackers.</summary>
    public interface IReportor
    {
        /// <param name="tags">What ran in the period; valid during the call.</param>
        void Report(PerformanceTracker tracker, TrackerData samples, List<TrackerTag> tags);

        void ReportSystemInfo(PerformanceTracker tracker);
    }
}
