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

    /// <summary>Shakes that have not started yet, with the seconds until they start.</summary>
    readonly List<(Vector3 Place, float Delay)> pendingShakes = new(4);

    /// <summary>Place of the hit or explosion that causes the current shake.</summary>
    Vector3 shakeCentre;

    /// <summary>Values of the curves at the start of a shake.</summary>
    Vector3 firstCurveValues;

    /// <summary>Offset that the current shake has added to the camera's position.</summary>
    Vector3 appliedOffset;

    /// <summary>Length of a shake in seconds.</summary>
    float duration;

    /// <summary>Seconds since the current shake started. Greater than <see cref="duration"/> while nothing shakes.</summary>
    float elapsedTime;

    /// <summary>
    /// Shakes the camera for a hit or an explosion at a place, after a delay in seconds. Nothing happens
    /// if the place is out of view by then.
    /// </summary>
    public void Shake(Vector3 place, float delay) => pendingShakes.Add((place, delay));

    /// <summary>Moves the main camera by an offset.</summary>
    public void SetCamPos(float offsetX, float offsetY, float offsetZ)
    {
        var camera = MapMgr.Instance.MainCamera;
        if (camera.IsAlive()) camera.Transform.Position += new Vector3(offsetX, offsetY, offsetZ);
    }

    /// <summary>Prepares the curves, and lets the battle shake the camera through this component.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        // The curve for the y axis decides how long all shakes last.
        duration = CurveShakeY?.Duration ?? 0f;
        // A time beyond the duration means that nothing shakes.
        elapsedTime = duration + 1f;
        BattleStage.ShakeCamera = static (place, delay) => Existing?.Shake(place, delay);
    }

    /// <summary>Starts the shakes whose delay is over, if their place is in view, and continues the current one.</summary>
    protected override void OnFrame()
    {
        if (!MapMgr.Instance.MainCamera.IsAlive()) return;
        for (var i = pendingShakes.Count - 1; i >= 0; i--)
        {
            var (place, delay) = pendingShakes[i];
            delay -= Clock.Delta;
            if (delay > 0f)
            {
                pendingShakes[i] = (place, delay);
                continue;
            }
            pendingShakes.RemoveAt(i);
            // A shake counts as in view when a part of this box is.
            var smallBox = new Bounds(place, new(0.5f));
            if (BattleStage.IsInView(smallBox)) StartShake(place);
        }
        if (elapsedTime <= duration) ContinueShake(MapMgr.Instance.MainCamera);
    }

    /// <summary>Starts a shake, which replaces the current one.</summary>
    void StartShake(Vector3 place)
    {
        // Take back the offset that the last shake has added. Otherwise the camera would keep it for ever.
        ApplyOffset(Vector3.Zero);
        shakeCentre = place;
        elapsedTime = 0f;
        firstCurveValues = EvaluateCurves(0f);
    }

    /// <summary>Moves the camera to its next offset. It is weaker the farther the camera is from the place of the shake.</summary>
    void ContinueShake(Camera camera)
    {
        elapsedTime += Clock.Delta;
        var cameraPosition = camera.Transform.Position;
        if (cameraPosition.Y > MaxHeight) return;
        // A curve can begin with another value than 0. Subtract this value, so that the camera does not jump when the shake starts.
        var offset = EvaluateCurves(elapsedTime) - firstCurveValues;
        var strength = ShakeScale?.Evaluate(Vector3.Distance(shakeCentre, cameraPosition)) ?? 0f;
        ApplyOffset(offset * strength);
    }

    /// <summary>
    /// Changes the offset that the shake adds to the camera's position. Only the difference to the last offset is applied, so
    /// that other movements of the camera are kept.
    /// </summary>
    void ApplyOffset(Vector3 offset)
    {
        var difference = offset - appliedOffset;
        appliedOffset = offset;
        SetCamPos(difference.X, difference.Y, difference.Z);
    }

    /// <summary>Returns the values of the three curves at a time in seconds since the shake began.</summary>
    Vector3 EvaluateCurves(float time) =>
        new(CurveShakeX?.Evaluate(time) ?? 0f, CurveShakeY?.Evaluate(time) ?? 0f, CurveShakeZ?.Evaluate(time) ?? 0f);
}
