using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>Feeds a voice with a long recording, a little ahead of what is heard. Another thread decodes it.</summary>
sealed unsafe class SoundStream : IDisposable
{
    /// <summary>Together two seconds: a hitch of the game is not heard. It begins with the first ones, and each frame adds one.</summary>
    const int Pieces = 8, FirstPieces = 2;
    const float PieceLength = 0.25f;

    readonly SoundClip clip;
    readonly uint voice;
    readonly bool loop;
    readonly short[] samples;
    readonly SoundBuffer[] buffers = new SoundBuffer[Pieces];
    SoundReader? reader;

    /// <summary>Gives how many samples have come; until then they and the reader belong to it.</summary>
    Task<int> reading;
    bool atEnd;
    int next, queued;

    public SoundStream(SoundClip clip, uint voice, bool loop)
    {
        (this.clip, this.voice, this.loop) = (clip, voice, loop);
        samples = new short[(int)(PieceLength * clip.Rate) * clip.Channels * FirstPieces];
        for (var i = 0; i < Pieces; i++) buffers[i] = new(Sound.Device);
        reading = Task.Run(() => Read(samples));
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
        // all of them: a voice that has run dry begins anew with the first that it still holds
        var ids = stackalloc uint[Pieces];
        alSourceUnqueueBuffers(voice, heard, ids);
        queued -= heard;
        // only a sound that is about to break off is worth waiting for
        var isShort = queued <= 1 && next > 0;
        if (atEnd || queued == Pieces || !reading.IsCompleted && !isShort) return;
        Queue(reading.GetAwaiter().GetResult());
        if (!atEnd && !IsPlaying) alSourcePlay(voice);
    }

    /// <summary>After the voice has let go of the buffers.</summary>
    public void Dispose()
    {
        reading.ContinueWith(_ => reader?.Dispose(), TaskScheduler.Default);
        foreach (var buffer in buffers) buffer.Dispose();
    }

    void Queue(int count)
    {
        if (count == 0)
        {
            atEnd = true;
            return;
        }
        // they come back in the order in which they went
        var buffer = buffers[next++ % Pieces];
        buffer.Fill(samples.AsSpan(0, count), clip);
        var id = buffer.Id;
        alSourceQueueBuffers(voice, 1, &id);
        queued++;
        reading = Task.Run(() => Read(samples.AsSpan(0, samples.Length / FirstPieces)));
    }

    int Read(Span<short> piece)
    {
        reader ??= clip.Open();
        var count = reader.Read(piece);
        if (!loop || count == piece.Length) return count;
        reader.Rewind();
        return count + reader.Read(piece[count..]);
    }
}
