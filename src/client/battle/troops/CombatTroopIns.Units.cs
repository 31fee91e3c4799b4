using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The figures of the troop: its soldiers, vehicles and guns.</summary>
/// <remarks>
/// Updating a figure can fire a shot, which can kill other figures or run scripts, and so change the list of figures. Loops that do this go
/// over <c>m_units.Copied()</c> and check for each figure that it is still in the list.
/// </remarks>
public partial class CombatTroopIns
{
    /// <summary>
    /// The figures of the troop. Figures that are dying are still part of it. The list is null until <see cref="InitCreateUnits"/>.
    /// </summary>
    public List<InstancedCombatUnit>? m_units;

    /// <summary>The first living figure. When the camera is at a medium height, only this figure of the troop is drawn.</summary>
    public InstancedCombatUnit? TroopLeader;

    /// <summary>Number of living figures. It is updated by the figures themselves, when they appear and when they die.</summary>
    public int AliveUnitNum;

    /// <summary>Radius of the area that the figures take up. Use <see cref="GetTroopRadius"/>, which keeps it up to date.</summary>
    public float TroopRadius;

    /// <summary>Scales the radius that is passed to <see cref="SetTroopRadius"/>.</summary>
    public float TroopRadiusFactor = 1f;

    /// <summary>Number of figures for which <see cref="TroopRadius"/> was computed.</summary>
    public int TroopRadiusNum;

    /// <summary>
    /// Called whenever a figure is added or removed. A state that holds or enters a garrison or bunker sets this, to place all figures
    /// again.
    /// </summary>
    [NotExposed] public Action? dlgUnitsChange;

    public List<InstancedCombatUnit>? units => m_units;

    /// <summary>
    /// Creates a figure and adds it to the list of figures. The figure has no position yet: the caller sets it and then calls
    /// <see cref="AddCombatUnit"/>. Returns null when the troop has no army.
    /// </summary>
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
        // The ids come from the server. Never register the id 0 for a figure, because it stands for a building there.
        if (unitId != 0) MapUnitUtil.AddInstancedCombatId(army.ownerId, army.uniqueId, unitId, unit);
        dlgUnitsChange?.Invoke();
        // This call updates TroopRadius for the new number of figures.
        GetTroopRadius(isForced: false);
        return unit;
    }

    /// <summary>
    /// Completes <see cref="AddUnit"/> after the new figure has got its position: a troop that holds or enters a garrison or bunker now
    /// also sends this figure to its place there.
    /// </summary>
    public void AddCombatUnit(InstancedCombatUnit unit)
    {
        unit.ClearFinalPos();
        // This call computes TroopRadius again.
        GetTroopRadius(isForced: true);
        dlgUnitsChange?.Invoke();
    }

    /// <summary>Removes a dead figure from the troop. <see cref="ResidualBodySystem"/> then shows the body until it has sunk.</summary>
    public void RemoveCombatUnit(InstancedCombatUnit unit)
    {
        m_units?.Remove(unit);
        dlgUnitsChange?.Invoke();
        m_infantryBunker?.AddDeadUnit(unit);
        // This call updates TroopRadius for the new number of figures.
        GetTroopRadius(isForced: false);
    }

    /// <summary>Returns the figure with the given id, or null.</summary>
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

    /// <summary>Places the new figures in formation and chooses their leader.</summary>
    /// <param name="monsterId">Id of the monster whose cached formation is used, or -1 to compute a new formation.</param>
    public void PostInitUnits(int monsterId)
    {
        FormInitIdlePoses(isMaintainLogic: false, monsterId);
        FindTroopLeader();
    }

    /// <summary>Places the only figure of a troop that is shown as a single model: in the middle, looking north.</summary>
    public void PostInitUnitsInModelLevel()
    {
        if (m_units is not [var first, ..]) return;
        FindTroopLeader();
        first.SetBornPosition(_pos);
        first.SetForward(Vector3.UnitZ);
        first.SetOffsetPosInTroop(Vector3.Zero);
    }

    /// <summary>Returns the radius of the area that the figures take up.</summary>
    /// <param name="isForced">True computes the radius again, false does so only when the number of figures has changed.</param>
    public float GetTroopRadius(bool isForced)
    {
        if (m_units is null) return 0f;
        if (m_units.Count == TroopRadiusNum && !isForced) return TroopRadius;
        // The circle of the troop has the area of all figures' circles, enlarged by a factor for the gaps between them.
        var squaredSizes = 0f;
        foreach (var unit in m_units) squaredSizes += unit.MeshDataProxy.IdleSize * unit.MeshDataProxy.IdleSize;
        TroopRadius = MathF.Sqrt(ConstantDefine.kFSMIdleRatio * squaredSizes);
        TroopRadiusNum = m_units.Count;
        return TroopRadius;
    }

    /// <summary>Sets the radius of a troop instead of computing it. It is valid as long as the troop has this number of figures.</summary>
    public void SetTroopRadius(int count, float radius)
    {
        TroopRadiusNum = count;
        TroopRadius = TroopRadiusFactor * radius;
    }

    public void SetTroopRadiusFactor(float factor) => TroopRadiusFactor = factor;

    /// <summary>Returns the average position of the figures, or zero without any.</summary>
    public Vector3 GetTroopCenterPos()
    {
        if (m_units is not { Count: > 0 }) return default;
        var sum = Vector3.Zero;
        foreach (var unit in m_units) sum += unit.m_position;
        return sum / m_units.Count;
    }

    /// <inheritdoc cref="GetTroopCenterPos"/>
    public Vector3 GetTroopCentralPoint() => GetTroopCenterPos();

    /// <summary>Moves all figures to the same position.</summary>
    public void SetUnitsPos(Vector3 position)
    {
        foreach (var unit in m_units ?? []) unit.SetPosition(position);
    }

    /// <summary>Updates all figures, and draws those that are in view and near enough to the camera.</summary>
    /// <param name="isPerform">Not used.</param>
    public void UpdateCombatUnits(float dt, bool isPerform)
    {
        if (m_units is not { Count: > 0 } units || _bindedArmy is not { } army) return;
        var layer = CamLayerUtil.CurLayer;
        // On a march, the figures walk in a column. Give each one its place there before they move.
        InstancedCombatUnit.FormColumn(units);
        var index = 0;
        foreach (var unit in units.Copied())
        {
            // The update of a figure can remove others from the list, so skip figures that are no longer in it. PERF: figures rarely change
            // their index, so look there first and search the whole list only when this fails.
            var hasKeptIndex = index < units.Count && units[index] == unit;
            index++;
            if (!hasKeptIndex && !units.Contains(unit)) continue;

            // The layer is the zoom level, which grows with the distance. At Layer3, only the leader is drawn, and farther away no figure.
            var isNearEnough = layer < CamLayerUtil.Layer3 || (layer == CamLayerUtil.Layer3 && unit.isTroopLeader);
            // Figures in battle are drawn even out of view, because shots between figures that are not drawn are left out.
            var isDrawn = !isForceHide && isNearEnough && (army.IsBattle || IsInView(unit));
            var crew = unit.attachedInstancedCombatUnit;
            if (isDrawn && crew is not null) UpdateCrew(unit, crew, dt);
            unit.Update(dt, isDrawn);
            if (isDrawn && unit.isReady) unit.DrawSelf();
        }
    }

    /// <summary>Shows or hides the figures of the troop and its bar.</summary>
    /// <remarks>
    /// Both showing and hiding switch off the selection rings and the smoke of damaged vehicles. The existing figures do not get them back.
    /// </remarks>
    public void SetEnableDraw(bool enable)
    {
        foreach (var unit in m_units ?? [])
        {
            unit.unitSelectedHalo.SetEnable(false);
            unit.hardInjuredFxMgr?.SetEnable(false);
        }
        isForceHide = !enable;
        // Update everything now, so that the change is already visible in this frame.
        UpdateCombatUnits(0f, isPerform: false);
        m_troopHeadBarRoot?.SetEnable(enable);
        m_troopHeadBarRoot?.Update();
        selectedHalo?.SetEnable(false);
        selectedHalo?.Update();
    }

    /// <summary>Shows or hides the figures and their crews, but not the troop's bar.</summary>
    public void SetUnitsDrawEnable(bool enable)
    {
        foreach (var unit in m_units ?? [])
        {
            unit.SetEnableDraw(enable);
            unit.TrySetAttachedEnableDraw(enable);
        }
    }

    /// <summary>Tells the troop whether it is in a bunker. There the figures are hidden, but the effects of their shots are not.</summary>
    public void SetInfantryBunker(bool isInBunker)
    {
        foreach (var unit in m_units ?? [])
        {
            unit.SetEnableDraw(!isInBunker);
            unit.SetFxForcedDraw(isInBunker);
        }
        isInfantryBunker = isInBunker;
    }

    /// <summary>Tells the troop and its figures whether they are in a garrison.</summary>
    public void SetGarrisonState(bool isInGarrison)
    {
        foreach (var unit in m_units ?? []) unit.SetGarrison(isInGarrison);
        this.isInGarrison = isInGarrison;
    }

    /// <summary>
    /// Ends the fight. A figure that still has reported hits to show fires one last shot, and its other hits are applied at once, without a
    /// shot.
    /// </summary>
    internal void SettleFight()
    {
        if (m_units is not { } units) return;
        foreach (var unit in units.Copied())
        {
            if (!units.Contains(unit)) continue;
            if (unit.m_damageMgr is { Count: > 0 })
            {
                unit.PlayFirePerform();
                // The shot may have run scripts that released this figure.
                if (!units.Contains(unit)) continue;
                unit.m_attackTarget = null;
            }
            // Clear does not discard the remaining hits, but applies them.
            unit.m_damageMgr?.Clear();
        }
    }

    // The following methods pass a setting on to all figures.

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

    /// <summary>Returns true when at least one figure may be in view. The checked box has room for a gun together with its truck.</summary>
    public bool IsNearView()
    {
        foreach (var unit in m_units ?? [])
            if (BattleStage.IsInView(new(unit.m_position, new(ConstantDefine.kMapUnitMaxBoundRadius)))) return true;
        return false;
    }

    static bool IsInView(InstancedCombatUnit unit) => BattleStage.IsInView(new(unit.m_position, new(unit.MeshDataProxy.IdleSize / 2f)));

    /// <summary>Moves the crew of a gun or vehicle to their seats, and updates and draws them.</summary>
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
