namespace Trelm.UI;

/// <summary>Lets a card's layers follow a finger, or two that spread, and spring back. Scripts tell when it is touched.</summary>
public sealed class Card3DCameraMove : Card3DLayers
{
    /// <summary>Layer units for each pixel of a drag, and for each thousand square pixels of a pinch.</summary>
    const float DragStep = 0.1f * 0.2f, PinchStep = 0.001f * 0.2f;
    const float FollowRate = 5f, AtRest = 0.001f;

    [Exposed] public float moveSpeedX = 1f, moveSpeedY = 1f, moveSpeedZ = 1f, backSpeed = 1f;

    /// <summary>How far each layer may leave its rest.</summary>
    [Exposed] public List<float> borderListX = [], borderListY = [], borderListZ = [];

    /// <summary>Kept for scripts that tell test cards apart.</summary>
    [Exposed] public bool isTestMode;

    [Exposed, NonSerialized] public bool isPressMoving, isTouchZooming;

    Vector2 moveBegin;
    float touchBeginDist;
    bool isTraceBack;

    /// <summary>The first finger, else the mouse.</summary>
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

    /// <summary>Puts every layer to rest at once.</summary>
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
        // fingers that close leave the card alone
        var spread = touchBeginDist - TouchDistance;
        if (spread >= 0f) return curTransformList[index];
        return curTransformList[index] with { Z = rest.Z + MathF.Max(spread * PinchStep * moveSpeedZ * ReversePosition.Z, -borderListZ[index]) };
    }

    static float Within(float offset, float border) => MathF.Max(-border, MathF.Min(offset, border));
}
