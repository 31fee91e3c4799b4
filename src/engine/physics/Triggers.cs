using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Finds in every frame which sphere triggers overlap, and tells their listeners when overlaps begin and end.</summary>
static class Triggers
{
    record struct Pair(SphereCollider A, SphereCollider B, int SeenIn, int Epoch);

    /// <summary>
    /// The moving triggers, sorted from west to east. Their order hardly changes between two frames, so sorting them again is quick.
    /// </summary>
    static Ball[] balls = new Ball[64];
    static int count;
    static readonly BallGrid still = new();
    static readonly List<SphereCollider> touched = [];
    static readonly Dictionary<(int, int), Pair> touching = [];
    static readonly List<Pair> began = [], ended = [];

    static Triggers()
    {
        GameLoop.Add(FramePhase.Triggers, Update);
        App.RunEnded += touching.Clear;
    }

    public static void Add(SphereCollider collider)
    {
        // A collider that was deactivated earlier in this frame is still in the list.
        if (collider.Listed) return;
        collider.Listed = true;
        if (count == balls.Length) Array.Resize(ref balls, count * 2);
        balls[count++] = new() { Collider = collider };
    }

    public static void Remove(SphereCollider collider)
    {
        if (collider.StandsAt is { } ball) still.Remove(ball);
        collider.StandsAt = null;
    }

    static void Update()
    {
        if (count == 0 && touching.Count == 0) return;
        Measure();
        Sort();
        Compare();
        foreach (var (key, pair) in touching)
        {
            if (pair.SeenIn == Clock.Frame) continue;
            touching.Remove(key);
            ended.Add(pair);
        }
        // Call the listeners last, because they may activate and deactivate triggers.
        foreach (var (a, b, _, _) in ended) Tell(a, b, begins: false);
        foreach (var (a, b, _, _) in began) Tell(a, b, begins: true);
        began.Clear();
        ended.Clear();
    }

    /// <summary>
    /// Updates the positions of all listed triggers. Removes those that are no longer active, and moves those that stand still into the
    /// grid.
    /// </summary>
    static void Measure()
    {
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            var collider = balls[i].Collider;
            collider.Listed = collider is { IsLive: true, IsTrigger: true };
            if (!collider.Listed) continue;
            Ball ball = new(collider, collider.WorldCenter, collider.WorldRadius);
            if (collider.IsStill)
            {
                still.Add(ball);
                (collider.StandsAt, collider.Listed) = (ball, false);
            }
            else balls[kept++] = ball;
        }
        Array.Clear(balls, kept, count - kept);
        count = kept;
    }

    static void Sort()
    {
        for (var i = 1; i < count; i++)
        {
            var moved = balls[i];
            var left = moved.Left;
            var to = i;
            for (; to > 0 && balls[to - 1].Left > left; to--) balls[to] = balls[to - 1];
            balls[to] = moved;
        }
    }

    static void Compare()
    {
        for (var i = 0; i < count; i++)
        {
            ref readonly var ball = ref balls[i];
            var right = ball.Right;
            for (var j = i + 1; j < count; j++)
            {
                ref readonly var other = ref balls[j];
                if (other.Left > right) break;
                if (ball.Touches(other)) Note(ball.Collider, other.Collider);
            }
        }
        if (still.IsEmpty) return;
        foreach (ref readonly var ball in balls.AsSpan(0, count))
        {
            touched.Clear();
            still.Find(ball, touched);
            foreach (var other in touched) Note(ball.Collider, other);
        }
    }

    static void Note(SphereCollider a, SphereCollider b)
    {
        if (a.Id > b.Id) (a, b) = (b, a);
        ref var pair = ref CollectionsMarshal.GetValueRefOrAddDefault(touching, (a.Id, b.Id), out var known);
        var before = pair;
        pair = new(a, b, Clock.Frame, a.Epoch + b.Epoch);
        if (known && before.Epoch == pair.Epoch) return;
        if (known) ended.Add(before);
        began.Add(pair);
    }

    static void Tell(SphereCollider a, SphereCollider b, bool begins)
    {
        Tell(a, (Collider)b, begins);
        Tell(b, (Collider)a, begins);
    }

    static void Tell(Collider target, Collider other, bool begins)
    {
        if (target == null || !target.Object.ActiveInHierarchy) return;
        foreach (var component in target.Object.Components)
        {
            if (component is not ITriggered listener) continue;
            try
            {
                if (begins) listener.OnTriggerEnter(other);
                else listener.OnTriggerExit(other);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
