namespace Trelm.Sample.Build;

/// <summary>
/// Makes WAV files from descriptions of sounds. The fields of this class are the members of the JSON text, for example {"length": 0.4,
/// "layers": [{"wave": "Square", "pitch": [[0, 880], [0.4, 220]], "volume": [[0, 0.5], [0.4, 0]]}]}.
/// </summary>
sealed class SoundText
{
    /// <summary>Number of samples per second.</summary>
    const int Rate = 22050;

    /// <summary>Length of the sound in seconds.</summary>
    public float Length = 1f;

    /// <summary>
    /// True for a sound that is played in a loop. Notes that last beyond the end of the sound continue at its beginning, so that it repeats
    /// without a gap.
    /// </summary>
    public bool Loop;

    /// <summary>Volume of the echo, which sounds like a small wooden room. 0 for none.</summary>
    public float Room;

    public List<Layer> Layers = [];

    /// <summary>Makes the WAV file for a description.</summary>
    public static byte[] ToWave(byte[] text)
    {
        var file = SourceFile.OpenJson(text);
        return Pack(file.Read<SoundText>(file.Json)!.Mix());
    }

    /// <summary>Adds all notes of all layers and returns the samples.</summary>
    short[] Mix()
    {
        var mixed = new float[(int)MathF.Round(Length * Rate)];
        // Use a fixed seed, so that the sound is the same in every build.
        var random = new Random(1);
        foreach (var layer in Layers)
        {
            // Subtract a little because of rounding errors: 24 rounds of 0.0833 seconds fill two seconds, and must not be followed by a
            // 25th.
            var rounds = layer.Every > 0f ? (int)MathF.Ceiling(Length / layer.Every - 0.01f) : 1;
            for (var round = 0; round < rounds; round++)
                foreach (var note in layer.Notes) AddNote(layer, note with { Time = round * layer.Every + note.Time }, mixed, random);
        }
        if (Room > 0f) AddEcho(mixed, random);
        return Array.ConvertAll(mixed, sample => (short)(Limit(sample) * short.MaxValue));
    }

    /// <summary>
    /// Limits a sample to the range from -1 to 1. Samples above 0.7 are reduced smoothly, because cutting them off would sound harsh.
    /// </summary>
    static float Limit(float sample)
    {
        const float Free = 0.7f;
        var above = MathF.Abs(sample) - Free;
        return above <= 0f ? sample : MathF.CopySign(Free + (1f - Free) * MathF.Tanh(above / (1f - Free)), sample);
    }

    /// <summary>Adds the samples of a note to the sound.</summary>
    void AddNote(Layer layer, Note note, float[] mixed, Random random)
    {
        var start = (int)(note.Time * Rate);
        // Twelve semitones double the frequency.
        var pitchFactor = MathF.Pow(2f, note.Steps / 12f);
        // If the volume doesn't end at 0, hold the note to the end of the sound.
        var isHeld = layer.Volume.Evaluate(float.MaxValue) != 0f;
        var count = isHeld ? mixed.Length - start : (int)(layer.Volume.Duration * Rate);
        var phase = 0f;
        var noise = 0f;
        Filter lowPass = default, highPass = default;
        for (var i = 0; i < count; i++)
        {
            var time = i / (float)Rate;
            // The phase is the position in the wave, from 0 to 1. Noise gets a new random value whenever the wave begins again.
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
            if (layer.Below is not null) sample = lowPass.Split(sample, layer.Below.Evaluate(time)).Low;
            if (layer.Above is not null) sample = highPass.Split(sample, layer.Above.Evaluate(time)).High;
            Add(mixed, start + i, sample * layer.Volume.Evaluate(time) * note.Volume);
        }
    }

    /// <summary>
    /// Adds the echo: many repetitions of the sound at random times. They become quieter, and lack the high frequencies, which wooden walls
    /// absorb.
    /// </summary>
    void AddEcho(float[] mixed, Random random)
    {
        const int Echoes = 90;
        // The least and the greatest delay in seconds.
        const float First = 0.006f, Last = 0.3f;
        // The wooden walls of the room absorb the frequencies above this one, in hertz.
        const float Absorbed = 2600f;
        // The repetitions become quieter, which reduces the volume of the whole echo to about a third. This factor makes up for it.
        const float Boost = 3f;

        var dull = new float[mixed.Length];
        Filter wood = default;
        for (var i = 0; i < dull.Length; i++) dull[i] = wood.Split(mixed[i], Absorbed).Low;
        for (var echo = 0; echo < Echoes; echo++)
        {
            var delay = First + (Last - First) * random.NextSingle();
            // Later repetitions are quieter. Half of them are inverted, so that they don't add up to a louder sound. Dividing by the root
            // of their number makes the volume of the whole echo independent of this number.
            var volume = Room * MathF.Exp(-delay * 14f) * (random.Next(2) * 2 - 1) / MathF.Sqrt(Echoes) * Boost;
            var start = (int)(delay * Rate);
            for (var i = 0; i < dull.Length; i++) Add(mixed, start + i, dull[i] * volume);
        }
    }

    /// <summary>Adds a sample to the sound. After the end, it is added at the beginning if the sound is a loop, or else dropped.</summary>
    void Add(float[] mixed, int index, float sample)
    {
        if (index < mixed.Length) mixed[index] += sample;
        else if (Loop) mixed[index % mixed.Length] += sample;
    }

    /// <summary>Returns the samples as a WAV file.</summary>
    static byte[] Pack(short[] samples)
    {
        using var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        writer.Write("RIFF"u8);
        writer.Write(36 + samples.Length * 2);  // Number of bytes that follow.
        writer.Write("WAVEfmt "u8);
        writer.Write(16);                       // Number of bytes in this block.
        writer.Write((short)1);                 // Uncompressed samples.
        writer.Write((short)1);                 // One channel.
        writer.Write(Rate);                     // Samples per second.
        writer.Write(Rate * 2);                 // Bytes per second.
        writer.Write((short)2);                 // Bytes per sample.
        writer.Write((short)16);                // Bits per sample.
        writer.Write("data"u8);
        writer.Write(samples.Length * 2);
        foreach (var sample in samples) writer.Write(sample);
        return output.ToArray();
    }

    /// <summary>
    /// Splits a sound into the parts below and above a frequency, which can change over time. This is a digital state variable filter. It
    /// consists of two integrators.
    /// </summary>
    struct Filter
    {
        /// <summary>The states of the two integrators after the previous sample.</summary>
        float bandState, lowState;

        /// <summary>
        /// Returns the parts of the next sample below and above a frequency. This is the usual formula of a state variable filter with two
        /// trapezoidal integrators, which also keep their state for the sample after this one.
        /// </summary>
        public (float Low, float High) Split(float sample, float hertz)
        {
            // With this damping, the filter makes no frequency louder.
            var damping = MathF.Sqrt(2f);
            // The gain of the integrators sets the frequency. It would be infinite at half the sample rate, so stay below this.
            var gain = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10f, Rate * 0.49f) / Rate);
            var high = (sample - (damping + gain) * bandState - lowState) / (1f + gain * (damping + gain));
            var band = gain * high + bandState;
            var low = gain * band + lowState;
            bandState = gain * high + band;
            lowState = gain * band + low;
            return (low, high);
        }
    }

    public enum Wave { Sine, Square, Saw, Noise }

    /// <summary>A note of a layer.</summary>
    /// <param name="Time">The second at which the note begins.</param>
    /// <param name="Steps">Number of semitones by which the note is higher than the pitch of its layer.</param>
    /// <param name="Volume">Factor for the volume of the layer.</param>
    public readonly record struct Note(float Time, float Steps = 0f, float Volume = 1f);

    /// <summary>A part of the sound: a wave with its notes. All layers are added.</summary>
    public sealed class Layer
    {
        public Wave Wave = Wave.Sine;

        /// <summary>
        /// The frequency in hertz over the seconds since the note began. For noise, this is the number of random values per second.
        /// </summary>
        public Curve Pitch = Curve.Constant(440f);

        /// <summary>The volume over the seconds since the note began.</summary>
        public Curve Volume = Curve.Constant(0.5f);

        /// <summary>
        /// If set, only frequencies below this one are kept. It is a curve in hertz over the seconds since the note began.
        /// </summary>
        public Curve? Below;

        /// <summary>
        /// If set, only frequencies above this one are kept. It is a curve in hertz over the seconds since the note began.
        /// </summary>
        public Curve? Above;

        public List<Note> Notes = [new(0f)];

        /// <summary>Number of seconds after which the notes are repeated, or 0 to play them once.</summary>
        public float Every;
    }
}
