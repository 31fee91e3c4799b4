using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.UI;

/// <summary>
/// Enlarges objects while the camera rises, so that they stay readable, and hides objects that would
/// only be in the way when seen from high above.
/// </summary>
[Exposed]
public sealed class CameraZoomObjScaleCtrl : UpdatableT<CameraZoomObjScaleCtrl, EnumOnlyUpdate>
{
    /// <summary>Heights of the camera between which the objects grow from the low scale to the high scale.</summary>
    public float lowHeight = 60f, highHeight = 99f;

    public Vector3 lowScale = Vector3.One, highScale = new(2f);

    /// <summary>
    /// Maps how far the camera has risen between the two heights to how far the objects have grown between the two scales. Both run from 0
    /// to 1.
    /// </summary>
    public Curve? scaleCurve;

    /// <summary>An object that is scaled.</summary>
    public Transform? scaleTrans;

    /// <summary>Further objects that are scaled.</summary>
    public List<Transform>? scaleTransList;

    /// <summary>Renderers that are hidden while the camera is above <see cref="lowHeight"/>.</summary>
    public Renderer[]? hideRenders;

    /// <summary>Collider that is disabled while the camera is above <see cref="lowHeight"/>.</summary>
    public Collider? hideCollider;

    /// <summary>Widgets that are hidden while the camera is above <see cref="lowHeight"/>.</summary>
    public Widget[]? hideUIWidges;

    /// <summary>Objects that are moved out of sight while the camera is above <see cref="lowHeight"/>.</summary>
    public GameObject[]? hideObjs;

    /// <summary>Height of the camera at the last update.</summary>
    public float curHeight;

    /// <summary>Original position of each object of <see cref="hideObjs"/>.</summary>
    public Vector3[]? cachedPos;

    /// <summary>True for each object of <see cref="hideObjs"/> that is hidden at the moment.</summary>
    public bool[]? cachedObjHide;

    /// <summary>True for each object of <see cref="hideObjs"/> whose position is stored in <see cref="cachedPos"/>.</summary>
    public bool[]? isCachedPosSaved;

    /// <summary>False to leave all objects as they are.</summary>
    public bool needUpdate = true;

    /// <summary>Scales the objects for the current height of the camera.</summary>
    public void UpdateScale()
    {
        if (CameraZoomRange.Height is not { } height) return;
        curHeight = height;
        if (scaleCurve is null) return;
        if (scaleTrans is null && scaleTransList is null) return;
        var scale = CameraZoomRange.Blend(height, lowHeight, highHeight, lowScale, highScale, scaleCurve);
        if (scaleTrans is not null) scaleTrans.LocalScale = scale;
        foreach (var scaledTransform in scaleTransList ?? []) scaledTransform.LocalScale = scale;
    }

    /// <summary>Updates the scale when the camera's height has changed, and shows or hides objects. Called once per frame.</summary>
    public override void Tick()
    {
        if (!needUpdate || CameraZoomRange.Height is not { } height) return;
        if (MathF.Abs(curHeight - height) > CameraZoomRange.LeastChange) UpdateScale();
        // UpdateScale() also sets curHeight to the new height.
        var isNear = curHeight <= lowHeight;
        foreach (var renderer in hideRenders ?? []) renderer.Enabled = isNear;
        if (hideCollider is { } collider) collider.Enabled = isNear;
        foreach (var widget in hideUIWidges ?? []) widget.Enabled = isNear;
        UpdateHideObjs();
    }

    /// <summary>
    /// Hides the objects of <see cref="hideObjs"/> while the camera is above <see cref="lowHeight"/>, by moving them out of sight. Moves
    /// them back when the camera is lower.
    /// </summary>
    public void UpdateHideObjs()
    {
        if (hideObjs is not { Length: > 0 }) return;
        // Prepare the stored positions at the first use, and again when a script has set another number of objects.
        if (cachedPos?.Length != hideObjs.Length) CleanData();
        if (curHeight <= lowHeight)
        {
            ShowHiddenObjects();
            return;
        }
        for (var i = 0; i < hideObjs.Length; i++)
        {
            if (cachedObjHide![i]) continue;
            var hiddenTransform = hideObjs[i].Transform;
            // Store the position only when the object is hidden for the first time. The object always returns to this position.
            if (!isCachedPosSaved![i])
            {
                cachedPos![i] = hiddenTransform.Position;
                isCachedPosSaved[i] = true;
            }
            hiddenTransform.Position = ConstantDefine.kObjHidePos;
            cachedObjHide[i] = true;
        }
    }

    /// <summary>Moves all hidden objects back to their original positions, and forgets these positions.</summary>
    public void CleanData()
    {
        ShowHiddenObjects();
        var count = hideObjs?.Length ?? 0;
        cachedPos = new Vector3[count];
        cachedObjHide = new bool[count];
        isCachedPosSaved = new bool[count];
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UpdateScale();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ShowHiddenObjects();
        isCachedPosSaved?.AsSpan().Clear();
    }

    /// <summary>Shows all hidden objects again. They were hidden by moving them out of sight, so this moves them back.</summary>
    void ShowHiddenObjects()
    {
        // A script may have replaced the list while objects were hidden, so the two lengths can differ.
        var count = Math.Min(hideObjs?.Length ?? 0, cachedObjHide?.Length ?? 0);
        for (var i = 0; i < count; i++)
        {
            if (!cachedObjHide![i]) continue;
            cachedObjHide[i] = false;
            if (hideObjs![i].IsAlive()) hideObjs[i].Transform.Position = cachedPos![i];
        }
    }
}
