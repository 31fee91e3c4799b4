using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures single parts of a battle. Limits: 1 µs for a message about damage, 20 µs for a figure from the pool, and 20 ms for all state
/// machines, which are made behind the loading screen. The first two may not make garbage.
/// </summary>
public class BattleParts
{
    /// <summary>Number of messages in one measurement.</summary>
    const int Batch = 1000;

    BattleField field = null!;
    BaseUnit own = null!, foe = null!;
    InstancedCombatUnit figure = null!;

    /// <summary>Makes two armies, and runs a second of the battle so that all their figures are ready.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        field = new();
        own = field.Add(1, BattleField.Tanks, 5, default);
        foe = field.Add(2, BattleField.Rifles, 10, new(0f, 0f, 12f));
        figure = own._bindedCombatTroop!.m_units![0];
        for (var i = 0; i < 30; i++) field.Frame();
    }

    [GlobalCleanup] public void CleanUp() => field.Dispose();

    /// <summary>Handles messages about hits by a tank. Each hit is taken from the queue again, as if the tank had fired.</summary>
    [Benchmark(OperationsPerInvoke = Batch)]
    public void Message()
    {
        for (var i = 0; i < Batch; i++)
        {
            own.AddBattleDamage(
                attackerUnitId: 1, BattleField.TankWeapon, foe.ownerId, foe.uniqueId, targetUnitId: 1, targetHp: 500_000, aoeDamage: 0,
                isKill: false, isBreakDown: false, aoeDeathIds: null);
            var message = figure.m_damageMgr.TryDequeue(BattleField.TankWeapon, foe.ownerId, foe.uniqueId, 1);
            EntityAdminUtil.Cache.Push(message);
        }
    }

    /// <summary>Takes a tank from the pool, prepares it as a new figure of an army, and releases it.</summary>
    [Benchmark]
    public void Figure_from_the_pool_and_back()
    {
        var unit = MapUnitUtil.CreateInstancedCombatUnit((int)ECombatUnitType.Tank);
        unit.ownerId = 1;
        unit.uniqueId = own.uniqueId;
        unit.areaId = 0;
        unit.Init(
            own._bindedCombatTroop, unitId: 99, BattleField.Tanks, guildId: 1, soldierLevel: 1, serverHp: 100, maxHp: 100,
            isAttachedUnit: false);
        unit.OnDestroy();
        MapUnitUtil.RecycleInstancedCombatUnit(unit);
    }

    [Benchmark] public FSMManager All_state_machines() => new();
}
