namespace Trelm.Engine;

/// <summary>
/// Owns an OpenGL object, which OpenGL identifies by a number. The object is deleted on the main thread between two frames, even when its
/// owner was garbage collected without a call to <see cref="Dispose"/>.
/// </summary>
sealed class GlName : IDisposable
{
    readonly GlDevice device;
    readonly GlKind kind;
    readonly long bytes;

    /// <param name="bytes">Memory that the object uses on the graphics card, if it is worth counting.</param>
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
