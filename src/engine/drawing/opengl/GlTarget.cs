using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>
/// The part of a render texture that is on the graphics card: a texture to draw to, and a depth buffer when one is needed.
/// </summary>
sealed class GlTarget : IDisposable
{
    readonly GlDevice device;
    readonly GlName framebuffer;
    readonly int width, height;
    GlName? depth;

    /// <summary>Creates the texture and a framebuffer, through which OpenGL draws to the texture.</summary>
    public GlTarget(GlDevice device, int width, int height, TextureFormat format, int levels, bool withDepth)
    {
        (this.device, this.width, this.height) = (device, width, height);
        Texture = new(device, width, height, format, levels);
        framebuffer = new(device, GlKind.Framebuffer);
        var previousFramebuffer = device.BindFramebuffer(framebuffer.Id);
        var part = format == TextureFormat.Depth ? FramebufferAttachment.DepthAttachment : FramebufferAttachment.ColorAttachment0;
        device.Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, part, TextureTarget.Texture2D, Texture.Id, 0);
        HasDepth = format == TextureFormat.Depth;
        // A depth texture takes only the depths of the draws, so tell OpenGL that there are no colours.
        if (HasDepth)
        {
            device.Gl.DrawBuffer(DrawBufferMode.None);
            device.Gl.ReadBuffer(ReadBufferMode.None);
        }
        else if (withDepth) AddDepth();
        IsComplete = device.Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
        // This target may be created in the middle of a draw to the previous framebuffer. So bind that framebuffer again.
        device.BindFramebuffer(previousFramebuffer);
    }

    public GlTexture Texture { get; }

    /// <summary>OpenGL id of the framebuffer.</summary>
    public uint FramebufferId => framebuffer.Id;

    /// <summary>True when draws to this target can use the depth test.</summary>
    public bool HasDepth { get; private set; }

    /// <summary>False when the graphics card cannot draw to textures of this format.</summary>
    public bool IsComplete { get; }

    /// <summary>Adds a depth buffer, unless the target has one. This binds the framebuffer of the target.</summary>
    public void AddDepth()
    {
        if (HasDepth) return;
        HasDepth = true;
        const int bytesPerPixel = 4;
        depth = new(device, GlKind.Renderbuffer, (long)width * height * bytesPerPixel);
        device.BindFramebuffer(framebuffer.Id);
        var gl = device.Gl;
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depth.Id);
        gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, (uint)width, (uint)height);
        gl.FramebufferRenderbuffer(
            FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, RenderbufferTarget.Renderbuffer, depth.Id);
    }

    public void Dispose()
    {
        Texture.Dispose();
        device.ForgetFramebuffer(framebuffer.Id);
        framebuffer.Dispose();
        depth?.Dispose();
    }
}
