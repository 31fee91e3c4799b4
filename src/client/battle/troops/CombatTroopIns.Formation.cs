namespace Trelm.Battle;

/// <summary>Finds each figure its place.</summary>
public partial class CombatTroopIns
{
    /// <summary>A chest beside the troop, which takes room.</summary>
    public bool hasRewardBox;
    public Vector3 vec3RewardBoxOffset;
    public float fRewardBoxSize = 1f;

    /// <param name="isMaintainLogic">Figures keep their positions, and only get new places to walk to.</param>
    /// <param name="monsterId">Troops of one monster stand alike; -1 for none.</param>
    public void FormInitIdlePoses(bool isMaintainLogic, int monsterId) { }

    public void AddRewardBox(Vector3 offset, float size) => (vec3RewardBoxOffset, fRewardBoxSize, hasRewardBox) = (offset, size, true);

    /// <summary>Where the figures look at first.</summary>
    public Vector3 CalcInitForwardDir() => forward;
}
