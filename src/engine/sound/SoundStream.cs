using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>Plays a long recording. Another thread decodes it piece by piece, a little ahead of what is heard.</summary>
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

    /// <summary>
    /// Decodes the next piece on another thread and returns its number of samples. Until it is done, only this task may use the samples and
    /// the reader.
    /// </summary>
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

    /// <summary>Removes the pieces that have been played and adds the next one. Called in every frame.</summary>
    public void Refill()
    {
        int heard;
        alGetSourcei(voice, BuffersProcessed, &heard);
        // Remove all played buffers. A voice that ran out of data starts again with the first buffer that it still has, even if this was
        // played before.
        var ids = stackalloc uint[Pieces];
        alSourceUnqueueBuffers(voice, heard, ids);
        queued -= heard;
        // Wait for the decoder only when the sound would otherwise break off.
        var isShort = queued <= 1 && next > 0;
        if (atEnd || queued == Pieces || !reading.IsCompleted && !isShort) return;
        Queue(reading.GetAwaiter().GetResult());
        if (!atEnd && !IsPlaying) alSourcePlay(voice);
    }

    /// <summary>Deletes the buffers. The voice must not use them any more.</summary>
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
        // The voice returns the buffers in the order in which it got them, so the next one is free.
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
