using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Map;

/// <summary>Lets a city's name grow and fade with the height of the camera, each level of city by its own curves.</summary>
public sealed class WorldMapCityLabelScale : Component
{
    /// <summary>Names of greater cities lie on the land.</summary>
    const int LastTurned = 2;

    public Widget? alphaWidget;

    /// <summary>By level, over the camera's height.</summary>
    public Curve[] curveCityScale = [], curveCityAlpha = [];

    Camera? cam;
    float tempCamHeight;
    int cityLevel = 1;
    Curve? curAniCurveScale, curAniCurveAlpha;
    bool isForceEnabled;

    /// <param name="inCityLv">From 1 on; one without curves keeps those of before.</param>
    [Exposed]
    public void SetParam(Camera? inCam, int inCityLv)
    {
        (cam, cityLevel, isForceEnabled) = (inCam, inCityLv - 1, false);
        if ((uint)cityLevel < (uint)curveCityScale.Length) curAniCurveScale = curveCityScale[cityLevel];
        if ((uint)cityLevel < (uint)curveCityAlpha.Length) curAniCurveAlpha = curveCityAlpha[cityLevel];
        if (cam != null) UpdateScale(cam.Transform.Position.Y);
    }

    /// <summary>Shows the name at any height.</summary>
    [Exposed]
    public void SetForceEnabled(bool inIsEnabled)
    {
        isForceEnabled = inIsEnabled;
        if (cam != null) UpdateScale(cam.Transform.Position.Y);
    }

    /// <summary>Holds until the camera rises or sinks.</summary>
    [Exposed]
    public void SetScale(float size)
    {
        Transform.LocalScale = new(size);
        if (cam != null) tempCamHeight = cam.Transform.Position.Y;
    }

    public void UpdateScale(float inCamHeight)
    {
        if (curAniCurveScale is null || curAniCurveAlpha is null || alphaWidget == null) return;
        if (cityLevel <= LastTurned && cam != null) Transform.LocalRotation = cam.Transform.LocalRotation;
        Transform.LocalScale = new(curAniCurveScale.Evaluate(inCamHeight));
        if (!isForceEnabled) alphaWidget.alpha = curAniCurveAlpha.Evaluate(inCamHeight);
        else if (cityLevel <= LastTurned) alphaWidget.alpha = 1f;
    }

    protected override void OnFrame()
    {
        if (cam == null || cam.Transform.Position.Y is var height && MathF.Abs(height - tempCamHeight) < ConstantDefine.kFloatEpsilon) return;
        UpdateScale(height);
        tempCamHeight = height;
    }
}
