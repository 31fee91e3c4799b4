namespace Trelm.UI;

/// <summary>Keeps on slim screens as much in view from left to right as on a usual phone held upright.</summary>
public sealed class CameraAspectAdapteScreen : Component
{
    /// <summary>Width to height of the screen that the scene was made for.</summary>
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
