namespace Trelm.Scripts;

/// <summary>Scripts fill blocks of shader values by name, and hand them to renderers.</summary>
public static class PropertyBlockExtension
{
    [Exposed] public static void SetFloat(this PropertyBlock block, string property, float value) => block.SetFloat(property, value);
    [Exposed] public static void SetColor(this PropertyBlock block, string property, Color value) => block.SetColor(property, value);
    [Exposed] public static void SetVector(this PropertyBlock block, string property, Vector4 value) => block.SetVector(property, value);
    [Exposed] public static void SetTexture(this PropertyBlock block, string property, Texture? value) => block.SetTexture(property, value);
    [Exposed] public static void Clear(this PropertyBlock block) => block.Clear();
}
