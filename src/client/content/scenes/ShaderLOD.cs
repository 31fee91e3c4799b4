namespace Trelm.Content;

/// <summary>Sets the highest level of detail that all shaders may use, as long as its object is active.</summary>
public sealed class ShaderLOD : Component
{
    public int lodlevel;

    protected override void OnFrame() => Shader.MaximumLod = lodlevel;
}
