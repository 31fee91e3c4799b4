namespace Trelm.UI;

/// <summary>
/// Adapts the camera's field of view on upright screens, so that the picture always shows as much from left to right as on a 9:16 phone.
/// </summary>
public sealed class CameraAspectAdapteScreen : Component
{
    /// <summary>Width divided by height of the screen that the scene was made for.</summary>
    const float UsualAspect = 9f / 16f;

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

    void AdaptFieldOfView()
    {
        if (cam_ is not { } camera) return;
        adaptedSize = UIScreen.Size;
        if (Screen.Width >= Screen.Height)
        {
            camera.FieldOfView = cachedFov;
            return;
        }
        var usualSlope = MathF.Tan(cachedFov * Maths.DegToRad / 2f);
        var slope = usualSlope * UsualAspect * Screen.Height / Screen.Width;
        camera.FieldOfView = 2f * Maths.RadToDeg * MathF.Atan(slope);
    }
}
