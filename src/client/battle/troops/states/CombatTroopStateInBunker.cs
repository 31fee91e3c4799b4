namespace Trelm.Battle;

/// <summary>The troop has a bunker around it, which ends with it.</summary>
public abstract class CombatTroopStateInBunker : CombatTroopStatePlacing
{
    protected Vector3 _targetPos;

    /// <summary>The bunker is only now built.</summary>
    protected virtual bool IsNew => false;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        _targetPos = mAgent.GetPosition();
        base.OnActive(iFromStateID, param);
        mAgent.m_infantryBunker?.Build(_targetPos, IsNew);
    }

    public override void OnExit(int iToStateID)
    {
        if (iToStateID == (int)CombatTroopFSM.E_State.Dead) mAgent.m_infantryBunker?.Explode(_targetPos);
        base.OnExit(iToStateID);
        mAgent.SetInfantryBunker(false);
    }
}
