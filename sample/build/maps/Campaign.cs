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
    /// Makes the region around one of the given centres. The region contains all points that are closer to this centre than to any other,
    /// and not too far away from it. The model is a square grid that is larger than the region. The red part of its colours is 1 at the
    /// border, falls to 0 inside, and is greater outside, where the shader draws nothing.
    /// </summary>
    /// <param name="centres">The centres of all regions.</param>
    /// <param name="index">Index of the region to make.</param>
    public static Faces Region(Vector2[] centres, int index)
    {
        // Greatest distance of the border from the centre.
        const float reach = 74f;
        // Distance between two points of the grid.
        const float step = 4f;
        // Number of points between the centre and a side of the grid, which is 76 units away. If noise bends a border farther outwards, the
        // grid cuts it off there.
        const int half = 19;
        // Number of points along a side.
        const int side = half * 2 + 1;
        var shape = new Shape();
        for (var y = -half; y <= half; y++)
            for (var x = -half; x <= half; x++)
            {
                var place = centres[index] + new Vector2(x, y) * step;
                // Move each point by up to 11 units before measuring distances, so that the borders look drawn by hand. The noise is
                // between 0 and 1, so subtract half of its greatest effect.
                var noise = new Vector2(Noise.At(place, scale: 0.03f, seed: 61), Noise.At(place, scale: 0.03f, seed: 62));
                var bent = place + noise * 22f - new Vector2(11f);
                var toOwn = (bent - centres[index]).Length();
                var toOther = centres.Where((_, i) => i != index).Min(centre => (bent - centre).Length());
                // The border lies halfway to the nearest other centre, but not beyond the reach. A step towards the other centre changes
                // both distances, so half their difference is the distance to the border.
                var toBorder = MathF.Min((toOther - toOwn) / 2f, reach - toOwn);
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

    /// <summary>Makes a dashed line between the centres of two regions, with free space at both ends.</summary>
    public static Faces Way(Vector2[] ends)
    {
        const float dash = 5f, gap = 3.4f, halfWidth = 0.8f;
        // The dashes are drawn with the shader of the regions, which uses red as the nearness to the border. From 0.93 to 1, it draws the
        // line along the border, so the dashes look like this line.
        var color = new Color(0.965f, 0f, 0f);
        var model = new Faces();
        var length = (ends[1] - ends[0]).Length();
        var ahead = (ends[1] - ends[0]).Normalised();
        var side = new Vector2(ahead.Y, -ahead.X) * halfWidth;
        // Leave about a quarter of the way free at both ends. There are only whole dashes, so the last one can stop before the end.
        float start = length * 0.28f, end = length * 0.74f;
        for (var at = start; at + dash < end; at += dash + gap)
        {
            Vector2 from = ends[0] + ahead * at, to = from + ahead * dash;
            model.Face(color, Flat(from - side), Flat(to - side), Flat(to + side), Flat(from + side));
        }
        return model;

        static Vector3 Flat(Vector2 point) => new(point.X, 0f, point.Y);
    }
}
