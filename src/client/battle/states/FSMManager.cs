using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The pools of all state machines. To use a state machine, get it from its pool, set its agent and enter the first state. Release it when
/// the agent is destroyed.
/// </summary>
/// <remarks>The first access creates 576 state machines with all their states. An empty pool creates more of them when needed.</remarks>
public sealed class FSMManager
{
    public static FSMManager instance { get; } = new();

    public readonly ObjectPoolT<CombatTroopFSM> combatTroopFSMPools = new(64);
    public readonly ObjectPoolT<CombatBuildingFSM> combatBuildingFSMPools = new(64);
    public readonly ObjectPoolT<InfantryFSM> combatInfantryFSMPools = new(128);
    public readonly ObjectPoolT<TankFSM> combatTankFSMPools = new(64);
    public readonly ObjectPoolT<ArtilleryFSM> combatArtilleryFSMPools = new(64);
    public readonly ObjectPoolT<TankDestroyerFSM> combatTankDestroyerFSMPools = new(64);
    public readonly ObjectPoolT<TowedArtilleryFSM> combatTowedArtilleryFSMPools = new(64);
    public readonly ObjectPoolT<TowedTruckFSM> combatTowedTruckFSMPools = new(64);

    /// <summary>
    /// Creates the state machines and other shared objects on a background thread. Otherwise, they would be created together with the first
    /// units and delay a frame. Call this when the first screen is shown.
    /// </summary>
    public static void Prepare() => Task.Run(static () =>
    {
        Type[] typesWithSharedObjects = [typeof(FSMManager), typeof(AnimationSystem), typeof(JobThreadPool)];
        foreach (var type in typesWithSharedObjects) RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        // Use a formation once, so that its search and sort code is already compiled when the first troop needs it.
        new Formation().FindPlace(1f);
    });
}
