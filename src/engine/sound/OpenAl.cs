using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>The functions and constants of OpenAL Soft that the engine uses, by their native names.</summary>
static unsafe partial class OpenAl
{
    const string Library = "openal";

    public const int
        // Attributes of a context. All but the first are only for the loopback device, which OpenAL offers in place of a sound card.
        OutputLimiter = 0x199A, Frequency = 0x1007, FormatChannels = 0x1990, FormatType = 0x1991, Hrtf = 0x1992,
        Stereo = 0x1501, Float = 0x1406,
        // Properties of a device.
        Connected = 0x313,
        // Properties of a source.
        SourceRelative = 0x202, Pitch = 0x1003, Position = 0x1004, Looping = 0x1007, Buffer = 0x1009, Gain = 0x100A, State = 0x1010,
        BuffersProcessed = 0x1016, ReferenceDistance = 0x1020, RolloffFactor = 0x1021, MaxDistance = 0x1023, SampleOffset = 0x1025,
        Spatialise = 0x1214,
        // The value of State while a source plays.
        Playing = 0x1012,
        // Properties of the listener.
        Orientation = 0x100F,
        // The rule by which sounds become quieter with the distance.
        LinearDistanceClamped = 0xD004,
        // Formats of samples.
        Mono16 = 0x1101, Stereo16 = 0x1103;

    [LibraryImport(Library)] public static partial nint alcOpenDevice(byte* name);
    [LibraryImport(Library)] public static partial void alcGetIntegerv(nint device, int property, int count, int* values);
    [LibraryImport(Library)] public static partial nint alcCreateContext(nint device, int* attributes);
    [LibraryImport(Library)] public static partial byte alcMakeContextCurrent(nint context);
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint alcGetProcAddress(nint device, string name);
    [LibraryImport(Library)] public static partial void alDistanceModel(int model);
    [LibraryImport(Library)] public static partial void alGenBuffers(int count, uint* buffers);
    [LibraryImport(Library)] public static partial void alDeleteBuffers(int count, uint* buffers);
    [LibraryImport(Library)] public static partial void alBufferData(uint buffer, int format, void* data, int bytes, int rate);
    [LibraryImport(Library)] public static partial void alGenSources(int count, uint* sources);
    [LibraryImport(Library)] public static partial void alSourcei(uint source, int property, int value);
    [LibraryImport(Library)] public static partial void alSourcef(uint source, int property, float value);
    [LibraryImport(Library)] public static partial void alSource3f(uint source, int property, float x, float y, float z);
    [LibraryImport(Library)] public static partial void alGetSourcei(uint source, int property, int* value);
    [LibraryImport(Library)] public static partial void alSourcePlay(uint source);
    [LibraryImport(Library)] public static partial void alSourceQueueBuffers(uint source, int count, uint* buffers);
    [LibraryImport(Library)] public static partial void alSourceUnqueueBuffers(uint source, int count, uint* buffers);
    [LibraryImport(Library)] public static partial void alSourceStop(uint source);
    [LibraryImport(Library)] public static partial void alListener3f(int property, float x, float y, float z);
    [LibraryImport(Library)] public static partial void alListenerfv(int property, float* values);
}
