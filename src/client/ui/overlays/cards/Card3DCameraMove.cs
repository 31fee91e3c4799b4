namespace Trelm.UI;

/// <summary>
/// Moves the layers of a card while a finger drags or two fingers spread, and lets the layers spring back
/// afterwards. Scripts report when the card is touched.
/// </summary>
public sealed class Card3DCameraMove : Card3DLayers
{
    /// <summary>Distance that a layer moves for each pixel of a drag, and for each square pixel by which a pinch has grown.</summary>
    const float DragStep = 0.1f * 0.2f, PinchStep = 0.001f * 0.2f;
    const float FollowRate = 5f, AtRest = 0.001f;

    [Exposed] public float moveSpeedX = 1f, moveSpeedY = 1f, moveSpeedZ = 1f, backSpeed = 1f;

    /// <summary>Largest distance of each layer from its rest position, for each axis.</summary>
    [Exposed] public List<float> borderListX = [], borderListY = [], borderListZ = [];

    /// <summary>Has no effect here. Scripts use it to recognise test cards.</summary>
    [Exposed] public bool isTestMode;

    [Exposed, NonSerialized] public bool isPressMoving, isTouchZooming;

    Vector2 moveBegin;
    float touchBeginDist;
    bool isTraceBack;

    /// <summary>Position of the first finger, or of the mouse when no finger touches the screen.</summary>
    static Vector2 PointerPosition => Input.TouchCount > 0 ? Input.GetTouch(0).Position : Input.Pointer ?? Vector2.Zero;

    static float TouchDistance => Input.TouchCount < 2 ? 0f : Vector2.DistanceSquared(Input.GetTouch(0).Position, Input.GetTouch(1).Position);

    [Exposed]
    public void SetPressState(bool isPressing)
    {
        if (!isPressing) isPressMoving = isTouchZooming = false;
        else if (Input.TouchCount >= 2) SetTouchState(true);
        else (isPressMoving, isTouchZooming, moveBegin) = (true, false, PointerPosition);
    }

    [Exposed]
    public void SetTouchState(bool isTouching)
    {
        isTouchZooming = isTouching;
        if (isTouching) touchBeginDist = TouchDistance;
    }

    /// <summary>Moves every layer to its rest position at once.</summary>
    [Exposed]
    public void ResetTrans()
    {
        for (var i = 0; i < origTransformList.Count; i++) Return(i, 1f);
    }

    protected override void OnLateFrame()
    {
        if (isPressMoving || isTouchZooming)
        {
            isTraceBack = true;
            for (var i = 0; i < origTransformList.Count; i++)
                if (targetList[i].IsAlive() && i < borderListX.Count && i < borderListY.Count && i < borderListZ.Count) Follow(i, Target(i), Clock.Delta * FollowRate);
        }
        else if (isTraceBack)
        {
            var left = 0f;
            for (var i = 0; i < origTransformList.Count; i++) left += Return(i, Clock.Delta * backSpeed);
            isTraceBack = left >= AtRest;
        }
    }

    Vector3 Target(int index)
    {
        var rest = origTransformList[index];
        if (isPressMoving)
        {
            var drag = (PointerPosition - moveBegin) * DragStep * new Vector2(moveSpeedX, -moveSpeedY) * new Vector2(ReversePosition.X, ReversePosition.Y);
            return rest + new Vector3(Within(drag.X, borderListX[index]), Within(drag.Y, borderListY[index]), 0f);
        }
        // Only fingers that spread move the layers. While the fingers are closer together than at the start, the target does not change.
        var spread = touchBeginDist - TouchDistance;
        if (spread >= 0f) return curTransformList[index];
        return curTransformList[index] with { Z = rest.Z + MathF.Max(spread * PinchStep * moveSpeedZ * ReversePosition.Z, -borderListZ[index]) };
    }

    static float Within(float offset, float border) => MathF.Max(-border, MathF.Min(offset, border));
}
