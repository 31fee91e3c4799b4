using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>
/// Plays a long recording, by passing it to a voice piece by piece. Another thread decodes each piece shortly before it is needed.
/// </summary>
sealed unsafe class SoundStream : IDisposable
{
    /// <summary>
    /// The largest number of pieces in the queue of the voice. They last for two seconds, so a slow frame does not interrupt the sound.
    /// </summary>
    const int PieceCount = 8;

    /// <summary>Number of pieces that are decoded together at the beginning. After that, each frame adds one.</summary>
    const int FirstPieces = 2;

    /// <summary>Length of a piece in seconds.</summary>
    const float PieceLength = 0.25f;

    readonly SoundClip clip;
    readonly uint voice;
    readonly bool loop;

    /// <summary>Number of samples in a piece, counting all channels.</summary>
    readonly int pieceSize;

    /// <summary>The samples that were decoded last.</summary>
    readonly short[] samples;

    /// <summary>One buffer for each queued piece. They are used in turn.</summary>
    readonly SoundBuffer[] buffers = new SoundBuffer[PieceCount];
    SoundReader? reader;

    /// <summary>
    /// Decodes the next piece on another thread and returns its number of samples. Until it is done, only this task may use the samples and
    /// the reader.
    /// </summary>
    Task<int> reading;

    /// <summary>True when the voice has got the last piece.</summary>
    bool isAtEnd;

    /// <summary>Number of the piece that is queued next, counted from the beginning.</summary>
    int nextPiece;

    /// <summary>Number of pieces of the sound in the voice's queue. Played pieces count until they are removed from it.</summary>
    int queuedPieces;

    /// <summary>
    /// Starts to decode the beginning of the recording. The voice begins to play with the first <see cref="Refill"/> afterwards.
    /// </summary>
    public SoundStream(SoundClip clip, uint voice, bool loop)
    {
        this.clip = clip;
        this.voice = voice;
        this.loop = loop;
        pieceSize = (int)(PieceLength * clip.Rate) * clip.Channels;
        // This array holds the result of one decoding step until it is copied to a buffer. The first step decodes the most pieces.
        samples = new short[pieceSize * FirstPieces];
        for (var i = 0; i < PieceCount; i++) buffers[i] = new(Sound.Device);
        reading = Task.Run(() => Read(samples));
    }

    /// <summary>True when the whole recording was played.</summary>
    public bool HasEnded => isAtEnd && !IsPlaying;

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
        int playedPieces;
        alGetSourcei(voice, BuffersProcessed, &playedPieces);
        // Remove all played buffers. A voice that ran out of data starts again with the first buffer that it still has, even if this was
        // played before.
        var ids = stackalloc uint[PieceCount];
        alSourceUnqueueBuffers(voice, playedPieces, ids);
        queuedPieces -= playedPieces;
        if (isAtEnd || queuedPieces == PieceCount) return;
        // Wait for the decoder only when the sound would otherwise break off, but not for the beginning of the sound.
        var isAlmostOver = queuedPieces <= 1 && nextPiece > 0;
        if (!reading.IsCompleted && !isAlmostOver) return;
        AddPiece(reading.GetAwaiter().GetResult());
        if (!isAtEnd && !IsPlaying) alSourcePlay(voice);
    }

    /// <summary>Deletes the buffers. The voice must not use them any more.</summary>
    public void Dispose()
    {
        reading.ContinueWith(_ => reader?.Dispose(), TaskScheduler.Default);
        foreach (var buffer in buffers) buffer.Dispose();
    }

    /// <summary>Queues the decoded samples and starts to decode the next piece.</summary>
    void AddPiece(int sampleCount)
    {
        if (sampleCount == 0)
        {
            isAtEnd = true;
            return;
        }
        // The voice returns the buffers in the order in which it got them, so the next one is free.
        var buffer = buffers[nextPiece % PieceCount];
        nextPiece++;
        buffer.Fill(samples.AsSpan(0, sampleCount), clip);
        var id = buffer.Id;
        alSourceQueueBuffers(voice, 1, &id);
        queuedPieces++;
        reading = Task.Run(() => Read(samples.AsSpan(0, pieceSize)));
    }

    /// <summary>Decodes the next piece and returns its number of samples, or 0 at the end. Runs on another thread.</summary>
    int Read(Span<short> piece)
    {
        reader ??= clip.Open();
        var count = reader.Read(piece);
        if (!loop || count == piece.Length) return count;
        // When a looping sound ends within the piece, fill the rest of the piece from the beginning of the sound.
        reader.Rewind();
        return count + reader.Read(piece[count..]);
    }
}
