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

    [Benchmark(OperationsPerInvoke = Batch)]
    public void Message()
    {
        for (var i = 0; i < Batch; i++)
        {
            own.AddBattleDamage(
                1, BattleField.TankWeapon, foe.ownerId, foe.uniqueId, 1, 500_000, 0, isKill: false, isBreakDown: false, null);
            var message = figure.m_damageMgr.TryDequeue(BattleField.TankWeapon, foe.ownerId, foe.uniqueId, 1);
            EntityAdminUtil.Cache.Push(message);
        }
    }

    [Benchmark]
    public void Figure_from_the_pool_and_back()
    {
        var unit = MapUnitUtil.CreateInstancedCombatUnit((int)ECombatUnitType.Tank);
        unit.ownerId = 1;
        unit.uniqueId = own.uniqueId;
        unit.areaId = 0;
        unit.Init(own._bindedCombatTroop, 99, BattleField.Tanks, 1, 1, 100, 100, isAttachedUnit: false);
        unit.OnDestroy();
        MapUnitUtil.RecycleInstancedCombatUnit(unit);
    }

    [Benchmark] public FSMManager All_state_machines() => new();
}
