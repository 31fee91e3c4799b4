namespace Trelm.Engine;

/// <summary>
/// Writes the matrices of instances to the arrays from which shaders read them: one array for each of the first three matrix rows. The
/// fourth row is always the same.
/// </summary>
readonly ref struct PlaceRows(PropertyTable values, int count)
{
    static readonly int row0 = ShaderProperty.Id("placeRow0"), row1 = ShaderProperty.Id("placeRow1"), row2 = ShaderProperty.Id("placeRow2");

    readonly Span<Vector4> x = values.Resize(row0, count), y = values.Resize(row1, count), z = values.Resize(row2, count);

    public void Set(int instance, in Matrix place)
    {
        x[instance] = place.GetRow(0);
        y[instance] = place.GetRow(1);
        z[instance] = place.GetRow(2);
    }
}
