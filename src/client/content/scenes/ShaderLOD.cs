namespace Trelm.Content;

/// <summary>Holds the level of detail of all shaders where its object wants it.</summary>
public sealed class ShaderLOD : Component
{
    public int lodlevel;

    protected override void OnFrame() => Shader.MaximumLod = lodlevel;
}
