using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <summary>
    /// Records the commands that draw the borders and the animations of the territory in a rectangle of the ground. Returns false if there
    /// was nothing to draw.
    /// </summary>
    public bool DrawBorder(float minX, float minY, float maxX, float maxY,
        Material borderMat, Material borderAnimMat, Material borderUnionAnimMat, CommandBuffer cb)
    {
        // Reset the flag for the next frame. It is set again before each draw while a village of the territory is in view.
        if (!isVisible) return false;
        isVisible = false;
        GenerateBorderMesh();
        Vector2 min = new(minX, minY), max = new(maxX, maxY);
        var hasDrawn = false;
        foreach (var anim in unionAnims)
        {
            if (!IsInView(anim.boundsMin, anim.boundsMax)) continue;
            DrawAnim(anim, cb, borderAnimMat, borderUnionAnimMat);
            hasDrawn = true;
        }
        var block = AreaCollection.materialPB;
        block.Clear();
        // Land that no road connects to a base has a colour of its own.
        var cutOffColor = World.resources!.obsoletedAreasColor;
        foreach (var loop in borderProxies)
        {
            // DrawAnim() has drawn this border with its animation.
            if (loop.isAnimating) continue;
            if (!IsInView(loop.boundsMin, loop.boundsMax)) continue;
            block.SetColor(MapShader.TargetOuterColor, loop.isBaseReachable ? outerColor : cutOffColor);
            block.SetColor(MapShader.TargetInnerColor, loop.isBaseReachable ? innerColor : cutOffColor);
            loop.Draw(borderMat, block, cb);
            hasDrawn = true;
        }
        return hasDrawn;

        // The result is -1 for rectangles that are apart.
        bool IsInView(Vector2 boundsMin, Vector2 boundsMax) => MathUtils.AABBIntersect(boundsMin, boundsMax, min, max) != -1;
    }

    /// <summary>Builds the meshes of new loops, or of all loops if the map was moved.</summary>
    public void GenerateBorderMesh()
    {
        if (isMeshGenerated && !isRegenerating) return;
        foreach (var loop in borderProxies)
        {
            if (loop.meshes is not null && !isRegenerating) continue;
            foreach (var mesh in loop.meshes ?? []) EngineObject.DestroyNow(mesh);
            loop.meshes = [];
            collectionInst.GenerateMesh(loop.meshes, loop.border!, out loop.boundsMin, out loop.boundsMax);
        }
        isMeshGenerated = true;
        isRegenerating = false;
    }

    /// <summary>
    /// Records the commands that draw the land and the border of a village while it joins or leaves. The territory itself does not draw
    /// this border until the animation ends.
    /// </summary>
    /// <param name="borderAnimMat">Material for the border.</param>
    /// <param name="borderUnionAnimMat">Material for the land of the village.</param>
    public void DrawAnim(AnimaProxy anim, CommandBuffer cb, Material borderAnimMat, Material borderUnionAnimMat)
    {
        var landBlock = AreaCollection.drawAnimUnionPB;
        SetAnimationValues(landBlock, anim);
        landBlock.SetFloat(MapShader.HighLightMultiplier, World.unionAreaMultiplier.Evaluate(anim.updateTime));
        landBlock.SetFloat(MapShader.HighLightFade, World.unionAreaFade.Evaluate(anim.updateTime));
        // The current shaders do not use this fade.
        landBlock.SetFloat(MapShader.MergedBorderFade, World.unionBorderFade.Evaluate(anim.updateTime));

        // Draw a hexagon for each node of the village. The shader receives the columns and rows in batches that fill the shared array.
        var coords = World2D.InstancingTransParams;
        var count = 0;
        for (var i = 0; i < anim.nodes.Count; i++)
        {
            var (x, y) = collection.GetLocalCoord(anim.nodes[i]);
            coords[count] = new(x, y, 0f, 0f);
            count++;
            var isLastNode = i == anim.nodes.Count - 1;
            if (count < coords.Length && !isLastNode) continue;
            landBlock.SetVectors(MapShader.TransParams, coords.AsSpan(0, count));
            var matrices = World2D.IdentityMatrices.AsSpan(0, count);
            cb.DrawInstances(World.hexagonMesh!, matrices, borderUnionAnimMat, subMesh: 0, pass: 0, landBlock);
            count = 0;
        }

        if (anim.border is not { } loop) return;
        loop.isAnimating = true;
        var borderBlock = AreaCollection.materialPB;
        borderBlock.Clear();
        SetAnimationValues(borderBlock, anim);
        loop.Draw(borderAnimMat, borderBlock, cb);
    }

    /// <summary>Passes the progress of an animation and the colours before and after it to a shader.</summary>
    void SetAnimationValues(PropertyBlock block, AnimaProxy anim)
    {
        var changedPart = World.unionBorderThreshold.Evaluate(anim.updateTime);
        var size = anim.boundsMax - anim.boundsMin;
        var neutralColor = World.resources!.neutraledAreasColor;
        // Land whose value in the gradient texture is below this threshold has the colours of the territory. The threshold rises from 0 to
        // 1 when a village joins, and falls from 1 to 0 when a village leaves.
        block.SetFloat(MapShader.Threshold, anim.isCollapsing ? 1f - changedPart : changedPart);
        block.SetVector(MapShader.GradientTexBounds, new(anim.boundsMin, 1f / size.X, 1f / size.Y));
        block.SetTexture(MapShader.GradientTex, anim.gradientRT);
        block.SetColor(MapShader.TargetOuterColor, outerColor);
        block.SetColor(MapShader.TargetInnerColor, innerColor);
        // These colours are for the land above the threshold. The current shaders do not use them, because they draw nothing there.
        block.SetColor(MapShader.MergedOuterColor, neutralColor);
        block.SetColor(MapShader.MergedInnerColor, neutralColor);
    }
}
