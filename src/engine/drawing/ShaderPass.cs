namespace Trelm.Engine;

/// <summary>One way of drawing with a shader, and its compiled variants by keyword mask.</summary>
sealed class ShaderPass
{
    public required string Name { get; init; }
    public required PassState State { get; init; }

    /// <summary>The property that holds the depth test, or -1 where it is fixed.</summary>
    public int DepthTestId { get; init; } = -1;

    /// <summary>Left out of pictures when the greatest allowed level of detail is lower.</summary>
    public int Lod { get; init; }

    /// <summary>A variant that failed to compile is kept as null: it is reported once.</summary>
    public Dictionary<ulong, GlProgram?> Programs { get; } = [];
}
