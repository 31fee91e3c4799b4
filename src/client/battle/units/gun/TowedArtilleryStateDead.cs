namespace Trelm.Battle;

/// <summary>The gun is destroyed, and its crew dies.</summary>
public sealed class TowedArtilleryStateDead : VehicleStateDead<InstancedTowedArtillery>
{
    protected override int AnimationCount => 1;
    protected override bool ShakesCamera => false;
}
