using System.Buffers;
using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>
/// The OpenGL context. It remembers all bindings and settings, so that calls to the driver that would change nothing are skipped.
/// </summary>
sealed unsafe class GlDevice
{
    /// <summary>Number of texture units, to which textures are bound. Every OpenGL 4.1 driver has at least this many.</summary>
    const int TextureUnits = 16;

    /// <summary>
    /// The texture unit to which a texture is bound while its content or settings are changed. Shaders never use this unit, so that a
    /// change cannot replace a texture that is about to be drawn.
    /// </summary>
    public const int WorkUnit = TextureUnits - 1;

    /// <summary>The OpenGL objects to delete at the start of the next frame.</summary>
    readonly ConcurrentQueue<(GlKind Kind, uint Id)> discarded = new();

    /// <summary>For each texture unit, the id of the bound texture.</summary>
    readonly uint[] boundTextures = new uint[TextureUnits];

    /// <summary>True when the driver can tell whether it was reset.</summary>
    readonly bool reportsResets;

    /// <summary>
    /// The callback for messages of the driver. The reference in this field keeps the garbage collector from freeing the callback while the
    /// driver uses it.
    /// </summary>
    readonly DebugProc? debugCallback;
    uint activeUnit, boundFramebuffer, boundVertexArray, usedProgram;
    (int X, int Y, int Width, int Height) viewport;
    PassState state;
    bool isMirrored, isClosed;

    /// <summary>Reads the properties of the graphics card, and sets everything that never changes later.</summary>
    GlDevice()
    {
        Gl = GL.GetApi(Window.Function);
        Name = Gl.GetStringS(StringName.Renderer) ?? "";
        Vendor = Gl.GetStringS(StringName.Vendor) ?? "";
        Version = Gl.GetStringS(StringName.Version) ?? "";
        MaxTextureSize = Gl.GetInteger(GetPName.MaxTextureSize);
        ShaderLevel = Gl.GetStringS(StringName.ShadingLanguageVersion) ?? "";
        Memory = ReadMemory();
        reportsResets = Window.Function("glGetGraphicsResetStatus") != 0;

        var isDebugContext = (Gl.GetInteger(GetPName.ContextFlags) & (int)ContextFlagMask.DebugBit) != 0;
        if (isDebugContext && Window.Function("glDebugMessageCallback") != 0)
        {
            debugCallback = LogDebugMessage;
            Gl.Enable(EnableCap.DebugOutput);
            Gl.Enable(EnableCap.DebugOutputSynchronous);
            Gl.DebugMessageCallback(debugCallback, null);
        }

        // The engine's triangles are clockwise when seen from the front, unlike those of OpenGL by default.
        Gl.FrontFace(FrontFaceDirection.CW);
        Gl.DepthFunc(DepthFunction.Lequal);
        // Meshes without colours are drawn as if all their vertices were white.
        Gl.VertexAttrib4((uint)VertexAttribute.Color, 1f, 1f, 1f, 1f);
        Gl.ClearDepth(1f);
        // The first target is the screen, to which alpha is never written.
        Gl.ColorMask(true, true, true, false);
        state = new() { DepthTest = DepthTest.Off, Cull = CullMode.Off };
        Frame = new(this);
        Stream = new(this);
        Painter = new(this);
    }

    /// <summary>The device, or null in a program without a window, where nothing is drawn.</summary>
    public static GlDevice? Current
    {
        get => Window.CanDraw ? field : null;
        private set;
    }

    /// <summary>
    /// Number that increases with every change that can affect several materials, for example of a texture. Materials that were applied
    /// before such a change have to be applied again.
    /// </summary>
    public static int Epoch { get; private set; }

    public GL Gl { get; }
    public string Name { get; }
    public string Vendor { get; }
    public string Version { get; }
    public string ShaderLevel { get; }
    public int MaxTextureSize { get; }

    /// <summary>Memory of the graphics card in megabytes, or 0 when the driver does not report it.</summary>
    public int Memory { get; }

    /// <summary>The shader values that are the same for all draws of a camera.</summary>
    public GlFrameValues Frame { get; }

    /// <summary>The buffer for shader values with one value per instance.</summary>
    public GlStream Stream { get; }
    public GlPainter Painter { get; }

    /// <summary>The program that was used last and whose textures are still bound.</summary>
    public GlProgram? LastApplied { get; set; }

    /// <summary>Prepares OpenGL for drawing to the main window.</summary>
    public static void Open() => Current = new();

    /// <summary>Ends drawing. OpenGL objects that are discarded afterwards do not have to be deleted, because the window closes.</summary>
    public static void Close()
    {
        if (Current is null) return;
        Current.isClosed = true;
        Current = null;
    }

    /// <summary>True when the driver was reset. Everything on the graphics card is lost then.</summary>
    public bool IsLost => reportsResets && Gl.GetGraphicsResetStatus() != GLEnum.NoError;

    /// <summary>Makes sure that every material is applied again before its next draw, see <see cref="Epoch"/>.</summary>
    public static void InvalidateMaterials() => Epoch++;

    /// <summary>Starts a frame by deleting the objects that have been discarded since the last one.</summary>
    public void Begin()
    {
        while (discarded.TryDequeue(out var name)) Delete(name.Kind, name.Id);
        InvalidateMaterials();
    }

    /// <summary>Creates an OpenGL object and returns its id.</summary>
    public uint Make(GlKind kind) => kind switch
    {
        GlKind.Texture => Gl.GenTexture(),
        GlKind.Buffer => Gl.GenBuffer(),
        GlKind.VertexArray => Gl.GenVertexArray(),
        GlKind.Framebuffer => Gl.GenFramebuffer(),
        GlKind.Renderbuffer => Gl.GenRenderbuffer(),
        _ => Gl.CreateProgram(),
    };

    /// <summary>Deletes an object at the start of the next frame. Can be called on any thread.</summary>
    public void Discard(GlKind kind, uint id)
    {
        if (!isClosed) discarded.Enqueue((kind, id));
    }

    /// <summary>Binds a texture to a texture unit, from which shaders read it.</summary>
    public void Bind(int unit, GlTexture texture)
    {
        // The work unit is used for changing textures. OpenGL changes the texture of the active unit, so the work unit has to be active.
        // Shaders read the other units, for which it is enough that the texture is bound.
        var isReady = boundTextures[unit] == texture.Id && (unit != WorkUnit || activeUnit == unit);
        if (isReady) return;
        if (activeUnit != unit)
        {
            activeUnit = (uint)unit;
            Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        }
        boundTextures[unit] = texture.Id;
        Gl.BindTexture(TextureTarget.Texture2D, texture.Id);
    }

    /// <summary>Forgets that a texture is bound, before it is deleted.</summary>
    public void Forget(GlTexture texture)
    {
        boundTextures.AsSpan().Replace(texture.Id, 0u);
    }

    public void BindVertexArray(uint id)
    {
        if (boundVertexArray == id) return;
        boundVertexArray = id;
        Gl.BindVertexArray(id);
    }

    public void Use(uint id)
    {
        if (usedProgram == id) return;
        usedProgram = id;
        Gl.UseProgram(id);
    }

    /// <summary>Makes all further draws go to a framebuffer. The id 0 stands for the screen.</summary>
    /// <returns>The framebuffer that was bound before.</returns>
    public uint BindFramebuffer(uint id)
    {
        var previous = boundFramebuffer;
        if (previous == id) return previous;
        // Do not write alpha to the screen, so that it stays opaque and screenshots have no transparent parts.
        var isScreen = id == 0;
        var wasScreen = previous == 0;
        if (isScreen || wasScreen) Gl.ColorMask(true, true, true, !isScreen);
        boundFramebuffer = id;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, id);
        return previous;
    }

    /// <summary>Goes back to the screen if the given framebuffer is bound, before it is deleted.</summary>
    public void ForgetFramebuffer(uint id)
    {
        if (boundFramebuffer == id) BindFramebuffer(0);
    }

    /// <summary>Makes all further draws go to a texture, or to the screen when <paramref name="target"/> is null.</summary>
    /// <param name="needsDepth">True to add a depth buffer if the texture has none.</param>
    public void SetTarget(RenderTexture? target, bool needsDepth = false)
    {
        if (target == null)
        {
            BindFramebuffer(0);
            return;
        }
        var inner = target.Target(this);
        if (needsDepth) inner.AddDepth();
        BindFramebuffer(inner.FramebufferId);
    }

    public void SetViewport(int x, int y, int width, int height)
    {
        if (viewport == (x, y, width, height)) return;
        viewport = (x, y, width, height);
        Gl.Viewport(x, y, (uint)width, (uint)height);
    }

    /// <summary>
    /// Fills the current viewport with a colour, if one is given, and removes its depths when <paramref name="depth"/> is true.
    /// </summary>
    public void Clear(Color? color, bool depth)
    {
        var isScreen = boundFramebuffer == 0;
        var parts = default(ClearBufferMask);
        if (color is { } fill)
        {
            // The screen has to stay opaque. Draws do not write alpha to it, so allow this for a moment to set alpha to 1 everywhere.
            Gl.ClearColor(fill.R, fill.G, fill.B, isScreen ? 1f : fill.A);
            if (isScreen) Gl.ColorMask(true, true, true, true);
            parts |= ClearBufferMask.ColorBufferBit;
        }
        if (depth)
        {
            // OpenGL only clears depths while draws can write them.
            Set(state with { DepthWrite = true });
            parts |= ClearBufferMask.DepthBufferBit;
        }
        if (parts == default) return;
        // Without the scissor test, OpenGL would clear the whole target instead of the viewport.
        Gl.Enable(EnableCap.ScissorTest);
        Gl.Scissor(viewport.X, viewport.Y, (uint)viewport.Width, (uint)viewport.Height);
        Gl.Clear(parts);
        Gl.Disable(EnableCap.ScissorTest);
        if (isScreen) Gl.ColorMask(true, true, true, false);
    }

    /// <summary>Changes the OpenGL state to that of a pass. Only settings that differ are sent to the driver.</summary>
    public void Set(in PassState next)
    {
        if (next == state) return;
        if (next.Blends != state.Blends) SetEnabled(EnableCap.Blend, next.Blends);
        // A pass that does not blend needs no factors, so they are not sent. They are then One and Zero in the stored state, which no pass
        // that blends has. So the next pass that blends sends its own factors.
        if (next.Blends && !HasSameFactors(next, state))
            Gl.BlendFuncSeparate(Factor(next.Source), Factor(next.Target), Factor(next.SourceAlpha), Factor(next.TargetAlpha));
        if (next.DepthTest != state.DepthTest)
        {
            // OpenGL only writes depths while the depth test is enabled, so DepthTest.Always needs it too.
            SetEnabled(EnableCap.DepthTest, next.DepthTest != DepthTest.Off);
            // The other tests have the same order as in OpenGL, beginning with Never.
            if (next.DepthTest != DepthTest.Off) Gl.DepthFunc(DepthFunction.Never + (next.DepthTest - DepthTest.Never));
        }
        if (next.DepthWrite != state.DepthWrite) Gl.DepthMask(next.DepthWrite);
        if (next.Cull != state.Cull)
        {
            SetEnabled(EnableCap.CullFace, next.Cull != CullMode.Off);
            if (next.Cull != CullMode.Off) Gl.CullFace(next.Cull == CullMode.Front ? TriangleFace.Front : TriangleFace.Back);
        }
        if (next.DepthOffset != state.DepthOffset)
        {
            SetEnabled(EnableCap.PolygonOffsetFill, next.DepthOffset != 0f);
            Gl.PolygonOffset(next.DepthOffset, next.DepthOffset);
        }
        state = next;
    }

    /// <summary>Chooses which side of triangles is the front. Mirroring an object reverses the order of their corners.</summary>
    public void SetMirrored(bool mirrored)
    {
        if (isMirrored == mirrored) return;
        isMirrored = mirrored;
        Gl.FrontFace(mirrored ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
    }

    /// <summary>Reads pixels of a render target, row by row from the bottom, and converts them to the given format.</summary>
    /// <param name="stride">Number of texels from the start of one row to the next in <paramref name="texels"/>.</param>
    public void ReadTarget(RenderTexture? target, int x, int y, int width, int height, TextureFormat format, Span<byte> texels, int stride)
    {
        SetTarget(target);
        // By default, OpenGL begins each row at a multiple of four bytes.
        Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        if (format is TextureFormat.Alpha8 or TextureFormat.Rgb565 or TextureFormat.Argb1555)
        {
            ReadAndConvert(x, y, width, height, format, texels, stride);
            return;
        }
        var (_, pixelFormat, type) = GlTexture.Layout(format);
        Gl.PixelStore(PixelStoreParameter.PackRowLength, stride);
        fixed (byte* start = texels) Gl.ReadPixels(x, y, (uint)width, (uint)height, pixelFormat, type, start);
        Gl.PixelStore(PixelStoreParameter.PackRowLength, 0);
    }

    /// <summary>Copies the pixels of a render target to a texture without scaling. The bottom left corners of both coincide.</summary>
    public void CopyTarget(RenderTexture? from, RenderTexture to)
    {
        var texture = to.Upload(this);
        SetTarget(from);
        Bind(WorkUnit, texture);
        var width = Math.Min(from == null ? Screen.Width : from.Width, to.Width);
        var height = Math.Min(from == null ? Screen.Height : from.Height, to.Height);
        Gl.CopyTexSubImage2D(TextureTarget.Texture2D, level: 0, xoffset: 0, yoffset: 0, x: 0, y: 0, (uint)width, (uint)height);
    }

    /// <summary>Reads pixels in a format that OpenGL does not write itself, by converting each of them.</summary>
    void ReadAndConvert(int x, int y, int width, int height, TextureFormat format, Span<byte> texels, int stride)
    {
        var pixels = ArrayPool<byte>.Shared.Rent(width * height * 4);
        fixed (byte* start = pixels) Gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, start);
        for (var i = 0; i < width * height; i++)
        {
            var (row, column) = Math.DivRem(i, width);
            format.Write(texels, row * stride + column, TextureFormat.Rgba32.Read(pixels, i));
        }
        ArrayPool<byte>.Shared.Return(pixels);
    }

    /// <summary>Returns the memory of the graphics card in megabytes, or 0 when the driver does not report it.</summary>
    int ReadMemory()
    {
        const GetPName totalOfNvidia = (GetPName)0x9048, freeOfAmd = (GetPName)0x87FC;
        if (Gl.IsExtensionPresent("GL_NVX_gpu_memory_info")) return Gl.GetInteger(totalOfNvidia) / 1024;
        if (!Gl.IsExtensionPresent("GL_ATI_meminfo")) return 0;
        // Drivers of AMD report only the free memory. The first of the four numbers is all free memory, the others are details.
        Span<int> kilobytes = stackalloc int[4];
        Gl.GetInteger(freeOfAmd, kilobytes);
        return kilobytes[0] / 1024;
    }

    static bool HasSameFactors(in PassState a, in PassState b) =>
        a.Source == b.Source && a.Target == b.Target && a.SourceAlpha == b.SourceAlpha && a.TargetAlpha == b.TargetAlpha;

    void SetEnabled(EnableCap what, bool on)
    {
        if (on) Gl.Enable(what);
        else Gl.Disable(what);
    }

    /// <summary>
    /// Deletes an OpenGL object, and forgets that it is bound. OpenGL may give its id to a new object, which would otherwise seem to be
    /// bound already.
    /// </summary>
    void Delete(GlKind kind, uint id)
    {
        switch (kind)
        {
            case GlKind.Texture:
                Gl.DeleteTexture(id);
                boundTextures.AsSpan().Replace(id, 0u);
                break;
            case GlKind.Buffer:
                Gl.DeleteBuffer(id);
                break;
            case GlKind.VertexArray:
                Gl.DeleteVertexArray(id);
                if (boundVertexArray == id) boundVertexArray = 0;
                break;
            case GlKind.Framebuffer:
                ForgetFramebuffer(id);
                Gl.DeleteFramebuffer(id);
                break;
            case GlKind.Renderbuffer:
                Gl.DeleteRenderbuffer(id);
                break;
            case GlKind.Program:
                Gl.DeleteProgram(id);
                if (usedProgram == id) usedProgram = 0;
                break;
        }
    }

    static void LogDebugMessage(GLEnum source, GLEnum type, int id, GLEnum severity, int length, nint message, nint user)
    {
        // Errors of the shader compiler are left out here, because GlProgram reports them with file and line.
        var isError = type == GLEnum.DebugTypeError && source != GLEnum.DebugSourceShaderCompiler;
        if (isError) Log.Error("OpenGL: " + Marshal.PtrToStringUTF8(message, length));
    }

    static BlendingFactor Factor(BlendFactor factor) => factor switch
    {
        BlendFactor.Zero => BlendingFactor.Zero,
        BlendFactor.SourceColor => BlendingFactor.SrcColor,
        BlendFactor.TargetColor => BlendingFactor.DstColor,
        BlendFactor.SourceAlpha => BlendingFactor.SrcAlpha,
        BlendFactor.TargetAlpha => BlendingFactor.DstAlpha,
        BlendFactor.OneMinusSourceColor => BlendingFactor.OneMinusSrcColor,
        BlendFactor.OneMinusTargetColor => BlendingFactor.OneMinusDstColor,
        BlendFactor.OneMinusSourceAlpha => BlendingFactor.OneMinusSrcAlpha,
        BlendFactor.OneMinusTargetAlpha => BlendingFactor.OneMinusDstAlpha,
        _ => BlendingFactor.One,
    };
}
