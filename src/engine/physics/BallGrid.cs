using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Stores the triggers that do not move in a grid of squares on the ground. A moving trigger is then only compared with those near it, so
/// triggers far away from all others cost no time. The grid has a fixed size and repeats itself, so that it covers the whole world.
/// </summary>
sealed class BallGrid
{
    /// <summary>Length of a side of each square, in world units.</summary>
    const float SquareSize = 8f;

    /// <summary>
    /// Number of squares in a row of the grid. The grid repeats, so squares that are a multiple of this number apart share one list.
    /// </summary>
    const int SquaresPerRow = 64;

    /// <summary>The triggers in each square, row by row. Each trigger is only in the square of its centre.</summary>
    readonly List<Ball>?[] lists = new List<Ball>?[SquaresPerRow * SquaresPerRow];

    /// <summary>Number of triggers in the grid.</summary>
    int count;

    /// <summary>Radius of the largest trigger that was ever in the grid. Triggers in squares farther away cannot overlap.</summary>
    float largestRadius;

    public bool IsEmpty => count == 0;

    public void Add(in Ball ball)
    {
        (ListAt(SquareOf(ball.Center.X), SquareOf(ball.Center.Z)) ??= []).Add(ball);
        largestRadius = MathF.Max(largestRadius, ball.Radius);
        count++;
    }

    public void Remove(in Ball ball)
    {
        if (ListAt(SquareOf(ball.Center.X), SquareOf(ball.Center.Z))!.Remove(ball)) count--;
    }

    /// <summary>Adds all triggers of the grid that overlap a moving trigger to a list.</summary>
    public void Find(in Ball ball, List<SphereCollider> touched)
    {
        // Each trigger is only in the square of its centre, so search as far away as the largest trigger reaches.
        var reach = ball.Radius + largestRadius;
        var left = SquareOf(ball.Center.X - reach);
        var near = SquareOf(ball.Center.Z - reach);
        // ListAt lets squares that are SquaresPerRow apart share one list. So search at most SquaresPerRow squares in each direction, or
        // the same triggers would be found again.
        var right = Math.Min(SquareOf(ball.Center.X + reach), left + SquaresPerRow - 1);
        var far = Math.Min(SquareOf(ball.Center.Z + reach), near + SquaresPerRow - 1);
        for (var z = near; z <= far; z++)
        {
            for (var x = left; x <= right; x++)
            {
                if (ListAt(x, z) is not { } stored) continue;
                foreach (ref readonly var other in CollectionsMarshal.AsSpan(stored))
                    if (ball.Touches(other)) touched.Add(other.Collider);
            }
        }
    }

    /// <summary>Returns the number of the square at a coordinate, along the x or the z axis.</summary>
    static int SquareOf(float coordinate) => (int)MathF.Floor(coordinate / SquareSize);

    /// <summary>Returns the list of triggers in a square. The bit operations compute the remainder, also for negative numbers.</summary>
    ref List<Ball>? ListAt(int x, int z) => ref lists[(x & SquaresPerRow - 1) + (z & SquaresPerRow - 1) * SquaresPerRow];
}
