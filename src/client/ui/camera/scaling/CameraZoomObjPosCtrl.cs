using Trelm.Hexagons;

namespace Trelm.UI;

/// <summary>Moves objects between two positions while the camera rises, so that signs do not cover what they belong to.</summary>
public sealed class CameraZoomObjPosCtrl : UpdatableT<CameraZoomObjPosCtrl, EnumOnlyUpdate>
{
    public float lowHeight = 60f, highHeight = 99f;
    public Vector3 lowPos = Vector3.One, highPos = new(0f, 2f, -16f);

    /// <summary>
    /// Progress between the two positions, over the progress of the camera between the two heights. Both run from 0 to 1.
    /// </summary>
    public Curve? posCurve;

    public List<Transform>? updateTransList;
    public bool needUpdate = true;

    float curHeight;

    public void UpdatePos()
    {
        if (CameraZoomRange.Height is not { } height) return;
        curHeight = height;
        if (updateTransList is null || posCurve is null) return;
        var position = CameraZoomRange.Blend(height, lowHeight, highHeight, lowPos, highPos, posCurve);
        foreach (var movedTransform in updateTransList) movedTransform.LocalPosition = position;
    }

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
