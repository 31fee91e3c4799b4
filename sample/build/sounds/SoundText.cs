namespace Trelm.Sample.Build;

/// <summary>Sounds written by hand: {"length": 0.4, "layers": [{"wave": "Square", "pitch": [[0, 880], [0.4, 220]], "volume": [[0, 0.5], [0.4, 0]]}]}.</summary>
sealed class SoundText
{
    const int Rate = 22050;

    public enum Wave { Sine, Square, Saw, Noise }

    public sealed class Layer
    {
        public Wave Wave = Wave.Sine;

        /// <summary>Hertz over the seconds of the sound; for noise, how fast it changes.</summary>
        public Curve Pitch = Curve.Constant(440f);
        public Curve Volume = Curve.Constant(0.5f);
    }

    public float Length = 1f;
    public List<Layer> Layers = [];

    public static byte[] ToWave(byte[] text)
    {
        var file = new AssetFile(new AssetEntry("", ""), text);
        return Pack(file.Read<SoundText>(file.Json)!.Mix());
    }

    short[] Mix()
    {
        var mixed = new float[(int)(Length * Rate)];
        foreach (var layer in Layers)
        {
            // the same sound each time it is built
            var random = new Random(1);
            var (phase, noise) = (0f, 0f);
            for (var i = 0; i < mixed.Length; i++)
            {
                var time = i / (float)Rate;
                var before = phase;
                phase = (phase + layer.Pitch.Evaluate(time) / Rate) % 1f;
                if (phase < before) noise = random.NextSingle() * 2f - 1f;
                mixed[i] += layer.Volume.Evaluate(time) * layer.Wave switch
                {
                    Wave.Sine => MathF.Sin(phase * MathF.Tau),
                    Wave.Square => phase < 0.5f ? 1f : -1f,
                    Wave.Saw => phase * 2f - 1f,
                    _ => noise,
                };
            }
        }
        return Array.ConvertAll(mixed, sample => (short)(Math.Clamp(sample, -1f, 1f) * short.MaxValue));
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
