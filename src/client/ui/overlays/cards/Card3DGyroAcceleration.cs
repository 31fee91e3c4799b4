namespace Trelm.UI;

/// <summary>Moves the layers of a card when the player turns the device, and moves them back once the device is held still.</summary>
public sealed class Card3DGyroAcceleration : Card3DLayers
{
    /// <summary>An axis along which the layers move.</summary>
    public enum MotionAxial { All = 1, None, x, y, z }

    /// <summary>How fast the layers follow a turn of the device, and how far a turn about each axis moves them.</summary>
    public sealed class SetUp
    {
        public float sensitivity, maxXspeed, maxYspeed;
    }

    /// <summary>Factor from the rotation rate of the device, in radians per second, to the movement of a layer in each frame.</summary>
    const float TurnStep = 0.2f;

    /// <summary>The device counts as still while the squared movements of the layers add up to less than this value.</summary>
    const float StillBias = 0.5f;

    /// <summary>
    /// The layers have returned to their rest positions when the squares of their distances from there add up to less than this value.
    /// </summary>
    const float AtRest = 0.1f;

    /// <summary>
    /// The layers start their way back with the speed that <see cref="traceBackSpeed"/> gives for this progress. For progress 0, the speed
    /// can be 0, and the layers would never start.
    /// </summary>
    const float FirstProgress = 0.1f;

    /// <summary>The axes along which the layers move. Both settings together select them, as <see cref="Moves"/> explains.</summary>
    public MotionAxial motionAxial1 = MotionAxial.x, motionAxial2 = MotionAxial.None;

    public SetUp setUp = new();

    /// <summary>
    /// Maps the part of the way back that a layer has already moved (0 to 1) to its speed. With a speed of 3 and 60 frames per second, the
    /// layer moves 3/60 of the remaining way in each frame.
    /// </summary>
    public Curve traceBackSpeed = new();

    /// <summary>For each layer, a factor for its movement. The differences between the layers make the card seem to have depth.</summary>
    public List<float> speedList = [];

    /// <summary>For each layer, how far it may move sideways from its rest position.</summary>
    public List<float> borderList = [];

    /// <summary>Distance of each layer from its rest position when the way back began.</summary>
    readonly List<float> traceBackDist = [];

    /// <summary>Seconds for which the device has been still.</summary>
    float accumulateTime;

    /// <summary>
    /// Sum of the squared distances that the layers have moved since the last call of <see cref="ResetStillness"/>. The device counts as
    /// still while this sum is small.
    /// </summary>
    float accumulateBias;

    /// <summary>True while the layers return to their rest positions.</summary>
    bool isTraceBack;

    public Card3DGyroAcceleration() => motionMode = MotionMode.Rotation;

    protected override void OnCreated()
    {
        Gyroscope.Enabled = true;
        if (targetList.Count == 0 || speedList.Count == 0) Log.Error("Please Set Movement GameObjects and Their Speed!");
        else if (targetList.Count != speedList.Count) Log.Error("The Count of GameObjects and Their Speed Should be Identical!");
        base.OnCreated();
        foreach (var _ in targetList) traceBackDist.Add(0f);
    }

    /// <summary>
    /// Shifts the layers of the card while the player turns the device. When the device has been still for long enough, moves them back.
    /// </summary>
    protected override void OnLateFrame()
    {
        if (isTraceBack)
        {
            GlideBack();
            return;
        }
        for (var i = 0; i < origTransformList.Count; i++)
        {
            if (motionAxial1 == MotionAxial.None || !targetList[i].IsAlive()) continue;
            if (i >= speedList.Count || i >= borderList.Count) continue;
            // Follow() replaces the target in this list.
            var previousTarget = curTransformList[i];
            Follow(i, FindTarget(i), Clock.Delta * setUp.sensitivity);
            accumulateBias += Vector3.DistanceSquared(previousTarget, curTransformList[i]);
        }
        // This sum grows with every movement of the layers. So a device that turns slowly but steadily does not count as still for long.
        if (accumulateBias < StillBias) accumulateTime += Clock.Delta;
        else ResetStillness();
        if (accumulateTime <= stayTime) return;
        ResetStillness();
        isTraceBack = true;
        for (var i = 0; i < origTransformList.Count; i++) traceBackDist[i] = Vector3.Distance(curTransformList[i], origTransformList[i]);
    }

    /// <summary>Starts again to measure for how long the device is still.</summary>
    void ResetStillness()
    {
        accumulateTime = 0f;
        accumulateBias = 0f;
    }

    /// <summary>Moves all layers a little towards their rest positions.</summary>
    void GlideBack()
    {
        var squaredDistances = 0f;
        for (var i = 0; i < origTransformList.Count; i++)
        {
            if (!targetList[i].IsAlive()) continue;
            var distance = Vector3.Distance(targetList[i].Transform.LocalPosition, origTransformList[i]);
            var progress = traceBackDist[i] > 0f ? 1f - distance / traceBackDist[i] : 1f;
            // For progress 0, the curve can give a speed of 0, and the layer would never start. So begin with a small progress.
            var speed = traceBackSpeed.Evaluate(progress <= 0f ? FirstProgress : progress);
            squaredDistances += MoveTowardsRest(i, Clock.Delta * speed);
        }
        isTraceBack = squaredDistances >= AtRest;
    }

    /// <summary>Returns the new target of a layer after the current turn of the device.</summary>
    Vector3 FindTarget(int index)
    {
        var turn = Gyroscope.RotationRate * speedList[index] * TurnStep;
        var target = curTransformList[index];
        var restX = origTransformList[index].X;
        var border = borderList[index];
        // A turn about the y axis moves the layer along x. A turn about the x axis moves it along y, in the opposite direction.
        if (Moves(MotionAxial.x)) target.X += turn.Y * setUp.maxYspeed * ReversePosition.X;
        if (Moves(MotionAxial.y)) target.Y -= turn.X * setUp.maxXspeed * ReversePosition.Y;
        if (Moves(MotionAxial.z))
        {
            // Turns about the z axis have no speed setting, so use the speed for the y axis.
            // The setting for all axes moves the layers the other way along z than the setting for z alone. Keep this difference, because
            // the cards of the content may be designed for it.
            var direction = motionAxial1 == MotionAxial.All ? 1f : -1f;
            target.Z += turn.Z * setUp.maxYspeed * ReversePosition.Z * direction;
        }
        // A layer has only a sideways border, so it can move freely along the other axes.
        target.X = MathF.Max(restX - border, MathF.Min(target.X, restX + border));
        return target;
    }

    /// <summary>Returns true when the settings <see cref="motionAxial1"/> and <see cref="motionAxial2"/> select an axis.</summary>
    /// <remarks>
    /// One axis and None: this axis is selected.<br/>
    /// Two different axes: both are selected.<br/>
    /// All and All: every axis is selected.<br/>
    /// Any other combination selects no axis.
    /// </remarks>
    bool Moves(MotionAxial axis)
    {
        var areEqual = motionAxial1 == motionAxial2;
        if (motionAxial1 == MotionAxial.All || motionAxial2 == MotionAxial.All) return areEqual;
        return !areEqual && (motionAxial1 == axis || motionAxial2 == axis);
    }
}
