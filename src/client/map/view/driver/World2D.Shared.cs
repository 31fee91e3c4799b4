using Trelm.Foundation;

namespace Trelm.Map;

// What all that draw on the map lend each other: one at a time, and nothing stays in it.
public sealed partial class World2D
{
    /// <summary>The most instances in a draw.</summary>
    public const int MAX_INSTANCING_COUNT = 128;

    /// <summary>Shaders place instances by their parameters, so these stay the identity: whoever moves one moves it back.</summary>
    public static readonly Matrix[] IdentityMatrices = [.. Enumerable.Repeat(Matrix.Identity, MAX_INSTANCING_COUNT)];

    /// <summary>Values for the instances of a draw; filled anew for each.</summary>
    public static readonly Vector4[] InstancingTransParams = new Vector4[MAX_INSTANCING_COUNT], InstancingTexParams = new Vector4[MAX_INSTANCING_COUNT];

    /// <summary>Cleared by each user before use: draws copy it.</summary>
    public static readonly PropertyBlock bakeMaterialPropBlock = new();

    /// <summary>The villages in view.</summary>
    public readonly List<AreaInstance> visibleAreas = new(32);

    /// <summary>Lent to whoever asks for points in the fog; the next one who asks overwrites it.</summary>
    public readonly List<AreaFogPoint> cachedFogPoints = new(64);

    public readonly ObjectPoolT<Chunk2D> chunkPools = new();

    /// <summary>The heights in view, for ground and ocean.</summary>
    public readonly BakeFrustumHmap bakeHeightCommand = new();

    public readonly BakeFrustumDiffuse bakeDiffuseCommand = new();

    /// <summary>A square of one unit on the ground around the origin, plain and with 16 x 16 parts, and a node's hexagon.</summary>
    public Mesh? quadMesh { get; private set; }

    /// <inheritdoc cref="quadMesh"/>
    public Mesh? terrainMesh { get; private set; }

    /// <inheritdoc cref="quadMesh"/>
    public Mesh? hexagonMesh { get; private set; }
}
