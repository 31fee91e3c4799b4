using Trelm.Foundation;

namespace Trelm.Map;

// Calculates the smoothed line of the road. The line is drawn, and units march along it.
public sealed partial class AreaPath
{
    /// <summary>Points of the line that are not farther apart than this count as the same point.</summary>
    const float SamePointDistance = 0.01f;

    /// <summary>
    /// Distance in world units. The line gets a point shortly before its last corner only if this point is farther than this from the
    /// preceding one.
    /// </summary>
    const float LastCornerDistance = 0.3f;

    /// <summary>Number of points of the smoothed line between two of the points that it is calculated from.</summary>
    const int SamplesPerSpan = 3;

    /// <summary>Returns the direction of a step on the ground as a vector of length 1.</summary>
    public static Vector2 GetPathDir(PathDir dir)
    {
        // The directions follow each other clockwise in steps of 30 degrees. The first one is 30 degrees to the right of north.
        var (sin, cos) = MathF.SinCos(((int)dir + 1) * 30f * Maths.DegToRad);
        return new(sin, cos);
    }

    /// <summary>Returns the opposite of one of the 12 directions.</summary>
    public static PathDir GetReversePathDir(PathDir dir) => (PathDir)(((int)dir + 6) % 12);

    /// <summary>Calculates the smoothed line of the road's main section (<see cref="mainIdx"/>) when it is first needed.</summary>
    public void GeneratePathPoint()
    {
        if (isPathPointsGenerated) return;
        isPathPointsGenerated = true;
        detailPathDistance.Clear();
        // Both lists are shared buffers, which avoids allocations.
        var points = AreaCollection.cacheBorderPosition;
        var tangents = AreaCollection.cacheBorderSplines;
        points.Clear();
        tangents.Clear();
        if (!CollectPoints(points, tangents)) return;
        detailPathPoints = MathUtils.HermiteSplineProjected(points, tangents, SamplesPerSpan);
        if (detailPathPoints is null) return;
        // Store the length of the line up to each point.
        var length = 0f;
        for (var i = 0; i < detailPathPoints.Count; i++)
        {
            if (i > 0) length += Vector2.Distance(detailPathPoints[i], detailPathPoints[i - 1]);
            detailPathDistance.Add(length);
        }
    }

    /// <summary>Builds the mesh of the road when it is first needed.</summary>
    public void GenerateMesh()
    {
        GeneratePathPoint();
        if (mesh != null || !isPathPointsValid) return;
        MiscUtil.GenerateStripeMesh2D(ref mesh, detailPathPoints!, scale: 1f, offset: 0f, MiscUtil.PlaneType.XZ, closed: false);
    }

    /// <summary>Returns the length of the smoothed line.</summary>
    public float GetTotalDistance()
    {
        GeneratePathPoint();
        return detailPathDistance.Count > 0 ? detailPathDistance[^1] : 0f;
    }

    /// <summary>
    /// Returns the position at a fraction of the road, from 0 to 1, and the direction of travel there. Returns false if there is no such
    /// position.
    /// </summary>
    /// <param name="pathDirForward">False to travel from the end of the road to its start. The fraction then begins at the end.</param>
    public bool GetPoint(float percent, bool pathDirForward, out Vector3 rpos, out Vector3 rdir)
    {
        rpos = rdir = default;
        // This also calculates the points of the line when they are first needed.
        var length = GetTotalDistance();
        if (!isPathPointsValid) return false;
        var points = detailPathPoints!;
        var position = points[0];
        var direction = Vector2.Zero;
        if (points.Count > 1)
        {
            if (!pathDirForward) percent = 1f - percent;
            if (percent <= 0f) direction = points[1] - points[0];
            else if (percent >= 1f)
            {
                position = points[^1];
                direction = points[^1] - points[^2];
            }
            // A road without length has no positions between its ends.
            else if (length <= 0f || float.IsNaN(percent)) return false;
            else GetPointBetweenEnds(percent, length, out position, out direction);
        }
        if (!pathDirForward) direction = -direction;
        rpos = new(position.X, 0f, position.Y);
        rdir = new(direction.X, 0f, direction.Y);
        return true;
    }

    /// <summary>Returns the position at a fraction of the smoothed line, and the direction of the line there.</summary>
    /// <param name="length">Length of the whole line.</param>
    void GetPointBetweenEnds(float percent, float length, out Vector2 position, out Vector2 direction)
    {
        var points = detailPathPoints!;
        var distance = percent * length;

        // Find the segment of the line that contains the position. Estimate its index from the fraction, and then correct it.
        var index = Math.Min((int)(percent * points.Count), points.Count - 2);
        while (index < points.Count - 2 && detailPathDistance[index + 1] < distance) index++;
        while (index > 0 && distance < detailPathDistance[index]) index--;

        var segment = points[index + 1] - points[index];
        var segmentLength = detailPathDistance[index + 1] - detailPathDistance[index];
        position = points[index] + segment * ((distance - detailPathDistance[index]) / segmentLength);
        direction = segment.Normalised();
    }

    /// <summary>Collects the points for the smoothed line and the direction at each. Returns false if there is nothing to draw.</summary>
    /// <remarks>
    /// A road has sections, and a section consists of straight runs. Only the main section is drawn. Each corner between two runs is
    /// replaced by a point shortly before it and one shortly after it.
    /// </remarks>
    bool CollectPoints(List<Vector2> points, List<Vector2> tangents)
    {
        if (collection is not { manager: { } manager }) return false;
        if (collection.GetAreaFromIdx(startAreaId) is not { } startArea) return false;
        if (collection.GetAreaFromIdx(endAreaId) is not { } endArea) return false;
        var start = PositionOf(startArea.center);
        var end = PositionOf(endArea.center);
        var current = PositionOf(collection.GetLocalCoord(startNodeIdx));
        var previous = start;

        // The first section begins at the centre of the first village, and any other section at the end of the section before it.
        if (mainIdx == 0) points.Add(start);

        // A section consists of straight pieces, which are called runs. Follow the runs of all sections to know where each run begins, but
        // add only the corners of the main section. Its last corner is the place where the first run of the next section begins.
        for (var i = 0; i < nodesSections.Count; i++)
            for (var j = 0; j < nodesSections[i].Count; j++)
            {
                var run = nodesSections[i][j];
                var direction = GetPathDir(GetNodeDir(run));
                var isFirstRunOfNextSection = i == mainIdx + 1 && j == 0;
                if (i == mainIdx || isFirstRunOfNextSection)
                {
                    var arrivalDirection = (current - previous).Normalised();

                    // The centre of the first village is already in the list of points. Its direction is known only now.
                    if (i == 0 && j == 0) tangents.Add(arrivalDirection);
                    var beforeCorner = current - arrivalDirection * manager.InnerRadius;
                    var previousPoint = points.Count > 0 ? points[^1] : start;
                    if (Vector2.Distance(beforeCorner, previousPoint) > SamePointDistance) AddPoint(beforeCorner, arrivalDirection);
                    AddPoint(current + direction * manager.InnerRadius, direction);
                }
                previous = current;

                // A step goes to a neighbouring node, or across a corner to the node behind it, which is farther away.
                var isAcrossCorner = (int)GetNodeDir(run) % 2 != 0;
                var stepLength = isAcrossCorner ? 3f * manager.OuterRadius : 2f * manager.InnerRadius;
                current += direction * GetNodeLength(run) * stepLength;
            }

        // When no other section follows, the line goes on to the centre of the village at its end.
        var isMainSectionLast = nodesSections.Count == mainIdx + 1;
        if (isMainSectionLast)
        {
            if (points.Count == 0) return false;
            var arrivalDirection = (current - points[^1]).Normalised();
            var endDirection = (end - current).Normalised();
            var beforeCorner = current - arrivalDirection * manager.InnerRadius;
            if (Vector2.Distance(beforeCorner, points[^1]) > LastCornerDistance) AddPoint(beforeCorner, arrivalDirection);
            AddPoint(current + endDirection * manager.InnerRadius, endDirection);
            AddPoint(end, endDirection);
        }
        return true;

        Vector2 PositionOf(Int2 node) => manager.GetNodePosition(node.X + collection!.pivot.X, node.Y + collection.pivot.Y);

        void AddPoint(Vector2 point, Vector2 tangent)
        {
            points.Add(point);
            tangents.Add(tangent);
        }
    }
}
