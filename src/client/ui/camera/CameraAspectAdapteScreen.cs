namespace Trelm.UI;

/// <summary>
/// Adapts the camera's field of view on upright screens, so that the picture always shows as much from left to right as on a 9:16 phone.
/// </summary>
public sealed class CameraAspectAdapteScreen : Component
{
    /// <summary>Width divided by height of the screen that the scene was made for.</summary>
    const float UsualAspect = 9f / 16f;

    /// <summary>The camera's vertical field of view, in degrees, as it is set in the scene.</summary>
    [Serialised] float cachedFov = 41.7f;
    Camera? cam_;

    /// <summary>Size of the screen for which the field of view was last computed.</summary>
    Vector2 adaptedSize;

    protected override void OnCreated()
    {
        cam_ = Get<Camera>();
        if (cam_ is { } camera) cachedFov = camera.FieldOfView;
    }

    protected override void OnEnabled() => AdaptFieldOfView();

    protected override void OnFrame()
    {
        if (adaptedSize != UIScreen.Size) AdaptFieldOfView();
    }

    /// <summary>Changes the vertical field of view on an upright screen, so that the horizontal one stays the same.</summary>
    void AdaptFieldOfView()
    {
        if (cam_ is not { } camera) return;
        adaptedSize = UIScreen.Size;
        if (Screen.Width >= Screen.Height)
        {
            // A wide screen shows more from left to right than an upright one anyway.
            camera.FieldOfView = cachedFov;
            return;
        }
        // The visible height is proportional to the tangent of half the angle. The visible width is this height multiplied by the aspect
        // ratio. So the width stays the same when the tangent is multiplied by the usual aspect ratio and divided by the present one.
        var usualSlope = MathF.Tan(cachedFov * Maths.DegToRad / 2f);
        var slope = usualSlope * UsualAspect * Screen.Height / Screen.Width;
        camera.FieldOfView = 2f * Maths.RadToDeg * MathF.Atan(slope);
    }
}
