namespace Trelm.Sample.Build;

/// <summary>Sounds written by hand: {"length": 0.4, "layers": [{"wave": "Square", "pitch": [[0, 880], [0.4, 220]], "volume": [[0, 0.5], [0.4, 0]]}]}.</summary>
sealed class SoundText
{
    const int Rate = 22050;

    public enum Wave { Sine, Square, Saw, Noise }

    /// <summary>A stroke of a layer: when it begins, how many semitones higher it is and how loud.</summary>
    public readonly record struct Note(float Time, float Steps = 0f, float Volume = 1f);

    public sealed class Layer
    {
        public Wave Wave = Wave.Sine;

        /// <summary>Hertz over the seconds since the stroke began; for noise, how fast it changes.</summary>
        public Curve Pitch = Curve.Constant(440f);
        public Curve Volume = Curve.Constant(0.5f);

        /// <summary>Only what lies below and above these, in hertz over the seconds, is left.</summary>
        public Curve? Below, Above;

        public List<Note> Notes = [new(0f)];

        /// <summary>Seconds after which the notes begin again; 0 plays them once.</summary>
        public float Every;
    }

    public float Length = 1f;

    /// <summary>What rings on past the end is heard at the beginning, so that the sound repeats without a seam.</summary>
    public bool Loop;

    /// <summary>How loud the walls of a small wooden room answer.</summary>
    public float Room;

    public List<Layer> Layers = [];

    public static byte[] ToWave(byte[] text)
    {
        var file = new AssetFile(new AssetEntry("", ""), text);
        return Pack(file.Read<SoundText>(file.Json)!.Mix());
    }

    short[] Mix()
    {
        var mixed = new float[(int)MathF.Round(Length * Rate)];
        // the same sound each time it is built
        var random = new Random(1);
        foreach (var layer in Layers)
        {
            // 24 times 0.0833 is two seconds, and no 25th begins there
            var rounds = layer.Every > 0f ? (int)MathF.Ceiling(Length / layer.Every - 0.01f) : 1;
            for (var round = 0; round < rounds; round++)
                foreach (var note in layer.Notes) Play(layer, note with { Time = round * layer.Every + note.Time }, mixed, random);
        }
        if (Room > 0f) Answer(mixed, random);
        return Array.ConvertAll(mixed, sample => (short)(Round(sample) * short.MaxValue));
    }

    /// <summary>Peaks bend instead of breaking off, as a skin or a board does.</summary>
    static float Round(float sample)
    {
        const float Free = 0.7f;
        var above = MathF.Abs(sample) - Free;
        return above <= 0f ? sample : MathF.CopySign(Free + (1f - Free) * MathF.Tanh(above / (1f - Free)), sample);
    }

    void Play(Layer layer, Note note, float[] mixed, Random random)
    {
        var (start, higher) = ((int)(note.Time * Rate), MathF.Pow(2f, note.Steps / 12f));
        // a volume that doesn't end in silence is held to the end of the sound
        var isHeld = layer.Volume.Evaluate(float.MaxValue) != 0f;
        var count = isHeld ? mixed.Length - start : (int)(layer.Volume.Duration * Rate);
        var (phase, noise) = (0f, 0f);
        Filter below = default, above = default;
        for (var i = 0; i < count; i++)
        {
            var time = i / (float)Rate;
            var before = phase;
            phase = (phase + layer.Pitch.Evaluate(time) * higher / Rate) % 1f;
            if (phase < before) noise = random.NextSingle() * 2f - 1f;
            var sample = layer.Wave switch
            {
                Wave.Sine => MathF.Sin(phase * MathF.Tau),
                Wave.Square => phase < 0.5f ? 1f : -1f,
                Wave.Saw => phase * 2f - 1f,
                _ => noise,
            };
            if (layer.Below is not null) sample = below.Split(sample, layer.Below.Evaluate(time)).Low;
            if (layer.Above is not null) sample = above.Split(sample, layer.Above.Evaluate(time)).High;
            Add(mixed, start + i, sample * layer.Volume.Evaluate(time) * note.Volume);
        }
    }

    /// <summary>Ever weaker echoes, without the heights that wood swallows.</summary>
    void Answer(float[] mixed, Random random)
    {
        const int Echoes = 90;
        const float First = 0.006f, Last = 0.3f;

        var dull = new float[mixed.Length];
        Filter wood = default;
        for (var i = 0; i < dull.Length; i++) dull[i] = wood.Split(mixed[i], 2600f).Low;
        for (var echo = 0; echo < Echoes; echo++)
        {
            var delay = First + (Last - First) * random.NextSingle();
            var volume = Room * MathF.Exp(-delay * 14f) * (random.Next(2) * 2 - 1) / MathF.Sqrt(Echoes) * 3f;
            var start = (int)(delay * Rate);
            for (var i = 0; i < dull.Length; i++) Add(mixed, start + i, dull[i] * volume);
        }
    }

    void Add(float[] mixed, int at, float sample)
    {
        if (at < mixed.Length) mixed[at] += sample;
        else if (Loop) mixed[at % mixed.Length] += sample;
    }

    /// <summary>Parts a sound at a frequency that may move.</summary>
    struct Filter
    {
        float first, second;

        public (float Low, float High) Split(float sample, float hertz)
        {
            var bend = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10f, Rate * 0.49f) / Rate);
            var high = (sample - (MathF.Sqrt(2f) + bend) * first - second) / (1f + bend * (MathF.Sqrt(2f) + bend));
            var band = bend * high + first;
            var low = bend * band + second;
            (first, second) = (bend * high + band, bend * band + low);
            return (low, high);
        }
    }

    static byte[] Pack(short[] samples)
    {
        using var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        writer.Write("RIFF"u8);
        writer.Write(36 + samples.Length * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);             // plain samples
        writer.Write((short)1);             // one channel
        writer.Write(Rate);
        writer.Write(Rate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(samples.Length * 2);
        foreach (var sample in samples) writer.Write(sample);
        return output.ToArray();
    }
}
