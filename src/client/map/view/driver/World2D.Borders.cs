using Trelm.Foundation;

namespace Trelm.Map;

// Draws the roads, and renders the borders of the territories to textures that are later laid over the ground.
public sealed partial class World2D
{
    /// <summary>Texture size in pixels to which the line widths of the border materials refer.</summary>
    const float ReferenceSize = 2048f;

    /// <summary>Value of <see cref="borderRenderLevel"/> at which one texture holds the colour and the opacity of the borders.</summary>
    const int OneTexture = 0;

    /// <summary>Value of <see cref="borderRenderLevel"/> at which colour and opacity have separate textures.</summary>
    const int SeparateTextures = 1;

    /// <summary>Size in pixels of the texture with the colours, if the opacity has a texture of its own.</summary>
    const int ColorSize = 512;

    /// <summary>Size in pixels of the texture that holds both the colours and the opacity.</summary>
    const int CommonSize = 1024;

    readonly CommandBuffer borderCB = new() { Name = "[AreaBorder]PreProcess" };
    readonly PropertyBlock borderPB = new();
    RenderTexture? borderRTTemp, colorTarget, alphaTarget;

    /// <summary>Value of the property <see cref="MapShader.LineWidth"/> in the border material.</summary>
    float borderBaseWidth;

    /// <summary>Value of the property <see cref="MapShader.BorderWidth"/> in the border material.</summary>
    float borderOuterWidth;

    /// <summary>
    /// Texture with the borders on the ground in view. At <see cref="borderRenderLevel"/> 1, it holds only their colours, and
    /// <see cref="borderRTAlpha"/> holds their opacity.
    /// </summary>
    public RenderTexture? borderRT => colorTarget;

    /// <summary>Texture with the opacity of the borders at <see cref="borderRenderLevel"/> 1, otherwise null.</summary>
    public RenderTexture? borderRTAlpha => alphaTarget;

    /// <summary>
    /// How the borders are rendered: 1 for colour and opacity in separate textures, 0 for both in one texture. Any other value renders no
    /// borders.
    /// </summary>
    public int borderRenderLevel { get; private set; } = -1;

    /// <summary>
    /// Texture that shaders multiply with the opacity of the borders. It is white, which changes nothing, if <see cref="borderRT"/> already
    /// contains the opacity.
    /// </summary>
    Texture? BorderOpacity => borderRenderLevel == SeparateTextures ? borderRTAlpha : Texture2D.White;

    /// <summary>Creates the textures to which the borders are rendered.</summary>
    /// <param name="level">New value of <see cref="borderRenderLevel"/>.</param>
    /// <param name="downScale">Factor by which the temporary texture is smaller than the one for the colours.</param>
    [Exposed]
    public void InitBorderRender(int level, int downScale)
    {
        if (level == borderRenderLevel) return;
        DeinitBorderRender();
        borderRenderLevel = level;
        if (level == SeparateTextures)
        {
            // The colours need no alpha channel, and the opacity needs only a single channel.
            colorTarget = CreateTarget("[AreaBorder-RT]", ColorSize, TextureFormat.Rgb565);
            alphaTarget = CreateTarget("[AreaBorder-RTAlpha]", borderRTAlphaSize, TextureFormat.R8);
            borderRTTemp = CreateTarget("[AreaBorder-RTTemp]", ColorSize / Math.Max(downScale, 1), TextureFormat.Rgb565);
        }
        else if (level == OneTexture) colorTarget = CreateTarget("[AreaBorder-RT]", CommonSize, TextureFormat.Rgba32);

        static RenderTexture CreateTarget(string name, int size, TextureFormat format)
        {
            RenderTexture? target = null;
            RenderTexturePool.Instance.GetResource(ref target, size, size, format, d: RenderTexturePool.NoDepthBuffer, mipmap: false);
            target.Name = name;
            target.Filter = TextureFilter.Bilinear;
            target.Wrap = TextureWrap.Clamp;
            return target;
        }
    }

    /// <summary>Destroys the textures of the borders.</summary>
    void DeinitBorderRender()
    {
        RenderTexturePool.Instance.Destroy(ref colorTarget);
        RenderTexturePool.Instance.Destroy(ref alphaTarget);
        RenderTexturePool.Instance.Destroy(ref borderRTTemp);
        borderRenderLevel = -1;
    }

    /// <summary>
    /// Copies the line settings of the border material to the materials that draw the opacity and the animations of a border. The scene
    /// then has to set them only once. Outside of the game, in an editor, the materials stay as they are.
    /// </summary>
    void CopyAreaBorderMaterialProps()
    {
        if (!App.IsPlaying || resources!.areaBorderMaterial is not { } border || !border.IsAlive()) return;
        Material?[] otherMaterials =
            [resources.areaBorderAlphaMaterial, resources.areaBorderAnimMaterial, resources.areaBorderAnimAlphaMaterial];
        foreach (var material in otherMaterials)
        {
            if (!material.IsAlive()) continue;
            // The same texture is called RampTex in the border material, and RamTex in the others.
            material.SetTexture(MapShader.RamTex, border.GetTexture(MapShader.RampTex));
            material.SetFloat(MapShader.TextureBorder, border.GetFloat(MapShader.TextureBorder));
            material.SetFloat(MapShader.BorderWidth, border.GetFloat(MapShader.BorderWidth));
            material.SetFloat(MapShader.LineWidth, border.GetFloat(MapShader.LineWidth));
        }
        if (resources.areaBorderAnimUnionMaterial.IsAlive() && resources.areaBorderAnimUnionAlphaMaterial.IsAlive())
            resources.areaBorderAnimUnionAlphaMaterial.CopyValuesFrom(resources.areaBorderAnimUnionMaterial);
        borderBaseWidth = border.GetFloat(MapShader.LineWidth);
        borderOuterWidth = border.GetFloat(MapShader.BorderWidth);
    }

    /// <summary>Draws the roads between the villages in view, or the railways and highways on the thumbnail of the map.</summary>
    /// <param name="isCameraOn">False while the main camera is disabled. Roads are then drawn only on the thumbnail.</param>
    /// <param name="height">Height of the camera.</param>
    void DrawAreaPath(bool isThumbnail, bool isCameraOn, float height)
    {
        if (!showAreaPath || mapInst?.collectionInst is not { } villages) return;
        if (isThumbnail)
        {
            villages.DrawThumbnailAreaPaths(resources!.thumbnailAreaPathMats, thumbnailLayer, thumbnailSpecialPathScale);
            return;
        }
        if (!isCameraOn || height >= thumbnailAreaPathHeight) return;
        var materials = BiomeResources.GetAreaPathMats();
        var width = areaPathWidthWeight.Evaluate(height);

        // A road is drawn for the first of its two villages, and then marked as drawn. Remove the marks for the next frame.
        foreach (var village in visibleAreas) villages.DrawAreaPaths(village.area.idx, materials, DefaultLayer, width);
        foreach (var village in visibleAreas) villages.ClearAreaPathFlags(village.area.idx);
    }

    /// <summary>Renders the borders of the territories in view to their textures.</summary>
    /// <param name="isCameraOn">False while the main camera is disabled. Nothing is rendered then.</param>
    /// <param name="height">Height of the camera.</param>
    void PreRenderAreaBorder(bool isCameraOn, float height)
    {
        // The borders are rendered again in every frame, so this work can be skipped while the window is hidden.
        if (!Graphics.IsWatched || !isCameraOn || colorTarget is null) return;
        if (resources is not
            {
                areaBorderMaterial: { } borderMaterial,
                areaBorderAnimMaterial: { } animMaterial,
                areaBorderAnimUnionMaterial: { } unionMaterial,
            }) return;

        // The line widths in the materials are meant for a texture with a width of ReferenceSize pixels.
        var texelScale = colorTarget.Width / ReferenceSize;
        var viewWindow = ViewWindow;

        borderCB.Clear();
        SetView(borderMaterial);
        SetView(animMaterial);
        unionMaterial.SetVector(MapShader.ViewBounds, viewWindow);

        // Render colour and opacity to one texture.
        if (borderRenderLevel != SeparateTextures)
        {
            PreRenderBorder(borderMaterial, animMaterial, unionMaterial, colorTarget, isClearOnly: false);
            Graphics.Execute(borderCB);
            return;
        }

        // Render the colours to one texture, and the opacity to another one. The coloured lines have a width of their own, which replaces
        // the value that SetView() has set.
        var colorWidthScale = borderColorScaleCurve.Evaluate(height);
        borderMaterial.SetFloat(MapShader.LineWidthScale, colorWidthScale);
        var hasBorders = PreRenderBorder(borderMaterial, animMaterial, unionMaterial, colorTarget, isClearOnly: false);
        if (resources is
            {
                areaBorderAlphaMaterial: { } borderAlphaMaterial,
                areaBorderAnimAlphaMaterial: { } animAlphaMaterial,
                areaBorderAnimUnionAlphaMaterial: { } unionAlphaMaterial,
            })
        {
            SetView(borderAlphaMaterial);
            SetView(animAlphaMaterial);
            unionAlphaMaterial.SetVector(MapShader.ViewBounds, viewWindow);
            PreRenderBorder(borderAlphaMaterial, animAlphaMaterial, unionAlphaMaterial, alphaTarget!, isClearOnly: !hasBorders);
        }

        // The texture with the opacity gives the borders their shape. The texture with the colours is coarser, so spread the colours beyond
        // this shape. Their coarse edges are invisible there.
        var spreadInPixels = texelScale * borderScale;

        // A border consists of a thin line (borderBaseWidth) and a faint band next to it (borderOuterWidth). The first pass spreads the
        // colours by the difference of these widths, but at least by 2 pixels. The square texture is stretched over the view, so the
        // difference is multiplied by the view's height and divided by its width.
        var widthDifference = texelScale * (colorWidthScale * borderBaseWidth - borderOuterWidth);
        var (inverseViewWidth, inverseViewHeight) = (viewWindow.Z, viewWindow.W);
        var firstStep = MathF.Max(2f, MathF.Floor(inverseViewWidth * widthDifference / inverseViewHeight));

        // Each pass reaches twice as far as the one before, so n passes spread the colours by firstStep * (2^n - 1) pixels.
        var passCount = (int)MathF.Round(MathF.Log2(spreadInPixels / firstStep + 1f));
        if (hasBorders && passCount > 0) DilatingAreaBorder(colorTarget, passCount, firstStep);
        Graphics.Execute(borderCB);

        // Passes the view and the line widths to a material. All widths are measured in pixels of the texture with the colours, which is
        // square.
        void SetView(Material material)
        {
            material.SetFloat(MapShader.RenderTexelScale, texelScale);
            material.SetFloat(MapShader.LineWidthScale, borderScale);
            material.SetVector(MapShader.ViewBounds, viewWindow);
            material.SetVector(MapShader.RenderTexel, new(1f / colorTarget!.Width, 1f / colorTarget.Width, 0f, 0f));
        }
    }

    /// <summary>
    /// Records the commands that draw the borders of all territories and of blinking villages to a texture. Returns false when there are
    /// none.
    /// </summary>
    /// <param name="isClearOnly">True to only clear the texture, because there is nothing to draw.</param>
    bool PreRenderBorder(Material borderMaterial, Material animMaterial, Material unionMaterial, RenderTexture target, bool isClearOnly)
    {
        borderCB.SetTarget(target);
        borderCB.ClearTarget(Color.Clear, depth: false);
        if (isClearOnly || mapInst?.collectionInst is not { } villages) return false;
        // The shaders calculate the positions in the texture, so no camera is needed.
        borderCB.SetView(Matrix.Identity, Matrix.Identity);
        var hasDrawn = villages.DrawAreaUnion(
            viewWorldMin.X, viewWorldMin.Y, viewWorldMax.X, viewWorldMax.Y, borderMaterial, animMaterial, unionMaterial, borderCB);
        // DrawAreaBorder() only draws villages that blink.
        foreach (var village in visibleAreas) hasDrawn |= villages.DrawAreaBorder(village.area.idx, borderMaterial, borderCB);
        return hasDrawn;
    }

    /// <summary>
    /// Spreads the border colours into the empty pixels around them. Each pass reaches twice as far as the one before. The passes alternate
    /// between two textures, and their number is rounded up to an even one so that the last pass draws to the target.
    /// </summary>
    /// <param name="firstStep">Number of pixels that the first pass reaches.</param>
    void DilatingAreaBorder(RenderTexture target, int passCount, float firstStep)
    {
        var material = resources!.areaBorderDilatingMaterial;
        if (!material.IsAlive()) return;
        var source = target;
        var destination = borderRTTemp!;
        var step = firstStep;
        var evenPassCount = passCount + passCount % 2;
        for (var i = 0; i < evenPassCount; i++)
        {
            borderCB.SetTarget(destination);
            borderPB.SetTexture(MapShader.MainTex, source);
            borderPB.SetFloat(MapShader.DilatingSize, step);
            borderCB.DrawMesh(quadMesh!, Matrix.Identity, material, subMesh: 0, pass: 0, borderPB);
            (source, destination) = (destination, source);
            step *= 2f;
        }
    }
}
