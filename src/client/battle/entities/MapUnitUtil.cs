namespace Trelm.Battle;

/// <summary>The registry of all units on the map, and questions about who belongs to whom.</summary>
public static partial class MapUnitUtil
{
    /// <summary>Registers a unit. One that has the ids already is recycled.</summary>
    [Exposed] public static void AddUnitFromLua(uint ownerId, uint uniqueId, BaseUnit unit) { }

    /// <summary>Takes a unit out and recycles it.</summary>
    [Exposed] public static void RemoveUnitFromLua(uint ownerId, uint uniqueId) { }

    [Exposed] public static BaseUnit? GetUnit(uint ownerId, uint uniqueId) => null;

    /// <summary>Releases every unit and empties the registries.</summary>
    [Exposed] public static void OnRestartGame() { }

    /// <inheritdoc cref="OnRestartGame"/>
    [Exposed] public static void OnChangeMap() { }

    [Exposed] public static bool IsSelfOwned(uint ownerId) => ownerId == DataCacheUtil.GetSelfPlayerId();
    [Exposed] public static bool IsSelfGuild(uint guildId) => guildId != 0 && guildId == DataCacheUtil.GetSelfGuild();
    [Exposed] public static bool IsAlliance(uint guildA, uint guildB) => guildA != 0 && guildA == guildB;
    [Exposed] public static bool IsArmy(uint unitType) => unitType == BaseUnit.Army;

    /// <summary>The player's own attack the unit.</summary>
    public static bool IsAttackedByOwnedUnits(uint ownerId, uint uniqueId) => false;

    /// <summary>The unit fights with the player.</summary>
    public static bool IsUnitInBattleWithSelf(uint ownerId, uint uniqueId) => false;
}
