namespace Trelm.Battle;

/// <summary>The vehicle aims at its target and fires the shots that the server has reported.</summary>
public abstract class VehicleStateAttack<T> : FSMStateBase<T> where T : InstancedVehicle
{
    /// <summary>The place of the vehicle in its troop. If others push it away from there, it returns.</summary>
    Vector3 _targetPos;

    /// <summary>True if the crew on the vehicle operates the main weapon. Then the crew plays an animation with each shot.</summary>
    protected virtual bool HasGunners => true;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
        mAgent.MainWeapon.ResetAttackInterval();
        _targetPos = mAgent.GetFinalPos(withOffset: true);
    }

    /// <summary>Attacks the target, unless the vehicle has to return to its place first or has no target any more.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsNear(_targetPos)) FSM.ChangeState(UnitState.AttackMove);
        else if (mAgent.SearchEnemy() is not { } target) FSM.ChangeState(UnitState.PrepareAttack);
        else Fight(target, mAgent.HorizontalDirectionTo(target), dt);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.animationSys.SetIsFire(false);
        mAgent.PlayAudioTurretRot(isActive: false);
        mAgent.Troop?.troopAudioMgr?.RemoveAttack(mAgent.id);
    }

    /// <summary>Aims and fires. Called in each frame in which there is a target.</summary>
    /// <param name="direction">The horizontal direction to the target.</param>
    protected abstract void Fight(InstancedCombatUnit target, Vector3 direction, float dt);

    /// <summary>
    /// Calls <see cref="InstancedCombatUnit.VerifyWeapon"/>, which may fire a shot, and returns whether this state is still active. Scripts
    /// that react to a death may have ended it.
    /// </summary>
    protected bool IsActiveAfterVerifyWeapon(InstancedCombatUnit target)
    {
        mAgent.VerifyWeapon(target);
        return IsActive();
    }

    /// <summary>Starts the firing clip. <see cref="AnimationSystem"/> then fires the weapon at the right moment of this clip.</summary>
    protected void FireMainWeapon()
    {
        mAgent.animationSys.SetIsFire(true);
        if (HasGunners) mAgent.TrySetAttachedCombatUnitsIsFire(true);
        mAgent.MainWeapon.ResetAttackInterval();
    }

    /// <summary>
    /// Fires the secondary weapon if it is ready. In contrast to the main weapon, it fires at once, without an animation.
    /// </summary>
    protected void UseSecondaryWeapon(InstancedCombatUnit target, float dt)
    {
        if (!mAgent.SecondaryWeapon.IsReadyFire(dt)) return;
        mAgent.SecondaryWeapon.ResetAttackInterval();
        mAgent.SecondaryWeapon.Fire(target);
    }
}
