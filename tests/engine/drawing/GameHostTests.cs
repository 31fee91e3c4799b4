using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Engine.Tests;

public class GameHostTests : DrawingTest
{
    /// <summary>Sends a termination signal to this process in the sixth frame. Counts the frames, and the calls of OnAppQuit.</summary>
    sealed class Quitter : Component
    {
        public int Frames, Quits;

        protected internal override void OnFrame()
        {
            Frames++;
            if (Frames != 6) return;
            // The system sends this signal when the player logs off. The game has to quit normally, or unsaved settings would be lost.
            Process.Start("sh", ["-c", $"kill {Environment.ProcessId}"]).Dispose();
            WaitFor(() => App.QuitRequested);
        }

        protected internal override void OnAppQuit() => Quits++;
    }

    [Fact]
    public void Game_keeps_its_frame_rate_and_quits_normally_after_a_termination_signal()
    {
        var quitter = new GameObject("quitter").Add<Quitter>();
        var rate = App.TargetFrameRate;
        App.TargetFrameRate = 50;
        var duration = Stopwatch.StartNew();
        GameHost.Run(Window.Main!);
        App.TargetFrameRate = rate;
        // The component sends the signal in the sixth frame, which is therefore the last one. Then OnAppQuit is called once.
        Assert.Equal((6, 1), (quitter.Frames, quitter.Quits));
        // At 50 frames per second, the sixth frame starts after 100 milliseconds, or later on a busy machine.
        Assert.True(duration.ElapsedMilliseconds >= 100);
    }

    [Fact]
    public void Garbage_is_collected_between_two_frames()
    {
        var garbage = Make();
        GameHost.Rest(0.1);
        Assert.False(garbage.IsAlive);

        // Create the garbage in a separate method, because debug builds keep local variables alive until the method ends.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference Make()
        {
            // GameHost.Rest() only collects garbage after a few megabytes have been allocated.
            GC.KeepAlive(new byte[8 << 20]);
            return new(new object());
        }
    }
}
