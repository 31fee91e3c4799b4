using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The formation: where each figure of a standing troop has its place.</summary>
public partial class CombatTroopIns
{
    /// <summary>The largest angle in degrees, to either side, by which a new figure's direction differs from that of its army.</summary>
    const float InitialTurn = 30f;

    static readonly Formation formation = new();

    /// <summary>Offsets of the figures, cached by monster id, so that all troops of the same monster stand in the same formation.</summary>
    static readonly Dictionary<int, List<Vector3>> monsterFormationOffset = new(32);

    /// <summary>True when a reward chest lies beside the troop. The formation then leaves room for it.</summary>
    public bool hasRewardBox;
    public Vector3 vec3RewardBoxOffset;
    public float fRewardBoxSize = 1f;

    /// <param name="isMaintainLogic">True leaves the figures where they are and only changes the places to which they return.</param>
    /// <param name="monsterId">Monster whose cached formation is used, or -1 for a new formation.</param>
    public void FormInitIdlePoses(bool isMaintainLogic, int monsterId)
    {
        if (m_units is not { Count: > 0 } || _bindedArmy is { State: EArmyState.Bunker_Attack }) return;
        if (monsterId < 0 || ownerId != 0)
        {
            BeginFormation();
            foreach (var unit in m_units) Place(unit, formation.FindPlace(unit.MeshDataProxy.IdleSize), isMaintainLogic);
            return;
        }
        if (!monsterFormationOffset.TryGetValue(monsterId, out var places)) monsterFormationOffset[monsterId] = places = new(m_units.Count);
        if (places.Count != m_units.Count)
        {
            places.Clear();
            BeginFormation();
            foreach (var unit in m_units) places.Add(formation.FindPlace(unit.MeshDataProxy.IdleSize));
        }
        for (var i = 0; i < m_units.Count; i++) Place(m_units[i], places[i], isMaintainLogic);
    }

    public void AddRewardBox(Vector3 offset, float size) => (vec3RewardBoxOffset, fRewardBoxSize, hasRewardBox) = (offset, size, true);

    /// <summary>The direction in which a new figure looks: that of the army, turned by a small random angle.</summary>
    public Vector3 CalcInitForwardDir() => _bindedArmy is not { } army ? Vector3.UnitZ
        : Vector3.Transform(Maths.Normalised(army._fwdDir) with { Y = 0f }, Rotation.AngleAxis(RandTool.RandRangeFloat(-InitialTurn, InitialTurn), Vector3.UnitY));

    void BeginFormation()
    {
        formation.Clear();
        if (hasRewardBox) formation.Take(vec3RewardBoxOffset, fRewardBoxSize);
    }

    void Place(InstancedCombatUnit unit, Vector3 offset, bool isMaintainLogic)
    {
        if (!isMaintainLogic)
        {
            unit.SetBornRotation(Rotation.Look(CalcInitForwardDir()));
            unit.SetBornPosition(_pos + offset);
            unit.InitSetTurretForward(unit.rotation);
        }
        unit.SetOffsetPosInTroop(offset);
    }
}
