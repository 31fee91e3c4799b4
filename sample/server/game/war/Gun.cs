namespace Trelm.Sample.Server.Game;

/// <summary>One figure's weapon in a fight.</summary>
sealed class Gun
{
    /// <summary>Seconds until the next hit.</summary>
    public float Wait;

    /// <summary>Hits left in the clip.</summary>
    public int Clip;

    public bool IsReloading;

    /// <summary>The number of the figure that it aims at; 0 for none.</summary>
    public uint Target;
}
