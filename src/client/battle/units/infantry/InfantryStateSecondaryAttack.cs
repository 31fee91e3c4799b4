namespace Trelm.Battle;

/// <summary>The soldier throws a grenade.</summary>
public sealed class InfantryStateSecondaryAttack : FSMStateBase<InstancedInfantry>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.SecondaryWeapon.ResetAttackInterval();
        mAgent.StopMove();
    }

    /// <summary>Turns the soldier towards its target and throws a grenade.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.SearchEnemy() is not { } target)
        {
            FSM.ChangeState(InfantryFSM.E_State.PrepareAttack);
            return;
        }
        var isTurning = mAgent.UpdateRot(mAgent.HorizontalDirectionTo(target), mAgent.MeshDataProxy.FightRotSpeed * dt);
        if (mAgent.IsInBattleEnterTime()) return;
        var weapon = mAgent.SecondaryWeapon;
        var isReloading = weapon.IsReloadingWeapon();
        if (weapon.IsReadyFire(dt) && !isTurning)
        {
            // Start the clip that throws the grenade. The weapon reloads after the throw, so isReloading becomes true in a later frame.
            mAgent.animationSys.SetIsSecondaryWeaponFire(true);
            weapon.ResetAttackInterval();
        }
        // After the throw, AttackMove lets the soldier walk about, or leads back to the attack with the main weapon.
        if (isReloading) FSM.ChangeState(InfantryFSM.E_State.AttackMove);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.animationSys.SetIsSecondaryWeaponFire(false);
    }
}
