namespace Trelm.UI;

/// <summary>Shakes its object along curves when a script calls <see cref="Trigger"/>.</summary>
[Exposed]
public sealed class CameraShakeEffect : Component
{
    /// <summary>Value of <see cref="remainingTime"/> while there is no shake.</summary>
    const float Idle = -0.01f;

    /// <summary>Starts a single shake when a scene or a developer's tool sets it to true.</summary>
    public bool debugTrigger;

    /// <summary>Length of a shake in seconds.</summary>
    public float shakeTime = 1f;

    /// <summary>Offset of the object along each axis, over the seconds since the shake began.</summary>
    public Curve? curveX, curveY, curveZ;

    /// <summary>Seconds until the current shake ends, or <see cref="Idle"/> while there is no shake.</summary>
    float remainingTime = Idle;

    /// <summary>Position of the object at the start of the shake.</summary>
    Vector3 origin;

    /// <summary>Starts a shake.</summary>
    public void Trigger()
    {
        remainingTime = shakeTime;
        origin = Transform.Position;
    }

    /// <summary>Ends the shake. The object stays where it is at this moment.</summary>
    public void Stop() => remainingTime = Idle;

    /// <summary>Moves the object to its next offset. Called once per frame.</summary>
    public void UpdateShake()
    {
        if (remainingTime < 0f) return;
        var time = shakeTime - remainingTime;
        Vector3 offset = new(curveX?.Evaluate(time) ?? 0f, curveY?.Evaluate(time) ?? 0f, curveZ?.Evaluate(time) ?? 0f);
        Transform.Position = origin + offset;
        remainingTime -= Clock.Delta;
    }

    protected override void OnFrame()
    {
        if (!debugTrigger) return;
        debugTrigger = false;
        Trigger();
    }

    protected override void OnLateFrame() => UpdateShake();
}
