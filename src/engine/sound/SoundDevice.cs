using System.Collections.Concurrent;
using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>
/// The sound card, with the voices that play sounds. Without a sound card, the mixer writes its result to memory instead (OpenAL calls this
/// a loopback device). Each sound then still lasts as long as usual, and tests can measure the result.
/// </summary>
sealed unsafe class SoundDevice
{
    /// <summary>Number of voices, which is the number of sounds that can be heard at the same time.</summary>
    const int VoiceCount = 128;

    /// <summary>Samples per second and channel.</summary>
    const int Rate = 48000;

    /// <summary>Seconds between two checks whether the sound card is still connected.</summary>
    const float CheckInterval = 2f;

    /// <summary>OpenAL ids of the buffers to delete between two frames.</summary>
    readonly ConcurrentQueue<uint> discardedBuffers = new();
    readonly Stack<uint> freeVoices = new(VoiceCount);

    /// <summary>The device as OpenAL identifies it.</summary>
    readonly nint device;

    /// <summary>The function with which the loopback device mixes the next samples. Null for a sound card.</summary>
    readonly delegate* unmanaged<nint, void*, int, void> render;

    /// <summary>Opens the sound card again after its connection was lost.</summary>
    Task reopening = Task.CompletedTask;

    /// <summary>Seconds since the last check whether the sound card is still connected.</summary>
    float sinceCheck;

    /// <summary>The samples that the loopback device has mixed last. Only the first <see cref="mixedLength"/> are valid.</summary>
    float[] mixed = [];
    int mixedLength;

    /// <summary>
    /// Samples that the loopback device still has to mix. The fraction of a sample that remains is added to the next frame.
    /// </summary>
    float samplesToMix;

    /// <summary>Opens the sound card, or the loopback device if there is no sound card, and creates all voices.</summary>
    /// <param name="silent">True to use no sound card, even if there is one.</param>
    public SoundDevice(bool silent)
    {
        device = silent || !HasCard ? 0 : alcOpenDevice(null);
        if (device == 0)
        {
            IsLoopback = true;
            device = ((delegate* unmanaged<byte*, nint>)alcGetProcAddress(0, "alcLoopbackOpenDeviceSOFT"))(null);
            render = (delegate* unmanaged<nint, void*, int, void>)alcGetProcAddress(0, "alcRenderSamplesSOFT");
            if (!silent) Log.Info("There is no sound card, so the game has no sound.");
        }
        // The limiter turns all sounds down together when there are too many at once. Without it, the loudest parts would be cut off.
        var attributes = stackalloc int[] { OutputLimiter, 1, FormatChannels, Stereo, FormatType, Float, Frequency, Rate, Hrtf, 0, 0 };
        // The other attributes describe the samples of the loopback device. For a sound card, end the list after the limiter with a 0.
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

    /// <summary>
    /// True when there may be a sound card. Without this check, the sound library would write many errors to the console on a Linux system
    /// without a sound card.
    /// </summary>
    static bool HasCard
    {
        get
        {
            if (!OperatingSystem.IsLinux() || HasCardIn("/proc/asound")) return true;
            if (Environment.GetEnvironmentVariable("PULSE_SERVER") is { Length: > 0 }) return true;
            return File.Exists($"{Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")}/pulse/native");
        }
    }

    /// <summary>
    /// Returns true when this folder has a subfolder for a sound card, such as "card0". The only sound card can have any number, for
    /// example after another one was unplugged.
    /// </summary>
    internal static bool HasCardIn(string folder) => Directory.Exists(folder) && Directory.EnumerateDirectories(folder, "card*").Any();

    /// <summary>Gets a free voice. Returns false when all voices are in use.</summary>
    public bool TryTake(out uint voice) => freeVoices.TryPop(out voice);

    /// <summary>Stops a voice and makes it available to other sounds.</summary>
    public void Release(uint voice)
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
        const int channels = 2;
        mixedLength = sampleCount * channels;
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

    /// <summary>Connects the existing device to the current sound card of the system.</summary>
    void Reopen()
    {
        // Switch on the limiter again. A 0 ends the list.
        var attributes = stackalloc int[] { OutputLimiter, 1, 0 };
        ((delegate* unmanaged<nint, byte*, int*, byte>)alcGetProcAddress(device, "alcReopenDeviceSOFT"))(device, null, attributes);
    }
}
