using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Finds each figure its place: on the smallest ring around the middle where it has room, one after another.</summary>
public partial class CombatTroopIns
{
    /// <summary>Degrees between the places that are tried on a ring, and the part of a figure's size by which rings must differ.</summary>
    const int AngleStep = 8;
    const float RingStep = 0.2f, Gap = 0.01f;

    /// <summary>Figures look this many degrees to either side at first.</summary>
    const float InitialTurn = 30f;

    static readonly List<CombatUnitSizeData> unitSizeDatas = new(32);
    static readonly List<float> searchRadius = new(16);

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
            OccupyRewardBox();
            foreach (var unit in m_units) Place(unit, FindPlace(unit), isMaintainLogic);
            return;
        }
        if (!monsterFormationOffset.TryGetValue(monsterId, out var places)) monsterFormationOffset[monsterId] = places = new(m_units.Count);
        if (places.Count != m_units.Count)
        {
            places.Clear();
            OccupyRewardBox();
            foreach (var unit in m_units) places.Add(FindPlace(unit));
        }
        for (var i = 0; i < m_units.Count; i++) Place(m_units[i], places[i], isMaintainLogic);
    }

    public void AddRewardBox(Vector3 offset, float size) => (vec3RewardBoxOffset, fRewardBoxSize, hasRewardBox) = (offset, size, true);

    /// <summary>Where a figure looks at first.</summary>
    public Vector3 CalcInitForwardDir() => _bindedArmy is not { } army ? Vector3.UnitZ
        : Vector3.Transform(Maths.Normalised(army._fwdDir) with { Y = 0f }, Rotation.AngleAxis(RandTool.RandRangeFloat(-InitialTurn, InitialTurn), Vector3.UnitY));

    void OccupyRewardBox()
    {
        unitSizeDatas.Clear();
        if (hasRewardBox) unitSizeDatas.Add(new(vec3RewardBoxOffset, fRewardBoxSize));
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

    /// <summary>Takes a place, seen from the middle of the troop.</summary>
    static Vector3 FindPlace(InstancedCombatUnit unit)
    {
        var size = unit.MeshDataProxy.IdleSize;
        searchRadius.Clear();
        foreach (var taken in unitSizeDatas) searchRadius.Add(taken.pos.XZ().Length() + taken.sizeVal + size + Gap);
        searchRadius.Sort();
        var (place, last) = (Vector3.Zero, 0f);
        foreach (var radius in searchRadius)
        {
            if (radius - last < RingStep * size) continue;
            last = radius;
            if (TryGetNotOverlapPos(radius, size, out place)) break;
        }
        unitSizeDatas.Add(new(place, size));
        return place;
    }

    static bool TryGetNotOverlapPos(float radius, float size, out Vector3 place)
    {
        for (var angle = 0; angle < 360; angle += AngleStep)
        {
            var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
            place = new(radius * sin, 0f, radius * cos);
            if (!IsPosOverlapped(place, size)) return true;
        }
        place = default;
        return false;
    }

    static bool IsPosOverlapped(Vector3 place, float size)
    {
        foreach (var taken in unitSizeDatas)
            if (Vector2.Distance(taken.pos.XZ(), place.XZ()) < taken.sizeVal + size) return true;
        return false;
    }
}
