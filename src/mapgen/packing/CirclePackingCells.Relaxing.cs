using Trelm.Map;

namespace Trelm.MapGen;

/// <summary>Pushes circles apart, and removes those that are covered by exclusions.</summary>
public partial class CirclePackingCells
{
    /// <summary>
    /// Pushes the circles apart until none of them overlap or all that do are stuck. Then removes all circles that exclusions cover.
    /// </summary>
    public void Process()
    {
        // In each pass, Push() computes the forces between overlapping circles, and Move() moves the circles by these forces. Permanent
        // circles stay where they are (moveAll: false).
        for (var pass = 0; pass < MaxPasses; pass++)
        {
            var hasPushed = Push(moveAll: false);
            if (!hasPushed) break;
            // Stop when no circle moves noticeably any more. Those that still overlap are then stuck between others.
            var hasMoved = Move(moveAll: false) > EPSILON;
            if (!hasMoved) break;
        }
        ProcessExclude();
    }

    /// <summary>
    /// Pushes the circles apart with one pass per frame, so that a tool can show how they move. Permanent circles are moved as well. Then
    /// removes all circles that exclusions cover.
    /// </summary>
    public IEnumerator<Wait> ProcessAsync()
    {
        while (Push(moveAll: true))
        {
            Move(moveAll: true);
            yield return Wait.EndOfFrame;
        }
        ProcessExclude();
    }

    /// <summary>
    /// Removes all circles that are covered by an exclusion, which is a circle with <see cref="CircleProxy.exclude"/> set.
    /// </summary>
    public void ProcessExclude()
    {
        foreach (var exclusion in circles)
        {
            var isRemoved = exclusion.cellIndex < 0;
            if (isRemoved || !exclusion.exclude) continue;
            Vector2 radius = new(exclusion.radius);
            Int2 from = GetCellCoord(exclusion.center - radius), to = GetCellCoord(exclusion.center + radius);
            for (var y = Math.Max(from.Y, 0); y <= Math.Min(to.Y, cellsSize.Y - 1); y++)
                for (var x = Math.Max(from.X, 0); x <= Math.Min(to.X, cellsSize.X - 1); x++)
                {
                    var cell = cells[x + y * cellsSize.X];
                    for (var i = 0; i < cell.Count; i++)
                    {
                        var isFreePlace = cell[i] < 0;
                        if (isFreePlace) continue;
                        var circle = circles[cell[i]];
                        // This only marks the circle's place in the cell as free. No list changes its length, so the loops can go on.
                        if (!circle.exclude && Covers(exclusion, circle)) RemoveCircle(circle.id);
                    }
                }
        }
    }

    /// <summary>
    /// Moves each circle to the centre of the nearest node of a map. Exclusions, which are circles that remove others, are only moved if
    /// <see cref="CircleProxy.showExclude"/> is set.
    /// </summary>
    public void AlignCircle(SectorManager manager)
    {
        foreach (var circle in circles)
        {
            var isRemoved = circle.cellIndex < 0;
            var isHiddenExclusion = circle.exclude && !circle.showExclude;
            if (isRemoved || isHiddenExclusion) continue;
            var (x, y) = manager.GetNodeCoord(circle.center.X, circle.center.Y);
            circle.center = manager.GetNodePosition(x, y);
            UpdateCircle(circle.id);
        }
    }

    /// <summary>Returns true if an exclusion removes a circle.</summary>
    bool Covers(CircleProxy exclusion, CircleProxy circle)
    {
        var distance = Vector2.Distance(exclusion.center, circle.center);
        if (excludeMethod == ExcludeMethod.ContainCenter) return distance <= exclusion.radius;
        return distance < exclusion.radius + basicCircleRadius;
    }

    /// <summary>
    /// Computes the forces that push overlapping circles apart. Exclusions neither push other circles nor are they pushed. Returns false
    /// when no circle was pushed.
    /// </summary>
    /// <param name="moveAll">True to move permanent circles, too.</param>
    bool Push(bool moveAll)
    {
        var hasPushed = false;
        foreach (var circle in circles)
        {
            if (circle.cellIndex < 0 || circle.exclude) continue;
            int column = circle.cellIndex % cellsSize.X, row = circle.cellIndex / cellsSize.X;
            for (var y = Math.Max(row - 1, 0); y <= Math.Min(row + 1, cellsSize.Y - 1); y++)
                for (var x = Math.Max(column - 1, 0); x <= Math.Min(column + 1, cellsSize.X - 1); x++)
                    foreach (var id in cells[x + y * cellsSize.X])
                    {
                        // Each pair is found twice, so handle it only from the circle with the lower id. This also skips free places (-1).
                        if (id <= circle.id || circles[id].exclude) continue;
                        hasPushed |= PushApart(circle, circles[id], moveAll);
                    }
        }
        return hasPushed;
    }

    /// <summary>
    /// Adds the forces that push two overlapping circles apart. The distance is divided between them in proportion to their radii, so the
    /// larger circle moves farther. Returns false when no push is needed or possible.
    /// </summary>
    /// <param name="moveAll">True to move permanent circles, too. Otherwise, the other circle moves the whole distance.</param>
    static bool PushApart(CircleProxy a, CircleProxy b, bool moveAll)
    {
        var direction = b.center - a.center;
        var radiusSum = a.radius + b.radius;
        if (direction.LengthSquared() >= radiusSum * radiusSum) return false;
        var distance = direction.Length();
        var overlap = radiusSum - distance;
        if (overlap <= EPSILON) return false;
        bool canMoveA = moveAll || !a.permanent, canMoveB = moveAll || !b.permanent;
        if (!canMoveA && !canMoveB) return false;

        // Circles with the same centre have no direction between them, so choose a random one.
        if (distance <= 0f) direction = RandomSource.InUnitCircle();
        var push = direction.Normalised() * overlap;
        // Circle b moves this part of the distance, and circle a the rest.
        var shareOfB = canMoveB ? 1f : 0f;
        if (canMoveA && canMoveB) shareOfB = b.radius / radiusSum;
        b.force += push * shareOfB;
        a.force -= push * (1f - shareOfB);
        a.dirty = true;
        b.dirty = true;
        return true;
    }

    /// <summary>
    /// Moves all circles by the forces on them, and returns the longest distance that a circle has moved. It is 0 when all overlapping
    /// circles are stuck between others, so that their forces cancel out.
    /// </summary>
    float Move(bool moveAll)
    {
        var longestDistance = 0f;
        foreach (var circle in circles)
        {
            if (!circle.dirty) continue;
            circle.dirty = false;
            // The forces on two circles add up to their overlap. Twice this distance leaves a gap between them.
            var movement = circle.force * 2f;
            circle.force = Vector2.Zero;
            if (!moveAll && circle.permanent) continue;
            longestDistance = MathF.Max(longestDistance, movement.Length());
            circle.center += movement;
            UpdateCircle(circle.id);
        }
        return longestDistance;
    }
}
