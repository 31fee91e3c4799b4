namespace Trelm.Battle;

/// <summary>Rings and arrows on the ground for a troop that is selected or attacked.</summary>
public sealed class SelectedHalo
{
    /// <summary>The player has selected the troop; the player's own attack it.</summary>
    public bool isOwnedSelected, isTargetSelected;

    public void Init(CombatTroopIns troop) { }
    public void Destroy() { }
    public void SetEnable(bool enable) { }
    public void Update() { }

    /// <summary>The troop has moved.</summary>
    public void UpdatePos() { }

    /// <summary>Turns the arrows.</summary>
    public void UpdateRot(float dt, Vector3 direction) { }
}
