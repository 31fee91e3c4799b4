using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Creates and removes figures of the troop, so that they match the list that the server has sent.</summary>
public partial class BaseUnit
{
    /// <summary>Applies the server's list of figures: figures that are missing in it die, and new ones are created.</summary>
    /// <param name="serverHps">
    /// Hit points, in the order of <paramref name="unitIds"/>. Without an entry a figure keeps its hit points, and a new one has all of
    /// them.
    /// </param>
    /// <param name="mainBaseDoor">Position where new figures of a garrisoned army appear, or zero to use the position of the army.</param>
    public void UpdateCombatTroop(
        int unitLv, List<uint>? unitIds, List<int>? serverHps, bool isBattle, long recoverTs, Vector3 mainBaseDoor)
    {
        IsBattle = isBattle;
        RecoverTS = recoverTs;
        if (unitIds is null || _bindedCombatTroop is not { m_units: { } units } troop) return;
        KillMissingUnits(units, unitIds);

        // Update the figures that exist already, and create the new ones. In the main base, new figures come out of its door.
        var isInMainBase = State == EArmyState.Garrison && mainBaseDoor != Vector3.Zero;
        var newUnitPos = isInMainBase ? mainBaseDoor : _objPos;
        var newUnitCount = 0;
        var troopHp = 0;
        for (var i = 0; i < unitIds.Count; i++)
        {
            int? serverHp = i < serverHps?.Count ? serverHps[i] : null;
            if (troop.GetCombatUnit(unitIds[i]) is { } existingUnit)
            {
                UpdateExistingUnit(existingUnit, unitLv, serverHp);
                troopHp += existingUnit.UIHp;
                continue;
            }
            // AddUnit creates a figure without a position. Set its position, and then call AddCombatUnit. If the troop holds a garrison or
            // a bunker, AddCombatUnit sends the figure to its place there.
            if (troop.AddUnit(unitIds[i], unitLv, serverHp ?? troop.unitSingleHp) is not { } newUnit) continue;
            // SetUnitBornTransform may have chosen a place for the new figure.
            var transform = GetUnitBornTransform(newUnitCount) ?? new(newUnitPos, Quaternion.Identity, Vector3.One);
            newUnitCount++;
            newUnit.SetBornPosition(transform.position);
            newUnit.SetBornRotation(transform.rotation);
            newUnit.InitSetTurretForward(transform.rotation);
            troop.AddCombatUnit(newUnit);
            troopHp += newUnit.UIHp;
        }
        // The chosen places were only meant for the figures of this update.
        unitBornTransform?.Clear();
        // Give each figure its place in the formation. With isMaintainLogic, the figures are not moved there at once, but walk there.
        troop.FormInitIdlePoses(isMaintainLogic: true, MonsterId);
        troop.FindTroopLeader();
        troop.SetHp(troopHp);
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

    /// <summary>
    /// Returns where the new figure with this number appears, or null if <see cref="SetUnitBornTransform"/> has set no place.
    /// </summary>
    [NotExposed]
    public TransformData? GetUnitBornTransform(int index) =>
        (uint)index < unitBornTransform?.Count ? unitBornTransform[index] : null;

    /// <summary>Kills the figures that the server's list no longer contains.</summary>
    static void KillMissingUnits(List<InstancedCombatUnit> units, List<uint> unitIds)
    {
        foreach (var unit in units.Copied())
        {
            // Scripts that react to a death can remove other figures, so check whether the figure still belongs to the troop.
            if (!units.Contains(unit)) continue;
            if (unit.IsAlive && !unitIds.Contains(unit.id)) unit.ChangeStateToDead(EKillType.eNormal);
        }
    }

    /// <summary>Applies the level and the hit points that the server has sent for a figure.</summary>
    static void UpdateExistingUnit(InstancedCombatUnit unit, int unitLv, int? serverHp)
    {
        unit.SetSoldierLv(unitLv);
        unit.ServerHp = serverHp ?? unit.ServerHp;
        // A figure that has hit points again is not about to die any more.
        unit.isDoomed &= unit.ServerHp <= 0;
        unit.CalculateLogicHP();
        // Update the health bar. With isActive: false, a hidden bar stays hidden.
        unit.RefreshHP(isActive: false);
    }
}
