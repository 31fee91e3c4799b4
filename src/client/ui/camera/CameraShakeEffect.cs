namespace Trelm.UI;

/// <summary>Shakes its object along curves when a script calls <see cref="Trigger"/>.</summary>
[Exposed]
public sealed class CameraShakeEffect : Component
{
    const float Idle = -0.01f;

    /// <summary>Starts a single shake when a scene or a developer's tool sets it to true.</summary>
    public bool debugTrigger;

    public float shakeTime = 1f;
    public Curve? curveX, curveY, curveZ;

    float left = Idle;
    Vector3 origin;

    public void Trigger() => (left, origin) = (shakeTime, Transform.Position);

    /// <summary>Ends the shake. The object stays where it is at this moment.</summary>
    public void Stop() => left = Idle;

    public void UpdateShake()
    {
        if (left < 0f) return;
        var time = shakeTime - left;
        Transform.Position = origin + new Vector3(curveX?.Evaluate(time) ?? 0f, curveY?.Evaluate(time) ?? 0f, curveZ?.Evaluate(time) ?? 0f);
        left -= Clock.Delta;
    }

    protected override void OnFrame()
    {
        if (!debugTrigger) return;
        debugTrigger = false;
        Trigger();
    }

    protected override void OnLateFrame() => UpdateShake();
}
