namespace Trelm.Battle;

/// <summary>The gun is hit for the last time.</summary>
public sealed class ArtilleryStateDead : VehicleStateDead<InstancedArtillery>
{
    protected override bool ShakesCamera => false;
}
