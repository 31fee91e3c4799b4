namespace Trelm.MapGen;

/// <summary>Circles that carry something along.</summary>
public sealed class CirclePackingCellsT<T>(CirclePackingCells.RandomMethod method = CirclePackingCells.RandomMethod.Normal) : CirclePackingCells(method)
{
    protected override CircleProxy CreateNewCircle() => new CircleProxyT<T>();
}
