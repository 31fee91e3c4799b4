using Trelm.UI;

namespace Trelm.Battle;

/// <summary>Keeps things as large on the screen as they are at one distance from the interface's camera, and hides what lies behind it.</summary>
public sealed class DistanceScale : Component
{
    public float originDistance = 100f;
    public Transform[]? targets;

    protected override void OnFrame()
    {
        if (targets is null || WidgetEvents.mainCamera is not { } camera) return;
        foreach (var target in targets)
        {
            var depth = camera.Transform.WorldToLocal.Point(target.Position).Z;
            target.Object.SetActive(depth > 0f);
            if (depth > 0f) target.LocalScale = new(originDistance / depth);
        }
    }
}
