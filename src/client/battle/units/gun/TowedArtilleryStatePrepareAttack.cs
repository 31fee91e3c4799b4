namespace Trelm.Battle;

/// <summary>The gun is unfolded and looks for a target.</summary>
public sealed class TowedArtilleryStatePrepareAttack : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
    }

    /// <summary>Attacks as soon as there is a target. Until then, the gun stays at its place.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.SearchEnemy() is not null) FSM.ChangeState(TowedArtilleryFSM.E_State.Attack);
        // SearchEnemy can apply hits that kill figures, and scripts that react to a death can end this state.
        else if (IsActive()) mAgent.UpdateEmbattlePos(dt, null);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.StopMove();
    }
}
