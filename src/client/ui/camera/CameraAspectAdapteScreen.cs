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
    Vector2 adaptedTo;

    protected override void OnCreated()
    {
        cam_ = Get<Camera>();
        if (cam_ is { } camera) cachedFov = camera.FieldOfView;
    }

    protected override void OnEnabled() => Adapt();

    protected override void OnFrame()
    {
        if (adaptedTo != UIScreen.Size) Adapt();
    }

    void Adapt()
    {
        if (cam_ is not { } camera) return;
        adaptedTo = UIScreen.Size;
        camera.FieldOfView = Screen.Width >= Screen.Height ? cachedFov
            : 2f * Maths.RadToDeg * MathF.Atan(MathF.Tan(cachedFov * Maths.DegToRad / 2f) * UsualAspect * Screen.Height / Screen.Width);
    }
}
