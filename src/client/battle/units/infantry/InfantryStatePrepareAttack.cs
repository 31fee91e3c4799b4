namespace Trelm.Battle;

/// <summary>The soldier looks for a target and turns towards it.</summary>
public sealed class InfantryStatePrepareAttack : FSMStateBase<InstancedInfantry>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
    }

    /// <summary>
    /// Turns the soldier towards a target, and then attacks with a grenade if one is ready, or else with the main weapon. A soldier who
    /// has to move first changes to the state AttackMove.
    /// </summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.IsNeedAttackMove() != InstancedInfantry.AttackMove.None)
        {
            FSM.ChangeState(InfantryFSM.E_State.AttackMove);
            return;
        }
        var hasGrenade = !mAgent.SecondaryWeapon.IsReloadingWeapon();
        if (mAgent.SearchEnemy() is not { } target) return;
        var isTurning = mAgent.UpdateRot(mAgent.HorizontalDirectionTo(target), mAgent.MeshDataProxy.RotSpeed * dt);
        if (isTurning) return;
        FSM.ChangeState(hasGrenade ? InfantryFSM.E_State.SeconaryAttack : InfantryFSM.E_State.Attack);
    }
}
