namespace Trelm.Battle;

/// <summary>The figure returns to its place in the troop. This place moves with the troop.</summary>
public abstract class UnitStateIdleReset<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>Seconds since the figure set out. The force that pulls it to its place grows with this time.</summary>
    float _time;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _time = 0f;
    }

    /// <summary>Moves the figure to its place. Once it is there, it becomes idle.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        var place = mAgent.GetFinalPos(withOffset: true);
        if (mAgent.IsNear(place))
        {
            mAgent.ChangeStateToIdle();
            return;
        }
        _time += dt;
        // The longer the figure is on its way, the more strongly it is pulled to its place.
        var pull = InstancedForceManager.GetResetCohesionForce(place, mAgent.m_position, _time);
        var push = mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        // With isBattle: true, the figure turns at the speed for figures that fight or keep their place in the troop.
        mAgent.Move(pull + push, EMoveStyle.E_ForceDir, dt, isBattle: true);
    }
}
