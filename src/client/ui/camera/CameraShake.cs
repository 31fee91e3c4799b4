using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Shakes the main camera after a heavy hit or an explosion in view. The component is part of the main scene, which also sets its curves.
/// </summary>
public sealed class CameraShake : MonoSingletonT<CameraShake>
{
    /// <summary>The camera does not shake above this height, where nobody would notice it.</summary>
    const float MaxHeight = 130f;

    /// <summary>Offset of the camera along each axis, over the seconds since the shake began.</summary>
    public Curve? CurveShakeX, CurveShakeY, CurveShakeZ;

    /// <summary>Strength of the shake, over the distance between the hit or explosion and the camera.</summary>
    public Curve? ShakeScale;

    readonly List<(Vector3 Place, float Delay)> coming = new(4);
    Vector3 shock, begin, moved;
    float length, time;

    /// <summary>
    /// Shakes the camera for a hit or an explosion at a place, after a delay in seconds. Nothing happens
    /// if the place is out of view by then.
    /// </summary>
    public void Shake(Vector3 place, float delay) => coming.Add((place, delay));

    /// <summary>Moves the main camera by an offset.</summary>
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
        // Take back the offset that the last shake has added. Otherwise the camera would keep it for ever.
        Move(Vector3.Zero);
        (shock, time, begin) = (place, 0f, At(0f));
    }

    void Step(Camera camera)
    {
        time += Clock.Delta;
        var place = camera.Transform.Position;
        if (place.Y <= MaxHeight) Move((At(time) - begin) * (ShakeScale?.Evaluate(Vector3.Distance(shock, place)) ?? 0f));
    }

    /// <summary>
    /// Changes the offset that the shake adds to the camera's position. Only the difference to the last offset is applied, so
    /// that other movements of the camera are kept.
    /// </summary>
    void Move(Vector3 to)
    {
        var way = to - moved;
        moved = to;
        SetCamPos(way.X, way.Y, way.Z);
    }

    Vector3 At(float seconds) => new(CurveShakeX?.Evaluate(seconds) ?? 0f, CurveShakeY?.Evaluate(seconds) ?? 0f, CurveShakeZ?.Evaluate(seconds) ?? 0f);
}
