using Trelm.UI;

namespace Trelm.Battle;

/// <summary>
/// Makes objects larger the nearer they are to the camera of the UI: at half the <see cref="originDistance"/>, their scale is 2. Objects
/// behind the camera are hidden.
/// </summary>
public sealed class DistanceScale : Component
{
    /// <summary>The distance at which the objects have a scale of 1.</summary>
    public float originDistance = 100f;
    public Transform[]? targets;

    /// <summary>Scales each object by its distance from the camera, and hides it when it is behind the camera.</summary>
    protected override void OnFrame()
    {
        if (targets is null || WidgetEvents.mainCamera is not { } camera) return;
        foreach (var target in targets)
        {
            // The distance in the direction in which the camera looks. It is negative behind the camera.
            var depth = camera.Transform.WorldToLocal.Point(target.Position).Z;
            target.Object.SetActive(depth > 0f);
            if (depth > 0f) target.LocalScale = new(originDistance / depth);
        }
    }
}
