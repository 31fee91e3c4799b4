using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The formation: where each figure of a standing troop has its place.</summary>
public partial class CombatTroopIns
{
    /// <summary>A new figure looks in the direction of its army, turned to either side by at most this many degrees.</summary>
    const float InitialTurn = 30f;

    static readonly Formation formation = new();

    /// <summary>Offsets of the figures, cached by monster id, so that all troops of the same monster stand in the same formation.</summary>
    static readonly Dictionary<int, List<Vector3>> monsterFormationOffset = new(32);

    /// <summary>True when a reward chest lies beside the troop. The formation then leaves room for it.</summary>
    public bool hasRewardBox;

    /// <summary>Position of the reward chest, relative to the troop.</summary>
    public Vector3 vec3RewardBoxOffset;

    /// <summary>Radius of the area that the formation leaves free around the reward chest.</summary>
    public float fRewardBoxSize = 1f;

    /// <summary>Gives each figure its place in the formation.</summary>
    /// <param name="isMaintainLogic">
    /// False moves the figures to their new places at once. True leaves them where they are, so that they walk there later.
    /// </param>
    /// <param name="monsterId">Id of the monster whose cached formation is used, or -1 to compute a new formation.</param>
    public void FormInitIdlePoses(bool isMaintainLogic, int monsterId)
    {
        if (m_units is not { Count: > 0 }) return;
        // While the troop fights from a bunker, all figures stand inside of it and not in formation.
        if (_bindedArmy is { State: EArmyState.Bunker_Attack }) return;
        // Owner 0 means that the troop belongs to no player.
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

    /// <summary>Makes the next formation leave room for a reward chest.</summary>
    public void AddRewardBox(Vector3 offset, float size)
    {
        hasRewardBox = true;
        vec3RewardBoxOffset = offset;
        fRewardBoxSize = size;
    }

    /// <summary>Returns the direction in which a new figure looks: that of the army, turned by a small random angle.</summary>
    public Vector3 CalcInitForwardDir()
    {
        if (_bindedArmy is not { } army) return Vector3.UnitZ;
        var armyDirection = Maths.Normalised(army._fwdDir) with { Y = 0f };
        var turn = Rotation.AngleAxis(RandTool.RandRangeFloat(-InitialTurn, InitialTurn), Vector3.UnitY);
        return Vector3.Transform(armyDirection, turn);
    }

    /// <summary>
    /// Returns the formation of a monster, as one offset from the troop for each figure. The formation is cached, and computed again only
    /// when the number of figures has changed.
    /// </summary>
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

    /// <summary>Starts a new formation, in which only the place of the reward chest is taken.</summary>
    void StartFormation()
    {
        formation.Clear();
        if (hasRewardBox) formation.Take(vec3RewardBoxOffset, fRewardBoxSize);
    }

    /// <summary>
    /// Sets a figure's place in the formation. The figure also moves there at once and looks in the direction of the army, unless it keeps
    /// its position.
    /// </summary>
    void PlaceUnit(InstancedCombatUnit unit, Vector3 offset, bool keepsPosition)
    {
        if (!keepsPosition)
        {
            unit.SetBornRotation(Rotation.Look(CalcInitForwardDir()));
            unit.SetBornPosition(_pos + offset);
            unit.InitSetTurretForward(unit.rotation);
        }
        unit.SetOffsetPosInTroop(offset);
    }
}
