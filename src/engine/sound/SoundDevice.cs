using System.Collections.Concurrent;
using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>The sound card; without one the same mixer runs into our own memory, so that every sound still takes its time and can be measured.</summary>
sealed unsafe class SoundDevice
{
    /// <summary>Sounds that can be heard at once.</summary>
    const int Voices = 128;
    const int Rate = 48000;

    /// <summary>Seconds between two looks for a card that is gone.</summary>
    const float ReopenInterval = 2f;

    readonly ConcurrentQueue<uint> gone = new();
    readonly Stack<uint> free = new(Voices);
    readonly nint device;
    readonly delegate* unmanaged<nint, void*, int, void> render;
    Task reopening = Task.CompletedTask;
    float sinceLook;
    float[] mixed = [];
    int heard;
    float owed;

    /// <param name="silent">Leaves a sound card alone.</param>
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
        // many sounds at once are turned down together instead of being cut off
        var attributes = stackalloc int[] { OutputLimiter, 1, FormatChannels, Stereo, FormatType, Float, Frequency, Rate, Hrtf, 0, 0 };
        // a card knows the rest itself
        if (!IsLoopback) attributes[2] = 0;
        alcMakeContextCurrent(alcCreateContext(device, attributes));
        alDistanceModel(LinearDistanceClamped);
        var voices = stackalloc uint[Voices];
        alGenSources(Voices, voices);
        for (var i = 0; i < Voices; i++) free.Push(voices[i]);
    }

    public bool IsLoopback { get; }

    /// <summary>What the last frame sounded like, left and right in turn; on the loopback device only.</summary>
    public ReadOnlySpan<float> Mixed => mixed.AsSpan(0, heard);

    // asking for a card where the kernel knows none fills the console with the library's complaints
    static bool HasCard => !OperatingSystem.IsLinux() || Directory.Exists("/proc/asound/card0")
        || Environment.GetEnvironmentVariable("PULSE_SERVER") is { Length: > 0 } || File.Exists($"{Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")}/pulse/native");

    /// <summary>False when all voices are taken.</summary>
    public bool TryTake(out uint voice) => free.TryPop(out voice);

    public void GiveBack(uint voice)
    {
        alSourceStop(voice);
        alSourcei(voice, OpenAl.Buffer, 0);
        free.Push(voice);
    }

    /// <summary>May be called from any thread; the buffer goes between frames.</summary>
    public void Discard(uint buffer) => gone.Enqueue(buffer);

    /// <summary>Ends a frame of this length.</summary>
    public void Step(float seconds)
    {
        while (gone.TryDequeue(out var buffer)) alDeleteBuffers(1, &buffer);
        if (!IsLoopback)
        {
            KeepOpen(seconds);
            return;
        }
        owed += seconds * Rate;
        var samples = (int)owed;
        owed -= samples;
        heard = samples * 2;
        if (mixed.Length < heard) mixed = new float[heard];
        fixed (float* start = mixed) render(device, start, samples);
    }

    /// <summary>A card that was unplugged, or whose server began anew, is silent until it is opened again.</summary>
    void KeepOpen(float seconds)
    {
        sinceLook += seconds;
        if (sinceLook < ReopenInterval || !reopening.IsCompleted) return;
        sinceLook = 0f;
        int isConnected;
        alcGetIntegerv(device, Connected, 1, &isConnected);
        // a server may take its time to answer
        if (isConnected == 0) reopening = Task.Run(Reopen);
    }

    void Reopen()
    {
        var attributes = stackalloc int[] { OutputLimiter, 1, 0 };
        ((delegate* unmanaged<nint, byte*, int*, byte>)alcGetProcAddress(device, "alcReopenDeviceSOFT"))(device, null, attributes);
    }
}
