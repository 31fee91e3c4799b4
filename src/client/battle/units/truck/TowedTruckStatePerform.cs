namespace Trelm.Battle;

/// <summary>The truck tows its gun to a given position. They pass through other figures on the way.</summary>
public sealed class TowedTruckStatePerform : FSMStateBase<InstancedTowedTruck>
{
    float _time;
    bool _isFinish;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        (_time, _isFinish) = (0f, false);
        mAgent.CleanThresholdValue();
        mAgent.instForceManager.SetColliderEnable(false);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.FoldGun()) return;
        if (!mAgent.IsApproachPos(mParams.vec3Val1))
        {
            _time += dt;
            mAgent.Tow(InstancedForceManager.GetCohesionForce(mParams.vec3Val1, mAgent.position, _time), EMoveStyle.E_ForceDir, dt, isBattle: false);
        }
        else if (!_isFinish)
        {
            _isFinish = true;
            mAgent.StopMove();
            if (mParams.boolVal1) mAgent.SetForward(mParams.vec3Val2);
        }
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.instForceManager.SetColliderEnable(true);
    }
}
