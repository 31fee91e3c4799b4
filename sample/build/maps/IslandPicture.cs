using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Trelm.Sample.Build;

/// <summary>
/// Paints the picture from which shaders draw the ground of a map. It contains the slope (red and green), the kind of ground (blue) and the
/// distance from the shore (alpha). The first row of the picture has the greatest z.
/// </summary>
sealed class IslandPicture
{
    /// <summary>
    /// The kinds of ground. They are points on a scale from the summits (0) to the woods (1), along which the shaders change the colour. A
    /// number between two points is the ground that lies between them on the scale: halfway from rock to wood, there are meadows.
    /// </summary>
    const float Summit = 0.03f, Rock = 0.2f, Dry = 0.38f, Meadow = 0.53f, Wood = 0.92f;

    /// <summary>The kinds of ground on snowy maps, as points on a scale from bare rock over fresh snow to trodden snow.</summary>
    const float Bare = 0.12f, Fresh = 0.5f, Trodden = 0.95f;

    /// <summary>The picture stores slopes from -2 to 2, so they are divided by 4. The shaders multiply by this number.</summary>
    const float SlopeRange = 4f;

    /// <summary>
    /// Distance from the shore, in world units, at which the alpha of the picture is halfway between its value at the shore and its limit.
    /// The shaders use the same number.
    /// </summary>
    const float HalfShoreValue = 12f;

    readonly Island island;

    /// <summary>Size of the picture in texels.</summary>
    readonly int width, height;

    /// <summary>For each texel, the rough distance to the nearest river or the sea, in world units. It is negative in the water.</summary>
    readonly float[] toWater;

    /// <summary>For each texel, the height of the ground, from which the slope is computed.</summary>
    readonly float[] relief;

    /// <summary>For each texel, the height of the mountains alone. The highest summits reach about 13.</summary>
    readonly float[] mountains;

    /// <summary>For each texel, the kind of ground, as one of the numbers above or a number between them.</summary>
    readonly float[] kind;

    /// <summary>For each texel, the exact distance from the shore, in world units. It is negative in the water.</summary>
    readonly float[] shore;

    /// <summary>Makes an empty picture with the size of the map.</summary>
    IslandPicture(Island island)
    {
        this.island = island;
        Texel = island.plan.texel;
        width = (int)MathF.Ceiling(island.Grid.MapSize.X / Texel);
        height = (int)MathF.Ceiling(island.Grid.MapSize.Y / Texel);
        toWater = new float[width * height];
        relief = new float[width * height];
        mountains = new float[width * height];
        kind = new float[width * height];
        shore = new float[width * height];
    }

    /// <summary>Size of a texel in world units, as the plan gives it.</summary>
    float Texel { get; }

    /// <summary>
    /// Exact size of a texel in world units. It differs a little from <see cref="Texel"/>, because the picture has a whole number of
    /// texels.
    /// </summary>
    Vector2 Step => island.Grid.MapSize / new Vector2(width, height);

    /// <summary>Returns the picture of a map as a PNG file.</summary>
    public static byte[] Paint(Island island)
    {
        var picture = new IslandPicture(island);
        Parallel.Invoke(picture.MeasureRivers, picture.AddMountains);
        Parallel.For(0, picture.height, picture.PaintRow);
        picture.MeasureShore();
        return picture.Encode();
    }

    /// <summary>Returns the position of a texel's centre in the world.</summary>
    Vector2 PlaceOf(int x, int y) => island.Grid.MapOrigin + new Vector2(x + 0.5f, y + 0.5f) * Step;

    /// <summary>
    /// Calls a function for each texel in a rectangle and within a distance around it. If both corners are the same place, these are the
    /// texels around this place. The function gets the index and the place of the texel.
    /// </summary>
    void ForTexelsAround(Vector2 low, Vector2 high, float distance, Action<int, Vector2> paint)
    {
        var first = (low - new Vector2(distance) - island.Grid.MapOrigin) / Step;
        var last = (high + new Vector2(distance) - island.Grid.MapOrigin) / Step;
        for (var y = Math.Max(0, (int)first.Y); y <= Math.Min(height - 1, (int)last.Y); y++)
            for (var x = Math.Max(0, (int)first.X); x <= Math.Min(width - 1, (int)last.X); x++) paint(x + y * width, PlaceOf(x, y));
    }

    /// <summary>Sets the distance to the water for all texels near rivers.</summary>
    void MeasureRivers()
    {
        // Greater distances from a river make no difference to the ground, so they are not measured.
        const float reach = 30f;
        Array.Fill(toWater, reach);
        foreach (var river in island.Rivers)
            for (var i = 0; i + 1 < river.Length; i++)
            {
                var from = river[i];
                var to = river[i + 1];
                var part = i;
                ForTexelsAround(Vector2.Min(from, to), Vector2.Max(from, to), reach, (at, place) =>
                {
                    var distance = Line.Distance(from, to, place, out var along);
                    // The width depends on the position along the whole river, from 0 to 1.
                    var halfWidth = island.HalfWidth((part + along) / (river.Length - 1));
                    toWater[at] = MathF.Min(toWater[at], distance - halfWidth);
                });
            }
    }

    /// <summary>Sets the height of the mountains for all texels.</summary>
    void AddMountains()
    {
        foreach (var peak in island.Peaks)
        {
            var size = Island.PeakSizes[peak.Size];
            var turnBack = Rotation.Euler(0f, peak.Turn * -60f, 0f);
            ForTexelsAround(low: peak.Place, high: peak.Place, distance: Mountain.Reach * size, (at, place) =>
            {
                // Convert the place to the coordinates of the mountain's model, in which the mountain is neither turned nor scaled.
                var local = Vector3.Transform(new(place.X - peak.Place.X, 0f, place.Y - peak.Place.Y), turnBack) / size;
                mountains[at] = MathF.Max(mountains[at], Mountain.Height(peak.Look, new(local.X, local.Z)) * size);
            });
        }
    }

    /// <summary>Computes height and kind of the ground for a row of texels.</summary>
    void PaintRow(int y)
    {
        for (var x = 0; x < width; x++)
        {
            var at = x + y * width;
            var place = PlaceOf(x, y);
            // Convert the rough distance from the coast to world units. On the usual island, a distance of 1 stands for 1250 world units in
            // the direction of x, but for 690 in the direction of z. The factor 900 is between them.
            toWater[at] = MathF.Min(toWater[at], island.Coast(place) * 900f);
            // Leave the ground flat if it is more than 3 units out in the water.
            if (toWater[at] < -3f) continue;
            // The ground consists of wide hills, small bumps and the mountains.
            var hills = Noise.At(place, scale: 0.018f, seed: 60, octaves: 3) * 24f;
            var bumps = Noise.At(place, scale: 0.07f, seed: 66, octaves: 2) * 2.6f;
            relief[at] = hills + bumps + mountains[at] * 1.3f;
            var (wood, high, built) = MeasureCover(place);
            if (island.plan.isSnowy)
            {
                kind[at] = Snow(place, high);
                continue;
            }
            // The kind of ground is a number on a scale, and the shaders give each number its own colour. Begin with meadows, and vary
            // their number a little. Then move the number towards woods, mountains and villages, as far as these cover the ground.
            var wideVariation = 0.62f * (Noise.At(place, scale: 0.012f, seed: 80, octaves: 3) - 0.5f);
            var smallVariation = 0.1f * (Noise.At(place, scale: 0.09f, seed: 85) - 0.5f);
            var ground = Meadow + wideVariation + smallVariation;
            // Make the edge of the wood irregular with noise. Otherwise the rows of nodes would be visible. The noise has the greatest
            // effect where half of the ground is covered by wood, and none where all or nothing is.
            ground += (Wood - ground) * Maths.Clamp01(wood + (Noise.At(place, scale: 0.11f, seed: 87) - 0.5f) * 4f * wood * (1f - wood));
            // Mountains consist of rock up to the height 4.5, which changes to the colour of the summits up to 9.5. This ground begins
            // where mountains cover a quarter of the land, and hides everything else where they cover more than half.
            ground += (Maths.Lerp(Rock, Summit, (mountains[at] - 4.5f) / 5f) - ground) * Maths.Clamp01((high - 0.25f) / 0.3f);
            // Villages have dry ground, through which 30% of the ground below them still shows.
            kind[at] = ground + (Dry - ground) * built * 0.7f;
        }
    }

    /// <summary>
    /// Returns the number for the kind of ground on a snowy map: snow with bare rocks on the mountains, and trodden snow on the paths.
    /// </summary>
    /// <param name="place">The place.</param>
    /// <param name="high">The share of the ground that is covered by mountains.</param>
    float Snow(Vector2 place, float high)
    {
        var kind = Fresh + 0.5f * (Noise.At(place, scale: 0.035f, seed: 80, octaves: 3) - 0.5f);
        // Some snow remains on the rocks, even where mountains cover all of the ground.
        const float bareShare = 0.75f;
        kind += (Bare - kind) * high * bareShare;
        var paths = island.plan.paths;
        var toPath = paths.Length == 0 ? float.PositiveInfinity : paths.Min(path => Line.Distance(path, place, out _));
        // A path is fully trodden up to 0.9 units from its line, and ends softly at 1.9 units.
        return kind + (Trodden - kind) * Maths.Clamp01(1.9f - toPath);
    }

    /// <summary>Returns which shares of the ground around a place are covered by woods, mountains and buildings.</summary>
    (float Wood, float High, float Built) MeasureCover(Vector2 place)
    {
        // The closer a node is to the place, the greater is its weight. At this distance, the weight is 0, so only the nodes in the rows
        // and columns beside the place count.
        const float reach = 5.5f;
        var grid = island.Grid;
        var (column, row) = grid.GetNodeCoord(place.X, place.Y);
        float wood = 0f, high = 0f, built = 0f, total = 0f;
        for (var y = row - 1; y <= row + 1; y++)
            for (var x = column - 1; x <= column + 1; x++)
            {
                if (grid.GetNodeIndex(x, y) is not (>= 0 and var node)) continue;
                var weight = MathF.Max(0f, 1f - (grid.GetNodePosition(x, y) - place).Length() / reach);
                total += weight;
                if (island.Wood[node]) wood += weight;
                if (island.High[node]) high += weight;
                if (island.Built[node]) built += weight;
            }
        return total > 0f ? (wood / total, high / total, built / total) : default;
    }

    /// <summary>
    /// Computes the exact distance of each texel from the shore. The shoreline consists of short, straight pieces. First, the texels beside
    /// it find the nearest piece. Then each texel learns from its neighbours which pieces may be the nearest.
    /// </summary>
    void MeasureShore()
    {
        var pieces = new List<(Vector2 From, Vector2 To)>();
        var nearest = new int[width * height];
        Array.Fill(nearest, -1);
        Array.Fill(shore, 1e6f);
        // The shoreline runs where the distance to the water changes its sign between neighbouring texels. Find its piece in each square of
        // four texels, and tell these texels about it.
        Span<Vector2> ends = stackalloc Vector2[4];
        for (var y = 0; y + 1 < height; y++)
            for (var x = 0; x + 1 < width; x++)
            {
                var count = 0;
                Cross(ends, ref count, (x, y), (x + 1, y));
                Cross(ends, ref count, (x, y), (x, y + 1));
                Cross(ends, ref count, (x + 1, y), (x + 1, y + 1));
                Cross(ends, ref count, (x, y + 1), (x + 1, y + 1));
                for (var i = 0; i < count; i += 2)
                {
                    pieces.Add((ends[i], ends[i + 1]));
                    for (var corner = 0; corner < 4; corner++) Offer(x + corner % 2, y + corner / 2, pieces.Count - 1);
                }
            }
        // Each texel now takes the nearest piece of the shoreline from those that its neighbours know. Do this from the bottom of the
        // picture to its top, and then back. In each row, do it to the right and to the left.
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++) Take(x, y, (-1, 0), (-1, -1), (0, -1), (1, -1));
            for (var x = width - 1; x >= 0; x--) Take(x, y, (1, 0));
        }
        for (var y = height - 1; y >= 0; y--)
        {
            for (var x = width - 1; x >= 0; x--) Take(x, y, (1, 0), (1, 1), (0, 1), (-1, 1));
            for (var x = 0; x < width; x++) Take(x, y, (-1, 0));
        }
        // Convert the distances from texels to world units, and make them negative in the water.
        Parallel.For(0, shore.Length, at => shore[at] *= toWater[at] > 0f ? Texel : -Texel);
        // The global map, which is the only one with cities, draws lines at equal distances from the shore. They would show every small
        // bump, so smooth the distances.
        for (var pass = island.plan.cities.Length > 0 ? 4 : 0; pass > 0; pass--) SmoothShore();

        // Adds the point at which the shoreline crosses the edge between two neighbouring texels, if it does.
        void Cross(Span<Vector2> ends, ref int count, (int X, int Y) from, (int X, int Y) to)
        {
            var here = toWater[from.X + from.Y * width];
            var there = toWater[to.X + to.Y * width];
            // The distance to the water changes evenly along the edge, so the place where it is 0 follows from the values at both ends.
            var isCrossed = here > 0f != there > 0f;
            if (isCrossed) ends[count++] = Vector2.Lerp(new(from.X, from.Y), new(to.X, to.Y), here / (here - there));
        }

        // Stores a piece of the shoreline as the nearest one to a texel, if no piece that was offered before is nearer.
        void Offer(int x, int y, int piece)
        {
            var at = x + y * width;
            // A neighbour that knows no piece yet offers -1.
            if (piece < 0 || piece == nearest[at]) return;
            var distance = Line.Distance(pieces[piece].From, pieces[piece].To, new(x, y), out _);
            // Keep this piece of the shoreline only if it is nearer to the texel than the nearest one so far.
            if (distance < shore[at])
            {
                shore[at] = distance;
                nearest[at] = piece;
            }
        }

        // Checks whether the piece of the shoreline that is nearest to a neighbour is also the nearest one to this texel. Does this for
        // each of the given steps, which lead to neighbours.
        void Take(int x, int y, params ReadOnlySpan<(int X, int Y)> steps)
        {
            foreach (var (dx, dy) in steps)
                if ((uint)(x + dx) < (uint)width && (uint)(y + dy) < (uint)height) Offer(x, y, nearest[x + dx + (y + dy) * width]);
        }
    }

    /// <summary>Replaces each distance from the shore by a weighted average of the texel and its eight neighbours.</summary>
    void SmoothShore()
    {
        var old = (float[])shore.Clone();
        Parallel.For(1, height - 1, y =>
        {
            // The texel itself has the weight 1/4, its neighbours above, below and beside it 1/8 each, and those at its corners 1/16 each.
            for (var at = y * width + 1; at < (y + 1) * width - 1; at++)
                shore[at] = old[at] * 0.25f + (old[at - 1] + old[at + 1] + old[at - width] + old[at + width]) * 0.125f
                    + (old[at - 1 - width] + old[at + 1 - width] + old[at - 1 + width] + old[at + 1 + width]) * 0.0625f;
        });
    }

    /// <summary>
    /// Returns the picture as a PNG file. Each texel contains the slope towards x (red) and z (green), the kind of ground (blue) and the
    /// distance from the shore (alpha).
    /// </summary>
    byte[] Encode()
    {
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y =>
        {
            for (var x = 0; x < width; x++)
            {
                var at = x + y * width;
                // The first row of the picture has the greatest z.
                var pixel = (x + (height - 1 - y) * width) * 4;
                // The slope is the difference in height between the neighbours on both sides, which are two texels apart. Divide it by
                // SlopeRange, so that slopes in both directions fit into a byte around the middle value 128. On the last 6 units before the
                // shore, the land becomes flat.
                var steep = Maths.Clamp01(shore[at] / 6f) / (2f * Texel * SlopeRange);
                pixels[pixel] = Pack((HeightAt(x + 1, y) - HeightAt(x - 1, y)) * steep + 128f / 255f);
                pixels[pixel + 1] = Pack((HeightAt(x, y + 1) - HeightAt(x, y - 1)) * steep + 128f / 255f);
                pixels[pixel + 2] = Pack(kind[at]);
                // The distance can have any size. This formula brings it into the range from 0 (in the water) to 1, with 0.5 at the shore,
                // and keeps small distances more precise than large ones. The shaders use the inverse formula.
                pixels[pixel + 3] = Pack(shore[at] / (MathF.Abs(shore[at]) + HalfShoreValue) * 0.5f + 0.5f);
            }
        });
        Marshal.Copy(pixels, 0, picture.GetPixels(), pixels.Length);
        return picture.Encode(SKEncodedImageFormat.Png, quality: 100).ToArray();

        // Returns the height of a texel, or of the nearest one for a texel outside of the picture.
        float HeightAt(int x, int y) => relief[Math.Clamp(x, 0, width - 1) + Math.Clamp(y, 0, height - 1) * width];

        // Converts a value from 0 to 1 to a byte.
        static byte Pack(float value) => (byte)(Maths.Clamp01(value) * 255f + 0.5f);
    }
}
