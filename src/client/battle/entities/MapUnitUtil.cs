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
        for (var isFirst = true; GetUnit(ownerId, uniqueId) is { } known; isFirst = false)
        {
            if (known == unit) return;
            if (!isFirst) known.SetDeadNotify(false);
            RemoveUnitFromLua(ownerId, uniqueId);
        }
        if (!Units.TryGetValue(ownerId, out var owned)) Units[ownerId] = owned = [];
        owned[uniqueId] = unit;
    }

    /// <summary>Removes a unit from the registry and recycles it.</summary>
    [Exposed]
    public static void RemoveUnitFromLua(uint ownerId, uint uniqueId)
    {
        if (Units.TryGetValue(ownerId, out var owned) && owned.Remove(uniqueId, out var unit)) DataCacheUtil.RecycleBaseUnit(unit);
    }

    [Exposed] public static BaseUnit? GetUnit(uint ownerId, uint uniqueId) => Units.TryGetValue(ownerId, out var owned) ? owned.GetValueOrDefault(uniqueId) : null;

    /// <summary>Releases all units and empties the registries.</summary>
    [Exposed]
    public static void OnRestartGame()
    {
        // Scripts that react to the end of an army may create the next one, so repeat until no unit is left. Only the first round notifies
        // the scripts, because this could otherwise go on forever.
        for (var isFirst = true; Units.Count > 0; isFirst = false)
        {
            BaseUnit[] all = [.. Units.Values.SelectMany(static owned => owned.Values)];
            Units.Clear();
            foreach (var unit in all)
            {
                if (!isFirst) unit.SetDeadNotify(false);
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
        if (!Units.TryGetValue(DataCacheUtil.GetSelfPlayerId(), out var owned)) return false;
        foreach (var unit in owned.Values)
            if (unit.IsBattle && unit.BattleTargetOwnerId == ownerId && unit.BattleTargetUniqueId == uniqueId) return true;
        return false;
    }

    /// <summary>True when the given unit and a unit of the player fight each other.</summary>
    public static bool IsUnitInBattleWithSelf(uint ownerId, uint uniqueId) =>
        GetUnit(ownerId, uniqueId) is { IsBattle: true } unit && (IsSelfOwned(unit.BattleTargetOwnerId) || IsAttackedByOwnedUnits(ownerId, uniqueId));
}
