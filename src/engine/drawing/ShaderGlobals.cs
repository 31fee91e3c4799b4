namespace Trelm.Engine;

/// <summary>
/// Shader values for everything that is drawn. A global value is only used when neither the property block nor the material nor the shader
/// has a value for the property.
/// </summary>
public static class ShaderGlobals
{
    internal static readonly PropertyTable Table = new();

    static ShaderGlobals() => App.RunEnded += Table.Clear;

    public static void SetFloat(ShaderProperty property, float value) => Table.Set(property.Number, new Vector4(value, 0f, 0f, 0f));
    public static void SetColor(ShaderProperty property, Color value) => Table.Set(property.Number, (Vector4)value);
    public static void SetVector(ShaderProperty property, Vector4 value) => Table.Set(property.Number, value);
    public static void SetTexture(ShaderProperty property, Texture? value) => Table.Set(property.Number, value);

    public static float GetFloat(ShaderProperty property) => GetVector(property).X;
    public static Vector4 GetVector(ShaderProperty property) => Table.TryGet(property.Number, out Vector4 value) ? value : default;
}
