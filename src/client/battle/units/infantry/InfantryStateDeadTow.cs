using Trelm.Content;

namespace Trelm.Battle;

/// <summary>The body of a soldier that an explosion has thrown slides along the ground and comes to rest.</summary>
public sealed class InfantryStateDeadTow : FSMStateBase<InstancedInfantry>
{
    Vector3 start;
    float beginTime, stopTime;
    bool isSliding;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var mesh = mAgent.MeshDataProxy;
        (start, beginTime, isSliding) = (mAgent.m_position, Clock.RealTime, true);
        // Without a deceleration the body would never stop, so it does not slide at all.
        stopTime = mesh.DeathSlideAcceleration > 0f ? param.floatVal1 / mesh.DeathSlideAcceleration : 0f;
        const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;
        ResourcesUtil.SpawnFromResId(
            mesh.DicSlideGroundFxResId?.GetValueOrDefault(AreaUtil.Biome), null, mAgent.GetDummyPointPos(HurtPoint), mAgent.GetDummyPointRot(HurtPoint), Vector3.One);
        mAgent.animationSys.SetIsDeathSlide(true);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!isSliding) return;
        var time = MathF.Min(Clock.RealTime - beginTime, stopTime);
        mAgent.SetPosition(start + mParams.vec3Val1 * (mParams.floatVal1 * time - mAgent.MeshDataProxy.DeathSlideAcceleration * time * time / 2f));
        if (time < stopTime) return;
        isSliding = false;
        mAgent.IsUnitUpdateResidual = true;
        mAgent.Remove();
    }

    public override bool CanChange(int iToStateID) => false;
}
