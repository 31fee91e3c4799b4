namespace Trelm.Battle;

/// <summary>Base of the states in which the troop has a bunker around it. The bunker explodes when the troop dies.</summary>
public abstract class CombatTroopStateInBunker : CombatTroopStatePlacing
{
    /// <summary>The position of the bunker.</summary>
    protected Vector3 _targetPos;

    /// <summary>True when the state starts by building the bunker, false when the bunker is already complete.</summary>
    protected virtual bool StartsConstruction => false;

    /// <summary>Places the soldiers and shows the bunker around the troop.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        _targetPos = mAgent.GetPosition();
        base.OnActive(iFromStateID, param);
        mAgent.m_infantryBunker?.Build(_targetPos, StartsConstruction);
    }

    /// <summary>
    /// Shows the soldiers again. If the troop has died, the bunker explodes. Otherwise the next state keeps or removes the bunker.
    /// </summary>
    public override void OnExit(int iToStateID)
    {
        if (iToStateID == (int)CombatTroopFSM.E_State.Dead) mAgent.m_infantryBunker?.Explode(_targetPos);
        base.OnExit(iToStateID);
        mAgent.SetInfantryBunker(isInBunker: false);
    }
}
