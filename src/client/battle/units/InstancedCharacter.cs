using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>What has an animated character that is drawn with thousands of others.</summary>
[Exposed]
public class InstancedCharacter
{
    /// <summary>From set-up to release; null in between, and for buildings.</summary>
    internal InstancedThread.Character? m_character;

    /// <summary>It has meshes, and a clip was started.</summary>
    public bool isReady => m_character is { isReady: true };

    /// <summary>Lets the clips of a character that is drawn go on; true once its clip has ended.</summary>
    public virtual bool Update(float dt, bool isDraw)
    {
        if (m_character is not { } character) return false;
        InstancedThread.Running?.UpdateCharacter(character, isDraw, MathF.Max(0f, dt - Clock.Delta));
        return character.animationFinished;
    }

    /// <inheritdoc cref="InstancedThread.Character.PlayAnimation"/>
    public void PlayAnimation(int animIdx, bool looping, float transitionTime, float speedScale) =>
        m_character?.PlayAnimation(animIdx, looping, transitionTime, speedScale);

    /// <inheritdoc cref="InstancedThread.Character.PlayAnimationPercent"/>
    public void PlayAnimationPercent(int animIdx, bool looping, float percent, float speedScale) =>
        m_character?.PlayAnimationPercent(animIdx, looping, percent, speedScale);

    /// <summary>A bone in the model's frame.</summary>
    [NotExposed]
    public Matrix GetBoneTransform(int instanceIndex, int boneIndex)
    {
        if (m_character is { } character) return character.GetBoneTransform(instanceIndex, boneIndex);
        DebugUtil.LogE("InstancedCharacter GetBoneTransform error = 1");
        return Matrix.Identity;
    }

    public int GetTurretBoneIdx() => m_character?.GetTurretBoneIdx() ?? -1;
    public void SetEnemyDesaturate(bool isEnemy) => m_character?.SetEnemyDesaturate(isEnemy);
    public void SetAlpha(float alpha) => m_character?.SetMeshAlpha(alpha);

    /// <summary>Another map is shown: enemies take the tint of its ground.</summary>
    public static void UpdateEnemyColor(BiomeType biome) => ShaderGlobals.SetColor(UnitShader.GlobalInstancedEnemyColor, biome switch
    {
        BiomeType.Grassland => BattleConst.ColEnemyGrassland,
        BiomeType.Snow => BattleConst.ColEnemySnow,
        _ => BattleConst.ColEnemyDesert,
    });
}
