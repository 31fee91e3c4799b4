using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Where its figures stand while it does.</summary>
public partial class CombatTroopIns
{
    /// <summary>Figures look this many degrees to either side at first.</summary>
    const float InitialTurn = 30f;

    static readonly Formation formation = new();

    /// <summary>Places by monster, so that troops of one kind stand alike.</summary>
    static readonly Dictionary<int, List<Vector3>> monsterFormationOffset = new(32);

    /// <summary>A chest beside the troop, which takes room.</summary>
    public bool hasRewardBox;
    public Vector3 vec3RewardBoxOffset;
    public float fRewardBoxSize = 1f;

    /// <param name="isMaintainLogic">Figures keep their positions, and only get new places to walk to.</param>
    /// <param name="monsterId">Troops of one monster stand alike; -1 for none.</param>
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

    /// <summary>Where a figure looks at first.</summary>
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
