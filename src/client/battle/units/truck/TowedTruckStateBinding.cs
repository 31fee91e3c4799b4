namespace Trelm.Battle;

/// <summary>
/// The truck waits while its gun is unfolded. A truck that is hidden stays in front of its gun, so that it can tow the gun again at once.
/// </summary>
public sealed class TowedTruckStateBinding : FSMStateBase<InstancedTowedTruck>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.instForceManager.SetColliderEnable(false);
        mAgent.StopMove();
    }

    /// <summary>Keeps a hidden truck in front of its gun, which may turn.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.isEnableDraw || mAgent.m_followUnit is not { } gun) return;
        mAgent.rotation = gun.rotation * gun.GetAttachedDir();
        mAgent.SetPosition(mAgent.GetTowingPosition(gun));
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.instForceManager.SetColliderEnable(true);
    }
}
