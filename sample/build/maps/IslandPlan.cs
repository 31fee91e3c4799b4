using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>What a designer draws of a map; the rest follows by rules. Lines are in units of the ground, whose middle is (0, 0).</summary>
sealed class IslandPlan
{
    /// <summary>A single thing, by its kind, at the node nearest to a place.</summary>
    public sealed class Thing
    {
        public string kind = "";
        public Vector2 at;

        /// <summary>By 60 degrees.</summary>
        public int turn;

        /// <summary>Around it stand neither trees nor mountains.</summary>
        public float room = 5f;
    }

    /// <summary>Half the island's width and depth, before its coast is frayed.</summary>
    public Vector2 radius = new(1250f, 690f);
    public int width = 600, height = 400, villages = 350;

    /// <summary>Nodes along the side of a tile.</summary>
    public int tile = 100;
    public uint seed = 1;

    /// <summary>Chains of mountains, and rivers from their source to their mouth.</summary>
    public Vector2[][] ridges = [], rivers = [];
    public float ridgeWidth = 48f;

    /// <summary>Half a river's width at its source, and what it gains on its way.</summary>
    public Vector2 riverWidth = new(1.8f, 2.7f);

    /// <summary>Takes the place of the one island: discs (x, z, radius) of land, or of water where the radius is below 0, each drawn over those before it.</summary>
    public Vector3[] land = [];

    /// <summary>How far such a coast strays, as a share of the map's width.</summary>
    public float straying = 0.31f;

    /// <summary>How much smaller than on the island woods and meadows are.</summary>
    public float grain = 1f;

    /// <summary>Where the player's city is.</summary>
    public Vector2 home;

    /// <summary>Take the place of villages: the level of the cities, how many, and how far apart.</summary>
    public Vector3[] cities = [];

    /// <summary>From where to where these lead, over the roads.</summary>
    public Vector2[] railway = [], highway = [];

    /// <summary>Fronts that are dug in while there is war.</summary>
    public Vector2[][] trenches = [];

    /// <summary>Lines that people have trodden.</summary>
    public Vector2[][] paths = [];
    public Thing[] things = [];
    public bool isSnowy;

    /// <summary>The ground under a point of the map's picture.</summary>
    public float texel = 1.5f;
}
