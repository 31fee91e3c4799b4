using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>
/// The plan of a map, as a designer writes it. Everything else follows from it by rules. Places are in world units, with (0, 0) in the
/// middle of the map.
/// </summary>
sealed class IslandPlan
{
    /// <summary>A single decoration, which stands on the node nearest to the given place.</summary>
    public sealed class Thing
    {
        public string kind = "";
        public Vector2 at;

        /// <summary>Rotation in steps of 60 degrees.</summary>
        public int turn;

        /// <summary>Radius around the decoration that is kept free of trees and mountains.</summary>
        public float room = 5f;
    }

    /// <summary>Half the island's width and depth. The coast then gets an irregular shape.</summary>
    public Vector2 radius = new(1250f, 690f);
    public int width = 600, height = 400, villages = 350;

    /// <summary>Number of nodes along each side of a tile, which is one file of the map.</summary>
    public int tile = 100;
    public uint seed = 1;

    /// <summary>Lines of mountains, and rivers from their source to their mouth.</summary>
    public Vector2[][] ridges = [], rivers = [];
    public float ridgeWidth = 48f;

    /// <summary>Half the width of a river at its source, and by how much this grows until its mouth.</summary>
    public Vector2 riverWidth = new(1.8f, 2.7f);

    /// <summary>
    /// Replaces the single island by discs (x, z, radius) of land, or of water where the radius is negative. Later discs cover earlier
    /// ones.
    /// </summary>
    public Vector3[] land = [];

    /// <summary>How irregular the coast of the discs is, as a share of the map's width.</summary>
    public float straying = 0.31f;

    /// <summary>By how much woods and meadows are smaller than on the island: 2 halves their size.</summary>
    public float grain = 1f;

    /// <summary>Place of the player's city.</summary>
    public Vector2 home;

    /// <summary>
    /// Replaces the villages by cities. Each entry gives the level of some cities, their number, and how far apart they are.
    /// </summary>
    public Vector3[] cities = [];

    /// <summary>The start and the end of the railway and of the highway. Both follow the roads of the map.</summary>
    public Vector2[] railway = [], highway = [];

    /// <summary>Lines of trenches, which the client shows only while there is war.</summary>
    public Vector2[][] trenches = [];

    /// <summary>Lines of footpaths.</summary>
    public Vector2[][] paths = [];
    public Thing[] things = [];
    public bool isSnowy;

    /// <summary>World units for each texel of the map's picture.</summary>
    public float texel = 1.5f;
}
