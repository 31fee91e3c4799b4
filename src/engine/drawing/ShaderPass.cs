namespace Trelm.Engine;

/// <summary>One pass of a shader, with its compiled variants.</summary>
sealed class ShaderPass
{
    /// <summary>The value of <see cref="DepthTestId"/> when no material property holds the depth test.</summary>
    public const int NoProperty = -1;

    public required string Name { get; init; }
    public required PassState State { get; init; }

    /// <summary>
    /// Id of the material property that holds the depth test, or <see cref="NoProperty"/> when <see cref="State"/> determines it.
    /// </summary>
    public int DepthTestId { get; init; } = NoProperty;

    /// <summary>The pass is skipped when this is higher than <see cref="Shader.MaximumLod"/>.</summary>
    public int Lod { get; init; }

    /// <summary>
    /// The compiled variants by keyword mask. A variant that failed to compile is stored as null, so that its error is logged only once.
    /// </summary>
    public Dictionary<ulong, GlProgram?> Programs { get; } = [];
}
