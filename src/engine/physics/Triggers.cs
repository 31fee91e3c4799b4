using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Finds in every frame which sphere triggers overlap, and tells their listeners when overlaps begin and end.</summary>
static class Triggers
{
    /// <summary>
    /// Two triggers that overlap, and the last frame in which they did. Epoch is the sum of the two values of
    /// <see cref="SphereCollider.Epoch"/>. This sum changes when one of the triggers wants its overlaps to be reported again.
    /// </summary>
    record struct Overlap(SphereCollider A, SphereCollider B, int LastFrame, int Epoch);

    /// <summary>
    /// The moving triggers, sorted by their smallest x coordinate (from west to east). Their order hardly changes between two frames, so
    /// sorting them again is quick.
    /// </summary>
    static Ball[] moving = new Ball[64];
    static int movingCount;

    /// <summary>The triggers that stand still.</summary>
    static readonly BallGrid still = new();

    /// <summary>The triggers that stand still and overlap the moving trigger that is currently checked.</summary>
    static readonly List<SphereCollider> touchedStill = [];

    /// <summary>All current overlaps, by the ids of both triggers.</summary>
    static readonly Dictionary<(int, int), Overlap> overlaps = [];

    /// <summary>The overlaps that have to be reported in this frame.</summary>
    static readonly List<Overlap> newOverlaps = [], endedOverlaps = [];

    static Triggers()
    {
        GameLoop.Add(FramePhase.Triggers, Update);
        App.RunEnded += overlaps.Clear;
    }

    /// <summary>Checks a trigger for overlaps from now on.</summary>
    public static void Add(SphereCollider collider)
    {
        // A collider that was deactivated earlier in this frame is still in the list.
        if (collider.IsListed) return;
        collider.IsListed = true;
        if (movingCount == moving.Length) Array.Resize(ref moving, movingCount * 2);
        moving[movingCount++] = new() { Collider = collider };
    }

    /// <summary>Forgets a trigger that was deactivated. Moving triggers stay in the list until the next update.</summary>
    public static void Remove(SphereCollider collider)
    {
        if (collider.StoredBall is { } ball) still.Remove(ball);
        collider.StoredBall = null;
    }

    /// <summary>Finds all overlaps of this frame, and reports those that are new or have ended.</summary>
    static void Update()
    {
        if (movingCount == 0 && overlaps.Count == 0) return;
        UpdatePositions();
        SortFromWestToEast();
        FindOverlaps();
        // Overlaps that were not found again in this frame have ended. A dictionary allows removing entries inside a loop.
        foreach (var (key, overlap) in overlaps)
        {
            if (overlap.LastFrame == Clock.Frame) continue;
            overlaps.Remove(key);
            endedOverlaps.Add(overlap);
        }
        // Call the listeners last, because they may activate and deactivate triggers.
        foreach (var (a, b, _, _) in endedOverlaps) NotifyBoth(a, b, begins: false);
        foreach (var (a, b, _, _) in newOverlaps) NotifyBoth(a, b, begins: true);
        newOverlaps.Clear();
        endedOverlaps.Clear();
    }

    /// <summary>
    /// Updates the positions of all listed triggers. Removes those that are no longer active, and moves those that stand still into the
    /// grid.
    /// </summary>
    static void UpdatePositions()
    {
        var kept = 0;
        for (var i = 0; i < movingCount; i++)
        {
            var collider = moving[i].Collider;
            collider.IsListed = collider is { IsLive: true, IsTrigger: true };
            if (!collider.IsListed) continue;
            Ball ball = new(collider, collider.WorldCenter, collider.WorldRadius);
            if (collider.IsStill)
            {
                still.Add(ball);
                collider.StoredBall = ball;
                collider.IsListed = false;
            }
            else moving[kept++] = ball;
        }
        Array.Clear(moving, kept, movingCount - kept);
        movingCount = kept;
    }

    /// <summary>Sorts by insertion, which is the fastest way for a list that is almost sorted.</summary>
    static void SortFromWestToEast()
    {
        for (var i = 1; i < movingCount; i++)
        {
            var ball = moving[i];
            var left = ball.Left;
            var index = i;
            for (; index > 0 && moving[index - 1].Left > left; index--) moving[index] = moving[index - 1];
            moving[index] = ball;
        }
    }

    /// <summary>Compares each moving trigger with the moving triggers near it, and with those that stand still near it.</summary>
    static void FindOverlaps()
    {
        for (var i = 0; i < movingCount; i++)
        {
            ref readonly var ball = ref moving[i];
            var right = ball.Right;
            for (var j = i + 1; j < movingCount; j++)
            {
                ref readonly var other = ref moving[j];
                // All following triggers begin even farther to the east.
                if (other.Left > right) break;
                if (ball.Touches(other)) AddOverlap(ball.Collider, other.Collider);
            }
        }
        if (still.IsEmpty) return;
        foreach (ref readonly var ball in moving.AsSpan(0, movingCount))
        {
            touchedStill.Clear();
            still.Find(ball, touchedStill);
            foreach (var other in touchedStill) AddOverlap(ball.Collider, other);
        }
    }

    /// <summary>Stores that two triggers overlap in this frame, and whether this has to be reported.</summary>
    static void AddOverlap(SphereCollider a, SphereCollider b)
    {
        // Sort both triggers by their id, so that the same pair always has the same key.
        if (a.Id > b.Id) (a, b) = (b, a);
        ref var overlap = ref CollectionsMarshal.GetValueRefOrAddDefault(overlaps, (a.Id, b.Id), out var isKnown);
        var previous = overlap;
        overlap = new(a, b, Clock.Frame, a.Epoch + b.Epoch);
        if (!isKnown)
        {
            newOverlaps.Add(overlap);
            return;
        }
        // The epoch of a trigger changes when all its overlaps have to be reported again, first as ended and then as new.
        if (previous.Epoch == overlap.Epoch) return;
        endedOverlaps.Add(previous);
        newOverlaps.Add(overlap);
    }

    /// <summary>Tells the objects of both triggers that their overlap begins or ends.</summary>
    static void NotifyBoth(SphereCollider a, SphereCollider b, bool begins)
    {
        Notify(a, b, begins);
        Notify(b, a, begins);
    }

    /// <summary>Tells all listeners on the object of a trigger that an overlap with another trigger begins or ends.</summary>
    static void Notify(Collider target, Collider other, bool begins)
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
