namespace Trelm.Battle;

/// <summary>The vehicle stands at its place and looks for a target.</summary>
public abstract class VehicleStatePrepareAttack<T> : FSMStateBase<T> where T : InstancedVehicle
{
    /// <summary>The place of the vehicle in its troop. If others push it away from there, it returns.</summary>
    Vector3 _targetPos;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _targetPos = mAgent.GetFinalPos(withOffset: true);
        mAgent.StopMove();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsNear(_targetPos)) FSM.ChangeState(UnitState.AttackMove);
        else if (mAgent.SearchEnemy() is not null) FSM.ChangeState(UnitState.Attack);
    }
}
