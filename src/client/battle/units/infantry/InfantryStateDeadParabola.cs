using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The body of a soldier flies through the air after an explosion. The time until the body is removed begins only when the body has come to
/// rest.
/// </summary>
public sealed class InfantryStateDeadParabola : FSMStateBase<InstancedInfantry>
{
    /// <summary>Where the flight begins.</summary>
    Vector3 start;

    /// <summary>The velocity at the beginning of the flight.</summary>
    Vector3 velocity;

    /// <summary>The horizontal direction of the flight.</summary>
    Vector3 direction;
    float beginTime, horizontalSpeed;
    bool isFlying;

    /// <summary>Chooses the speed and the direction in which the explosion throws the body.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var mesh = mAgent.MeshDataProxy;
        isFlying = mesh.DeathParabolaVelocity?.Count >= 2 && mesh.DeathParabolaAngle?.Count >= 2 && mesh.DeathParabolaGravity > 0f;
        // The time until the body is removed does not run while the body flies.
        mAgent.IsUnitUpdateResidual = !isFlying;
        if (!isFlying)
        {
            // The configuration lacks the data of the flight. The body stays where the soldier died and is removed like any other.
            DebugUtil.LogE("InitDeathParabolaTrack error1!");
            return;
        }
        beginTime = Clock.RealTime;
        start = mAgent.m_position;

        // m_shellPos is the direction in which the explosion throws the body, or zero if it is unknown.
        var isDirectionKnown = mAgent.m_shellPos != Vector3.Zero;
        var throwDirection = isDirectionKnown ? (mAgent.m_shellPos with { Y = 0f }).Normalised() : mAgent.GetForward();
        var turn = RandTool.RandRangeFloat(-mesh.DeathAngleRandom, mesh.DeathAngleRandom);
        direction = Vector3.Transform(throwDirection, Rotation.AngleAxis(turn, Vector3.UnitY));

        // Choose a random speed and a random angle above the ground, each between its configured limits.
        var speed = RandTool.RandRangeFloat(mesh.DeathParabolaVelocity![0], mesh.DeathParabolaVelocity[1]);
        var angle = RandTool.RandRangeFloat(mesh.DeathParabolaAngle![0], mesh.DeathParabolaAngle[1]) * Maths.DegToRad;
        var (sin, cos) = MathF.SinCos(angle);
        horizontalSpeed = speed * cos;
        velocity = direction * horizontalSpeed + new Vector3(0f, speed * sin, 0f);
    }

    /// <summary>Moves the flying body until it lands.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        var mesh = mAgent.MeshDataProxy;
        var time = Clock.RealTime - beginTime - mesh.DeathParabolaDelayTime;
        if (!isFlying || time < 0f) return;
        // The body moves with its initial velocity while gravity pulls it down, until it is back at the height of the start.
        var drop = new Vector3(0f, mesh.DeathParabolaGravity * time * time / 2f, 0f);
        var offset = velocity * time - drop;
        var offsetAboveGround = offset with { Y = MathF.Max(0f, offset.Y) };
        mAgent.SetPosition(start + offsetAboveGround);
        // After the landing, the state DeadTow lets the body slide on in the same direction.
        var hasLanded = offset.Y < 0f;
        if (hasLanded) FSM.ChangeState(InfantryFSM.E_State.DeadTow, new() { floatVal1 = horizontalSpeed, vec3Val1 = direction });
    }

    public override bool CanChange(int iToStateID) => iToStateID == (int)InfantryFSM.E_State.DeadTow;
}
