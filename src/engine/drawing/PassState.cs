namespace Trelm.Engine;

/// <summary>The blending, depth and culling settings of a shader pass.</summary>
readonly record struct PassState()
{
    public BlendFactor Source { get; init; } = BlendFactor.One;
    public BlendFactor Target { get; init; }
    public BlendFactor SourceAlpha { get; init; } = BlendFactor.One;
    public BlendFactor TargetAlpha { get; init; }
    public DepthTest DepthTest { get; init; } = DepthTest.LessEqual;
    public bool DepthWrite { get; init; } = true;
    public CullMode Cull { get; init; } = CullMode.Back;
    public float DepthOffset { get; init; }

    public bool Blends =>
        Source != BlendFactor.One || Target != BlendFactor.Zero || SourceAlpha != BlendFactor.One || TargetAlpha != BlendFactor.Zero;
}
