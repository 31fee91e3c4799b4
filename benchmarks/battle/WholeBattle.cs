using System.Diagnostics;
using Trelm.Foundation;

namespace Trelm.Benchmarks;

/// <summary>
/// Runs a battle of 500 figures from its first shot to the last wreck, seen from near, from far and not at all, and prints how long each
/// step of a frame takes. The run fails when no figure is hit or dies, or when objects or memory of the battle remain afterwards.
/// Run it with `dotnet run -c Release --project benchmarks -- battle`.
/// </summary>
sealed class WholeBattle
{
    /// <summary>Number of figures, their hit points, and the hit points that each hit takes.</summary>
    const int Figures = 500, Hp = 100, Damage = 25;

    /// <summary>Seconds of the fight, and seconds afterwards until all its remains have disappeared.</summary>
    const int FightTime = 45, RestTime = 40;
    const int FramesPerSecond = 30;

    /// <summary>
    /// Bytes of memory that may remain after a round, because the garbage collector and the compiler keep some for themselves.
    /// </summary>
    const int Slack = 256 * 1024;

    /// <summary>
    /// Height of the camera and its direction in degrees, for each part of the battle: near, far, and turned away from the battle.
    /// </summary>
    static readonly (float Height, float Turn)[] views = [(18f, 0f), (60f, 0f), (18f, 180f)];

    /// <summary>The ids of all kinds of armies in the sample's tables.</summary>
    static readonly uint[] kinds = [1, 2, 3, 6, 7, 8];

    readonly BattleField field = new();

    /// <summary>Milliseconds of each step in each frame. The last list is for whole frames.</summary>
    readonly List<double>[] times = [.. BattleField.Steps.Select(static _ => new List<double>()), []];

    /// <summary>Milliseconds of the frames with each of the <see cref="views"/>.</summary>
    readonly List<double>[] viewTimes = [.. views.Select(static _ => new List<double>())];

    /// <summary>Bytes that were allocated in each frame.</summary>
    readonly List<long> garbage = [];

    int frame, hits, deaths, mostShots, mostParticles, mostDraws, figureCount;
    long drawsBefore;

    /// <summary>The objects that exist while no battle is going on.</summary>
    sealed record Remains(int Objects, int Draws, long Bytes);

    /// <summary>Runs two equal rounds, measures the second one, and checks that nothing of it remains.</summary>
    public int Run()
    {
        field.Watch();
        Console.WriteLine($"30 armies appear for the first time: {Appear():0.0} ms");
        // The first round only fills the pools. They keep at most 64 unused effects, so each round still makes some new ones.
        // The second round is measured. Afterwards no more objects may exist than before.
        Fight();
        var before = Rest();
        foreach (var list in (List<double>[])[.. times, .. viewTimes]) list.Clear();
        garbage.Clear();
        hits = 0;
        deaths = 0;
        Fight();
        var after = Rest();

        Print();
        Console.WriteLine($"before {before}, after {after}");
        field.Dispose();

        // The operator & makes all checks, so that each fault is printed.
        var isFine = Check(hits > 0, "no shot has landed")
            & Check(deaths > 0, "nobody has died")
            & Check(after.Objects <= before.Objects, "objects stay")
            & Check(after.Draws <= before.Draws, "draws stay")
            & Check(after.Bytes <= before.Bytes + Slack, "memory stays");
        return isFine ? 0 : 1;
    }

    /// <summary>Prints the results of the measured round.</summary>
    void Print()
    {
        Console.WriteLine(
            $"{figureCount} figures, up to {mostShots} projectiles, {mostParticles} particle systems and {mostDraws} draws; "
            + $"{hits} hits, {deaths} deaths");
        Console.WriteLine($"{"",-10}{"median",10}{"99 of 100",12}{"worst",10}  ms");
        for (var i = 0; i < times.Length; i++)
        {
            var step = i < BattleField.Steps.Length ? BattleField.Steps[i] : "whole";
            times[i].Sort();
            Console.WriteLine($"{step,-10}{AtShare(times[i], 50),10:0.00}{AtShare(times[i], 99),12:0.00}{times[i][^1],10:0.00}");
        }
        foreach (var list in viewTimes) list.Sort();
        Console.WriteLine(
            $"median frame seen from near {AtShare(viewTimes[0], 50):0.00}, from far {AtShare(viewTimes[1], 50):0.00}, "
            + $"not at all {AtShare(viewTimes[2], 50):0.00} ms");
        garbage.Sort();
        Console.WriteLine(
            $"garbage: {AtShare(garbage, 50)} bytes in the median frame, {AtShare(garbage, 90)} in one of 10, "
            + $"{AtShare(garbage, 99)} in one of 100, {garbage[^1]} in the worst");
    }

    /// <summary>Returns the value of a sorted list that is higher than the given percentage of the values.</summary>
    static T AtShare<T>(List<T> sorted, int percentage) => sorted[sorted.Count * percentage / 100];

    /// <summary>Prints a fault, unless everything is fine.</summary>
    static bool Check(bool isFine, string fault)
    {
        if (!isFine) Console.WriteLine("Fault: " + fault);
        return isFine;
    }

    /// <summary>Measures how long it takes until 30 new armies are drawn, in milliseconds.</summary>
    double Appear()
    {
        field.Prepare();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < 30; i++)
        {
            Vector3 position = new(i % 6 * 12f - 30f, 0f, i / 6 * 12f - 30f);
            // Every other army belongs to the enemy, who is player 2.
            field.Add(owner: 1 + (uint)i % 2, kinds[i % kinds.Length], count: 3, position);
        }
        field.Frame();
        // New figures are drawn one frame later, so a second frame belongs to the measurement.
        field.Frame();
        var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        field.Clear();
        return time;
    }

    /// <summary>Runs the whole fight and measures each frame.</summary>
    void Fight()
    {
        RandomSource.Seed(1);
        RandTool.Seed(1);
        field.AddPairs(Figures, Hp);
        figureCount = CountAlive();
        for (frame = 0; frame < FightTime * FramesPerSecond; frame++)
        {
            var view = frame * views.Length / (FightTime * FramesPerSecond);
            Look(views[view]);
            field.Shoot(frame, Damage);
            Measure();
            // The last list is for whole frames, and its last value is that of the frame just measured.
            viewTimes[view].Add(times[^1][^1]);
        }
        deaths += figureCount - CountAlive();
        hits += field.Armies.Sum(static army => army._bindedCombatTroop!.m_units!.Count(static figure => figure.UIHp < Hp));
        field.Clear();
    }

    static void Look((float Height, float Turn) view) =>
        Camera.All[0].Transform.SetPlace(new(0f, view.Height, -view.Height * 0.7f), Rotation.Euler(55f, view.Turn, 0f));

    int CountAlive() => field.Armies.Sum(static army => army._bindedCombatTroop!.AliveUnitNum);

    /// <summary>Waits until the battle has left no traces, and counts what exists then.</summary>
    Remains Rest()
    {
        Look(views[1]);
        for (var i = 0; i < RestTime * FramesPerSecond; i++) field.Frame();
        var draws = CountDraws(field.Frame);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return new(Scenes.FindAll<Transform>().Count, draws, GC.GetTotalMemory(forceFullCollection: true));
    }

    /// <summary>Runs one frame and measures its steps, its garbage and its number of objects.</summary>
    void Measure()
    {
        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        var frameStart = Stopwatch.GetTimestamp();
        for (var step = 0; step < BattleField.Steps.Length; step++)
        {
            var stepStart = Stopwatch.GetTimestamp();
            field.Do(step);
            times[step].Add(Stopwatch.GetElapsedTime(stepStart).TotalMilliseconds);
        }
        times[^1].Add(Stopwatch.GetElapsedTime(frameStart).TotalMilliseconds);
        garbage.Add(GC.GetAllocatedBytesForCurrentThread() - bytesBefore);
        mostShots = Math.Max(mostShots, field.Admin.bulletSystem.Count);
        mostDraws = Math.Max(mostDraws, DrawsSinceLastCall());
        // Searching the whole scene takes long, so do this only once a second.
        if (frame % FramesPerSecond != 0) return;
        var particles = Scenes.FindAll<ParticleSystem>().Count(static system => system.IsAlive);
        mostParticles = Math.Max(mostParticles, particles);
    }

    /// <summary>Returns how many draw calls a frame makes.</summary>
    int CountDraws(Action frame)
    {
        DrawsSinceLastCall();
        frame();
        return DrawsSinceLastCall();
    }

    /// <summary>Returns the number of draw calls since this method was last called.</summary>
    int DrawsSinceLastCall()
    {
        var draws = GlDevice.Current!.Painter.Calls;
        var newDraws = (int)(draws - drawsBefore);
        drawsBefore = draws;
        return newDraws;
    }
}
