namespace Trelm.Engine;

/// <summary>
/// Shader values for a single draw or renderer, which take precedence over those of the material. Methods that accept a block copy it, so
/// the same block can be changed and used again.
/// </summary>
public sealed class PropertyBlock
{
    internal readonly PropertyTable Table = new();

    public void Clear() => Table.Clear();

    public void SetFloat(ShaderProperty property, float value) => Table.Set(property.Number, new Vector4(value, 0f, 0f, 0f));
    public void SetColor(ShaderProperty property, Color value) => Table.Set(property.Number, (Vector4)value);
    public void SetVector(ShaderProperty property, Vector4 value) => Table.Set(property.Number, value);
    public void SetTexture(ShaderProperty property, Texture? value) => Table.Set(property.Number, value);

    /// <summary>Sets an array property. In an instanced draw, each instance uses one element of the array.</summary>
    public void SetVectors(ShaderProperty property, ReadOnlySpan<Vector4> values) => Table.Set(property.Number, values);

    public float GetFloat(ShaderProperty property) => GetVector(property).X;
    public Color GetColor(ShaderProperty property) => GetVector(property);
    public Vector4 GetVector(ShaderProperty property) => Table.TryGet(property.Number, out Vector4 value) ? value : default;
}
