using Trelm.Battle;
using Trelm.Content;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures projectiles. Limits: 1.5 ms for a frame with 500 projectiles in flight, 1 ms for a frame with 300 ribbons of 20 points each,
/// and 10 µs for one shot from its launch until all its traces have gone. None of them may make garbage.
/// </summary>
public class Shots
{
    /// <summary>Numbers of projectiles in flight, of ribbons, of points in each ribbon, and of shots in one measurement.</summary>
    const int Flying = 500, Ribbons = 300, Points = 20, Salvo = 100;

    /// <summary>Distance of the target for projectiles that stay in flight during the whole benchmark.</summary>
    const float Far = 400f;

    /// <summary>Distance of the target for all other projectiles.</summary>
    const float Near = 30f;

    /// <summary>Seconds after which a projectile has reached the near target.</summary>
    const float FlightTime = 1f;

    BattleField field = null!;
    InstancedCombatUnit tank = null!, near = null!, far = null!;

    /// <summary>Makes a tank and its two targets, and runs a second of the battle so that the figures are ready.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        field = new();
        tank = field.Add(1, BattleField.Tanks, 1, default)._bindedCombatTroop!.m_units![0];
        near = field.Add(2, BattleField.Rifles, 1, new(0f, 0f, Near))._bindedCombatTroop!.m_units![0];
        far = field.Add(2, BattleField.Rifles, 1, new(0f, 0f, Far))._bindedCombatTroop!.m_units![0];
        for (var i = 0; i < 30; i++) field.Frame();
        // Measure the projectiles themselves and not their drawing.
        Graphics.IsWatched = false;
    }

    /// <summary>Launches all projectiles at the far target, and moves them a little.</summary>
    [GlobalSetup(Target = nameof(In_flight))]
    public void Launch()
    {
        SetUp();
        for (var i = 0; i < Flying; i++) Shoot(far);
        Clock.Advance(0.1f);
        field.Admin.bulletSystem.Update();
    }

    /// <summary>Makes the ribbons, and moves each of them until it has all its points.</summary>
    [GlobalSetup(Target = nameof(With_ribbons))]
    public void Draw()
    {
        SetUp();
        var template = ResourcesMgr.Instance.Load<GameObject>("assets/trelm/hotfixresources/effects/battle/shell.prefab", autoRef: true)!;
        var ribbons = new BulletTrail[Ribbons];
        for (var i = 0; i < Ribbons; i++)
        {
            ribbons[i] = GameObject.Copy(template).Get<BulletTrail>()!;
            ribbons[i].Transform.Position = new(i % 20, 2f, i / 20);
            // This duration is longer than the benchmark, so no ribbon ends while it runs.
            ribbons[i].Begin(1e9f);
        }
        for (var point = 0; point < Points; point++)
        {
            foreach (var ribbon in ribbons) ribbon.Transform.Position += Vector3.UnitZ;
            GameLoop.Step(BattleField.Step);
        }
    }

    [GlobalCleanup] public void CleanUp() => field.Dispose();

    [Benchmark(Baseline = true)] public void Empty_frame() => GameLoop.Step(BattleField.Step);

    [Benchmark] public void With_ribbons() => GameLoop.Step(BattleField.Step);

    [Benchmark]
    public void In_flight()
    {
        // Advance the time only a little, so that no projectile lands while the benchmark runs.
        Clock.Advance(1e-4f);
        field.Admin.bulletSystem.Update();
    }

    /// <summary>Fires at the near target, and waits until the projectiles and all their effects have returned to the pools.</summary>
    [Benchmark(OperationsPerInvoke = Salvo)]
    public void From_launch_to_return()
    {
        for (var i = 0; i < Salvo; i++) Shoot(near);
        // The projectiles hit in the first step. In the second one, their trails have faded, and they return to the pool.
        Arrive();
        Arrive();
        // Wait until the craters have gone, which last longest. After an even longer wait, the pool would destroy its unused objects.
        GameLoop.Step(11f);
    }

    void Shoot(InstancedCombatUnit target) => tank.MainWeapon.UseBullet((int)BaseBullet.BulletType.eStraight, tank, target, data: null);

    /// <summary>Advances the time so far that all projectiles reach the near target.</summary>
    void Arrive()
    {
        Clock.Advance(FlightTime);
        field.Admin.bulletSystem.Update();
    }
}
