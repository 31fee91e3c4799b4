using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The truck parks its gun.</summary>
public sealed class TowedTruckStateIdleReset : FSMStateBase<InstancedTowedTruck>
{
    float _time;
    Vector3 resultantF;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        (_time, resultantF) = (0f, default);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsGunFolded) return;
        Vector3 place = mAgent.GetFinalPos(withOffset: true), gun = mAgent.m_followUnitCenterPos;
        var distance = Vector2.Distance(gun.XZ(), place.XZ());
        if (distance <= mAgent.fNearbyDist)
        {
            mAgent.ChangeStateToIdle();
            return;
        }
        _time += dt;
        // close to its place it goes straight on, or it would circle round it
        if (distance > ConstantDefine.kBaseBuildingCarNearByDist || resultantF == Vector3.Zero)
            resultantF = InstancedForceManager.GetResetCohesionForce(place, gun, _time) + mAgent.instForceManager.GetRepulsiveForce(blockOther: false) + mAgent.GetTurnForce(place, _time);
        mAgent.Tow(resultantF, EMoveStyle.E_ForceDir, dt, isBattle: true);
    }
}
