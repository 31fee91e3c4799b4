namespace Trelm.Engine;

/// <summary>
/// The blending, depth and culling settings of a shader pass. A new pixel is multiplied by the source factor, the existing pixel by the
/// target factor, and the sum is stored. The alpha channel has factors of its own.
/// </summary>
readonly record struct PassState()
{
    public BlendFactor Source { get; init; } = BlendFactor.One;
    public BlendFactor Target { get; init; }
    public BlendFactor SourceAlpha { get; init; } = BlendFactor.One;
    public BlendFactor TargetAlpha { get; init; }
    public DepthTest DepthTest { get; init; } = DepthTest.LessEqual;
    public bool DepthWrite { get; init; } = true;
    public CullMode Cull { get; init; } = CullMode.Back;

    /// <summary>Moves pixels away from the camera for the depth test, or towards it when negative. 0 switches this off.</summary>
    public float DepthOffset { get; init; }

    /// <summary>True when the existing pixels have an influence on the result.</summary>
    public bool Blends =>
        Source != BlendFactor.One || Target != BlendFactor.Zero || SourceAlpha != BlendFactor.One || TargetAlpha != BlendFactor.Zero;
}
