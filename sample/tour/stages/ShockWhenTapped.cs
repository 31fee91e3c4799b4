using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Shakes the camera when the collider of this object is tapped.</summary>
sealed class ShockWhenTapped : Component
{
    /// <summary>Shakes the camera if a finger has touched this object in this frame.</summary>
    protected override void OnFrame()
    {
        for (var i = 0; i < Input.TouchCount; i++)
        {
            var touch = Input.GetTouch(i);
            if (touch.Phase != TouchPhase.Began || Camera.Main is not { } camera) continue;
            var hasHit = Physics.Raycast(camera.ScreenToRay(touch.Position), out var hit);
            if (hasHit && hit.Object == Object) CameraShake.Instance!.Shake(hit.Point, delay: 0f);
        }
    }
}
