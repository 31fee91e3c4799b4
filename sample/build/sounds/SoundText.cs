namespace Trelm.Sample.Build;

/// <summary>
/// Converts descriptions of sounds to WAV files. The fields of this class are those of the text, for example
/// {"length": 0.4, "layers": [{"wave": "Square", "pitch": [[0, 880], [0.4, 220]], "volume": [[0, 0.5], [0.4, 0]]}]}.
/// </summary>
sealed class SoundText
{
    const int Rate = 22050;

    public enum Wave { Sine, Square, Saw, Noise }

    /// <summary>
    /// A note of a layer: the second at which it begins, the semitones by which it is higher than the layer's pitch, and its volume.
    /// </summary>
    public readonly record struct Note(float Time, float Steps = 0f, float Volume = 1f);

    public sealed class Layer
    {
        public Wave Wave = Wave.Sine;

        /// <summary>
        /// The frequency in hertz over the seconds since the note began. For noise, this tells how often its value changes.
        /// </summary>
        public Curve Pitch = Curve.Constant(440f);
        public Curve Volume = Curve.Constant(0.5f);

        /// <summary>Removes the part of the sound above this frequency, in hertz over the seconds since the note began.</summary>
        public Curve? Below;

        /// <summary>Removes the part of the sound below this frequency, in hertz over the seconds since the note began.</summary>
        public Curve? Above;

        public List<Note> Notes = [new(0f)];

        /// <summary>Seconds after which the notes are repeated, or 0 to play them once.</summary>
        public float Every;
    }

    public float Length = 1f;

    /// <summary>
    /// True for a sound that is played in a loop. Notes that last beyond its end go on at its beginning, so that it repeats without a gap.
    /// </summary>
    public bool Loop;

    /// <summary>Volume of the echo, which is that of a small wooden room.</summary>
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
        // Use a fixed seed, so that the sound is the same in each build.
        var random = new Random(1);
        foreach (var layer in Layers)
        {
            // Allow for rounding errors: 24 rounds of 0.0833 seconds fill two seconds, and there must be no 25th round.
            var rounds = layer.Every > 0f ? (int)MathF.Ceiling(Length / layer.Every - 0.01f) : 1;
            for (var round = 0; round < rounds; round++)
                foreach (var note in layer.Notes) AddNote(layer, note with { Time = round * layer.Every + note.Time }, mixed, random);
        }
        if (Room > 0f) AddEcho(mixed, random);
        return Array.ConvertAll(mixed, sample => (short)(Limit(sample) * short.MaxValue));
    }

    /// <summary>
    /// Limits a sample to the range from -1 to 1. Loud samples are compressed smoothly, because cutting them off would sound harsh.
    /// </summary>
    static float Limit(float sample)
    {
        const float Free = 0.7f;
        var above = MathF.Abs(sample) - Free;
        return above <= 0f ? sample : MathF.CopySign(Free + (1f - Free) * MathF.Tanh(above / (1f - Free)), sample);
    }

    void AddNote(Layer layer, Note note, float[] mixed, Random random)
    {
        var start = (int)(note.Time * Rate);
        var pitchFactor = MathF.Pow(2f, note.Steps / 12f);
        // If the volume doesn't end at 0, hold the note to the end of the sound.
        var isHeld = layer.Volume.Evaluate(float.MaxValue) != 0f;
        var count = isHeld ? mixed.Length - start : (int)(layer.Volume.Duration * Rate);
        var phase = 0f;
        var noise = 0f;
        Filter below = default, above = default;
        for (var i = 0; i < count; i++)
        {
            var time = i / (float)Rate;
            var previousPhase = phase;
            phase = (phase + layer.Pitch.Evaluate(time) * pitchFactor / Rate) % 1f;
            if (phase < previousPhase) noise = random.NextSingle() * 2f - 1f;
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

    /// <summary>
    /// Adds the echo: the sound is repeated many times, more and more quietly, and without its high frequencies, which wooden walls absorb.
    /// </summary>
    void AddEcho(float[] mixed, Random random)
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

    /// <summary>A filter that splits a sound at a frequency, which may change over time.</summary>
    struct Filter
    {
        float first, second;

        public (float Low, float High) Split(float sample, float hertz)
        {
            var bend = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10f, Rate * 0.49f) / Rate);
            var high = (sample - (MathF.Sqrt(2f) + bend) * first - second) / (1f + bend * (MathF.Sqrt(2f) + bend));
            var band = bend * high + first;
            var low = bend * band + second;
            first = bend * high + band;
            second = bend * band + low;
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
        writer.Write((short)1);             // Uncompressed samples.
        writer.Write((short)1);             // One channel.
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
