namespace Trelm.UI;

/// <summary>
/// Scales widgets around a pivot and fades them while the camera rises. The shader does this, so no code has to run in each frame.
/// </summary>
/// <remarks>
/// The shader gets each height together with its scale as a single number: the height, plus a hundredth of the scale. Heights must
/// therefore be whole numbers, and scales must be below 100.
/// </remarks>
[Exposed]
public sealed class CameraZoomScalePivot : Component
{
    /// <summary>Height of the camera up to which the widgets have the scale <see cref="scaleMin"/>.</summary>
    public float scaleRangeMin;

    /// <summary>Height of the camera from which on the widgets have the scale <see cref="scaleMax"/>.</summary>
    public float scaleRangeMax;

    /// <summary>Scale of the widgets when the camera is low, at the height <see cref="scaleRangeMin"/>.</summary>
    public float scaleMin;

    /// <summary>Scale of the widgets when the camera is high, at the height <see cref="scaleRangeMax"/>.</summary>
    public float scaleMax;

    /// <summary>The widgets, in groups that fade together.</summary>
    public CameraZoomScaleAlphaParam[]? scaleAlphaParam;

    /// <summary>Object around which the widgets are scaled, or null to scale them around this component's own object.</summary>
    public GameObject? pivotObj;

    /// <summary>Sets the object around which the widgets are scaled.</summary>
    public void SetPivot(GameObject? obj)
    {
        pivotObj = obj;
        Init(obj);
    }

    /// <summary>Passes the heights, the scales and the pivot to the shaders of all widgets.</summary>
    public void Init(GameObject? pivot)
    {
        foreach (var fade in scaleAlphaParam ?? []) Apply(fade, pivot);
    }

    /// <summary>Changes the heights between which a group of widgets fades.</summary>
    /// <param name="idx">Index of the group.</param>
    public void UpdateAlphaData(int idx, int alphaRangeMin, int alphaRangeMax)
    {
        if (scaleAlphaParam is null || (uint)idx >= (uint)scaleAlphaParam.Length) return;
        var fade = scaleAlphaParam[idx];
        fade.alphaRangeMin = alphaRangeMin;
        fade.alphaRangeMax = alphaRangeMax;
        Apply(fade, GetPivot());
    }

    /// <summary>Returns the object around which the widgets are scaled.</summary>
    [NotExposed] public GameObject GetPivot() => pivotObj.IsAlive() ? pivotObj : Object;

    /// <summary>
    /// Returns the four numbers that the shader gets. Each of the first two contains a height and the scale at this height: 120.05 means a
    /// scale of 5 at height 120. The last two are the given heights between which the widgets fade out.
    /// </summary>
    [NotExposed]
    public Vector4 PackData(float alphaRangeMin, float alphaRangeMax) =>
        new(scaleRangeMin + scaleMin / 100f, scaleRangeMax + scaleMax / 100f, alphaRangeMin, alphaRangeMax);

    protected override void OnStarted() => Init(GetPivot());

    protected override void OnDisabled() => pivotObj = null;

    /// <summary>Passes the heights, the scales and the pivot to the shaders of one group of widgets.</summary>
    void Apply(CameraZoomScaleAlphaParam fade, GameObject? pivot)
    {
        // PackData() adds the heights and scales of this component, which all groups share.
        var shaderData = PackData(fade.alphaRangeMin, fade.alphaRangeMax);
        foreach (var widget in fade.widgetList ?? [])
        {
            widget.geometry.SetPivot(pivot.IsAlive() ? pivot.Transform : null, shaderData);
            // The shader does not scale the particles of an effect. UIFx does this itself, with the same heights and scales.
            if (widget is UIFx effect) effect.scaleParam = new(scaleRangeMin, scaleRangeMax, scaleMin, scaleMax);
        }
    }
}
