using Trelm.Content;

namespace Trelm.Battle;

/// <summary>The body of a soldier that an explosion has thrown slides along the ground and comes to rest.</summary>
public sealed class InfantryStateDeadTow : FSMStateBase<InstancedInfantry>
{
    /// <summary>Where the body touched the ground.</summary>
    Vector3 start;
    float beginTime;

    /// <summary>Seconds after which the body has come to rest.</summary>
    float stopTime;
    bool isSliding;

    /// <summary>Starts to slide with the horizontal speed and the direction of the flight.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var mesh = mAgent.MeshDataProxy;
        start = mAgent.m_position;
        beginTime = Clock.RealTime;
        isSliding = true;
        var initialSpeed = param.floatVal1;
        // Without a deceleration the body would never stop, so it does not slide at all.
        stopTime = mesh.DeathSlideAcceleration > 0f ? initialSpeed / mesh.DeathSlideAcceleration : 0f;
        const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;
        var effectResId = mesh.DicSlideGroundFxResId?.GetValueOrDefault(AreaUtil.Biome);
        var effectPosition = mAgent.GetDummyPointPos(HurtPoint);
        ResourcesUtil.SpawnFromResId(effectResId, null, effectPosition, mAgent.GetDummyPointRot(HurtPoint), Vector3.One);
        mAgent.animationSys.SetIsDeathSlide(true);
    }

    /// <summary>Moves the sliding body until it stops. Only then does the time begin for which the body stays on the battlefield.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (!isSliding) return;
        var initialSpeed = mParams.floatVal1;
        var direction = mParams.vec3Val1;
        // The body slows down evenly: distance = speed * time - deceleration * time² / 2.
        var time = MathF.Min(Clock.RealTime - beginTime, stopTime);
        var distance = initialSpeed * time - mAgent.MeshDataProxy.DeathSlideAcceleration * time * time / 2f;
        mAgent.SetPosition(start + direction * distance);
        if (time < stopTime) return;
        isSliding = false;
        // The body is at rest. Only from now on does ResidualBodySystem count down the time until it removes the body. HandOverBody sets
        // this time to its full length.
        mAgent.IsUnitUpdateResidual = true;
        mAgent.HandOverBody();
    }

    public override bool CanChange(int iToStateID) => false;
}
