namespace Trelm.Battle;

/// <summary>The gun is destroyed.</summary>
public sealed class ArtilleryStateDead : VehicleStateDead<InstancedArtillery>
{
    protected override bool ShakesCamera => false;
}
