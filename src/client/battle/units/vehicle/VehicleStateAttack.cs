namespace Trelm.Battle;

/// <summary>The vehicle aims, and fires whatever the server has reported.</summary>
public abstract class VehicleStateAttack<T> : FSMStateBase<T> where T : InstancedVehicle
{
    Vector3 _targetPos;

    /// <summary>Who rides on it serves its gun.</summary>
    protected virtual bool HasGunners => true;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
        mAgent.MainWeapon.ResetAttackInterval();
        _targetPos = mAgent.GetFinalPos(withOffset: true);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsNear(_targetPos)) FSM.ChangeState(UnitState.AttackMove);
        else if (mAgent.SearchEnemy() is not { } target) FSM.ChangeState(UnitState.PrepareAttack);
        else Fight(target, (target.positionXZPlane - mAgent.positionXZPlane).Normalised(), dt);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.animationSys.SetIsFire(false);
        mAgent.PlayAudioTurretRot(isActive: false);
        mAgent.Troop?.troopAudioMgr?.RemoveAttack(mAgent.id);
    }

    /// <param name="direction">To the target, on the ground.</param>
    protected abstract void Fight(InstancedCombatUnit target, Vector3 direction, float dt);

    /// <summary>False where the vehicle is gone: a weapon that it doesn't carry fires at once, with all that follows.</summary>
    protected bool StaysAfterForeignShots(InstancedCombatUnit target)
    {
        mAgent.VerifyWeapon(target);
        return IsActive();
    }

    /// <summary>The clip fires the weapon.</summary>
    protected void FireMainWeapon()
    {
        mAgent.animationSys.SetIsFire(true);
        if (HasGunners) mAgent.TrySetAttachedCombatUnitsIsFire(true);
        mAgent.MainWeapon.ResetAttackInterval();
    }

    /// <summary>The second weapon waits for no clip.</summary>
    protected void UseSecondaryWeapon(InstancedCombatUnit target, float dt)
    {
        if (!mAgent.SecondaryWeapon.IsReadyFire(dt)) return;
        mAgent.SecondaryWeapon.ResetAttackInterval();
        mAgent.SecondaryWeapon.Fire(target);
    }
}
