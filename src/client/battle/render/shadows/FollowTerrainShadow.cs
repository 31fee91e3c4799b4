namespace Trelm.Battle;

/// <summary>Keeps a shadow, which is a flat picture here, just above the ground, even when its parent object moves up or down.</summary>
public sealed class FollowTerrainShadow : Component
{
    /// <summary>Height of the picture above the ground, so that the ground does not cover it.</summary>
    const float Height = 0.1f;

    protected override void OnFrame() => Transform.Position = Transform.Position with { Y = Height };
}
