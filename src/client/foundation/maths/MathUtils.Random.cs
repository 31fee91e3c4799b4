namespace Trelm.Foundation;

public static partial class MathUtils
{
    /// <summary>A small seeded generator (xorshift128) whose exact sequence decides what a map contains; for the main thread.</summary>
    public sealed class Random
    {
        /// <summary>One unit in the last place above 2^-23, so that the largest draw gives exactly 1.</summary>
        public const float floatScale = 1.192093e-7f;

        const uint Multiplier = 0x6C078965;
        const uint MantissaMask = 0x7FFFFF;

        /// <summary>The shared generator: seed it again directly before a sequence that must repeat.</summary>
        public static readonly Random globalRandom = new(0x7F32A9D3);

        uint seed, x, y, z, w;

        public Random(uint seed) => Init(seed);

        public void Init(uint seed)
        {
            this.seed = x = seed;
            y = x * Multiplier + 1;
            z = y * Multiplier + 1;
            w = z * Multiplier + 1;
        }

        /// <summary>Starts the sequence again.</summary>
        public void Reset() => Init(seed);

        public uint GetUint()
        {
            var t = x ^ x << 11;
            (x, y, z) = (y, z, w);
            return w = w ^ w >> 19 ^ t ^ t >> 8;
        }

        /// <summary>0 to 1, both included.</summary>
        public float GetFloat() => ToFloat(GetUint());

        public float GetRange(float min, float max) => (max - min) * GetFloat() + min;

        /// <summary>The upper end comes once in 2^23 draws: clamp what is to be an index.</summary>
        public int GetRange(int min, int max) => (int)MathF.Floor(min + (max - min) * GetFloat());

        public static void InitSeed(uint seed) => globalRandom.Init(seed);
        public static uint Uint() => globalRandom.GetUint();
        public static float Float() => globalRandom.GetFloat();
        public static float Range(float min, float max) => globalRandom.GetRange(min, max);
        public static int Range(int min, int max) => globalRandom.GetRange(min, max);

        /// <summary>A stable draw from a number: the last state word that it would seed.</summary>
        public static int GetRandomInt(int value) => (int)(((uint)value ^ Multiplier) * 0x6AB51B9D + 0x714ACB3F);

        public static float GetRandomFloat(int value) => ToFloat((uint)GetRandomInt(value));

        static float ToFloat(uint bits) => (bits & MantissaMask) * floatScale;
    }
}
