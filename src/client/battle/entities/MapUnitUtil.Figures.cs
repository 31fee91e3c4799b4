namespace Trelm.Battle;

/// <summary>The figures by their ids, and the pools of their kinds.</summary>
public static partial class MapUnitUtil
{
    /// <summary>A figure whose ids are taken is refused, with an error.</summary>
    public static void AddInstancedCombatId(uint ownerId, uint uniqueId, uint unitId, InstancedCombatUnit unit) { }

    public static void RemoveInstancedCombatId(uint ownerId, uint uniqueId, uint unitId) { }
    public static InstancedCombatUnit? GetInstancedCombatById(uint ownerId, uint uniqueId, uint unitId) => null;

    /// <summary>The first living figure of a unit, in the order in which they were registered.</summary>
    public static InstancedCombatUnit? GetSomeOneInTroop(uint ownerId, uint uniqueId) => null;

    [Exposed] public static void SetInstancedCombatUnitLvUp(uint ownerId, uint uniqueId, uint unitId, int level) { }

    /// <summary>A figure from the pool of its kind; the caller sets it up.</summary>
    /// <param name="unitType">An <see cref="ECombatUnitType"/>; infantry for an unknown one.</param>
    public static InstancedCombatUnit CreateInstancedCombatUnit(int unitType) => new InstancedInfantry();

    /// <summary>Takes back a released figure. Officers and buildings have no pool here.</summary>
    public static void RecycleInstancedCombatUnit(InstancedCombatUnit? unit) { }
}
