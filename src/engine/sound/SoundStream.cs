using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>Feeds a voice with a long recording, a little ahead of what is heard.</summary>
sealed unsafe class SoundStream : IDisposable
{
    /// <summary>Together two seconds: a hitch of the game is not heard.</summary>
    const int Pieces = 8;
    const float PieceLength = 0.25f;

    readonly SoundClip clip;
    readonly SoundReader reader;
    readonly uint voice;
    readonly bool loop;
    readonly short[] samples;
    readonly List<SoundBuffer> buffers = [];
    bool atEnd;
    int next;

    public SoundStream(SoundClip clip, uint voice, bool loop)
    {
        (this.clip, this.voice, this.loop) = (clip, voice, loop);
        samples = new short[(int)(PieceLength * clip.Rate) * clip.Channels];
        reader = clip.Open();
        for (var i = 0; i < Pieces && !atEnd; i++)
        {
            buffers.Add(new(Sound.Device));
            Queue(buffers[i]);
        }
    }

    public bool HasEnded => atEnd && !IsPlaying;

    bool IsPlaying
    {
        get
        {
            int state;
            alGetSourcei(voice, State, &state);
            return state == Playing;
        }
    }

    /// <summary>Once a frame: what has been heard makes room for what comes.</summary>
    public void Refill()
    {
        int heard;
        alGetSourcei(voice, BuffersProcessed, &heard);
        for (; heard > 0 && !atEnd; heard--)
        {
            // they come back in the order in which they went
            uint buffer;
            alSourceUnqueueBuffers(voice, 1, &buffer);
            Queue(buffers[next++ % Pieces]);
        }
        // a very long hitch has left nothing to play
        if (!atEnd && !IsPlaying) alSourcePlay(voice);
    }

    /// <summary>After the voice has let go of the buffers.</summary>
    public void Dispose()
    {
        reader.Dispose();
        foreach (var buffer in buffers) buffer.Dispose();
    }

    void Queue(SoundBuffer buffer)
    {
        var count = reader.Read(samples);
        if (loop && count < samples.Length)
        {
            reader.Rewind();
            count += reader.Read(samples.AsSpan(count));
        }
        if (count == 0)
        {
            atEnd = true;
            return;
        }
        buffer.Fill(samples.AsSpan(0, count), clip);
        var id = buffer.Id;
        alSourceQueueBuffers(voice, 1, &id);
    }
}
