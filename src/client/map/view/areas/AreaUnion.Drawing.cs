namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <summary>Once a frame: lets the animations go on.</summary>
    public void Update() { }

    /// <inheritdoc cref="AreaCollectionInstance.DrawAreaUnion"/>
    public bool DrawBorder(float minX, float minY, float maxX, float maxY, Material borderMat, Material borderAnimMat, Material borderUnionAnimMat, CommandBuffer cb) => false;
}
