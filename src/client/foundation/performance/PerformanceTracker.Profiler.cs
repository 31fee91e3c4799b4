using System.Diagnostics;

namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    /// <summary>Current values of the clock and of the memory.</summary>
    public static class Profiler
    {
        public static float deltaTime => Clock.Delta;
        public static float unscaledDeltaTime => Clock.UnscaledDelta;
        public static float realtimeSinceStartup => Clock.RealTime;
        public static int frameCount => Clock.Frame;

        /// <summary>Used bytes of the managed heap.</summary>
        public static long memAllocated => DebugUtil.GetMemAllocated();

        /// <summary>Returns the bytes of memory that only this process uses.</summary>
        public static long TotalMemUsage()
        {
            using var process = Process.GetCurrentProcess();
            return process.PrivateMemorySize64;
        }
    }
}
