using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Lends state machines: take one, set its agent, enter a first state; release it when the agent goes.</summary>
/// <remarks>The first use makes 576 machines with all their states: let that be behind the loading screen. A pool that is empty makes more.</remarks>
public sealed class FSMManager
{
    public static FSMManager instance => field ??= new();

    public readonly ObjectPoolT<CombatTroopFSM> combatTroopFSMPools = new(64);
    public readonly ObjectPoolT<CombatBuildingFSM> combatBuildingFSMPools = new(64);
    public readonly ObjectPoolT<InfantryFSM> combatInfantryFSMPools = new(128);
    public readonly ObjectPoolT<TankFSM> combatTankFSMPools = new(64);
    public readonly ObjectPoolT<ArtilleryFSM> combatArtilleryFSMPools = new(64);
    public readonly ObjectPoolT<TankDestroyerFSM> combatTankDestroyerFSMPools = new(64);
    public readonly ObjectPoolT<TowedArtilleryFSM> combatTowedArtilleryFSMPools = new(64);
    public readonly ObjectPoolT<TowedTruckFSM> combatTowedTruckFSMPools = new(64);
}
