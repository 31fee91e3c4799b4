using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Lends state machines: take one, set its agent, enter a first state; release it when the agent goes.</summary>
/// <remarks>The first use makes 576 machines with all their states. A pool that is empty makes more.</remarks>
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

    /// <summary>Makes them, and what else the first figures would hold up a frame for, on another thread: call it once the first screen stands.</summary>
    public static void Prepare() => Task.Run(static () =>
    {
        foreach (var type in (Type[])[typeof(FSMManager), typeof(AnimationSystem), typeof(JobThreadPool)]) RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        // what it searches and sorts with is compiled at first use
        new Formation().FindPlace(1f);
    });
}
