using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Benchmarks;

/// <summary>The signs of 300 troops in battle, up to their written buffers, against frames that have none. All may move in 2 ms; standing still, or too far away to be seen, 0.2 ms have to do.</summary>
public class Signs
{
    const int Count = 300;

    readonly CombatTroopIns[] troops = new CombatTroopIns[Count];
    SignStage stage = null!;
    int step;

    [GlobalSetup(Targets = [nameof(Moving), nameof(Still), nameof(Far)])]
    public void SetUp()
    {
        stage = new();
        for (var i = 0; i < Count; i++)
        {
            var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
            army.SetOwnerIdAndUniqueId(1, (uint)i);
            army.SetIsBattle(true);
            (troops[i] = new() { _bindedArmy = army, m_units = [new InstancedInfantry()] }).InitHeadBar($"Army {i}", 0, "Kind_Tank", i % 4, true, 3, "", Color.White, true);
        }
        Move();
    }

    [GlobalSetup(Target = nameof(None))]
    public void SetUpNone() => stage = new();

    [GlobalCleanup] public void CleanUp() => stage.Dispose();

    [Benchmark(Baseline = true)] public void None() => GameLoop.Step();
    [Benchmark] public void Moving() => Move();

    [Benchmark]
    public void Still()
    {
        foreach (var troop in troops) troop.m_troopHeadBarRoot!.Update();
        GameLoop.Step();
    }

    /// <summary>The troops go on marching.</summary>
    [Benchmark]
    public void Far()
    {
        stage.Level = CamLayerUtil.Layer5;
        Move();
    }

    void Move()
    {
        step++;
        for (var i = 0; i < Count; i++)
        {
            troops[i].SetPosition(new(i / 20 * 6f + step % 100 * 0.05f, 0f, i % 20 * 6f));
            troops[i].m_troopHeadBarRoot!.Update();
        }
        GameLoop.Step();
    }
}
