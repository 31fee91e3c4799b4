using Trelm.Foundation;

namespace Trelm.Map;

// Calculates the smoothed line of the road. The line is drawn, and units march along it.
public sealed partial class AreaPath
{
    /// <summary>Distance below which two points count as the same: along the road, and at its last corner.</summary>
    const float SamePoint = 0.01f, SameEnd = 0.3f;
    const int SamplesPerSpan = 3;

    /// <summary>Returns the direction of a step on the ground.</summary>
    public static Vector2 GetPathDir(PathDir dir)
    {
        var (sin, cos) = MathF.SinCos(((int)dir + 1) * 30f * Maths.DegToRad);
        return new(sin, cos);
    }

    public static PathDir GetReversePathDir(PathDir dir) => (PathDir)(((int)dir + 6) % 12);

    /// <summary>
    /// Calculates the smoothed line when it is first needed. The line consists of the main section and the first run of the next one.
    /// </summary>
    public void GeneratePathPoint()
    {
        if (isPathPointsGenerated) return;
        isPathPointsGenerated = true;
        detailPathDistance.Clear();
        var (points, tangents) = (AreaCollection.cacheBorderPosition, AreaCollection.cacheBorderSplines);
        points.Clear();
        tangents.Clear();
        if (!CollectPoints(points, tangents)) return;
        detailPathPoints = MathUtils.HermiteSplineProjected(points, tangents, SamplesPerSpan);
        var length = 0f;
        for (var i = 0; i < (detailPathPoints?.Count ?? 0); i++)
        {
            if (i > 0) length += Vector2.Distance(detailPathPoints![i], detailPathPoints[i - 1]);
            detailPathDistance.Add(length);
        }
    }

    /// <summary>Builds the mesh of the road when it is first needed.</summary>
    public void GenerateMesh()
    {
        GeneratePathPoint();
        if (mesh == null && isPathPointsValid) MiscUtil.GenerateStripeMesh2D(ref mesh, detailPathPoints!, 1f, 0f, MiscUtil.PlaneType.XZ, closed: false);
    }

    public float GetTotalDistance()
    {
        GeneratePathPoint();
        return detailPathDistance.Count > 0 ? detailPathDistance[^1] : 0f;
    }

    /// <summary>
    /// Returns the position at a fraction of the road, from 0 to 1, and the direction of travel there. Returns false if there is no such
    /// position.
    /// </summary>
    public bool GetPoint(float percent, bool pathDirForward, out Vector3 rpos, out Vector3 rdir)
    {
        rpos = rdir = default;
        var length = GetTotalDistance();
        if (!isPathPointsValid) return false;
        var line = detailPathPoints!;
        Vector2 at = line[0], ahead = default;
        if (line.Count > 1)
        {
            if (!pathDirForward) percent = 1f - percent;
            if (percent <= 0f) ahead = line[1] - at;
            else if (percent >= 1f) (at, ahead) = (line[^1], line[^1] - line[^2]);
            // A road without length has no positions between its ends.
            else if (length <= 0f || float.IsNaN(percent)) return false;
            else
            {
                var target = percent * length;
                var i = Math.Min((int)(percent * line.Count), line.Count - 2);
                while (i < line.Count - 2 && detailPathDistance[i + 1] < target) i++;
                while (i > 0 && target < detailPathDistance[i]) i--;
                var way = line[i + 1] - line[i];
                at = line[i] + way * ((target - detailPathDistance[i]) / (detailPathDistance[i + 1] - detailPathDistance[i]));
                ahead = way.Normalised();
            }
        }
        if (!pathDirForward) ahead = -ahead;
        (rpos, rdir) = (new(at.X, 0f, at.Y), new(ahead.X, 0f, ahead.Y));
        return true;
    }

    /// <summary>
    /// Collects the points for the smoothed line and the direction at each. A corner is replaced by a point shortly before it and one
    /// shortly after it. Returns false if there is nothing to draw.
    /// </summary>
    bool CollectPoints(List<Vector2> points, List<Vector2> tangents)
    {
        if (collection is not { manager: { } manager } || collection.GetAreaFromIdx(startAreaId) is not { } from || collection.GetAreaFromIdx(endAreaId) is not { } to) return false;
        Vector2 start = Place(from.center), end = Place(to.center), current = Place(collection.GetLocalCoord(startNodeIdx)), before = start;
        if (mainIdx == 0) points.Add(start);
        for (var i = 0; i < nodesSections.Count; i++)
            for (var j = 0; j < nodesSections[i].Count; j++)
            {
                var run = nodesSections[i][j];
                var ahead = GetPathDir(GetNodeDir(run));
                if (i == mainIdx || i == mainIdx + 1 && j == 0)
                {
                    var arriving = (current - before).Normalised();
                    if (i == 0 && j == 0) tangents.Add(arriving);
                    var corner = current - arriving * manager.InnerRadius;
                    if (Vector2.Distance(corner, points.Count > 0 ? points[^1] : start) > SamePoint) Add(corner, arriving);
                    Add(current + ahead * manager.InnerRadius, ahead);
                }
                before = current;
                current += ahead * GetNodeLength(run) * ((int)GetNodeDir(run) % 2 != 0 ? 3f * manager.OuterRadius : 2f * manager.InnerRadius);
            }
        if (nodesSections.Count == mainIdx + 1)
        {
            if (points.Count == 0) return false;
            Vector2 arriving = (current - points[^1]).Normalised(), leaving = (end - current).Normalised(), corner = current - arriving * manager.InnerRadius;
            if (Vector2.Distance(corner, points[^1]) > SameEnd) Add(corner, arriving);
            Add(current + leaving * manager.InnerRadius, leaving);
            Add(end, leaving);
        }
        return true;

        Vector2 Place(Int2 node) => manager.GetNodePosition(node.X + collection!.pivot.X, node.Y + collection.pivot.Y);

        void Add(Vector2 point, Vector2 tangent)
        {
            points.Add(point);
            tangents.Add(tangent);
        }
    }
}
