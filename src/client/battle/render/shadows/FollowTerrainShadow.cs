namespace Trelm.Battle;

/// <summary>Keeps a shadow that consists of a flat picture just above the ground, whatever its parent does.</summary>
public sealed class FollowTerrainShadow : Component
{
    const float Height = 0.1f;

    protected override void OnFrame() => Transform.Position = Transform.Position with { Y = Height };
}
