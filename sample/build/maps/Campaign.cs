using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>Models for the map of a campaign: its regions, and the dashed lines that connect them.</summary>
static class Campaign
{
    /// <summary>
    /// Width of the coloured band along the border of a region. The colour fades from the border to the inner edge of the band.
    /// </summary>
    const float Band = 26f;

    /// <summary>
    /// Makes the region around one of the given centres. It contains all points that are closer to this centre than to any other. The red
    /// part of the colour is 1 at the border and falls to 0 inside.
    /// </summary>
    /// <param name="centres">The centres of all regions.</param>
    /// <param name="index">Index of the region to make.</param>
    public static Faces Region(Vector2[] centres, int index)
    {
        const float step = 4f, reach = 74f;
        const int half = 19, side = half * 2 + 1;
        var shape = new Shape();
        for (var y = -half; y <= half; y++)
            for (var x = -half; x <= half; x++)
            {
                var place = centres[index] + new Vector2(x, y) * step;
                // Move each point a little by noise before measuring distances, so that the borders look drawn by hand.
                var bent = place + new Vector2(Noise.At(place, 0.03f, 61), Noise.At(place, 0.03f, 62)) * 22f - new Vector2(11f);
                // The border lies where another centre is as near as the region's own one, but no farther away from it than the reach.
                var toOwn = (bent - centres[index]).Length();
                var toOther = centres.Where((_, i) => i != index).Min(centre => (bent - centre).Length());
                var toBorder = MathF.Min(toOther - toOwn, (reach - toOwn) * 2f) / 2f;
                shape.Positions.Add(new(place.X, 0f, place.Y));
                shape.Normals.Add(Vector3.UnitY);
                shape.Colors.Add(new(1f - toBorder / Band, 0f, 0f));
                // Add the two triangles of the square that begins at this point. No square begins at the last point of a row or column.
                if (x == half || y == half) continue;
                var corner = x + half + (y + half) * side;
                shape.Triangles.AddRange([corner, corner + side, corner + 1, corner + 1, corner + side, corner + side + 1]);
            }
        var model = new Faces();
        model.Add(shape);
        return model;
    }

    /// <summary>
    /// Makes a dashed line between two points, with free space at both ends. Its colour is almost that of a region's border.
    /// </summary>
    public static Faces Way(Vector2[] ends)
    {
        const float dash = 5f, gap = 3.4f, wide = 0.8f;
        var color = new Color(0.965f, 0f, 0f);
        var model = new Faces();
        var length = (ends[1] - ends[0]).Length();
        var ahead = (ends[1] - ends[0]).Normalised();
        var side = new Vector2(ahead.Y, -ahead.X) * wide;
        for (var at = length * 0.28f; at + dash < length * 0.74f; at += dash + gap)
        {
            Vector2 from = ends[0] + ahead * at, to = from + ahead * dash;
            model.Face(color, Flat(from - side), Flat(to - side), Flat(to + side), Flat(from + side));
        }
        return model;

        static Vector3 Flat(Vector2 point) => new(point.X, 0f, point.Y);
    }
}
