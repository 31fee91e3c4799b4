namespace Trelm.Battle;

/// <summary>The rings below one figure of a troop that is selected or attacked.</summary>
public sealed class UnitSelectedHalo
{
    public void Init(InstancedCombatUnit unit) { }
    public void Destroy() { }
    public void SetEnable(bool enable) { }
    public void Update() { }

    /// <summary>The figure has moved.</summary>
    public void UpdatePos() { }
}
