namespace Trelm.Sample.Server.Game;

/// <summary>The state of one figure's weapon in a fight.</summary>
sealed class Gun
{
    /// <summary>Seconds until the next hit.</summary>
    public float Wait;

    /// <summary>Hits left in the clip.</summary>
    public int Clip;

    public bool IsReloading;

    /// <summary>Number of the enemy figure that the weapon aims at, from 1, or 0 for none.</summary>
    public uint Target;
}
