using System.Diagnostics;

namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Readings of the moment.</summary>
    public static class Profiler
    {
        public static float deltaTime => Clock.Delta;
        public static float unscaledDeltaTime => Clock.UnscaledDelta;
        public static float realtimeSinceStartup => Clock.RealTime;
        public static int frameCount => Clock.Frame;

        /// <summary>Bytes of the managed heap in use.</summary>
        public static long memAllocated => DebugUtil.GetMemAllocated();

        /// <summary>Bytes that belong to this process alone.</summary>
        public static long TotalMemUsage()
        {
            using var process = Process.GetCurrentProcess();
            return process.PrivateMemorySize64;
        }
    }
}
