using System.Collections.Concurrent;
using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>
/// The sound card. Without one, the same mixer writes its result to memory (OpenAL calls this a loopback device). Every sound then still
/// takes its time, and tests can measure the result.
/// </summary>
sealed unsafe class SoundDevice
{
    /// <summary>Number of voices, which is the number of sounds that can be heard at the same time.</summary>
    const int VoiceCount = 128;

    /// <summary>Samples per second and channel.</summary>
    const int Rate = 48000;

    /// <summary>Seconds between two checks whether the sound card is still connected.</summary>
    const float CheckInterval = 2f;

    readonly ConcurrentQueue<uint> discardedBuffers = new();
    readonly Stack<uint> freeVoices = new(VoiceCount);
    readonly nint device;
    readonly delegate* unmanaged<nint, void*, int, void> render;
    Task reopening = Task.CompletedTask;

    /// <summary>Seconds since the last check whether the sound card is still connected.</summary>
    float sinceCheck;
    float[] mixed = [];
    int mixedLength;

    /// <summary>Samples that are due. A part of a sample waits for the next frame, so that the sound keeps up with the game.</summary>
    float samplesToMix;

    /// <param name="silent">True to use no sound card, even if there is one.</param>
    public SoundDevice(bool silent)
    {
        device = silent || !HasCard ? 0 : alcOpenDevice(null);
        if (device == 0)
        {
            IsLoopback = true;
            device = ((delegate* unmanaged<byte*, nint>)alcGetProcAddress(0, "alcLoopbackOpenDeviceSOFT"))(null);
            render = (delegate* unmanaged<nint, void*, int, void>)alcGetProcAddress(0, "alcRenderSamplesSOFT");
            if (!silent) Log.Info("No sound card was found: the game goes on in silence.");
        }
        // The limiter turns all sounds down together when there are too many at once. Without it, the loudest parts would be cut off.
        var attributes = stackalloc int[] { OutputLimiter, 1, FormatChannels, Stereo, FormatType, Float, Frequency, Rate, Hrtf, 0, 0 };
        // The sound card has its own format, so end the list of attributes after the limiter.
        if (!IsLoopback) attributes[2] = 0;
        alcMakeContextCurrent(alcCreateContext(device, attributes));
        alDistanceModel(LinearDistanceClamped);
        var voices = stackalloc uint[VoiceCount];
        alGenSources(VoiceCount, voices);
        for (var i = 0; i < VoiceCount; i++) freeVoices.Push(voices[i]);
    }

    public bool IsLoopback { get; }

    /// <summary>The mixed sound of the last frame, with left and right samples alternating. Only filled by the loopback device.</summary>
    public ReadOnlySpan<float> Mixed => mixed.AsSpan(0, mixedLength);

    // Check first whether there is a sound card: on Linux, the sound library writes many errors to the console when it finds none.
    static bool HasCard
    {
        get
        {
            if (!OperatingSystem.IsLinux() || Directory.Exists("/proc/asound/card0")) return true;
            if (Environment.GetEnvironmentVariable("PULSE_SERVER") is { Length: > 0 }) return true;
            return File.Exists($"{Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")}/pulse/native");
        }
    }

    /// <summary>Gets a free voice. Returns false when all voices are in use.</summary>
    public bool TryTake(out uint voice) => freeVoices.TryPop(out voice);

    public void GiveBack(uint voice)
    {
        alSourceStop(voice);
        alSourcei(voice, OpenAl.Buffer, 0);
        freeVoices.Push(voice);
    }

    /// <summary>Deletes a buffer between two frames. May be called from any thread.</summary>
    public void Discard(uint buffer) => discardedBuffers.Enqueue(buffer);

    /// <summary>
    /// Called in every frame with its length. Deletes the discarded buffers, and lets the loopback device mix the sound of this frame.
    /// </summary>
    public void Step(float seconds)
    {
        while (discardedBuffers.TryDequeue(out var buffer)) alDeleteBuffers(1, &buffer);
        if (!IsLoopback)
        {
            KeepOpen(seconds);
            return;
        }
        samplesToMix += seconds * Rate;
        var sampleCount = (int)samplesToMix;
        samplesToMix -= sampleCount;
        mixedLength = sampleCount * 2;
        if (mixed.Length < mixedLength) mixed = new float[mixedLength];
        fixed (float* start = mixed) render(device, start, sampleCount);
    }

    /// <summary>
    /// Checks from time to time whether the sound card was unplugged or its sound server was restarted, and opens it again. Otherwise the
    /// game would stay silent.
    /// </summary>
    void KeepOpen(float seconds)
    {
        sinceCheck += seconds;
        if (sinceCheck < CheckInterval || !reopening.IsCompleted) return;
        sinceCheck = 0f;
        int isConnected;
        alcGetIntegerv(device, Connected, 1, &isConnected);
        // Open the sound card on another thread, because a sound server may take long to answer.
        if (isConnected == 0) reopening = Task.Run(Reopen);
    }

    void Reopen()
    {
        var attributes = stackalloc int[] { OutputLimiter, 1, 0 };
        ((delegate* unmanaged<nint, byte*, int*, byte>)alcGetProcAddress(device, "alcReopenDeviceSOFT"))(device, null, attributes);
    }
}
