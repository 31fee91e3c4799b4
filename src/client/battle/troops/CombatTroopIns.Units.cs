using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The figures of the troop: its soldiers, vehicles and guns.</summary>
/// <remarks>
/// A shot, a death or a script may change the list of figures at any moment. Loops that can cause this go over <c>m_units.Copied()</c> and
/// check before each step that the figure is still in the list.
/// </remarks>
public partial class CombatTroopIns
{
    /// <summary>The figures, living and dying; null until <see cref="InitCreateUnits"/>.</summary>
    public List<InstancedCombatUnit>? m_units;

    public InstancedCombatUnit? TroopLeader;

    /// <summary>Number of living figures. Each figure counts itself in and out.</summary>
    public int AliveUnitNum;

    /// <summary>Radius of the area that the figures take up.</summary>
    public float TroopRadius;

    /// <summary>The factor that <see cref="SetTroopRadius"/> applies to its radius.</summary>
    public float TroopRadiusFactor = 1f;

    /// <summary>Number of figures for which the radius was computed.</summary>
    public int TroopRadiusNum;

    /// <summary>Called whenever a figure is added or removed.</summary>
    [NotExposed] public Action? dlgUnitsChange;

    public List<InstancedCombatUnit>? units => m_units;

    /// <summary>Creates a figure and adds it to the troop. Returns null when the troop has no army.</summary>
    public InstancedCombatUnit? AddUnit(uint unitId, int soldierLv, int serverHp)
    {
        if (_bindedArmy is not { } army || m_units is null) return null;
        var unit = MapUnitUtil.CreateInstancedCombatUnit(CombatUnitTypeId);
        unit.ownerId = army.ownerId;
        unit.uniqueId = army.uniqueId;
        unit.areaId = army.AreaId;
        unit.Init(this, unitId, ArmId, army.GetGuild(), soldierLv, serverHp, unitSingleHp, isAttachedUnit: false);
        m_units.Add(unit);
        TroopCurHp += unit.UIHp;
        if (unitId != 0) MapUnitUtil.AddInstancedCombatId(army.ownerId, army.uniqueId, unitId, unit);
        dlgUnitsChange?.Invoke();
        GetTroopRadius(isForced: false);
        return unit;
    }

    /// <summary>Completes the addition of a figure, once it has its position.</summary>
    public void AddCombatUnit(InstancedCombatUnit unit)
    {
        unit.ClearFinalPos();
        GetTroopRadius(isForced: true);
        dlgUnitsChange?.Invoke();
    }

    /// <summary>Removes a dead figure from the troop. <see cref="ResidualBodySystem"/> keeps it from then on.</summary>
    public void RemoveCombatUnit(InstancedCombatUnit unit)
    {
        m_units?.Remove(unit);
        dlgUnitsChange?.Invoke();
        m_infantryBunker?.AddDeadUnit(unit);
        GetTroopRadius(isForced: false);
    }

    public InstancedCombatUnit? GetCombatUnit(uint unitId)
    {
        if (m_units is not null)
            foreach (var unit in m_units)
                if (unit.id == unitId) return unit;
        return null;
    }

    public bool IsAnyUnitAlive() => FirstAlive() is not null;

    /// <summary>Makes the first living figure the leader.</summary>
    public void FindTroopLeader()
    {
        if (m_units is not { Count: > 0 }) return;
        TroopLeader = FirstAlive();
        foreach (var unit in m_units) unit.isTroopLeader = unit == TroopLeader;
    }

    public void PostInitUnits(int monsterId)
    {
        FormInitIdlePoses(isMaintainLogic: false, monsterId);
        FindTroopLeader();
    }

    /// <summary>Places the first figure in the middle, for a troop that is shown as a single model.</summary>
    public void PostInitUnitsInModelLevel()
    {
        if (m_units is not [var first, ..]) return;
        FindTroopLeader();
        first.SetBornPosition(_pos);
        first.SetForward(Vector3.UnitZ);
        first.SetOffsetPosInTroop(Vector3.Zero);
    }

    public float GetTroopRadius(bool isForced)
    {
        if (m_units is null) return 0f;
        if (m_units.Count == TroopRadiusNum && !isForced) return TroopRadius;
        var squaredSizes = 0f;
        foreach (var unit in m_units) squaredSizes += unit.MeshDataProxy.IdleSize * unit.MeshDataProxy.IdleSize;
        TroopRadius = MathF.Sqrt(ConstantDefine.kFSMIdleRatio * squaredSizes);
        TroopRadiusNum = m_units.Count;
        return TroopRadius;
    }

    public void SetTroopRadius(int count, float radius)
    {
        TroopRadiusNum = count;
        TroopRadius = TroopRadiusFactor * radius;
    }

    public void SetTroopRadiusFactor(float factor) => TroopRadiusFactor = factor;

    /// <summary>The average position of the figures, or zero without any.</summary>
    public Vector3 GetTroopCenterPos()
    {
        if (m_units is not { Count: > 0 }) return default;
        var sum = Vector3.Zero;
        foreach (var unit in m_units) sum += unit.m_position;
        return sum / m_units.Count;
    }

    /// <inheritdoc cref="GetTroopCenterPos"/>
    public Vector3 GetTroopCentralPoint() => GetTroopCenterPos();

    public void SetUnitsPos(Vector3 position)
    {
        foreach (var unit in m_units ?? []) unit.SetPosition(position);
    }

    /// <summary>Updates all figures, and draws those that may be visible.</summary>
    /// <param name="isPerform">Not used.</param>
    public void UpdateCombatUnits(float dt, bool isPerform)
    {
        if (m_units is not { Count: > 0 } units || _bindedArmy is not { } army) return;
        var layer = CamLayerUtil.CurLayer;
        InstancedCombatUnit.FormColumn(units);
        var index = 0;
        foreach (var unit in units.Copied())
        {
            // An update may kill figures of this troop or release all of them, so skip those that are no longer in the list. PERF: most
            // figures keep their index, so compare this one first and search the list only when it differs.
            var hasKeptIndex = index < units.Count && units[index] == unit;
            index++;
            if (!hasKeptIndex && !units.Contains(unit)) continue;

            var isNearEnough = layer < CamLayerUtil.Layer3 || (layer == CamLayerUtil.Layer3 && unit.isTroopLeader);
            var isDrawn = !isForceHide && isNearEnough && (army.IsBattle || IsInView(unit));
            var crew = unit.attachedInstancedCombatUnit;
            if (isDrawn && crew is not null) UpdateCrew(unit, crew, dt);
            unit.Update(dt, isDrawn);
            if (isDrawn && unit.isReady) unit.DrawSelf();
        }
    }

    public void SetEnableDraw(bool enable)
    {
        foreach (var unit in m_units ?? [])
        {
            unit.unitSelectedHalo.SetEnable(false);
            unit.hardInjuredFxMgr?.SetEnable(false);
        }
        isForceHide = !enable;
        UpdateCombatUnits(0f, isPerform: false);
        m_troopHeadBarRoot?.SetEnable(enable);
        m_troopHeadBarRoot?.Update();
        selectedHalo?.SetEnable(false);
        selectedHalo?.Update();
    }

    public void SetUnitsDrawEnable(bool enable)
    {
        foreach (var unit in m_units ?? [])
        {
            unit.SetEnableDraw(enable);
            unit.TrySetAttachedEnableDraw(enable);
        }
    }

    public void SetInfantryBunker(bool isInBunker)
    {
        foreach (var unit in m_units ?? [])
        {
            unit.SetEnableDraw(!isInBunker);
            unit.SetFxForcedDraw(isInBunker);
        }
        isInfantryBunker = isInBunker;
    }

    public void SetGarrisonState(bool isInGarrison)
    {
        foreach (var unit in m_units ?? []) unit.SetGarrison(isInGarrison);
        this.isInGarrison = isInGarrison;
    }

    /// <summary>Ends the fight: each figure plays the shot that is due, and all other reported hits are applied at once.</summary>
    internal void SettleFight()
    {
        if (m_units is not { } units) return;
        foreach (var unit in units.Copied())
        {
            if (!units.Contains(unit)) continue;
            if (unit.m_damageMgr is { Count: > 0 })
            {
                unit.PlayFirePerform();
                // The shot may have ended the figure.
                if (!units.Contains(unit)) continue;
                unit.m_attackTarget = null;
            }
            unit.m_damageMgr?.Clear();
        }
    }

    // Settings that are passed on to all figures.

    public void SetAreaId(uint areaId)
    {
        if (_areaId == areaId) return;
        _areaId = areaId;
        foreach (var unit in m_units ?? []) unit.areaId = areaId;
    }

    public void SetGuild(uint guildId)
    {
        foreach (var unit in m_units ?? []) unit.SetGuild(guildId);
    }

    public void UpdateArmyData(uint armyDataId)
    {
        ArmId = armyDataId;
        foreach (var unit in m_units ?? []) unit.UpdateArmyData(armyDataId);
    }

    public void ReplaceUnitsWeapon(uint mainWeaponId, uint secondaryWeaponId)
    {
        foreach (var unit in m_units ?? []) unit.ReplaceWeapon(mainWeaponId, secondaryWeaponId);
    }

    public void ChangeUnitsMesh(bool isEnemy)
    {
        foreach (var unit in m_units ?? []) unit.ChangeMesh(isEnemy);
    }

    public void UpdateRecoverSpeed(float speed)
    {
        foreach (var unit in m_units ?? []) unit.RecoverSpeed = speed;
    }

    /// <summary>True when at least one figure, or what it tows, may be in view.</summary>
    public bool IsNearView()
    {
        foreach (var unit in m_units ?? [])
            if (BattleStage.IsInView(new(unit.m_position, new(ConstantDefine.kMapUnitMaxBoundRadius)))) return true;
        return false;
    }

    static bool IsInView(InstancedCombatUnit unit) => BattleStage.IsInView(new(unit.m_position, new(unit.MeshDataProxy.IdleSize / 2f)));

    static void UpdateCrew(InstancedCombatUnit unit, List<InstancedCombatUnit> crew, float dt)
    {
        foreach (var member in crew)
        {
            if (!member.isReady) continue;
            var seat = unit.GetDummyPointPos(member.attachedDummyPointSlot);
            member.SetPosition(seat);
            member.DrawAsAttachment(seat, unit.rotation);
            member.UpdateAsAttachment(dt, isDraw: true);
        }
    }

    InstancedCombatUnit? FirstAlive()
    {
        if (m_units is not null)
            foreach (var unit in m_units)
                if (unit.IsAlive) return unit;
        return null;
    }
}
