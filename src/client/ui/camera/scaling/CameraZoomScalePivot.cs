namespace Trelm.UI;

/// <summary>Lets the graphics card scale and fade widgets around a pivot while the camera rises, without a step on this side.</summary>
/// <remarks>Heights are whole numbers and scales lie below 100: the two travel as one number.</remarks>
[Exposed]
public sealed class CameraZoomScalePivot : Component
{
    /// <summary>Heights of the camera, and the sizes there.</summary>
    public float scaleRangeMin, scaleRangeMax, scaleMin, scaleMax;

    public CameraZoomScaleAlphaParam[]? scaleAlphaParam;

    /// <summary>Without one the widgets scale around this object.</summary>
    public GameObject? pivotObj;

    public void SetPivot(GameObject? obj)
    {
        pivotObj = obj;
        Init(obj);
    }

    public void Init(GameObject? pivot)
    {
        foreach (var fade in scaleAlphaParam ?? []) Apply(fade, pivot);
    }

    public void UpdateAlphaData(int idx, int alphaRangeMin, int alphaRangeMax)
    {
        if (scaleAlphaParam is null || (uint)idx >= (uint)scaleAlphaParam.Length) return;
        var fade = scaleAlphaParam[idx];
        (fade.alphaRangeMin, fade.alphaRangeMax) = (alphaRangeMin, alphaRangeMax);
        Apply(fade, GetPivot());
    }

    [NotExposed] public GameObject GetPivot() => pivotObj.IsAlive() ? pivotObj : Object;

    [NotExposed]
    public Vector4 PackData(float alphaRangeMin, float alphaRangeMax) =>
        new(scaleRangeMin + scaleMin / 100f, scaleRangeMax + scaleMax / 100f, alphaRangeMin, alphaRangeMax);

    protected override void OnStarted() => Init(GetPivot());

    protected override void OnDisabled() => pivotObj = null;

    void Apply(CameraZoomScaleAlphaParam fade, GameObject? pivot)
    {
        var packed = PackData(fade.alphaRangeMin, fade.alphaRangeMax);
        foreach (var widget in fade.widgetList ?? [])
        {
            widget.geometry.SetPivot(pivot.IsAlive() ? pivot.Transform : null, packed);
            if (widget is UIFx effect) effect.scaleParam = new(scaleRangeMin, scaleRangeMax, scaleMin, scaleMax);
        }
    }
}
