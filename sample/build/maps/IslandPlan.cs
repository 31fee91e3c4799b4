using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>What a designer draws of an island; the rest follows by rules. Lines are in units of the ground, whose middle is (0, 0).</summary>
sealed class IslandPlan
{
    /// <summary>Half the island's width and depth, before its coast is frayed.</summary>
    public Vector2 radius = new(1250f, 690f);
    public int width = 600, height = 400, villages = 350;
    public uint seed = 1;

    /// <summary>Chains of mountains, and rivers from their source to their mouth.</summary>
    public Vector2[][] ridges = [], rivers = [];
}
