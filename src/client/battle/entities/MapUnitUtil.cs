using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The registry of all units on the map, and tests for ownership and alliance.</summary>
public static partial class MapUnitUtil
{
    static Dictionary<uint, Dictionary<uint, BaseUnit>> Units => EntityAdminUtil.MyEntityAdmin.mapUnits;

    /// <summary>Registers a unit. A unit that already has these ids is removed and recycled.</summary>
    [Exposed]
    public static void AddUnitFromLua(uint ownerId, uint uniqueId, BaseUnit unit)
    {
        // Scripts that react to the end of the old unit may register another one with the same ids, so repeat until the ids are free. Only
        // the first removal notifies the scripts, because this could otherwise go on forever.
        for (var isFirstRemoval = true; GetUnit(ownerId, uniqueId) is { } oldUnit; isFirstRemoval = false)
        {
            if (oldUnit == unit) return;
            if (!isFirstRemoval) oldUnit.SetDeadNotify(false);
            RemoveUnitFromLua(ownerId, uniqueId);
        }
        if (!Units.TryGetValue(ownerId, out var unitsOfOwner))
        {
            unitsOfOwner = [];
            Units[ownerId] = unitsOfOwner;
        }
        unitsOfOwner[uniqueId] = unit;
    }

    /// <summary>Removes a unit from the registry and recycles it.</summary>
    [Exposed]
    public static void RemoveUnitFromLua(uint ownerId, uint uniqueId)
    {
        if (!Units.TryGetValue(ownerId, out var unitsOfOwner)) return;
        if (unitsOfOwner.Remove(uniqueId, out var unit)) DataCacheUtil.RecycleBaseUnit(unit);
    }

    [Exposed]
    public static BaseUnit? GetUnit(uint ownerId, uint uniqueId) =>
        Units.TryGetValue(ownerId, out var unitsOfOwner) ? unitsOfOwner.GetValueOrDefault(uniqueId) : null;

    /// <summary>Releases all units and empties the registries.</summary>
    [Exposed]
    public static void OnRestartGame()
    {
        // Scripts that react to the end of an army may create the next one, so repeat until no unit is left. Only the first round notifies
        // the scripts, because this could otherwise go on forever.
        for (var isFirstRound = true; Units.Count > 0; isFirstRound = false)
        {
            BaseUnit[] allUnits = [.. Units.Values.SelectMany(static unitsOfOwner => unitsOfOwner.Values)];
            Units.Clear();
            foreach (var unit in allUnits)
            {
                if (!isFirstRound) unit.SetDeadNotify(false);
                unit.OnRestartGame();
            }
        }
        Figures.Clear();
    }

    /// <inheritdoc cref="OnRestartGame"/>
    [Exposed] public static void OnChangeMap() => OnRestartGame();

    [Exposed] public static bool IsSelfOwned(uint ownerId) => ownerId == DataCacheUtil.GetSelfPlayerId();
    [Exposed] public static bool IsSelfGuild(uint guildId) => guildId != 0 && guildId == DataCacheUtil.GetSelfGuild();
    [Exposed] public static bool IsAlliance(uint guildA, uint guildB) => guildA != 0 && guildA == guildB;
    [Exposed] public static bool IsArmy(uint unitType) => unitType == BaseUnit.Army;

    /// <summary>True when a unit of the player attacks the given unit.</summary>
    public static bool IsAttackedByOwnedUnits(uint ownerId, uint uniqueId)
    {
        if (!Units.TryGetValue(DataCacheUtil.GetSelfPlayerId(), out var ownUnits)) return false;
        foreach (var unit in ownUnits.Values)
        {
            var attacksUnit = unit.IsBattle && unit.BattleTargetOwnerId == ownerId && unit.BattleTargetUniqueId == uniqueId;
            if (attacksUnit) return true;
        }
        return false;
    }

    /// <summary>True when the given unit and a unit of the player fight each other.</summary>
    public static bool IsUnitInBattleWithSelf(uint ownerId, uint uniqueId)
    {
        if (GetUnit(ownerId, uniqueId) is not { IsBattle: true } unit) return false;
        return IsSelfOwned(unit.BattleTargetOwnerId) || IsAttackedByOwnedUnits(ownerId, uniqueId);
    }
}
