namespace Trelm.Battle;

/// <summary>Turns a wreck grey some time after the vehicle was destroyed.</summary>
public struct WreckTimer
{
    const float Gray = 0.8f;

    float secondsLeft;
    bool isRunning;

    public void Start(float seconds)
    {
        secondsLeft = seconds;
        isRunning = true;
    }
    public void Stop() => isRunning = false;

    public void Update(float dt, InstancedCombatUnit wreck)
    {
        if (!isRunning) return;
        secondsLeft -= dt;
        if (secondsLeft > 0f) return;
        isRunning = false;
        wreck.m_character?.SetGray(Gray);
    }
}
