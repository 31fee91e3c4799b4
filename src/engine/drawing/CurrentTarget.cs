namespace Trelm.Engine;

/// <summary>The render target, viewport and view that are in use. All draws, clears and copies go through this class.</summary>
sealed class CurrentTarget(GlDevice device)
{
    /// <summary>A quad in clip space that covers the whole target, for copying.</summary>
    static readonly Mesh fullTarget = MakeFullTarget();
    static readonly Material copyMaterial = new(Shader.Find("Hidden/Copy"));
    static readonly int mainTexture = ShaderProperty.Id("_MainTex"), mainScale = ShaderProperty.Id("_MainTex_ST");

    /// <summary>The render target (null for the screen), its viewport in pixels, and the matrices and position of the camera.</summary>
    public readonly record struct State(
        RenderTexture? Target, int X, int Y, int Width, int Height, Matrix View, Matrix Projection, Vector4 Eye);

    readonly PropertyTable copyValues = new();
    State state;

    /// <summary>False when the view has changed since it was last sent to the shaders.</summary>
    bool areFrameValuesSent;

    /// <summary>True when something was drawn to the current target since it was set.</summary>
    bool hasDrawn;

    public State Now => state;

    /// <summary>Returns to an earlier target, viewport and view.</summary>
    public void Restore(in State earlier)
    {
        LeaveTarget(earlier.Target);
        state = earlier;
        device.SetTarget(earlier.Target);
        device.SetViewport(earlier.X, earlier.Y, earlier.Width, earlier.Height);
        areFrameValuesSent = false;
    }

    /// <summary>Makes all further draws go to a whole texture, or to the whole screen when <paramref name="target"/> is null.</summary>
    public void SetTarget(RenderTexture? target, bool needsDepth = false)
    {
        device.SetTarget(target, needsDepth);
        var width = target == null ? Screen.Width : target.Width;
        var height = target == null ? Screen.Height : target.Height;
        SetViewport(target, 0, 0, width, height);
    }

    /// <summary>Limits all further draws to a part of the target, in pixels from the bottom left.</summary>
    public void SetViewport(RenderTexture? target, int x, int y, int width, int height)
    {
        LeaveTarget(target);
        state = state with { Target = target, X = x, Y = y, Width = width, Height = height };
        device.SetViewport(x, y, width, height);
        areFrameValuesSent = false;
    }

    /// <summary>Sets the matrices that convert from world space to camera space, and from there to clip space.</summary>
    /// <param name="eye">Position of the camera; w is 1 for an orthographic camera, else 0.</param>
    public void SetView(in Matrix view, in Matrix projection, Vector4 eye = default)
    {
        state = state with { View = view, Projection = projection, Eye = eye };
        areFrameValuesSent = false;
    }

    public void Clear(Color? color, bool depth)
    {
        hasDrawn = true;
        device.Clear(color, depth);
    }

    public void Paint(in Draw draw)
    {
        hasDrawn = true;
        if (!areFrameValuesSent) SendFrameValues();
        device.Painter.Paint(draw);
    }

    /// <summary>
    /// Copies a texture to a whole render target, or to the screen when the target is null, optionally through a material.
    /// </summary>
    /// <param name="pass">Index of the material's shader pass to use, or -1 for all passes.</param>
    /// <param name="scaleOffset">The part of the texture to copy: its size (x, y) and its start (z, w) in texture coordinates.</param>
    public void Copy(Texture source, RenderTexture? target, Material? material, int pass, Vector4? scaleOffset = null)
    {
        var stateBefore = state;
        SetTarget(target);
        // The quad that shows the texture is already in clip space, so nothing has to be converted.
        SetView(Matrix.Identity, Matrix.Identity);
        copyValues.Clear();
        copyValues.Set(mainTexture, source);
        if (scaleOffset is { } part) copyValues.Set(mainScale, part);
        Paint(new Draw
        {
            Mesh = fullTarget,
            Material = material == null ? copyMaterial : material,
            Place = Matrix.Identity,
            Values = copyValues,
            Pass = pass,
            CoversAll = true,
        });
        Restore(stateBefore);
    }

    /// <summary>Prepares for a change of the target: if anything was drawn to the old one, its mipmaps are marked as outdated.</summary>
    void LeaveTarget(RenderTexture? next)
    {
        if (ReferenceEquals(state.Target, next)) return;
        if (hasDrawn && state.Target != null) state.Target.MarkMipsOutdated();
        hasDrawn = false;
    }

    /// <summary>Sends the view, the light and the time to the shaders, for all draws until one of them changes.</summary>
    void SendFrameValues()
    {
        areFrameValuesSent = true;
        var sun = Light.Sun;
        device.Frame.Set(new()
        {
            View = state.View,
            Projection = state.Projection,
            ViewProjection = state.Projection * state.View,
            CameraPosition = state.Eye,
            Screen = new(state.Width, state.Height, 1f / state.Width, 1f / state.Height),
            Time = new(Clock.GameTime, MathF.Sin(Clock.GameTime), Clock.Delta, Clock.RealTime),
            // Shaders need the direction towards the sun, which is opposite to that of its light.
            SunDirection = new(-(sun is null ? Lighting.DefaultSunDirection : sun.Transform.Forward), 0f),
            SunColor = sun is null ? Lighting.DefaultSunColor : sun.Color * sun.Intensity,
            AmbientSky = Lighting.AmbientSky,
            AmbientEquator = Lighting.AmbientEquator,
            AmbientGround = Lighting.AmbientGround,
            FogColor = Lighting.FogColor,
            Fog = new((int)Lighting.Fog, Lighting.FogDensity, Lighting.FogStart, Lighting.FogEnd),
        });
    }

    /// <summary>Creates the quad for <see cref="fullTarget"/>. In clip space, the target reaches from -1 to 1.</summary>
    static Mesh MakeFullTarget()
    {
        var mesh = new Mesh { Name = "full target" };
        mesh.Positions.Set([new(-1f, -1f, 0f), new(-1f, 1f, 0f), new(1f, 1f, 0f), new(1f, -1f, 0f)]);
        mesh.Uv0.Set((ReadOnlySpan<Vector2>)[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)]);
        mesh.SetQuads();
        return mesh;
    }
}
