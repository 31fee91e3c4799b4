namespace Trelm.Sample.Server.Game;

/// <summary>The state of one figure's weapon in a fight.</summary>
sealed class Gun
{
    /// <summary>Seconds until the next shot.</summary>
    public float Wait;

    /// <summary>Shots left in the clip. Every shot hits.</summary>
    public int Clip;

    public bool IsReloading;

    /// <summary>Number of the enemy figure that the weapon aims at, from 1, or 0 for none.</summary>
    public uint Target;
}
