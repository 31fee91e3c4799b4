using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Map;

/// <summary>Scales and fades the name of a city on the world map by the height of the camera. Each city level has its own curves.</summary>
public sealed class WorldMapCityLabelScale : Component
{
    /// <summary>Index of the last city level whose names turn towards the camera. Names of higher levels lie flat on the ground.</summary>
    const int LastLevelFacingCamera = 2;

    /// <summary>The widget whose opacity changes.</summary>
    public Widget? alphaWidget;

    /// <summary>Scale of the name by the height of the camera, with one curve for each city level.</summary>
    public Curve[] curveCityScale = [];

    /// <summary>Opacity of the name by the height of the camera, with one curve for each city level.</summary>
    public Curve[] curveCityAlpha = [];

    Camera? cam;

    /// <summary>Height of the camera at the last update.</summary>
    float tempCamHeight;

    /// <summary>Level of the city minus 1, which is the index of its curves. <see cref="SetParam"/> sets this value.</summary>
    int cityLevel = 1;

    /// <summary>Scale and opacity of the name by the height of the camera, for the level of this city.</summary>
    Curve? curAniCurveScale, curAniCurveAlpha;

    /// <summary>True while the height of the camera does not change the opacity of the name.</summary>
    bool isForceEnabled;

    /// <summary>
    /// Sets the camera that the name follows and the level of the city. This also ends the effect of <see cref="SetForceEnabled"/>.
    /// </summary>
    /// <param name="inCityLv">Level of the city, from 1 on. A level without curves keeps the curves that were set before.</param>
    [Exposed]
    public void SetParam(Camera? inCam, int inCityLv)
    {
        cam = inCam;
        cityLevel = inCityLv - 1;
        isForceEnabled = false;
        if ((uint)cityLevel < (uint)curveCityScale.Length) curAniCurveScale = curveCityScale[cityLevel];
        if ((uint)cityLevel < (uint)curveCityAlpha.Length) curAniCurveAlpha = curveCityAlpha[cityLevel];
        if (cam != null) UpdateScale(cam.Transform.Position.Y);
    }

    /// <summary>Sets whether the name stops fading with the height of the camera.</summary>
    /// <param name="inIsEnabled">
    /// True to stop the fading: a name that faces the camera becomes opaque, and a name that lies flat on the ground keeps its current
    /// opacity. False to let the opacity follow the height of the camera again.
    /// </param>
    [Exposed]
    public void SetForceEnabled(bool inIsEnabled)
    {
        isForceEnabled = inIsEnabled;
        if (cam != null) UpdateScale(cam.Transform.Position.Y);
    }

    /// <summary>Sets the scale of the name until the height of the camera changes.</summary>
    [Exposed]
    public void SetScale(float size)
    {
        Transform.LocalScale = new(size);
        if (cam != null) tempCamHeight = cam.Transform.Position.Y;
    }

    /// <summary>Updates the rotation, scale and opacity of the name for a height of the camera.</summary>
    public void UpdateScale(float inCamHeight)
    {
        if (curAniCurveScale is null || curAniCurveAlpha is null || alphaWidget == null) return;
        var isFacingCamera = cityLevel <= LastLevelFacingCamera;
        if (isFacingCamera && cam != null) Transform.LocalRotation = cam.Transform.LocalRotation;
        Transform.LocalScale = new(curAniCurveScale.Evaluate(inCamHeight));
        // With isForceEnabled, names that face the camera are opaque, and names that lie flat on the ground keep their opacity.
        if (!isForceEnabled) alphaWidget.alpha = curAniCurveAlpha.Evaluate(inCamHeight);
        else if (isFacingCamera) alphaWidget.alpha = 1f;
    }

    /// <summary>Updates the name when the height of the camera has changed.</summary>
    protected override void OnFrame()
    {
        if (cam == null) return;
        var height = cam.Transform.Position.Y;
        var isHeightUnchanged = MathF.Abs(height - tempCamHeight) < ConstantDefine.kFloatEpsilon;
        if (isHeightUnchanged) return;
        UpdateScale(height);
        tempCamHeight = height;
    }
}
