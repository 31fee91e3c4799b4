namespace Trelm.Battle;

/// <summary>The truck tows its gun to a given position. Both pass through other figures on the way.</summary>
public sealed class TowedTruckStatePerform : FSMStateBase<InstancedTowedTruck>
{
    /// <summary>Seconds since the truck set out. The force that pulls it to the position grows with this time.</summary>
    float _time;

    /// <summary>True once the truck has reached the position and turned to its final direction.</summary>
    bool _isFinish;

    /// <summary>Lets the truck pass through other figures. <see cref="Update"/> then moves it to the position in the parameters.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _time = 0f;
        _isFinish = false;
        // A truck that others have pushed to and fro ignores weak forces. End this, so that it follows the pull to the position.
        mAgent.CleanThresholdValue();
        mAgent.instForceManager.SetColliderEnable(false);
    }

    /// <summary>Tows the gun to the position, and stops there.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // The truck can move only with a folded gun. FoldGun starts to fold the gun if necessary.
        if (!mAgent.FoldGun()) return;
        // ChangeStateToPerform has stored the given position in this parameter.
        var target = mParams.vec3Val1;
        if (!mAgent.IsApproachPos(target))
        {
            _time += dt;
            // The longer the truck is on its way, the more strongly it is pulled.
            var pull = InstancedForceManager.GetCohesionForce(target, mAgent.position, _time);
            mAgent.Tow(pull, EMoveStyle.E_ForceDir, dt, isBattle: false);
        }
        else if (!_isFinish)
        {
            _isFinish = true;
            mAgent.StopMove();
            var hasFinalDirection = mParams.boolVal1;
            if (hasFinalDirection) mAgent.SetForward(mParams.vec3Val2);
        }
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.instForceManager.SetColliderEnable(true);
    }
}
