using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Stores the triggers that do not move in a grid of squares on the ground. A moving trigger is then only compared with those near it, so
/// triggers far away from all others cost no time.
/// </summary>
sealed class BallGrid
{
    const float Square = 8f;

    /// <summary>
    /// Number of squares in a row of the grid. The grid repeats, so squares that are a multiple of this number apart share one list.
    /// </summary>
    const int Side = 64;

    readonly List<Ball>?[] squares = new List<Ball>?[Side * Side];
    int count;
    float widest;

    public bool IsEmpty => count == 0;

    public void Add(in Ball ball)
    {
        (SquareAt(ColumnOf(ball.Center.X), ColumnOf(ball.Center.Z)) ??= []).Add(ball);
        widest = MathF.Max(widest, ball.Radius);
        count++;
    }

    public void Remove(in Ball ball)
    {
        if (SquareAt(ColumnOf(ball.Center.X), ColumnOf(ball.Center.Z))!.Remove(ball)) count--;
    }

    /// <summary>Appends all stored triggers that a ball touches to a list.</summary>
    public void Find(in Ball ball, List<SphereCollider> touched)
    {
        var reach = ball.Radius + widest;
        int left = ColumnOf(ball.Center.X - reach), near = ColumnOf(ball.Center.Z - reach);
        int right = Math.Min(ColumnOf(ball.Center.X + reach), left + Side - 1), far = Math.Min(ColumnOf(ball.Center.Z + reach), near + Side - 1);
        for (var z = near; z <= far; z++)
            for (var x = left; x <= right; x++)
            {
                if (SquareAt(x, z) is not { } square) continue;
                foreach (ref readonly var other in CollectionsMarshal.AsSpan(square))
                    if (ball.Touches(other)) touched.Add(other.Collider);
            }
    }

    static int ColumnOf(float place) => (int)MathF.Floor(place / Square);

    ref List<Ball>? SquareAt(int x, int z) => ref squares[(x & Side - 1) + (z & Side - 1) * Side];
}
