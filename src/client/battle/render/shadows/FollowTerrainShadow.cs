namespace Trelm.Battle;

/// <summary>Keeps a painted shadow right above the ground.</summary>
public sealed class FollowTerrainShadow : Component
{
    const float Height = 0.1f;

    protected override void OnFrame() => Transform.Position = Transform.Position with { Y = Height };
}
