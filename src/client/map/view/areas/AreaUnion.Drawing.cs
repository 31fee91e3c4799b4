using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <inheritdoc cref="AreaCollectionInstance.DrawAreaUnion"/>
    public bool DrawBorder(float minX, float minY, float maxX, float maxY, Material borderMat, Material borderAnimMat, Material borderUnionAnimMat, CommandBuffer cb)
    {
        if (!isVisible) return false;
        isVisible = false;
        GenerateBorderMesh();
        Vector2 min = new(minX, minY), max = new(maxX, maxY);
        var hasDrawn = false;
        foreach (var anim in unionAnims)
        {
            if (MathUtils.AABBIntersect(anim.boundsMin, anim.boundsMax, min, max) == -1) continue;
            DrawAnim(anim, cb, borderAnimMat, borderUnionAnimMat);
            hasDrawn = true;
        }
        var block = AreaCollection.materialPB;
        block.Clear();
        var cutOff = World.resources!.obsoletedAreasColor;
        foreach (var loop in borderProxies)
        {
            if (loop.isAnimating || MathUtils.AABBIntersect(loop.boundsMin, loop.boundsMax, min, max) == -1) continue;
            block.SetColor(MapShader.TargetOuterColor, loop.isBaseReachable ? outerColor : cutOff);
            block.SetColor(MapShader.TargetInnerColor, loop.isBaseReachable ? innerColor : cutOff);
            loop.Draw(borderMat, block, cb);
            hasDrawn = true;
        }
        return hasDrawn;
    }

    /// <summary>Builds the meshes of new loops, or of all loops if the map was moved.</summary>
    public void GenerateBorderMesh()
    {
        if (isMeshGenerated && !isRegenerating) return;
        foreach (var loop in borderProxies)
        {
            if (loop.meshes is not null && !isRegenerating) continue;
            foreach (var mesh in loop.meshes ?? []) EngineObject.DestroyNow(mesh);
            collectionInst.GenerateMesh(loop.meshes = [], loop.border!, out loop.boundsMin, out loop.boundsMax);
        }
        (isMeshGenerated, isRegenerating) = (true, false);
    }

    public void DrawAnim(AnimaProxy anim, CommandBuffer cb, Material borderAnimMat, Material borderUnionAnimMat)
    {
        var area = AreaCollection.drawAnimUnionPB;
        SetAnim(area, anim);
        area.SetFloat(MapShader.HighLightMultiplier, World.unionAreaMultiplier.Evaluate(anim.updateTime));
        area.SetFloat(MapShader.HighLightFade, World.unionAreaFade.Evaluate(anim.updateTime));
        area.SetFloat(MapShader.MergedBorderFade, World.unionBorderFade.Evaluate(anim.updateTime));
        var places = World2D.InstancingTransParams;
        for (int i = 0, count = 0; i < anim.nodes.Count; i++)
        {
            var (x, y) = collection.GetLocalCoord(anim.nodes[i]);
            places[count++] = new(x, y, 0f, 0f);
            if (count < places.Length && i < anim.nodes.Count - 1) continue;
            area.SetVectors(MapShader.TransParams, places.AsSpan(0, count));
            cb.DrawInstances(World.hexagonMesh!, World2D.IdentityMatrices.AsSpan(0, count), borderUnionAnimMat, 0, 0, area);
            count = 0;
        }
        if (anim.border is not { } loop) return;
        loop.isAnimating = true;
        AreaCollection.materialPB.Clear();
        SetAnim(AreaCollection.materialPB, anim);
        loop.Draw(borderAnimMat, AreaCollection.materialPB, cb);
    }

    void SetAnim(PropertyBlock block, AnimaProxy anim)
    {
        var (time, size, nobody) = (World.unionBorderThreshold.Evaluate(anim.updateTime), anim.boundsMax - anim.boundsMin, World.resources!.neutraledAreasColor);
        block.SetFloat(MapShader.Threshold, anim.isCollapsing ? 1f - time : time);
        block.SetVector(MapShader.GradientTexBounds, new(anim.boundsMin, 1f / size.X, 1f / size.Y));
        block.SetTexture(MapShader.GradientTex, anim.gradientRT);
        block.SetColor(MapShader.TargetOuterColor, outerColor);
        block.SetColor(MapShader.TargetInnerColor, innerColor);
        block.SetColor(MapShader.MergedOuterColor, nobody);
        block.SetColor(MapShader.MergedInnerColor, nobody);
    }
}
