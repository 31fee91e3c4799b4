namespace Trelm.Battle;

/// <summary>The gun is hit for the last time, and its crew with it.</summary>
public sealed class TowedArtilleryStateDead : VehicleStateDead<InstancedTowedArtillery>
{
    protected override int Ways => 1;
    protected override bool ShakesCamera => false;
}
