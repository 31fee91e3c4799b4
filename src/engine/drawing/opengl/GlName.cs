namespace Trelm.Engine;

/// <summary>One object on the graphics card. It is deleted between frames on the main thread, also when its owner was only forgotten.</summary>
sealed class GlName : IDisposable
{
    readonly GlDevice device;
    readonly GlKind kind;
    readonly long bytes;

    public GlName(GlDevice device, GlKind kind, long bytes = 0)
    {
        (this.device, this.kind, this.bytes) = (device, kind, bytes);
        Id = device.Make(kind);
        if (bytes > 0) CardMemory.Take(bytes);
    }

    ~GlName() => Discard();

    public uint Id { get; }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        Discard();
    }

    void Discard()
    {
        device?.Discard(kind, Id);
        if (bytes > 0) CardMemory.Release(bytes);
    }
}
