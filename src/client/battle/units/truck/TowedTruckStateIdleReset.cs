using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The truck brings its gun back to the gun's place in the troop.</summary>
public sealed class TowedTruckStateIdleReset : FSMStateBase<InstancedTowedTruck>
{
    /// <summary>Up to this distance, the gun counts as being close to its place.</summary>
    const float CloseDistance = ConstantDefine.kBaseBuildingCarNearByDist;

    /// <summary>Seconds since the truck set out.</summary>
    float _time;

    /// <summary>The force that moves the truck.</summary>
    Vector3 resultantF;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _time = 0f;
        resultantF = default;
    }

    /// <summary>Tows the gun until it stands at its place. Then the truck becomes idle.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // The truck can move only with a folded gun.
        if (!mAgent.IsGunFolded) return;
        // The offset leads from the centre of the troop to the gun's own place.
        var place = mAgent.GetFinalPos(withOffset: true);
        var gunPosition = mAgent.m_followUnitCenterPos;
        var distance = Vector2.Distance(gunPosition.XZ(), place.XZ());
        if (distance <= mAgent.fNearbyDist)
        {
            mAgent.ChangeStateToIdle();
            return;
        }
        _time += dt;
        // Keep the last force when the gun is close to its place. With a new force in each frame, the truck would drive in circles around
        // the place.
        if (distance > CloseDistance || resultantF == Vector3.Zero)
        {
            // The longer the truck is on its way, the more strongly it is pulled.
            var pull = InstancedForceManager.GetResetCohesionForce(place, gunPosition, _time);
            var push = mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
            resultantF = pull + push + mAgent.GetTurnForce(place, _time);
        }
        // With isBattle: true, the truck turns at the speed for figures that fight or keep their place in the troop.
        mAgent.Tow(resultantF, EMoveStyle.E_ForceDir, dt, isBattle: true);
    }
}
