namespace Trelm.UI;

/// <summary>
/// Moves the layers of a card while a finger drags or two fingers spread, and lets the layers spring back
/// afterwards. Scripts report when the card is touched.
/// </summary>
public sealed class Card3DCameraMove : Card3DLayers
{
    /// <summary>Factor for all movements of the layers.</summary>
    const float MoveFactor = 0.2f;

    /// <summary>Distance that a layer moves for each pixel of a drag.</summary>
    const float DragStep = 0.1f * MoveFactor;

    /// <summary>
    /// Distance that a layer moves when the square of the distance between two fingers grows by 1. The distance between the fingers is in
    /// pixels.
    /// </summary>
    const float PinchStep = 0.001f * MoveFactor;

    /// <summary>
    /// Speed at which a layer follows its target. At 60 frames per second, the layer moves 5/60 of the remaining way in each frame.
    /// </summary>
    const float FollowRate = 5f;

    /// <summary>
    /// The layers have sprung back when the squares of their distances from their rest positions add up to less than this value.
    /// </summary>
    const float AtRest = 0.001f;

    /// <summary>Factors for the movement of the layers along each axis.</summary>
    [Exposed] public float moveSpeedX = 1f, moveSpeedY = 1f, moveSpeedZ = 1f;

    /// <summary>
    /// Speed at which the layers spring back. With a speed of 1 and 60 frames per second, they move 1/60 of the remaining way in each
    /// frame.
    /// </summary>
    [Exposed] public float backSpeed = 1f;

    /// <summary>Largest distance of each layer from its rest position, for each axis.</summary>
    [Exposed] public List<float> borderListX = [], borderListY = [], borderListZ = [];

    /// <summary>Has no effect here. Scripts use it to recognise test cards.</summary>
    [Exposed] public bool isTestMode;

    /// <summary>True while one finger drags the card.</summary>
    [Exposed, NonSerialized] public bool isPressMoving;

    /// <summary>True while two fingers touch the card.</summary>
    [Exposed, NonSerialized] public bool isTouchZooming;

    /// <summary>Position of the pointer when the drag began.</summary>
    Vector2 moveBegin;

    /// <summary>Squared distance between the two fingers when they touched the card.</summary>
    float touchBeginDist;

    /// <summary>True while the layers spring back.</summary>
    bool isTraceBack;

    /// <summary>Position of the first finger, or of the mouse when no finger touches the screen.</summary>
    static Vector2 PointerPosition => Input.TouchCount > 0 ? Input.GetTouch(0).Position : Input.Pointer ?? Vector2.Zero;

    /// <summary>Squared distance between the first two fingers, or 0 for fewer fingers.</summary>
    static float SquaredTouchDistance =>
        Input.TouchCount < 2 ? 0f : Vector2.DistanceSquared(Input.GetTouch(0).Position, Input.GetTouch(1).Position);

    /// <summary>
    /// Starts to move the layers of the card with the player's fingers, or lets the layers spring back. Called by scripts when the player
    /// starts or stops touching the card.
    /// </summary>
    [Exposed]
    public void SetPressState(bool isPressing)
    {
        if (!isPressing)
        {
            isPressMoving = false;
            isTouchZooming = false;
        }
        else if (Input.TouchCount >= 2)
        {
            // Two fingers that spread move the layers of the card. SetTouchState stores the distance between the fingers at the start.
            SetTouchState(isTouching: true);
        }
        else
        {
            isPressMoving = true;
            isTouchZooming = false;
            moveBegin = PointerPosition;
        }
    }

    /// <summary>
    /// Begins or ends the movement of the layers by two fingers that spread. Called by scripts when the second finger touches the card or
    /// leaves it.
    /// </summary>
    [Exposed]
    public void SetTouchState(bool isTouching)
    {
        isTouchZooming = isTouching;
        if (isTouching) touchBeginDist = SquaredTouchDistance;
    }

    /// <summary>Moves every layer to its rest position at once.</summary>
    [Exposed]
    public void ResetTrans()
    {
        for (var i = 0; i < origTransformList.Count; i++) MoveTowardsRest(i, factor: 1f);
    }

    /// <summary>Moves all layers towards their targets while the card is touched, and back to their rest positions afterwards.</summary>
    protected override void OnLateFrame()
    {
        if (isPressMoving || isTouchZooming)
        {
            isTraceBack = true;
            for (var i = 0; i < origTransformList.Count; i++)
                if (targetList[i].IsAlive() && HasBorders(i)) Follow(i, FindTarget(i), Clock.Delta * FollowRate);
        }
        else if (isTraceBack)
        {
            var squaredDistances = 0f;
            for (var i = 0; i < origTransformList.Count; i++) squaredDistances += MoveTowardsRest(i, Clock.Delta * backSpeed);
            isTraceBack = squaredDistances >= AtRest;
        }
    }

    /// <summary>Returns true when a largest distance is set for this layer on all axes.</summary>
    bool HasBorders(int index) => index < borderListX.Count && index < borderListY.Count && index < borderListZ.Count;

    /// <summary>Returns the position to which a layer moves because of the current drag or spread.</summary>
    Vector3 FindTarget(int index)
    {
        var restPosition = origTransformList[index];
        if (isPressMoving)
        {
            // Normally, the layers move with the pointer to the left and right, but against it up and down. ReversePosition changes this.
            var offset = (PointerPosition - moveBegin) * DragStep;
            offset *= new Vector2(moveSpeedX, -moveSpeedY);
            offset *= new Vector2(ReversePosition.X, ReversePosition.Y);
            return restPosition + new Vector3(Limit(offset.X, borderListX[index]), Limit(offset.Y, borderListY[index]), 0f);
        }
        // Only fingers that spread move the layers. While they are closer together than at the start, the target does not change.
        var squaredDistanceGrowth = SquaredTouchDistance - touchBeginDist;
        if (squaredDistanceGrowth <= 0f) return curTransformList[index];
        // Normally, the layers come nearer to the player, which is towards a lower z. ReversePosition changes this.
        var depthOffset = -squaredDistanceGrowth * PinchStep * moveSpeedZ * ReversePosition.Z;
        return curTransformList[index] with { Z = restPosition.Z + MathF.Max(depthOffset, -borderListZ[index]) };
    }

    /// <summary>Limits an offset to the range from -border to border.</summary>
    static float Limit(float offset, float border) => MathF.Max(-border, MathF.Min(offset, border));
}
