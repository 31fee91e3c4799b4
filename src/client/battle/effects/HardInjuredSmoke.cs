namespace Trelm.Battle;

/// <summary>The smoke over a vehicle that is badly hit.</summary>
public sealed class HardInjuredSmoke
{
    public void Init(InstancedCombatUnit owner) { }
    public void Destroy() { }
    public void SetEnable(bool enable) { }
    public void Update() { }

    /// <param name="forceDraw">The owner was placed anew: its bones are not where they were.</param>
    public void UpdatePos(bool forceDraw) { }
}
