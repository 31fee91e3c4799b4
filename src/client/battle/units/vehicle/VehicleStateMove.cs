namespace Trelm.Battle;

/// <summary>The vehicle follows its path and leaves smoke behind.</summary>
public abstract class VehicleStateMove<T> : UnitStateMove<T> where T : InstancedVehicle
{
    /// <summary>Starts the engine smoke, and then the movement along the path.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        // A vehicle that gets a new path while it drives enters this state again. Then its engine does not start, so there is no new smoke.
        if (iFromStateID != StateID) mAgent.GenerateStartEngineSmoke();
        base.OnActive(iFromStateID, param);
    }

    public override void Update(float dt)
    {
        mAgent.UpdateRunSmoke();
        base.Update(dt);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.PlayAudioTurretRot(isActive: false);
        mAgent.GenerateStopEngineSmoke();
    }
}
