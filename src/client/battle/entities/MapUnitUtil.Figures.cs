using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The registry of figures by their ids, and the pools of figures.</summary>
public static partial class MapUnitUtil
{
    static Dictionary<uint, Dictionary<uint, OrderedDictionary<uint, InstancedCombatUnit>>> Figures =>
        EntityAdminUtil.MyEntityAdmin.dicInstancedCombats;

    /// <summary>Registers a figure. If its ids are already taken, an error is logged and nothing changes.</summary>
    public static void AddInstancedCombatId(uint ownerId, uint uniqueId, uint unitId, InstancedCombatUnit unit)
    {
        if (!Figures.TryGetValue(ownerId, out var troopsOfOwner))
        {
            troopsOfOwner = [];
            Figures[ownerId] = troopsOfOwner;
        }
        if (!troopsOfOwner.TryGetValue(uniqueId, out var figuresById))
        {
            figuresById = [];
            troopsOfOwner[uniqueId] = figuresById;
        }
        if (figuresById.TryAdd(unitId, unit)) return;
        DebugUtil.LogE($"{nameof(MapUnitUtil)}.{nameof(AddInstancedCombatId)} {ownerId},{uniqueId},{unitId}");
    }

    /// <summary>Removes a figure from the registry, unless its ids belong to another one by now.</summary>
    public static void RemoveInstancedCombatId(uint ownerId, uint uniqueId, uint unitId, InstancedCombatUnit unit)
    {
        if (FindFigures(ownerId, uniqueId) is not { } figuresById) return;
        var isRegistered = figuresById.TryGetValue(unitId, out var registeredUnit) && registeredUnit == unit;
        if (isRegistered) figuresById.Remove(unitId);
    }

    public static InstancedCombatUnit? GetInstancedCombatById(uint ownerId, uint uniqueId, uint unitId) =>
        FindFigures(ownerId, uniqueId)?.GetValueOrDefault(unitId);

    /// <summary>The first living figure of a unit, in the order of registration.</summary>
    public static InstancedCombatUnit? GetSomeOneInTroop(uint ownerId, uint uniqueId)
    {
        if (FindFigures(ownerId, uniqueId) is not { } figuresById) return null;
        foreach (var (_, unit) in figuresById)
            if (unit.IsAlive) return unit;
        return null;
    }

    /// <summary>Sets the new level of a figure, and shows the light of a level-up.</summary>
    [Exposed]
    public static void SetInstancedCombatUnitLvUp(uint ownerId, uint uniqueId, uint unitId, int level)
    {
        if (GetInstancedCombatById(ownerId, uniqueId, unitId) is not { } unit) return;
        unit.SetSoldierLv(level);
        unit.PlayAnimationLvUp();
    }

    /// <summary>Takes a figure of the given type from its pool. The caller has to initialise it.</summary>
    /// <param name="unitType">An <see cref="ECombatUnitType"/>. Unknown types give infantry.</param>
    public static InstancedCombatUnit CreateInstancedCombatUnit(int unitType)
    {
        var cache = EntityAdminUtil.Cache;
        return (ECombatUnitType)unitType switch
        {
            ECombatUnitType.Tank => cache.Get<InstancedTank>(),
            ECombatUnitType.Artillery => cache.Get<InstancedArtillery>(),
            ECombatUnitType.TankDestroyer => cache.Get<InstancedTankDestroyer>(),
            // A BaseBuildingCar is towed by a truck, too, so it uses the class of towed guns.
            ECombatUnitType.TowedArtillery or ECombatUnitType.BaseBuildingCar => cache.Get<InstancedTowedArtillery>(),
            ECombatUnitType.TowedTruck => cache.Get<InstancedTowedTruck>(),
            _ => cache.Get<InstancedInfantry>(),
        };
    }

    /// <summary>
    /// Returns a released figure to the pool of its type. Officers and buildings are ignored, as they are not pooled here.
    /// </summary>
    public static void RecycleInstancedCombatUnit(InstancedCombatUnit? unit)
    {
        // PushLater uses the pool of the variable's type, so each class needs a variable of its own.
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

    static OrderedDictionary<uint, InstancedCombatUnit>? FindFigures(uint ownerId, uint uniqueId) =>
        Figures.TryGetValue(ownerId, out var troopsOfOwner) ? troopsOfOwner.GetValueOrDefault(uniqueId) : null;
}
