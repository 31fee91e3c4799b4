namespace Trelm.UI;

/// <summary>Moves the layers of a card when the player turns the device, and moves them back once the device is held still.</summary>
public sealed class Card3DGyroAcceleration : Card3DLayers
{
    public enum MotionAxial { All = 1, None, x, y, z }

    /// <summary>How fast the layers follow a turn of the device, and how far a turn about each axis moves them.</summary>
    public sealed class SetUp
    {
        public float sensitivity, maxXspeed, maxYspeed;
    }

    const float TurnStep = 0.2f, StillBias = 0.5f, AtRest = 0.1f, FirstProgress = 0.1f;

    public MotionAxial motionAxial1 = MotionAxial.x, motionAxial2 = MotionAxial.None;
    public SetUp setUp = new();

    /// <summary>Speed at which a layer returns, over the part of the way that it has already returned (0 to 1).</summary>
    public Curve traceBackSpeed = new();

    /// <summary>
    /// For each layer, how far it moves with a turn of the device, and how far it may move sideways from its rest position.
    /// </summary>
    public List<float> speedList = [], borderList = [];

    readonly List<float> traceBackDist = [];
    float accumulateTime, accumulateBias;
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

    protected override void OnLateFrame()
    {
        if (isTraceBack)
        {
            GlideBack();
            return;
        }
        for (var i = 0; i < origTransformList.Count; i++)
        {
            if (motionAxial1 == MotionAxial.None || !targetList[i].IsAlive() || i >= speedList.Count || i >= borderList.Count) continue;
            var before = curTransformList[i];
            Follow(i, Target(i), Clock.Delta * setUp.sensitivity);
            accumulateBias += Vector3.DistanceSquared(before, curTransformList[i]);
        }
        if (accumulateBias < StillBias) accumulateTime += Clock.Delta;
        else accumulateTime = accumulateBias = 0f;
        if (accumulateTime <= stayTime) return;
        accumulateTime = accumulateBias = 0f;
        isTraceBack = true;
        for (var i = 0; i < origTransformList.Count; i++) traceBackDist[i] = Vector3.Distance(curTransformList[i], origTransformList[i]);
    }

    void GlideBack()
    {
        var left = 0f;
        for (var i = 0; i < origTransformList.Count; i++)
        {
            if (!targetList[i].IsAlive()) continue;
            var way = Vector3.Distance(targetList[i].Transform.LocalPosition, origTransformList[i]);
            var progress = traceBackDist[i] > 0f ? 1f - way / traceBackDist[i] : 1f;
            left += Return(i, Clock.Delta * traceBackSpeed.Evaluate(progress <= 0f ? FirstProgress : progress));
        }
        isTraceBack = left >= AtRest;
    }

    Vector3 Target(int index)
    {
        var turn = Gyroscope.RotationRate * speedList[index] * TurnStep;
        var (target, rest, border) = (curTransformList[index], origTransformList[index].X, borderList[index]);
        if (Moves(MotionAxial.x)) target.X += turn.Y * setUp.maxYspeed * ReversePosition.X;
        if (Moves(MotionAxial.y)) target.Y -= turn.X * setUp.maxXspeed * ReversePosition.Y;
        if (Moves(MotionAxial.z)) target.Z += turn.Z * setUp.maxYspeed * ReversePosition.Z * (motionAxial1 == MotionAxial.All ? 1f : -1f);
        target.X = MathF.Max(rest - border, MathF.Min(target.X, rest + border));
        return target;
    }

    /// <summary>
    /// True when the layers move along an axis. To select axes, the two settings name one axis and None, two different axes, or All
    /// twice. Any other combination selects no axis.
    /// </summary>
    bool Moves(MotionAxial axis) => motionAxial1 == MotionAxial.All || motionAxial2 == MotionAxial.All
        ? motionAxial1 == motionAxial2
        : motionAxial1 != motionAxial2 && (motionAxial1 == axis || motionAxial2 == axis);
}
