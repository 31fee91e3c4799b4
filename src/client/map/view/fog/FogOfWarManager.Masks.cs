namespace Trelm.Map;

// The masks: one is drawn into, one is the latest whole state, and one is shown, which fades towards it.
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

    /// <summary>Begins anew with all covered.</summary>
    void CheckFogRefresh()
    {
        if (!FogOfWarUtil.refreshFog) return;
        // an open map has given masks up, and what new ones hold is undefined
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

    /// <summary>Takes over what was drawn; true where the shown mask changes in this frame.</summary>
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

    /// <summary>An open map needs one mask only.</summary>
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

    /// <summary>As if the map went on beyond its edge, where the nodes may be those of another one.</summary>
    static Vector2 PlaceOf(Int2 node, SectorManagerInstance map)
    {
        var (x, y) = node - map.virtualNodePivot;
        return map.GetNodePosition(x, y);
    }

    /// <param name="range">The corner of the part to copy, and how often it fits into the source.</param>
    void Copy(CommandBuffer commands, Texture? source, RenderTexture target, Material copy, Vector4 range, int pass = 0)
    {
        fowBlendProp.SetTexture(MapShader.SrcTex, source);
        fowBlendProp.SetVector(MapShader.Range, range);
        commands.SetTarget(target);
        commands.DrawMesh(fowMesh, Matrix.Identity, copy, 0, pass, fowBlendProp);
    }
}
