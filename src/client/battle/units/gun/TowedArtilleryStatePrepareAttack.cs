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
        // SearchEnemy applies reported hits whose target is already dead, because no shot will follow. Their splash damage can kill other
        // figures, and scripts that react to a death may then have ended this state.
        else if (IsActive()) mAgent.UpdateEmbattlePos(dt, null);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.StopMove();
    }
}
