namespace Trelm.Battle;

/// <summary>
/// The truck waits while its gun is unfolded. While the truck is hidden, it keeps the position from which it can tow the gun.
/// </summary>
public sealed class TowedTruckStateBinding : FSMStateBase<InstancedTowedTruck>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.instForceManager.SetColliderEnable(false);
        mAgent.StopMove();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.isEnableDraw || mAgent.m_followUnit is not { } gun) return;
        mAgent.rotation = gun.rotation * gun.GetAttachedDir();
        mAgent.SetPosition(mAgent.PlaceBefore(gun));
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.instForceManager.SetColliderEnable(true);
    }
}
