using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>Shakes the main camera when something near bursts. The main scene carries it with its curves.</summary>
public sealed class CameraShake : MonoSingletonT<CameraShake>
{
    /// <summary>From higher up nobody notices a shock.</summary>
    const float MaxHeight = 130f;

    /// <summary>The way along each axis, over the seconds of the shake.</summary>
    public Curve? CurveShakeX, CurveShakeY, CurveShakeZ;

    /// <summary>The strength, over the distance from the shock to the camera.</summary>
    public Curve? ShakeScale;

    readonly List<(Vector3 Place, float Delay)> coming = new(4);
    Vector3 shock, begin, moved;
    float length, time;

    /// <summary>Lets the ground shake at a place, after some seconds, if it is in view then.</summary>
    public void Shake(Vector3 place, float delay) => coming.Add((place, delay));

    /// <summary>Moves the main camera by some way.</summary>
    public void SetCamPos(float offsetX, float offsetY, float offsetZ)
    {
        if (MapMgr.Instance.MainCamera is { } camera && camera.IsAlive()) camera.Transform.Position += new Vector3(offsetX, offsetY, offsetZ);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        length = CurveShakeY?.Duration ?? 0f;
        time = length + 1f;
        BattleStage.ShakeCamera = static (place, delay) => Existing?.Shake(place, delay);
    }

    protected override void OnFrame()
    {
        if (!MapMgr.Instance.MainCamera.IsAlive()) return;
        for (var i = coming.Count - 1; i >= 0; i--)
        {
            var (place, delay) = coming[i];
            delay -= Clock.Delta;
            if (delay > 0f)
            {
                coming[i] = (place, delay);
                continue;
            }
            coming.RemoveAt(i);
            if (BattleStage.IsInView(new(place, new(0.5f)))) Start(place);
        }
        if (time <= length) Step(MapMgr.Instance.MainCamera);
    }

    void Start(Vector3 place)
    {
        // what the last one has added would stay for ever
        Move(Vector3.Zero);
        (shock, time, begin) = (place, 0f, At(0f));
    }

    void Step(Camera camera)
    {
        time += Clock.Delta;
        var place = camera.Transform.Position;
        if (place.Y <= MaxHeight) Move((At(time) - begin) * (ShakeScale?.Evaluate(Vector3.Distance(shock, place)) ?? 0f));
    }

    /// <summary>By steps, so that all other movement of the camera stays.</summary>
    void Move(Vector3 to)
    {
        var way = to - moved;
        moved = to;
        SetCamPos(way.X, way.Y, way.Z);
    }

    Vector3 At(float seconds) => new(CurveShakeX?.Evaluate(seconds) ?? 0f, CurveShakeY?.Evaluate(seconds) ?? 0f, CurveShakeZ?.Evaluate(seconds) ?? 0f);
}
