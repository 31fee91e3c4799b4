using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The figures by their ids, and the pools of their kinds.</summary>
public static partial class MapUnitUtil
{
    static Dictionary<uint, Dictionary<uint, OrderedDictionary<uint, InstancedCombatUnit>>> Figures => EntityAdminUtil.MyEntityAdmin.dicInstancedCombats;

    /// <summary>A figure whose ids are taken is refused, with an error.</summary>
    public static void AddInstancedCombatId(uint ownerId, uint uniqueId, uint unitId, InstancedCombatUnit unit)
    {
        if (!Figures.TryGetValue(ownerId, out var owned)) Figures[ownerId] = owned = [];
        if (!owned.TryGetValue(uniqueId, out var troop)) owned[uniqueId] = troop = [];
        if (!troop.TryAdd(unitId, unit)) DebugUtil.LogE($"{nameof(MapUnitUtil)}.{nameof(AddInstancedCombatId)} {ownerId},{uniqueId},{unitId}");
    }

    /// <summary>Takes a figure out, unless another one has its ids.</summary>
    public static void RemoveInstancedCombatId(uint ownerId, uint uniqueId, uint unitId, InstancedCombatUnit unit)
    {
        if (TroopOf(ownerId, uniqueId) is { } troop && troop.TryGetValue(unitId, out var registered) && registered == unit) troop.Remove(unitId);
    }

    public static InstancedCombatUnit? GetInstancedCombatById(uint ownerId, uint uniqueId, uint unitId) => TroopOf(ownerId, uniqueId)?.GetValueOrDefault(unitId);

    /// <summary>The first living figure of a unit, in the order in which they were registered.</summary>
    public static InstancedCombatUnit? GetSomeOneInTroop(uint ownerId, uint uniqueId)
    {
        if (TroopOf(ownerId, uniqueId) is { } troop)
            foreach (var (_, unit) in troop)
                if (unit.IsAlive) return unit;
        return null;
    }

    [Exposed]
    public static void SetInstancedCombatUnitLvUp(uint ownerId, uint uniqueId, uint unitId, int level)
    {
        if (GetInstancedCombatById(ownerId, uniqueId, unitId) is not { } unit) return;
        unit.SetSoldierLv(level);
        unit.PlayAnimationLvUp();
    }

    /// <summary>A figure from the pool of its kind; the caller sets it up.</summary>
    /// <param name="unitType">An <see cref="ECombatUnitType"/>; infantry for an unknown one.</param>
    public static InstancedCombatUnit CreateInstancedCombatUnit(int unitType)
    {
        var cache = EntityAdminUtil.Cache;
        return (ECombatUnitType)unitType switch
        {
            ECombatUnitType.Tank => cache.Get<InstancedTank>(),
            ECombatUnitType.Artillery => cache.Get<InstancedArtillery>(),
            ECombatUnitType.TankDestroyer => cache.Get<InstancedTankDestroyer>(),
            ECombatUnitType.TowedArtillery or ECombatUnitType.BaseBuildingCar => cache.Get<InstancedTowedArtillery>(),
            ECombatUnitType.TowedTruck => cache.Get<InstancedTowedTruck>(),
            _ => cache.Get<InstancedInfantry>(),
        };
    }

    /// <summary>Takes back a released figure. Officers and buildings have no pool here.</summary>
    public static void RecycleInstancedCombatUnit(InstancedCombatUnit? unit)
    {
        switch (unit)
        {
            case InstancedInfantry infantry: EntityAdminUtil.PushLater(infantry); break;
            case InstancedTank tank: EntityAdminUtil.PushLater(tank); break;
            case InstancedArtillery artillery: EntityAdminUtil.PushLater(artillery); break;
            case InstancedTankDestroyer destroyer: EntityAdminUtil.PushLater(destroyer); break;
            case InstancedTowedArtillery gun: EntityAdminUtil.PushLater(gun); break;
            case InstancedTowedTruck truck: EntityAdminUtil.PushLater(truck); break;
        }
    }

    static OrderedDictionary<uint, InstancedCombatUnit>? TroopOf(uint ownerId, uint uniqueId) =>
        Figures.TryGetValue(ownerId, out var owned) ? owned.GetValueOrDefault(uniqueId) : null;
}
