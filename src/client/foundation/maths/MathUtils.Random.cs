namespace Trelm.Foundation;

public static partial class MathUtils
{
    /// <summary>
    /// A small random generator with a seed (xorshift128), for the main thread. The content of maps depends on its exact sequence.
    /// </summary>
    public sealed class Random
    {
        /// <summary>
        /// Factor that converts a random integer of 23 bits to a number from 0 to 1. It is slightly above 2^-23, so that the largest
        /// integer gives exactly 1.
        /// </summary>
        public const float floatScale = 1.192093e-7f;

        const uint Multiplier = 0x6C078965;
        const uint MantissaMask = 0x7FFFFF;

        /// <summary>The generator that all callers share. Set its seed directly before a sequence that has to be repeatable.</summary>
        public static readonly Random globalRandom = new(0x7F32A9D3);

        uint seed, x, y, z, w;

        public Random(uint seed) => Init(seed);

        public void Init(uint seed)
        {
            this.seed = seed;
            x = seed;
            y = x * Multiplier + 1;
            z = y * Multiplier + 1;
            w = z * Multiplier + 1;
        }

        /// <summary>Starts the sequence of the current seed again.</summary>
        public void Reset() => Init(seed);

        /// <summary>Returns the next random integer of 32 bits, by the xorshift128 algorithm.</summary>
        public uint GetUint()
        {
            var t = x ^ (x << 11);
            x = y;
            y = z;
            z = w;
            w = w ^ (w >> 19) ^ t ^ (t >> 8);
            return w;
        }

        /// <summary>Returns a number from 0 to 1. Both ends are possible.</summary>
        public float GetFloat() => ToFloat(GetUint());

        public float GetRange(float min, float max) => (max - min) * GetFloat() + min;

        /// <summary>
        /// Returns an integer from min up to, but not including, max. Once in 2^23 calls the result is max itself, so limit it before using
        /// it as an index.
        /// </summary>
        public int GetRange(int min, int max) => (int)MathF.Floor(min + (max - min) * GetFloat());

        public static void InitSeed(uint seed) => globalRandom.Init(seed);
        public static uint Uint() => globalRandom.GetUint();
        public static float Float() => globalRandom.GetFloat();
        public static float Range(float min, float max) => globalRandom.GetRange(min, max);
        public static int Range(int min, int max) => globalRandom.GetRange(min, max);

        /// <summary>
        /// Calculates an integer that looks random, but is always the same for the same value. It equals the last part (w) of the state of
        /// a new generator with the seed <c>value ^ Multiplier</c>.
        /// </summary>
        public static int GetRandomInt(int value) => (int)(((uint)value ^ Multiplier) * 0x6AB51B9D + 0x714ACB3F);

        public static float GetRandomFloat(int value) => ToFloat((uint)GetRandomInt(value));

        /// <summary>Converts the lowest 23 bits of an integer to a number from 0 to 1.</summary>
        static float ToFloat(uint bits) => (bits & MantissaMask) * floatScale;
    }
}
