namespace Trelm.Scripts;

/// <summary>Lets scripts set the values in a block of shader properties by name, and pass the block to renderers.</summary>
public static class PropertyBlockExtension
{
    [Exposed] public static void SetFloat(this PropertyBlock block, string property, float value) => block.SetFloat(property, value);
    [Exposed] public static void SetColor(this PropertyBlock block, string property, Color value) => block.SetColor(property, value);
    [Exposed] public static void SetVector(this PropertyBlock block, string property, Vector4 value) => block.SetVector(property, value);
    [Exposed] public static void SetTexture(this PropertyBlock block, string property, Texture? value) => block.SetTexture(property, value);
    [Exposed] public static void Clear(this PropertyBlock block) => block.Clear();
}
