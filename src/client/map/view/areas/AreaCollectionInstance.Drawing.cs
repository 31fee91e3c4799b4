namespace Trelm.Map;

public sealed partial class AreaCollectionInstance
{
    /// <summary>Draws the territories into the border target; false where there was nothing to draw.</summary>
    public bool DrawAreaUnion(float minX, float minY, float maxX, float maxY, Material borderMat, Material borderAnimMat, Material borderUnionAnimMat, CommandBuffer cb) => false;

    /// <summary>Draws a village's own outline while it blinks.</summary>
    public bool DrawAreaBorder(int areaIdx, Material mat, CommandBuffer cb) => false;

    /// <summary>Draws the village's roads, except those that another village has drawn in this frame.</summary>
    public void DrawAreaPaths(int areaIdx, Material?[] matDict, int layer, float pathWidthWeight) { }

    /// <summary>Lets the village's roads be drawn again.</summary>
    public void ClearAreaPathFlags(int areaIdx) { }

    /// <summary>Draws railways and highways as they are seen from afar.</summary>
    public void DrawThumbnailAreaPaths(Material?[] matDict, int layer, float scale) { }
}
