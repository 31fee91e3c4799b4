namespace Trelm.Battle;

/// <summary>The figures.</summary>
/// <remarks>
/// A shot, a death or a script may change the list at any moment: walk over <c>m_units.Copied()</c>, and ask whether a figure is still in it
/// before its turn.
/// </remarks>
public partial class CombatTroopIns
{
    /// <summary>Null before the figures are made.</summary>
    public List<InstancedCombatUnit>? m_units;

    public InstancedCombatUnit? TroopLeader;

    /// <summary>Kept up by the figures.</summary>
    public int AliveUnitNum;

    /// <summary>The radius, and for how many figures it was reckoned.</summary>
    public float TroopRadius, TroopRadiusFactor = 1f;
    public int TroopRadiusNum;

    /// <summary>Called whenever a figure comes or goes.</summary>
    [NotExposed] public Action? dlgUnitsChange;

    public List<InstancedCombatUnit>? units => m_units;

    /// <summary>Null without an army.</summary>
    public InstancedCombatUnit? AddUnit(uint unitId, int soldierLv, int serverHp) => null;

    /// <summary>A new figure has its place.</summary>
    public void AddCombatUnit(InstancedCombatUnit unit) { }

    /// <summary>The figure is somebody else's now.</summary>
    public void RemoveCombatUnit(InstancedCombatUnit unit) { }

    public InstancedCombatUnit? GetCombatUnit(uint unitId) => null;
    public bool IsAnyUnitAlive() => false;

    public void FindTroopLeader() { }
    public void PostInitUnits(int monsterId) { }
    public void PostInitUnitsInModelLevel() { }

    public float GetTroopRadius(bool isForced) => 0f;
    public void SetTroopRadius(int count, float radius) { }
    public void SetTroopRadiusFactor(float factor) => TroopRadiusFactor = factor;

    /// <summary>The middle of the figures; zero without any.</summary>
    public Vector3 GetTroopCenterPos() => default;

    /// <inheritdoc cref="GetTroopCenterPos"/>
    public Vector3 GetTroopCentralPoint() => GetTroopCenterPos();
    public void SetUnitsPos(Vector3 position) { }

    public void UpdateCombatUnits(float dt, bool isPerform) { }
    public void SetEnableDraw(bool enable) { }
    public void SetUnitsDrawEnable(bool enable) { }
    public void SetInfantryBunker(bool isInBunker) { }
    public void SetGarrisonState(bool isInGarrison) { }

    // for all figures

    public void SetAreaId(uint areaId) { }
    public void SetGuild(uint guildId) { }
    public void UpdateArmyData(uint armyDataId) { }
    public void ReplaceUnitsWeapon(uint mainWeaponId, uint secondaryWeaponId) { }
    public void ChangeUnitsMesh(bool isEnemy) { }
    public void UpdateRecoverSpeed(float speed) { }
}
