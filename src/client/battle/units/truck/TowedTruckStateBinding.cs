namespace Trelm.Battle;

/// <summary>The truck waits, unseen, while its gun is unfolded.</summary>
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
