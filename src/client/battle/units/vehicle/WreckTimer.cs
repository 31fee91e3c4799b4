namespace Trelm.Battle;

/// <summary>Turns a wreck grey some time after the vehicle was destroyed.</summary>
public struct WreckTimer
{
    /// <summary>How grey the wreck turns, from 0 to 1.</summary>
    const float Gray = 0.8f;

    float secondsLeft;
    bool isRunning;

    /// <summary>Starts the time after which the wreck turns grey.</summary>
    public void Start(float seconds)
    {
        secondsLeft = seconds;
        isRunning = true;
    }

    public void Stop() => isRunning = false;

    /// <summary>Advances the time, and turns the wreck grey when the time is over.</summary>
    public void Update(float dt, InstancedCombatUnit wreck)
    {
        if (!isRunning) return;
        secondsLeft -= dt;
        if (secondsLeft > 0f) return;
        isRunning = false;
        wreck.m_character?.SetGray(Gray);
    }
}
