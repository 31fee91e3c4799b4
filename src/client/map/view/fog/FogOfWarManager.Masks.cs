namespace Trelm.Map;

// Manages the masks, the textures that hold the shape of the fog. Uncovered ground is drawn to fowRT. formerFowRT holds the latest complete
// state. formerBlendingFowRT is the mask that is shown, and fades towards this state.
public sealed partial class FogOfWarManager
{
    RenderTexture? fowRT, formerFowRT, formerBlendingFowRT, fogBlockFxTex;
    float currentPercentage = 1f;
    bool needBlend, isBlending;

    void CheckTexture()
    {
        if (fowRT.IsAlive() && formerFowRT.IsAlive() && formerBlendingFowRT.IsAlive()) return;
        ReleaseMasks();
        fowRT = Mask("[FogOfWar - RT]", TextureWrap.Mirror);
        formerFowRT = Mask("[FogOfWarFormer - RT]", TextureWrap.Clamp);
        formerBlendingFowRT = Mask("[FogOfWarFormerBlending - RT]", TextureWrap.Clamp);
        fowCombineMat?.MainTexture = formerBlendingFowRT;
        ShaderGlobals.SetTexture(MapShader.FowMaskTex, formerFowRT);

        static RenderTexture Mask(string name, TextureWrap wrap) => new(MaskSize, MaskSize, 0, TextureFormat.R8, mips: true) { Name = name, Wrap = wrap };
    }

    void ReleaseMasks()
    {
        DestroyNow(fowRT);
        DestroyNow(formerFowRT);
        DestroyNow(formerBlendingFowRT);
    }

    /// <summary>Covers the whole map again if a refresh was requested, so that all uncovered ground is drawn again.</summary>
    void CheckFogRefresh()
    {
        if (!FogOfWarUtil.refreshFog) return;
        // A map without fog has destroyed some of the masks. Create them here, so that they are cleared below: the content of a new texture
        // is undefined.
        CheckTexture();
        foreach (var mask in (ReadOnlySpan<RenderTexture?>)[fowRT, formerFowRT, formerBlendingFowRT])
        {
            fowCB.SetTarget(mask);
            fowCB.ClearTarget(Color.Black, depth: false);
        }
        scanningOffset = 0;
        FogOfWarUtil.fogBlockData?.ResetFlags();
        FogOfWarUtil.refreshFog = fullyVisibleRendered = false;
        refreshImmediately = true;
    }

    /// <summary>
    /// Takes the newly drawn ground over into the other masks, either at once or by a cross-fade. Returns true if the recorded commands
    /// have to be executed.
    /// </summary>
    bool UpdateBlend()
    {
        if (fowCopyMat is not { } copy) return true;
        if (refreshImmediately)
        {
            Copy(fowCB, fowRT, formerBlendingFowRT!, copy, WholeMask);
            Copy(fowCB, fowRT, formerFowRT!, copy, WholeMask);
            refreshImmediately = needBlend = isBlending = false;
            currentPercentage = 1f;
            return true;
        }
        if (needBlend)
        {
            (needBlend, isBlending, currentPercentage) = (false, true, 0f);
            Copy(fowCB, fowRT, formerFowRT!, copy, WholeMask);
            return true;
        }
        if (!isBlending) return false;
        fowBlendProp.SetFloat(MapShader.Alpha, currentPercentage * currentPercentage);
        Copy(fowCB, formerFowRT, formerBlendingFowRT!, copy, WholeMask, pass: 1);
        return true;
    }

    static Vector4 WholeMask => new(0f, 0f, 1f, 1f);

    void AdvanceBlend()
    {
        if (!isBlending) return;
        if (currentPercentage > 1f) isBlending = false;
        currentPercentage += percentagePerSec * Clock.Delta;
    }

    /// <summary>
    /// Draws the mask of a map without fog. Only the mask that is shown is needed for this, so the other two are destroyed.
    /// </summary>
    void DrawFullVisible(FogOfWarComponent fog)
    {
        CheckTexture();
        if (fullyVisibleFowMat is not { } material) return;
        DestroyNow(fowRT);
        DestroyNow(formerFowRT);
        material.SetVector(MapShader.ViewBounds, fogBounds);
        material.SetVector(MapShader.FowSize, new(1.994f, 1.99f, 0f, 0f));
        material.SetVector(MapShader.Trans, new(fog.size.X / 2f, fog.size.Y / 2f, 0.2f, 0f));
        fowCB.SetTarget(formerBlendingFowRT);
        fowCB.ClearTarget(Color.Black, depth: false);
        fowCB.DrawMesh(fowMesh, Matrix.Identity, material, 0, 1);
    }

    void UpdateBounds(SectorManagerInstance map, FogOfWarComponent fog)
    {
        Vector2 min = PlaceOf(fog.pivot - fowBorderSize, map), size = PlaceOf(fog.pivot + fog.size + fowBorderSize, map) - min;
        fogBounds = new(min, 1f / size.X, 1f / size.Y);
    }

    /// <summary>
    /// Returns the position of a node as if the map continued beyond its edge. Another map may lie there, whose nodes have other positions.
    /// </summary>
    static Vector2 PlaceOf(Int2 node, SectorManagerInstance map)
    {
        var (x, y) = node - map.virtualNodePivot;
        return map.GetNodePosition(x, y);
    }

    /// <param name="range">The part of the source to copy: its minimum corner, then how many times the part fits into the source in each
    /// direction.</param>
    void Copy(CommandBuffer commands, Texture? source, RenderTexture target, Material copy, Vector4 range, int pass = 0)
    {
        fowBlendProp.SetTexture(MapShader.SrcTex, source);
        fowBlendProp.SetVector(MapShader.Range, range);
        commands.SetTarget(target);
        commands.DrawMesh(fowMesh, Matrix.Identity, copy, 0, pass, fowBlendProp);
    }
}
