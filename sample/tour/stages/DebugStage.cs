using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows the debugging aids for developers: lines, boxes and circles in the world, the log window, and the popup for an error.
/// </summary>
sealed class DebugStage : Component
{
    protected override void OnCreated()
    {
        MapMgr.Instance.Init(Transform);
        DebugUtil.debugDraw = true;
        Run(WriteLogEntries());
    }

    protected override void OnDestroyed() => DebugUtil.debugDraw = false;

    /// <summary>
    /// Draws a box, a circle and a line that turns. Such drawings last for one frame, so this is repeated in each of them.
    /// </summary>
    protected override void OnLateFrame()
    {
        // A hand that turns like that of a clock.
        Vector3 direction = new(MathF.Sin(Clock.GameTime), 0f, MathF.Cos(Clock.GameTime));
        DebugUtil.DrawBounds(new(new(0f, 1f, 0f), Vector3.One), Color.White);
        DebugUtil.DrawCircle(Vector3.Zero, 2.5f, Color.Yellow, 6);
        DebugUtil.DrawLine(Vector3.Zero, direction * 2.5f, Color.Red);
    }

    /// <summary>Writes entries of each kind for the log window. The last one is an error and opens the popup.</summary>
    static IEnumerator<Wait> WriteLogEntries()
    {
        yield return Wait.Frame;
        DebugUtil.LogI("The scouts have left the village");
        DebugUtil.LogW("The bridge is slow to cross");
        DebugUtil.LogI("The convoy waits at the river");
        yield return Wait.Seconds(1f);
        DebugUtil.LogE("The map has no village 97");
    }
}
