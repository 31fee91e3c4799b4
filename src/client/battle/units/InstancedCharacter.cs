using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Base class of everything that is shown as an animated character. Thousands of these characters are drawn together by GPU instancing.
/// </summary>
[Exposed]
public class InstancedCharacter
{
    /// <summary>The animated meshes. Null while this object is in its pool, and always null for a building.</summary>
    internal InstancedThread.Character? m_character;

    /// <summary>True when the character has meshes and an animation clip was started.</summary>
    public bool isReady => m_character is { isReady: true };

    /// <summary>Advances the animation of a character that is drawn. Returns true once a clip that does not loop has ended.</summary>
    /// <param name="dt">Seconds since the last update, which can be longer than one frame.</param>
    public virtual bool Update(float dt, bool isDraw)
    {
        if (m_character is not { } character) return false;
        // InstancedThread adds the time of this frame itself, so pass only the time of the frames that were skipped before.
        var missedTime = MathF.Max(0f, dt - Clock.Delta);
        InstancedThread.Running?.UpdateCharacter(character, isDraw, missedTime);
        return character.animationFinished;
    }

    /// <inheritdoc cref="InstancedThread.Character.PlayAnimation"/>
    public void PlayAnimation(int animIdx, bool looping, float transitionTime, float speedScale) =>
        m_character?.PlayAnimation(animIdx, looping, transitionTime, speedScale);

    /// <inheritdoc cref="InstancedThread.Character.PlayAnimationPercent"/>
    public void PlayAnimationPercent(int animIdx, bool looping, float percent, float speedScale) =>
        m_character?.PlayAnimationPercent(animIdx, looping, percent, speedScale);

    /// <summary>Returns the transform of a bone in model space.</summary>
    [NotExposed]
    public Matrix GetBoneTransform(int instanceIndex, int boneIndex)
    {
        if (m_character is { } character) return character.GetBoneTransform(instanceIndex, boneIndex);
        DebugUtil.LogE("InstancedCharacter GetBoneTransform error = 1");
        return Matrix.Identity;
    }

    /// <summary>Returns the index of the bone that turns the turret, or -1 without a turret.</summary>
    public int GetTurretBoneIdx() => m_character?.GetTurretBoneIdx() ?? -1;
    public void SetEnemyDesaturate(bool isEnemy) => m_character?.SetEnemyDesaturate(isEnemy);
    public void SetAlpha(float alpha) => m_character?.SetMeshAlpha(alpha);

    /// <summary>
    /// Sets the colour that is mixed into all figures for which <see cref="SetEnemyDesaturate"/> is on. It depends on the ground of the
    /// map, so this is called for each new map.
    /// </summary>
    public static void UpdateEnemyColor(BiomeType biome) => ShaderGlobals.SetColor(UnitShader.GlobalInstancedEnemyColor, biome switch
    {
        BiomeType.Grassland => BattleConst.ColEnemyGrassland,
        BiomeType.Snow => BattleConst.ColEnemySnow,
        _ => BattleConst.ColEnemyDesert,
    });
}
