using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.UI;

/// <summary>Lets things grow while the camera rises, so that they stay readable, and puts away what would only disturb from above.</summary>
[Exposed]
public sealed class CameraZoomObjScaleCtrl : UpdatableT<CameraZoomObjScaleCtrl, EnumOnlyUpdate>
{
    /// <summary>Up to the low height all is shown in its low size; from the high one on the high size holds.</summary>
    public float lowHeight = 60f, highHeight = 99f;

    public Vector3 lowScale = Vector3.One, highScale = new(2f);

    /// <summary>The share of the growth, over the share of the rise.</summary>
    public Curve? scaleCurve;

    public Transform? scaleTrans;
    public List<Transform>? scaleTransList;

    /// <summary>Shown up to the low height only.</summary>
    public Renderer[]? hideRenders;

    /// <inheritdoc cref="hideRenders"/>
    public Collider? hideCollider;

    /// <inheritdoc cref="hideRenders"/>
    public Widget[]? hideUIWidges;

    /// <summary>Whole objects that wait far away above the low height.</summary>
    public GameObject[]? hideObjs;

    public float curHeight;

    /// <summary>Where each hidden object belongs.</summary>
    public Vector3[]? cachedPos;

    /// <summary>Which of them are away, and of which the place is known.</summary>
    public bool[]? cachedObjHide, isCachedPosSaved;

    public bool needUpdate = true;

    public void UpdateScale()
    {
        if (CameraZoomRange.Height is not { } height) return;
        curHeight = height;
        if (scaleCurve is null || (scaleTrans is null && scaleTransList is null)) return;
        var scale = CameraZoomRange.Blend(height, lowHeight, highHeight, lowScale, highScale, scaleCurve);
        if (scaleTrans is { } single) single.LocalScale = scale;
        foreach (var scaled in scaleTransList ?? []) scaled.LocalScale = scale;
    }

    public override void Tick()
    {
        if (!needUpdate || CameraZoomRange.Height is not { } height) return;
        if (MathF.Abs(curHeight - height) > CameraZoomRange.LeastChange) UpdateScale();
        var isNear = curHeight <= lowHeight;
        foreach (var renderer in hideRenders ?? []) renderer.Enabled = isNear;
        if (hideCollider is { } collider) collider.Enabled = isNear;
        foreach (var widget in hideUIWidges ?? []) widget.Enabled = isNear;
        UpdateHideObjs();
    }

    public void UpdateHideObjs()
    {
        if (hideObjs is not { Length: > 0 }) return;
        if (cachedPos?.Length != hideObjs.Length) CleanData();
        if (curHeight <= lowHeight) BringBack();
        else
            for (var i = 0; i < hideObjs.Length; i++)
            {
                if (cachedObjHide![i]) continue;
                var place = hideObjs[i].Transform;
                if (!isCachedPosSaved![i]) (cachedPos![i], isCachedPosSaved[i]) = (place.Position, true);
                place.Position = ConstantDefine.kObjHidePos;
                cachedObjHide[i] = true;
            }
    }

    /// <summary>Begins anew with the objects that there are now.</summary>
    public void CleanData()
    {
        BringBack();
        var count = hideObjs?.Length ?? 0;
        (cachedPos, cachedObjHide, isCachedPosSaved) = (new Vector3[count], new bool[count], new bool[count]);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UpdateScale();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        BringBack();
        isCachedPosSaved?.AsSpan().Clear();
    }

    void BringBack()
    {
        // a script may have put another list in its place meanwhile
        var count = Math.Min(hideObjs?.Length ?? 0, cachedObjHide?.Length ?? 0);
        for (var i = 0; i < count; i++)
        {
            if (!cachedObjHide![i]) continue;
            cachedObjHide[i] = false;
            if (hideObjs![i].IsAlive()) hideObjs[i].Transform.Position = cachedPos![i];
        }
    }
}
