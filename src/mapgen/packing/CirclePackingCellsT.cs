namespace Trelm.MapGen;

/// <summary>A packing whose circles have custom data.</summary>
public sealed class CirclePackingCellsT<T>(CirclePackingCells.RandomMethod method = CirclePackingCells.RandomMethod.Normal)
    : CirclePackingCells(method)
{
    protected override CircleProxy CreateNewCircle() => new CircleProxyT<T>();
}
