using Trelm.Foundation;
using Trelm.Tools;

namespace Trelm.Sample.Tour;

/// <summary>Shows the sliders of <see cref="CameraDebug"/>, which adjust the camera.</summary>
sealed class CameraDebugStage : DebugGui
{
    protected override void Draw() => CameraDebug.Draw();
}
