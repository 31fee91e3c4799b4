using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The truck is parked, and its gun stands at the gun's place in the troop. If the gun may not be there yet, this state first changes to
/// IdleReset, which brings the gun there and then returns to this state.
/// </summary>
public sealed class TowedTruckStateIdle : FSMStateBase<InstancedTowedTruck>
{
    /// <summary>If the gun is farther away from its place than this, the truck brings it back.</summary>
    const float MaxDistance = ConstantDefine.kBaseBuildingCarNearByDist;

    /// <summary>The gun's place in the troop.</summary>
    Vector3 _targetPos;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _targetPos = mAgent.GetFinalPos(withOffset: true);
        if (iFromStateID != (int)TowedTruckFSM.E_State.IdleReset) FSM.ChangeState(TowedTruckFSM.E_State.IdleReset);
    }

    /// <summary>
    /// Moves the truck together with its gun when allies push the truck. If the gun is then too far away from its place in the troop, the
    /// next state brings it back.
    /// </summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // The truck can move only with a folded gun.
        if (!mAgent.IsGunFolded) return;
        var gunPosition = mAgent.m_followUnitCenterPos;
        if (Vector2.Distance(gunPosition.XZ(), _targetPos.XZ()) > MaxDistance)
        {
            FSM.ChangeState(TowedTruckFSM.E_State.IdleReset);
            return;
        }
        // Only allies can push a parked truck. All other figures that touch it are blocked.
        var push = mAgent.instForceManager.GetRepulsiveForce(blockOther: true);
        // With isBattle: true, the truck turns at the speed for figures that fight or keep their place in the troop.
        var speed = mAgent.Tow(push, EMoveStyle.E_ForwardOrBack, dt, isBattle: true);
        if (speed <= ConstantDefine.kMinMoveSpeed) mAgent.StopMove();
    }
}
