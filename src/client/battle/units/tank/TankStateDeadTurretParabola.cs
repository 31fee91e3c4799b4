using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The turret of a destroyed tank is blown off and lands beside the wreck.</summary>
public sealed class TankStateDeadTurretParabola : FSMStateBase<InstancedTank>
{
    /// <summary>
    /// How far the pivot of the turret falls, as a fraction of its height on the tank. Chosen by eye: with 1, the pivot would lie on the
    /// ground.
    /// </summary>
    const float FallFraction = 0.82f;

    /// <summary>Seconds for which the effect on the turret stays after the turret has landed.</summary>
    const float EffectTime = 2f;

    /// <summary>Turns the wreck grey after a while.</summary>
    WreckTimer wreckTimer;

    /// <summary>The velocity at the beginning of the flight.</summary>
    Vector3 velocity;

    /// <summary>The place of the turret on the tank, in model space.</summary>
    Vector3 pivot;
    float beginTime;
    bool isFlying;

    /// <summary>The effect that is shown on the turret, such as fire.</summary>
    GameObject? effect;

    /// <summary>Chooses the speed and the direction in which the turret is blown off.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var secondsUntilWreckIsGray = param.floatVal1;
        wreckTimer.Start(secondsUntilWreckIsGray);
        isFlying = false;
        var mesh = mAgent.MeshDataProxy;
        if (mesh.DeathParabolaVelocity is not [var slowest, var fastest, ..]
            || mesh.DeathParabolaAngle is not [var flattest, var steepest, ..])
        {
            DebugUtil.LogE("InitDeathParabolaTrack error1!");
            return;
        }
        isFlying = true;
        beginTime = Clock.RealTime;
        var turretBone = mAgent.GetTurretBoneIdx();
        pivot = turretBone < 0 ? Vector3.Zero : mAgent.GetBoneTransform(instanceIndex: 0, turretBone).Translation;

        // Choose a random horizontal direction, a random speed, and a random angle above the ground. The squared length of the scale
        // (1, 1, 1) is 3, so the turret of a tank in normal size flies three times as fast as configured. Keep this factor, because the
        // content of the game is made for it.
        var direction = new Vector3(RandTool.RandRangeFloat(-1f, 1f), 0f, RandTool.RandRangeFloat(-1f, 1f)).Normalised();
        var speed = RandTool.RandRangeFloat(slowest, fastest) * mAgent.scale.LengthSquared();
        var (sin, cos) = MathF.SinCos(RandTool.RandRangeFloat(flattest, steepest) * Maths.DegToRad);
        velocity = direction * (speed * cos) + new Vector3(0f, speed * sin, 0f);

        var turn = RandTool.RandRangeFloat(-mesh.DeathAngleRandom, mesh.DeathAngleRandom);
        mAgent._turretWorldRot *= Rotation.AngleAxis(turn, Vector3.UnitY);
        effect = ResourcesUtil.SpawnFromResId(mesh.DeathTurretFxResId, null, PlaceOf(Vector3.Zero), Quaternion.Identity, mAgent.scale);
    }

    /// <summary>Moves the flying turret until it lands.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        wreckTimer.Update(dt, mAgent);
        var mesh = mAgent.MeshDataProxy;
        var time = Clock.RealTime - beginTime - mesh.DeathParabolaDelayTime;
        if (!isFlying || time < 0f) return;
        // The turret moves with its initial velocity while gravity pulls it down.
        var drop = new Vector3(0f, mesh.DeathParabolaGravity * time * time / 2f, 0f);
        var offset = velocity * time - drop;
        // The offset is relative to the turret's place on the tank, so it is negative below this place. FallFraction is less than 1, so the
        // pivot of the turret stops a little above the ground.
        var floor = -pivot.Y * FallFraction;
        if (offset.Y > floor)
        {
            if (effect.IsAlive()) effect.Transform.Position = PlaceOf(offset);
        }
        else
        {
            // The turret has landed. Play the last clip of the tank, and let the effect on the turret end soon.
            offset.Y = floor;
            isFlying = false;
            mAgent.animationSys.SetVehicleDeath2End(true);
            EntityAdminUtil.MyEntityAdmin.residualBodySys.AddFx(mesh.DeathTurretFxResId, effect, EffectTime);
            effect = null;
        }
        mAgent.m_character?.SetMainWeaponLocalPosOffset(offset);
    }

    public override bool CanChange(int iToStateID) => false;

    /// <summary>Releases the effect on the turret, in case the wreck is removed before the turret has landed.</summary>
    public override void Destroy()
    {
        ResourcesUtil.DespawnGameObj(effect, moveOutOfCamera: false, reparent: true);
        effect = null;
    }

    /// <summary>Returns the world position of the turret when it is this far from its place on the tank.</summary>
    Vector3 PlaceOf(Vector3 offset) => mAgent.m_position + Vector3.Transform(offset + pivot, mAgent.rotation) * mAgent.scale.X;
}
