using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The registry of all units on the map, and questions about who belongs to whom.</summary>
public static partial class MapUnitUtil
{
    static Dictionary<uint, Dictionary<uint, BaseUnit>> Units => EntityAdminUtil.MyEntityAdmin.mapUnits;

    /// <summary>Registers a unit. Another one that has the ids is recycled.</summary>
    [Exposed]
    public static void AddUnitFromLua(uint ownerId, uint uniqueId, BaseUnit unit)
    {
        // scripts that hear of its end may put yet another one there. They don't hear of that one's: it could go on for ever
        for (var isFirst = true; GetUnit(ownerId, uniqueId) is { } known; isFirst = false)
        {
            if (known == unit) return;
            if (!isFirst) known.SetDeadNotify(false);
            RemoveUnitFromLua(ownerId, uniqueId);
        }
        if (!Units.TryGetValue(ownerId, out var owned)) Units[ownerId] = owned = [];
        owned[uniqueId] = unit;
    }

    /// <summary>Takes a unit out and recycles it.</summary>
    [Exposed]
    public static void RemoveUnitFromLua(uint ownerId, uint uniqueId)
    {
        if (Units.TryGetValue(ownerId, out var owned) && owned.Remove(uniqueId, out var unit)) DataCacheUtil.RecycleBaseUnit(unit);
    }

    [Exposed] public static BaseUnit? GetUnit(uint ownerId, uint uniqueId) => Units.TryGetValue(ownerId, out var owned) ? owned.GetValueOrDefault(uniqueId) : null;

    /// <summary>Releases every unit and empties the registries.</summary>
    [Exposed]
    public static void OnRestartGame()
    {
        // scripts that hear of an army's end may send the next one. They don't hear of that one's: it could go on for ever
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

    /// <summary>The player's own attack the unit.</summary>
    public static bool IsAttackedByOwnedUnits(uint ownerId, uint uniqueId)
    {
        if (!Units.TryGetValue(DataCacheUtil.GetSelfPlayerId(), out var owned)) return false;
        foreach (var unit in owned.Values)
            if (unit.IsBattle && unit.BattleTargetOwnerId == ownerId && unit.BattleTargetUniqueId == uniqueId) return true;
        return false;
    }

    /// <summary>The unit fights with the player.</summary>
    public static bool IsUnitInBattleWithSelf(uint ownerId, uint uniqueId) =>
        GetUnit(ownerId, uniqueId) is { IsBattle: true } unit && (IsSelfOwned(unit.BattleTargetOwnerId) || IsAttackedByOwnedUnits(ownerId, uniqueId));
}
