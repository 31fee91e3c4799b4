using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Keeps the figures of the troop in line with the server's list.</summary>
public partial class BaseUnit
{
    /// <summary>Applies the server's list of figures: figures that are missing in it die, and new ones are created.</summary>
    /// <param name="serverHps">
    /// Hit points, in the order of <paramref name="unitIds"/>. Without an entry a figure keeps its hit points, and a new one has all of
    /// them.
    /// </param>
    /// <param name="mainBaseDoor">Position where new figures of a garrisoned army appear, or zero to use the position of the army.</param>
    public void UpdateCombatTroop(int unitLv, List<uint>? unitIds, List<int>? serverHps, bool isBattle, long recoverTs, Vector3 mainBaseDoor)
    {
        (IsBattle, RecoverTS) = (isBattle, recoverTs);
        if (unitIds is null || _bindedCombatTroop is not { m_units: { } units } troop) return;
        foreach (var unit in units.Copied())
            if (units.Contains(unit) && unit.IsAlive && !unitIds.Contains(unit.id)) unit.ChangeStateToDead(EKillType.eNormal);

        var appears = State == EArmyState.Garrison && mainBaseDoor != Vector3.Zero ? mainBaseDoor : _objPos;
        int sum = 0, newcomers = 0;
        for (var i = 0; i < unitIds.Count; i++)
        {
            int? hp = i < serverHps?.Count ? serverHps[i] : null;
            if (troop.GetCombatUnit(unitIds[i]) is { } known)
            {
                known.SetSoldierLv(unitLv);
                known.ServerHp = hp ?? known.ServerHp;
                known.isDoomed &= known.ServerHp <= 0;
                known.CalculateLogicHP();
                known.RefreshHP(isActive: false);
                sum += known.UIHp;
            }
            else if (troop.AddUnit(unitIds[i], unitLv, hp ?? troop.unitSingleHp) is { } unit)
            {
                var place = GetUnitBornTransform(newcomers++) ?? new(appears, Quaternion.Identity, Vector3.One);
                unit.SetBornPosition(place.position);
                unit.SetBornRotation(place.rotation);
                unit.InitSetTurretForward(place.rotation);
                troop.AddCombatUnit(unit);
                sum += unit.UIHp;
            }
        }
        unitBornTransform?.Clear();
        troop.FormInitIdlePoses(isMaintainLogic: true, MonsterId);
        troop.FindTroopLeader();
        troop.SetHp(sum);
        troop.UpdateHeadBarPower();
    }

    /// <summary>Makes the next new figures appear where the figures of another unit stand.</summary>
    public void SetUnitBornTransform(BaseUnit? other)
    {
        if (unitBornTransform is null || other?._bindedCombatTroop?.m_units is not { Count: > 0 } units) return;
        unitBornTransform.Clear();
        foreach (var unit in units)
            if (unit.IsAlive) unitBornTransform.Add(new(unit.GetBornPosition(), unit.GetBornRotation(), Vector3.One));
    }

    [NotExposed] public TransformData? GetUnitBornTransform(int index) => (uint)index < unitBornTransform?.Count ? unitBornTransform[index] : null;
}
