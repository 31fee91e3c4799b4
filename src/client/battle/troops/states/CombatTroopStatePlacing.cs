namespace Trelm.Battle;

/// <summary>The troop is in or around a garrison or bunker. Its figures are placed anew whenever one comes or goes.</summary>
public abstract class CombatTroopStatePlacing : FSMStateBase<CombatTroopIns>
{
    readonly Action place;

    protected CombatTroopStatePlacing() => place = RefreshUnitToPerform;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        Begin(param);
        mAgent.dlgUnitsChange = place;
        RefreshUnitToPerform();
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.dlgUnitsChange = null;
    }

    /// <summary>Before the figures are placed for the first time.</summary>
    protected virtual void Begin(FSMChangeStateParam param) { }

    /// <summary>Places all figures.</summary>
    protected abstract void RefreshUnitToPerform();

    /// <summary>Sends all figures to one place.</summary>
    protected void SendUnitsTo(Vector3 target, bool isAtOnce)
    {
        mAgent.BindedArmy?.SetObjPos(target);
        foreach (var unit in mAgent.m_units ?? [])
        {
            if (isAtOnce) unit.SetPosition(target);
            unit.ChangeStateToPerform(target, null);
        }
    }
}
