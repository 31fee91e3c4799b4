using System.Globalization;
using System.Text;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Reports the frame rate of each measured period as one event to the publisher's log.</summary>
public sealed class OVKPerformanceReportor : PerformanceTracker.IReportor
{
    /// <summary>The values of the event. Filled again for each report.</summary>
    readonly List<string> args = new(8);

    /// <summary>Builds the list of activities. Filled again for each report.</summary>
    readonly StringBuilder sb = new(256);

    /// <summary>Reports a period: version, device, graphics card, activities during the period, and frames per second.</summary>
    /// <param name="tags">The activities, such as open panels, with their numbers.</param>
    public void Report(PerformanceTracker tracker, PerformanceTracker.TrackerData samples, List<PerformanceTracker.TrackerTag> tags)
    {
        args.Clear();
        args.Add(MainLoop.Instance is { } main ? main.ossAppVersion : "Unknown");
        args.Add(tracker.deviceModel);
        args.Add(tracker.graphicsDeviceName);
        sb.Clear();
        for (var i = 0; i < tags.Count; i++)
        {
            if (i > 0) sb.Append(',');
            sb.Append(CultureInfo.InvariantCulture, $"{tags[i].name}[{tags[i].count}]");
        }
        args.Add(sb.ToString());
        var averageFrameMilliseconds = samples.deltaTimeMean;
        var framesPerSecond = 1000f / averageFrameMilliseconds;
        args.Add(framesPerSecond.ToString("f2", CultureInfo.InvariantCulture));
        OVKSDK.OVKReportToMovrin(samples.name, args);
    }

    public void ReportSystemInfo(PerformanceTracker tracker) { }
}
