using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Engine.Tests;

public class GameHostTests : DrawingTest
{
    sealed class Quitter : Component
    {
        public int Frames, Quits;

        protected internal override void OnFrame()
        {
            if (++Frames != 6) return;
            // as Ctrl-C and a log-off do; without the quit steps unsaved settings would be lost
            Process.Start("sh", ["-c", $"kill {Environment.ProcessId}"]).Dispose();
            WaitFor(() => App.QuitRequested);
        }

        protected internal override void OnAppQuit() => Quits++;
    }

    [Fact]
    public void The_run_keeps_its_rate_and_ends_in_order_when_the_system_asks()
    {
        var quitter = new GameObject("quitter").Add<Quitter>();
        var rate = App.TargetFrameRate;
        App.TargetFrameRate = 50;
        var taken = Stopwatch.StartNew();
        GameHost.Run(Window.Main!);
        App.TargetFrameRate = rate;
        Assert.Equal((6, 1), (quitter.Frames, quitter.Quits));
        // a loaded machine may take longer, never less
        Assert.True(taken.ElapsedMilliseconds >= 100);
    }

    [Fact]
    public void Garbage_is_collected_between_two_frames()
    {
        var garbage = Make();
        GameHost.Rest(0.1);
        Assert.False(garbage.IsAlive);

        // in a method of its own, or the debug build would hold it
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference Make()
        {
            GC.KeepAlive(new byte[8 << 20]);
            return new(new object());
        }
    }
}
