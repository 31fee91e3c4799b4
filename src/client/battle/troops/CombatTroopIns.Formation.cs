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

    /// <summary>Gives each figure its place in the formation.</summary>
    /// <param name="isMaintainLogic">True leaves the figures where they are and only changes the places to which they return.</param>
    /// <param name="monsterId">Monster whose cached formation is used, or -1 for a new formation.</param>
    public void FormInitIdlePoses(bool isMaintainLogic, int monsterId)
    {
        if (m_units is not { Count: > 0 } || _bindedArmy is { State: EArmyState.Bunker_Attack }) return;
        var usesMonsterFormation = monsterId >= 0 && ownerId == 0;
        if (usesMonsterFormation)
        {
            var offsets = GetMonsterFormation(monsterId, m_units);
            for (var i = 0; i < m_units.Count; i++) PlaceUnit(m_units[i], offsets[i], isMaintainLogic);
            return;
        }
        StartFormation();
        foreach (var unit in m_units)
        {
            var offset = formation.FindPlace(unit.MeshDataProxy.IdleSize);
            PlaceUnit(unit, offset, isMaintainLogic);
        }
    }

    public void AddRewardBox(Vector3 offset, float size)
    {
        hasRewardBox = true;
        vec3RewardBoxOffset = offset;
        fRewardBoxSize = size;
    }

    /// <summary>The direction in which a new figure looks: that of the army, turned by a small random angle.</summary>
    public Vector3 CalcInitForwardDir()
    {
        if (_bindedArmy is not { } army) return Vector3.UnitZ;
        var armyDirection = Maths.Normalised(army._fwdDir) with { Y = 0f };
        var turn = Rotation.AngleAxis(RandTool.RandRangeFloat(-InitialTurn, InitialTurn), Vector3.UnitY);
        return Vector3.Transform(armyDirection, turn);
    }

    /// <summary>Returns the cached offsets of a monster's figures. Computes them again when the number of figures has changed.</summary>
    List<Vector3> GetMonsterFormation(int monsterId, List<InstancedCombatUnit> units)
    {
        if (!monsterFormationOffset.TryGetValue(monsterId, out var offsets))
        {
            offsets = new(units.Count);
            monsterFormationOffset[monsterId] = offsets;
        }
        if (offsets.Count == units.Count) return offsets;

        offsets.Clear();
        StartFormation();
        foreach (var unit in units) offsets.Add(formation.FindPlace(unit.MeshDataProxy.IdleSize));
        return offsets;
    }

    void StartFormation()
    {
        formation.Clear();
        if (hasRewardBox) formation.Take(vec3RewardBoxOffset, fRewardBoxSize);
    }

    void PlaceUnit(InstancedCombatUnit unit, Vector3 offset, bool isMaintainLogic)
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
