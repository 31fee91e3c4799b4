namespace Trelm.Content;

/// <summary>Sets the maximum level of detail of all shaders in every frame in which its object is active.</summary>
public sealed class ShaderLOD : Component
{
    public int lodlevel;

    protected override void OnFrame() => Shader.MaximumLod = lodlevel;
}
