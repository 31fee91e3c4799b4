using System.Globalization;
using System.Text;

namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Writes the results of each measured period to the log.</summary>
    public sealed class DefaultReportor : IReportor
    {
        readonly StringBuilder text = new();

        /// <summary>Writes the frame rate, the used memory and the activities of a period to the log.</summary>
        public void Report(PerformanceTracker tracker, TrackerData samples, List<TrackerTag> tags)
        {
            text.Clear();
            text.Append(CultureInfo.InvariantCulture, $"[{samples.name}] FPS:{1000f / samples.deltaTimeMean:0.00}");
            text.Append($" Mem:{Memory(samples.memUsagePeek)} ({Memory(samples.memUsageStart)} {Memory(samples.memUsageEnd)})");
            text.Append(" Tags: ");
            for (var i = 0; i < tags.Count; i++)
            {
                if (i > 0) text.Append(',');
                text.Append(CultureInfo.InvariantCulture, $"{tags[i].name}[{tags[i].count}]");
            }
            Log.Info(text.ToString());

            static string Memory(long bytes) => DebugUtil.GetReadableMemStr(bytes);
        }

        /// <summary>
        /// Logs facts about the device, in development builds only. The texture formats are constant, because every accepted graphics card
        /// supports them.
        /// </summary>
        public void ReportSystemInfo(PerformanceTracker tracker)
        {
            if (!App.IsDebugBuild) return;
            Log.Info($"""
                <color=cyan>[PerformanceTracker] System&Device Info
                Operating System: {tracker.operatingSystem}
                Operating System Family: {App.Platform}
                System Memory: {tracker.systemMemorySize}MB
                Process Type: {Device.ProcessType}
                Device Model: {tracker.deviceModel}
                Device Name: {Device.Name}
                Device Type: Desktop
                Device Resolution: {Screen.Width}x{Screen.Height}@{RefreshRate}.
                Graphic Device Name: {tracker.graphicsDeviceName}
                Graphic Device Type: OpenGL
                Graphic Device Vendor: {Graphics.DeviceVendor}
                Graphic Device Version: {Graphics.DeviceVersion}
                Graphic Device Memory: {Graphics.DeviceMemory}MB
                Graphic Device Shader Level: {Graphics.ShaderLevel}
                Support Instancing: {Graphics.SupportsInstancing}
                Support RenderTextureFormat R8: True
                Support RenderTextureFormat Depth: True
                Diffuse RenderTexture Format: RGB565
                Max Texture Size: {Graphics.MaxTextureSize}
                </color>
                """);
        }
    }
}
