using Trelm.Foundation;
using Trelm.Tools;

namespace Trelm.Sample.Tour;

/// <summary>Shows the sliders for the camera, which any GUI may call.</summary>
sealed class CameraDebugStage : DebugGui
{
    protected override void Draw() => CameraDebug.Draw();
}
