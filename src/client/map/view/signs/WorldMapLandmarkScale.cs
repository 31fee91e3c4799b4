using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Scales and tilts the landmark of a city on the world map by the height of the camera. Each city level has its own curves.
/// </summary>
public sealed class WorldMapLandmarkScale : Component
{
    /// <summary>The part of the landmark that tilts. The rest stays level.</summary>
    [Exposed] public Transform? TransRot;
    [Exposed] public Renderer? RendererLandmark;

    Camera? cam;

    /// <summary>Height of the camera at the last update.</summary>
    float tempCamHeight = -1f;

    /// <summary>Level of the city, counted from 0. It is the index of the curves for this level.</summary>
    int cityLevel = 1;

    /// <summary>Scale and tilt of the landmark by the height of the camera, for the level of this city.</summary>
    Curve? aniCurveScale, aniCurveRot;

    public bool isBlink { get; private set; }

    /// <summary>Material values shared by all landmarks. Each renderer keeps its own copy, so the block can be reused at once.</summary>
    [Exposed] public static PropertyBlock cachedMatProperty { get; } = new();

    /// <summary>Sets the camera that the landmark follows and the level of the city.</summary>
    /// <param name="inCityLv">Level of the city, from 1 on. A level without curves keeps the curves that were set before.</param>
    [Exposed]
    public void SetParam(Camera? inCam, int inCityLv)
    {
        cam = inCam;
        // Levels are counted from 1, and the arrays of curves from 0.
        cityLevel = inCityLv - 1;
        if (CameraZoom.Instance is { worldMapLandmarkScale: { } scaleCurves, worldMapLandmarkRot: { } rotationCurves })
        {
            var hasCurves = cityLevel >= 0 && cityLevel < scaleCurves.Length && cityLevel < rotationCurves.Length;
            if (hasCurves)
            {
                aniCurveScale = scaleCurves[cityLevel];
                aniCurveRot = rotationCurves[cityLevel];
            }
        }
        if (cam != null) Refresh(cam.Transform.Position.Y);
        SetBlink(false);
    }

    /// <summary>Lets the landmark blink, or stops this.</summary>
    [Exposed]
    public void SetBlink(bool inIsBlink)
    {
        isBlink = inIsBlink;
        if (RendererLandmark == null) return;
        cachedMatProperty.SetFloat(MapShader.IsBlink, inIsBlink ? 1f : 0f);
        RendererLandmark.SetBlock(cachedMatProperty);
    }

    /// <summary>Updates the scale and the tilt of the landmark for a height of the camera.</summary>
    public void Refresh(float inCamHeight)
    {
        if (aniCurveScale is null || aniCurveRot is null) return;
        Transform.LocalScale = new(aniCurveScale.Evaluate(inCamHeight));
        if (TransRot != null) TransRot.LocalRotation = Rotation.Euler(0f, 0f, aniCurveRot.Evaluate(inCamHeight));
    }

    /// <summary>Updates the landmark when the height of the camera has changed.</summary>
    protected override void OnFrame()
    {
        if (cam == null || aniCurveScale is null) return;
        var height = cam.Transform.Position.Y;
        var isHeightUnchanged = MathF.Abs(height - tempCamHeight) < ConstantDefine.kFloatEpsilon;
        if (isHeightUnchanged) return;
        Refresh(height);
        tempCamHeight = height;
    }
}
