namespace Trelm.Battle;

/// <summary>
/// Base of the states in which the troop enters, holds or leaves a garrison or bunker. Subclasses define where the figures go, and all
/// figures are placed again whenever one is added or removed.
/// </summary>
public abstract class CombatTroopStatePlacing : FSMStateBase<CombatTroopIns>
{
    /// <summary>Calls <see cref="RefreshUnitToPerform"/>. PERF: Creating the delegate once avoids an allocation in each use.</summary>
    readonly Action placeUnits;

    protected CombatTroopStatePlacing() => placeUnits = RefreshUnitToPerform;

    /// <summary>Places all figures now, and again whenever a figure is added or removed.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        Begin(param);
        mAgent.dlgUnitsChange = placeUnits;
        RefreshUnitToPerform();
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.dlgUnitsChange = null;
    }

    /// <summary>Called when the state is entered, before the figures are placed for the first time.</summary>
    protected virtual void Begin(FSMChangeStateParam param) { }

    /// <summary>Sends all figures to their places, or puts them there at once.</summary>
    protected abstract void RefreshUnitToPerform();

    /// <summary>Moves the army to a position and orders all figures to go there.</summary>
    /// <param name="isAtOnce">True also puts the figures there at once.</param>
    protected void SendUnitsTo(Vector3 target, bool isAtOnce)
    {
        mAgent.BindedArmy?.SetObjPos(target);
        foreach (var unit in mAgent.m_units ?? [])
        {
            if (isAtOnce) unit.SetPosition(target);
            unit.ChangeStateToPerform(target, inTargetRot: null);
        }
    }
}
