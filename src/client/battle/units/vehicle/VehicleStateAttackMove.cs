namespace Trelm.Battle;

/// <summary>The vehicle returns to its place during a fight. It does not fire on the way.</summary>
public abstract class VehicleStateAttackMove<T> : FSMStateBase<T> where T : InstancedVehicle
{
    /// <summary>The place of the vehicle in its troop.</summary>
    Vector3 _targetPos;

    /// <summary>Seconds since the vehicle set out.</summary>
    float _time;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _targetPos = mAgent.GetFinalPos(withOffset: true);
        _time = 0f;
    }

    /// <summary>Moves the vehicle to its place. Once it is there, it looks for a target again.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        _time += dt;
        if (mAgent.IsNear(_targetPos))
        {
            FSM.ChangeState(UnitState.PrepareAttack);
            return;
        }
        // The longer the vehicle is on its way, the more strongly it is pulled to its place.
        var pull = InstancedForceManager.GetCohesionForce(_targetPos, mAgent.m_position, _time);
        mAgent.Move(pull, EMoveStyle.E_ForceDir, dt, isBattle: true);
    }
}
