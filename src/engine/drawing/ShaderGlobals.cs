namespace Trelm.Engine;

/// <summary>Shader values for everything that is drawn; they count where neither block nor material has one.</summary>
public static class ShaderGlobals
{
    internal static readonly PropertyTable Table = new();

    public static void SetFloat(ShaderProperty property, float value) => Table.Set(property.Number, new Vector4(value, 0f, 0f, 0f));
    public static void SetInt(ShaderProperty property, int value) => SetFloat(property, value);
    public static void SetColor(ShaderProperty property, Color value) => Table.Set(property.Number, (Vector4)value);
    public static void SetVector(ShaderProperty property, Vector4 value) => Table.Set(property.Number, value);
    public static void SetTexture(ShaderProperty property, Texture? value) => Table.Set(property.Number, value);
    public static void SetMatrix(ShaderProperty property, in Matrix value) => Table.Set(property.Number, [value.Column0, value.Column1, value.Column2, value.Column3]);
    public static void SetVectors(ShaderProperty property, ReadOnlySpan<Vector4> values) => Table.Set(property.Number, values);

    public static float GetFloat(ShaderProperty property) => GetVector(property).X;
    public static Color GetColor(ShaderProperty property) => GetVector(property);
    public static Vector4 GetVector(ShaderProperty property) => Table.TryGet(property.Number, out Vector4 value) ? value : default;
    public static Texture? GetTexture(ShaderProperty property) => Table.TryGet(property.Number, out Texture? value) ? value : null;
}
