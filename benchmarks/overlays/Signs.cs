using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame with the signs above 300 troops in battle, up to the filled vertex buffers. The baseline is a frame without signs.
/// Limits: 2 ms when all signs move, and 0.2 ms when they stand still or are too far away to be seen.
/// </summary>
public class Signs
{
    const int Count = 300;

    readonly CombatTroopIns[] troops = new CombatTroopIns[Count];
    SignStage stage = null!;
    int step;

    /// <summary>Makes the troops with their signs.</summary>
    [GlobalSetup(Targets = [nameof(Moving), nameof(Still), nameof(Far)])]
    public void SetUp()
    {
        stage = new();
        for (var i = 0; i < Count; i++)
        {
            var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
            army.SetOwnerIdAndUniqueId(1, (uint)i);
            army.SetIsBattle(true);
            troops[i] = new() { _bindedArmy = army, m_units = [new InstancedInfantry()] };
            troops[i].InitHeadBar(
                $"Army {i}", monsterLv: 0, military: "Kind_Tank", relation: i % 4, isDisplayName: true, soldierLv: 3, star: "", Color.White,
                updateDepth: true);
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

    /// <summary>Measures signs that are too far away to be seen, while their troops go on moving.</summary>
    [Benchmark]
    public void Far()
    {
        stage.Level = CamLayerUtil.Layer5;
        Move();
    }

    /// <summary>Moves all troops with their signs, and runs one frame.</summary>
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
