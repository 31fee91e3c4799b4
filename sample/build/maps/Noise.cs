using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>Smooth random values from 0 to 1 over a plane. The same place always has the same value.</summary>
static class Noise
{
    /// <param name="octaves">Number of layers. Each has half the strength and half the width of the one before.</param>
    public static float At(Vector2 place, float scale, int seed, int octaves = 1)
    {
        var (x, y) = (place.X * scale, place.Y * scale);
        float sum = 0f, weight = 0.5f, total = 0f;
        for (var i = 0; i < octaves; i++, weight *= 0.5f, x *= 2f, y *= 2f)
        {
            int column = (int)MathF.Floor(x), row = (int)MathF.Floor(y);
            float along = x - column, up = y - row;
            (along, up) = (along * along * (3f - 2f * along), up * up * (3f - 2f * up));
            float low = Corner(column, row, seed + i), high = Corner(column, row + 1, seed + i);
            low += (Corner(column + 1, row, seed + i) - low) * along;
            high += (Corner(column + 1, row + 1, seed + i) - high) * along;
            sum += (low + (high - low) * up) * weight;
            total += weight;
        }
        return sum / total;
    }

    static float Corner(int x, int y, int seed)
    {
        var mixed = (uint)(x * 374761393 + y * 668265263 + seed * 1442695041);
        mixed = (mixed ^ mixed >> 13) * 1274126177;
        return ((mixed ^ mixed >> 16) & 0xFFFFFF) / (float)0xFFFFFF;
    }
}
