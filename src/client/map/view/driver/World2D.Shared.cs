using Trelm.Foundation;

namespace Trelm.Map;

// Buffers and meshes for all code that draws on the map. Only one caller can use a buffer at a time, and the contents are lost afterwards.
public sealed partial class World2D
{
    /// <summary>Maximum number of instances in one draw.</summary>
    public const int MAX_INSTANCING_COUNT = 128;

    /// <summary>
    /// Matrices for instanced draws. Shaders read the position of each instance from <see cref="InstancingTransParams"/>, so all of these
    /// are identity matrices. Code that changes one must restore it afterwards.
    /// </summary>
    public static readonly Matrix[] IdentityMatrices = [.. Enumerable.Repeat(Matrix.Identity, MAX_INSTANCING_COUNT)];

    /// <summary>Shader values for each instance of a draw. Every draw fills the arrays again.</summary>
    public static readonly Vector4[]
        InstancingTransParams = new Vector4[MAX_INSTANCING_COUNT], InstancingTexParams = new Vector4[MAX_INSTANCING_COUNT];

    /// <summary>Shader values for a single draw. Draws copy the block, so it can be reused at once, but it must be cleared first.</summary>
    public static readonly PropertyBlock bakeMaterialPropBlock = new();

    /// <summary>The villages in view.</summary>
    public readonly List<AreaInstance> visibleAreas = new(32);

    /// <summary>Result list for queries of points in the fog. Each query overwrites the result of the one before.</summary>
    public readonly List<AreaFogPoint> cachedFogPoints = new(64);

    public readonly ObjectPoolT<Chunk2D> chunkPools = new();

    /// <summary>Draws the height map of the ground in view, which the shaders of ground and ocean read.</summary>
    public readonly BakeFrustumHmap bakeHeightCommand = new();

    public readonly BakeFrustumDiffuse bakeDiffuseCommand = new();

    /// <summary>A flat square around the origin with a side of 1.</summary>
    public Mesh? quadMesh { get; private set; }

    /// <summary>The same square as <see cref="quadMesh"/>, but divided into 16 x 16 parts, so that shaders can bend it.</summary>
    public Mesh? terrainMesh { get; private set; }

    /// <summary>A flat hexagon around the origin with the size of a node.</summary>
    public Mesh? hexagonMesh { get; private set; }
}
