using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>The buffer with the shader values that are the same for all draws of a camera.</summary>
sealed unsafe class GlFrameValues
{
    /// <summary>Number by which OpenGL connects the buffer with the block "Frame" of each shader.</summary>
    public const uint Binding = 0;

    readonly GlDevice device;
    readonly GlName buffer;
    FrameValues sent;

    public GlFrameValues(GlDevice device)
    {
        this.device = device;
        buffer = new(device, GlKind.Buffer);
        Send(default);
        device.Gl.BindBufferBase(BufferTargetARB.UniformBuffer, Binding, buffer.Id);
    }

    /// <summary>Sends the values to the graphics card if they have changed.</summary>
    public void Set(in FrameValues values)
    {
        if (values != sent) Send(values);
    }

    void Send(in FrameValues values)
    {
        sent = values;
        device.Gl.BindBuffer(BufferTargetARB.UniformBuffer, buffer.Id);
        fixed (FrameValues* start = &sent)
            device.Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)sizeof(FrameValues), start, BufferUsageARB.StreamDraw);
    }
}
