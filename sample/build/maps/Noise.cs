using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>Smooth random values on a plane, for natural shapes. The same place always has the same value.</summary>
static class Noise
{
    /// <summary>Returns the value at a place, from 0 to 1.</summary>
    /// <param name="place">The place.</param>
    /// <param name="scale">Factor for the place. A smaller factor gives larger shapes.</param>
    /// <param name="seed">Another seed gives other values.</param>
    /// <param name="octaves">Number of layers that are added. Each has half the strength and half the width of the one before.</param>
    public static float At(Vector2 place, float scale, int seed, int octaves = 1)
    {
        var (x, y) = (place.X * scale, place.Y * scale);
        float sum = 0f, weight = 0.5f, totalWeight = 0f;
        for (var i = 0; i < octaves; i++, weight *= 0.5f, x *= 2f, y *= 2f)
        {
            int column = (int)MathF.Floor(x), row = (int)MathF.Floor(y);
            var along = Smooth(x - column);
            var up = Smooth(y - row);
            // The plane is divided into squares whose corners have random values. Blend the values of the four corners around the place.
            float low = Corner(column, row, seed + i), high = Corner(column, row + 1, seed + i);
            low += (Corner(column + 1, row, seed + i) - low) * along;
            high += (Corner(column + 1, row + 1, seed + i) - high) * along;
            sum += (low + (high - low) * up) * weight;
            totalWeight += weight;
        }
        return sum / totalWeight;
    }

    /// <summary>
    /// Returns a random offset for a place, to distort shapes. Its two parts are between -0.5 and 0.5, and each has a seed of its own. The
    /// other parameters are those of <see cref="At"/>.
    /// </summary>
    public static Vector2 OffsetAt(Vector2 place, float scale, int seedX, int seedZ, int octaves) =>
        new Vector2(At(place, scale, seedX, octaves), At(place, scale, seedZ, octaves)) - new Vector2(0.5f);

    /// <summary>
    /// Makes a value between 0 and 1 change slowly near 0 and near 1, so that the borders between the squares of the noise are not visible.
    /// </summary>
    static float Smooth(float value) => value * value * (3f - 2f * value);

    /// <summary>Returns the random value of a corner, from 0 to 1.</summary>
    static float Corner(int x, int y, int seed)
    {
        // Mix the bits of all three numbers, so that neighbouring corners get unrelated values. The large factors are arbitrary. Then use
        // 24 bits of the result.
        var mixed = (uint)(x * 374761393 + y * 668265263 + seed * 1442695041);
        mixed = (mixed ^ mixed >> 13) * 1274126177;
        return ((mixed ^ mixed >> 16) & 0xFFFFFF) / (float)0xFFFFFF;
    }
}
