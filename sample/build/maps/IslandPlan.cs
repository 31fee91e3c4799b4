using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>
/// The plan of a map, which a designer writes as JSON. All details follow from the plan by rules. Places are in world units, and (0, 0) is
/// the centre of the map.
/// </summary>
sealed class IslandPlan
{
    /// <summary>Half the width and half the depth of the island, before its coast becomes irregular.</summary>
    public Vector2 radius = new(1250f, 690f);

    /// <summary>Size of the map in nodes.</summary>
    public int width = 600, height = 400;

    /// <summary>Number of villages.</summary>
    public int villages = 350;

    /// <summary>Number of nodes along the sides of a tile. Each tile of the map is a file.</summary>
    public int tile = 100;

    /// <summary>Seed for all random choices. Another number gives another map from the same plan.</summary>
    public uint seed = 1;

    /// <summary>The lines along which mountains stand.</summary>
    public Vector2[][] ridges = [];

    /// <summary>The lines of the rivers, from their source to their mouth.</summary>
    public Vector2[][] rivers = [];

    /// <summary>Greatest distance of a mountain from the line of its ridge.</summary>
    public float ridgeWidth = 48f;

    /// <summary>Half the width of a river at its source, and how much is added until its mouth.</summary>
    public Vector2 riverWidth = new(1.8f, 2.7f);

    /// <summary>
    /// Discs of land (x, z, radius) that replace the single island. A disc with a negative radius is water. Later discs cover earlier ones.
    /// </summary>
    public Vector3[] land = [];

    /// <summary>
    /// How irregular the coast is, as a share of the map's width. This is only used if the map has discs of <see cref="land"/>.
    /// </summary>
    public float straying = 0.31f;

    /// <summary>Factor that makes the woods smaller and more numerous: 2 halves their size.</summary>
    public float grain = 1f;

    /// <summary>Place of the player's city.</summary>
    public Vector2 home;

    /// <summary>
    /// If set, the map has cities instead of villages. Each entry contains the level of some cities, their number, and the least distance
    /// between them.
    /// </summary>
    public Vector3[] cities = [];

    /// <summary>Two places. The roads that connect them become a railway. Empty for a map without a railway.</summary>
    public Vector2[] railway = [];

    /// <summary>Two places. The roads that connect them become a highway. Empty for a map without a highway.</summary>
    public Vector2[] highway = [];

    /// <summary>Lines of trenches. The client shows them only during a war.</summary>
    public Vector2[][] trenches = [];

    /// <summary>Lines of footpaths.</summary>
    public Vector2[][] paths = [];
    public Thing[] things = [];
    public bool isSnowy;

    /// <summary>World units for each texel of the map's picture.</summary>
    public float texel = 1.5f;

    /// <summary>A single decoration. It stands on the node that is nearest to its place.</summary>
    public sealed class Thing
    {
        public string kind = "";
        public Vector2 at;

        /// <summary>Rotation in steps of 60 degrees.</summary>
        public int turn;

        /// <summary>Distance around the decoration in which no trees or mountains stand.</summary>
        public float room = 5f;
    }
}
