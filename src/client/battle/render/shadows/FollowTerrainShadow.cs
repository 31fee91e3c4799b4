namespace Trelm.Battle;

/// <summary>Keeps a flat picture of a shadow just above the ground, even when its parent object moves up or down.</summary>
public sealed class FollowTerrainShadow : Component
{
    /// <summary>Height of the shadow's picture above the ground, so that the ground does not cover it.</summary>
    const float Height = 0.1f;

    protected override void OnFrame() => Transform.Position = Transform.Position with { Y = Height };
}
