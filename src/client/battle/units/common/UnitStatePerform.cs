namespace Trelm.Battle;

/// <summary>
/// The figure moves to a given position, for instance into a garrison, and stays there. It passes through other figures on the way.
/// </summary>
public abstract class UnitStatePerform<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>Seconds since the figure set out. The force that pulls it to the position grows with this time.</summary>
    float _time;

    /// <summary>True once the figure has reached the position and turned to its final direction.</summary>
    bool _isFinish;

    /// <summary>Lets the figure pass through others. <see cref="Update"/> then moves it to the position in the parameters.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _time = 0f;
        _isFinish = false;
        // A figure that others have pushed to and fro ignores weak forces. End this, so that it follows the pull to the position.
        mAgent.CleanThresholdValue();
        mAgent.instForceManager.SetColliderEnable(false);
    }

    /// <summary>Moves the figure to the position, and stops it there.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // ChangeStateToPerform has stored the given position in this parameter.
        var target = mParams.vec3Val1;
        if (mAgent.IsApproachPos(target))
        {
            Finish();
            return;
        }
        _time += dt;
        // The longer the figure is on its way, the more strongly it is pulled.
        var pull = InstancedForceManager.GetCohesionForce(target, mAgent.m_position, _time);
        mAgent.Move(pull, EMoveStyle.E_ForceDir, dt, isBattle: false);
        OnMoved(pull, dt);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.instForceManager.SetColliderEnable(true);
    }

    /// <inheritdoc cref="UnitStateMove{T}.OnMoved"/>
    protected virtual void OnMoved(Vector3 pull, float dt) { }

    /// <summary>Stops the figure and turns it to the requested direction, if there is one.</summary>
    void Finish()
    {
        if (_isFinish) return;
        _isFinish = true;
        mAgent.StopMove();
        var hasFinalDirection = mParams.boolVal1;
        if (hasFinalDirection) mAgent.SetForward(mParams.vec3Val2);
    }
}
