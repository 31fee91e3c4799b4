using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;

namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Writes the samples into the log.</summary>
    public sealed class DefaultReportor : IReportor
    {
        readonly StringBuilder text = new();

        public void Report(PerformanceTracker tracker, TrackerData samples, List<TrackerTag> tags)
        {
            text.Clear();
            text.Append(CultureInfo.InvariantCulture,
                $"[{samples.name}] FPS:{1000f / samples.deltaTimeMean:0.00} Mem:{Memory(samples.memUsagePeek)} ({Memory(samples.memUsageStart)} {Memory(samples.memUsageEnd)})");
            text.Append(" Tags: ");
            for (var i = 0; i < tags.Count; i++) text.Append(i == 0 ? "" : ",").Append(CultureInfo.InvariantCulture, $"{tags[i].name}[{tags[i].count}]");
            Log.Info(text.ToString());

            static string Memory(long bytes) => DebugUtil.GetReadableMemStr(bytes);
        }

        /// <summary>Only in a development build.</summary>
        public void ReportSystemInfo(PerformanceTracker tracker)
        {
            if (!App.IsDebugBuild) return;
            Log.Info($"""
                <color=cyan>[PerformanceTracker] System&Device Info
                Operating System: {tracker.operatingSystem}
                Operating System Family: {App.Platform}
                System Memory: {tracker.systemMemorySize}MB
                Process Type: {RuntimeInformation.ProcessArchitecture}
                Device Model: {tracker.deviceModel}
                Device Name: {Environment.MachineName}
                Device Resolution: {Screen.Width}x{Screen.Height}@{Screen.RefreshRate}.
                Graphic Device Name: {tracker.graphicsDeviceName}
                Graphic Device Vendor: {Graphics.DeviceVendor}
                Graphic Device Version: {Graphics.DeviceVersion}
                Support Instancing: {Graphics.IsAvailable}
                Max Texture Size: {Graphics.MaxTextureSize}
                </color>
                """);
        }
    }
}
