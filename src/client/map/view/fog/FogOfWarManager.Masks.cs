namespace Trelm.Map;

// Manages the masks: textures that are bright where the fog is lifted.
public sealed partial class FogOfWarManager
{
    /// <summary>Mask into which uncovered ground is drawn. This can take several frames.</summary>
    RenderTexture? fowRT;

    /// <summary>Pass of <see cref="fowCopyMat"/> that mixes the source into the target. The first pass replaces the target.</summary>
    const int BlendPass = 1;

    /// <summary>
    /// The new state, towards which the shown mask fades. It is a copy of <see cref="fowRT"/>, and "former" only because that mask may
    /// already contain newer changes.
    /// </summary>
    RenderTexture? formerFowRT;

    /// <summary>
    /// The mask that is shown. In a cross-fade, it changes step by step from the old state to the new one in <see cref="formerFowRT"/>.
    /// </summary>
    RenderTexture? formerBlendingFowRT;

    /// <summary>Copy of a part of the mask, for the effect that lifts the fog there.</summary>
    RenderTexture? fogBlockFxTex;

    /// <summary>Progress of the cross-fade, from 0 to 1.</summary>
    float currentPercentage = 1f;

    /// <summary>True when ground was drawn into the mask, so that a new cross-fade has to start.</summary>
    bool needBlend;

    /// <summary>True during a cross-fade.</summary>
    bool isBlending;

    /// <summary>
    /// Creates the three masks again if one of them is missing. <see cref="UpdateBlend"/> explains the task of each mask.
    /// </summary>
    void CheckTexture()
    {
        if (fowRT.IsAlive() && formerFowRT.IsAlive() && formerBlendingFowRT.IsAlive()) return;
        ReleaseMasks();
        // CopyCurrentFogTexture can read a little beyond the edge of this mask, where Mirror repeats the pixels near the edge.
        fowRT = CreateMask("[FogOfWar - RT]", TextureWrap.Mirror);
        formerFowRT = CreateMask("[FogOfWarFormer - RT]", TextureWrap.Clamp);
        formerBlendingFowRT = CreateMask("[FogOfWarFormerBlending - RT]", TextureWrap.Clamp);
        // The clouds use formerBlendingFowRT, which changes step by step in a cross-fade. All other shaders can read formerFowRT, which has
        // the complete new state from the start of the cross-fade.
        fowCombineMat?.MainTexture = formerBlendingFowRT;
        ShaderGlobals.SetTexture(MapShader.FowMaskTex, formerFowRT);

        static RenderTexture CreateMask(string name, TextureWrap wrap) =>
            new(MaskSize, MaskSize, depthBits: 0, TextureFormat.R8, mips: true) { Name = name, Wrap = wrap };
    }

    void ReleaseMasks()
    {
        DestroyNow(fowRT);
        DestroyNow(formerFowRT);
        DestroyNow(formerBlendingFowRT);
    }

    /// <summary>Clears the masks if a refresh was requested, so that the whole fog is drawn from scratch.</summary>
    void CheckFogRefresh()
    {
        if (!FogOfWarUtil.refreshFog) return;
        // A map without fog has destroyed some of the masks. Create them here, so that they are cleared below: the content of a new texture
        // is undefined.
        CheckTexture();
        ClearMask(fowRT);
        ClearMask(formerFowRT);
        ClearMask(formerBlendingFowRT);
        scanningOffset = 0;
        FogOfWarUtil.fogBlockData?.ResetFlags();
        FogOfWarUtil.refreshFog = false;
        fullyVisibleRendered = false;
        refreshImmediately = true;
    }

    /// <summary>Covers all ground in a mask.</summary>
    void ClearMask(RenderTexture? mask)
    {
        fowCB.SetTarget(mask);
        fowCB.ClearTarget(Color.Black, depth: false);
    }

    /// <summary>
    /// Brings newly uncovered ground to the mask that is shown, either at once or by a cross-fade. Returns true if this has recorded
    /// commands that have to be executed.
    /// </summary>
    /// <remarks>
    /// The fog uses three masks:<br/>
    /// <see cref="fowRT"/> is the newest mask, in which ground is uncovered over several frames.<br/>
    /// <see cref="formerFowRT"/> is a copy of the newest mask, and the target of the cross-fade.<br/>
    /// <see cref="formerBlendingFowRT"/> is the visible mask, which fades towards the target.
    /// </remarks>
    bool UpdateBlend()
    {
        // Without this material, the masks cannot be copied. CheckFogRefresh() may have recorded commands that clear the masks, so return
        // true to let them be executed.
        if (fowCopyMat is not { } copyMaterial) return true;

        // Show the new mask at once.
        if (refreshImmediately)
        {
            Copy(fowCB, fowRT, formerBlendingFowRT!, copyMaterial, WholeMask);
            Copy(fowCB, fowRT, formerFowRT!, copyMaterial, WholeMask);
            refreshImmediately = false;
            needBlend = false;
            isBlending = false;
            currentPercentage = 1f;
            return true;
        }

        // Start a cross-fade to the new mask.
        if (needBlend)
        {
            needBlend = false;
            isBlending = true;
            currentPercentage = 0f;
            Copy(fowCB, fowRT, formerFowRT!, copyMaterial, WholeMask);
            return true;
        }

        // No mask has changed and no cross-fade is running, so there is nothing to execute.
        if (!isBlending) return false;

        // Continue the cross-fade, which AdvanceBlend() moves on and ends. Squaring the progress lets the fade begin slowly.
        fowBlendProp.SetFloat(MapShader.Alpha, currentPercentage * currentPercentage);
        Copy(fowCB, formerFowRT, formerBlendingFowRT!, copyMaterial, WholeMask, BlendPass);
        return true;
    }

    /// <summary>Range for <see cref="Copy"/> that stands for the whole mask.</summary>
    static Vector4 WholeMask => new(0f, 0f, 1f, 1f);

    /// <summary>Advances the cross-fade by the time of one frame.</summary>
    void AdvanceBlend()
    {
        if (!isBlending) return;

        // End the cross-fade only in the frame after it was complete, so that its final state is still drawn.
        if (currentPercentage > 1f) isBlending = false;
        currentPercentage += percentagePerSec * Clock.Delta;
    }

    /// <summary>Draws the mask of a map without fog.</summary>
    void DrawFullVisible(FogOfWarComponent fog)
    {
        // CheckTexture() creates all masks if one is missing. Only the mask that is shown is needed here, so destroy the other two.
        CheckTexture();
        if (fullyVisibleFowMat is not { } material) return;
        DestroyNow(fowRT);
        DestroyNow(formerFowRT);
        material.SetVector(MapShader.ViewBounds, fogBounds);

        // In clip space, the mask is 2 wide and 2 high. Uncover slightly less, so that a strip of 1 to 3 pixels along its edge stays
        // covered. The strip need not be equally wide on all sides. Ground outside of the mask is drawn like this strip, so it is covered,
        // too.
        material.SetVector(MapShader.FowSize, new(1.994f, 1.99f, 0f, 0f));

        // Describe the shape as in AddShape(), by its centre and its style. The current shader ignores these values, because this shape
        // fills the mask.
        material.SetVector(MapShader.Trans, new(fog.size.X / 2f, fog.size.Y / 2f, SoftShape, 0f));
        ClearMask(formerBlendingFowRT);
        // The second pass of the material draws a single shape for the whole map.
        fowCB.DrawMesh(fowMesh, Matrix.Identity, material, subMesh: 0, pass: 1);
    }

    /// <summary>Calculates which part of the world the masks cover: the map with a margin around it.</summary>
    void UpdateBounds(SectorManagerInstance map, FogOfWarComponent fog)
    {
        var min = PositionOnGridOf(map, fog.pivot - fowBorderSize);
        var max = PositionOnGridOf(map, fog.pivot + fog.size + fowBorderSize);
        var size = max - min;
        fogBounds = new(min, 1f / size.X, 1f / size.Y);
    }

    /// <summary>
    /// Returns the position of a node as if the map continued beyond its edge. Another map may lie there, whose nodes have other positions.
    /// </summary>
    static Vector2 PositionOnGridOf(SectorManagerInstance map, Int2 node)
    {
        var (x, y) = node - map.virtualNodePivot;
        return map.GetNodePosition(x, y);
    }

    /// <summary>Records a draw that copies a part of a texture to a whole render target.</summary>
    /// <param name="range">The part of the source to copy: its minimum corner, then how many times the part fits into the source in each
    /// direction.</param>
    void Copy(CommandBuffer commands, Texture? source, RenderTexture target, Material copyMaterial, Vector4 range, int pass = 0)
    {
        fowBlendProp.SetTexture(MapShader.SrcTex, source);
        fowBlendProp.SetVector(MapShader.Range, range);
        commands.SetTarget(target);
        commands.DrawMesh(fowMesh, Matrix.Identity, copyMaterial, subMesh: 0, pass, fowBlendProp);
    }
}
