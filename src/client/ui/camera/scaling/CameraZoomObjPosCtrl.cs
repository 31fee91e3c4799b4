using Trelm.Hexagons;

namespace Trelm.UI;

/// <summary>
/// Moves signs between two positions while the camera rises. Signs are enlarged at the same time. Without the movement, a sign would cover
/// its own object.
/// </summary>
public sealed class CameraZoomObjPosCtrl : UpdatableT<CameraZoomObjPosCtrl, EnumOnlyUpdate>
{
    /// <summary>Heights of the camera between which the signs move.</summary>
    public float lowHeight = 60f, highHeight = 99f;

    /// <summary>Local positions of the signs when the camera is at the low and at the high height.</summary>
    public Vector3 lowPos = Vector3.One, highPos = new(0f, 2f, -16f);

    /// <summary>
    /// Maps how far the camera has risen between the two heights to how far the signs have moved between the two positions. Both run from
    /// 0 to 1.
    /// </summary>
    public Curve? posCurve;

    /// <summary>The signs that are moved.</summary>
    public List<Transform>? updateTransList;

    /// <summary>False to stop the movement.</summary>
    public bool needUpdate = true;

    /// <summary>Height of the camera at the last update.</summary>
    float curHeight;

    /// <summary>Moves the signs to their position for the current height of the camera.</summary>
    public void UpdatePos()
    {
        if (CameraZoomRange.Height is not { } height) return;
        curHeight = height;
        if (updateTransList is null || posCurve is null) return;
        var position = CameraZoomRange.Blend(height, lowHeight, highHeight, lowPos, highPos, posCurve);
        foreach (var movedTransform in updateTransList) movedTransform.LocalPosition = position;
    }

    /// <summary>Updates the positions when the camera's height has changed. Called once per frame.</summary>
    public override void Tick()
    {
        if (!needUpdate || CameraZoomRange.Height is not { } height) return;
        if (MathF.Abs(curHeight - height) > CameraZoomRange.LeastChange) UpdatePos();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UpdatePos();
    }
}
