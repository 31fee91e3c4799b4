using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// The vehicle is destroyed. It either plays one of a few death animations and leaves a wreck, or explodes and disappears at once.
/// </summary>
public abstract class VehicleStateDead<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>Seconds until a destroyed vehicle is removed if it was not drawn when it died.</summary>
    const float HiddenTime = 0.2f;

    /// <summary>Turns the wreck grey after a while.</summary>
    WreckTimer wreckTimer;

    /// <summary>The number of death animations.</summary>
    protected virtual int AnimationCount => 2;

    /// <summary>True if the camera can shake when such a vehicle is destroyed.</summary>
    protected virtual bool ShakesCamera => true;

    /// <summary>Shows the death of the vehicle and its crew, and reports it to the scripts.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        wreckTimer.Stop();
        mAgent.StopMove();
        var secondsUntilRemoval = mAgent.isDraw ? ShowDeath(param.killTypeVal1) : HiddenTime;
        mAgent.RemoveFromTroop(secondsUntilRemoval);
        mAgent.GenerateStopEngineSmoke();
        mAgent.animationSys.SetIsDead(true);
        // The death of the crew is reported to scripts, which can release this vehicle. Then the state machine gets another agent or none,
        // and nothing is left to report.
        var unit = mAgent;
        unit.TrySetAttachedCombatUnitsDead();
        if (unit == mAgent) LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncTroopUnitDead, (int)unit.uType, unit.m_position, unit);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        wreckTimer.Update(dt, mAgent);
    }

    /// <summary>
    /// Always false, so that a dead vehicle stays dead. It can die during the update of another state, and this update may still request
    /// the next state afterwards.
    /// </summary>
    public override bool CanChange(int iToStateID) => false;

    /// <summary>
    /// Called when a death animation starts. Starts the time until the wreck turns grey. A subclass can change to another state instead.
    /// </summary>
    /// <param name="grayTime">Seconds until the wreck turns grey.</param>
    protected virtual void OnDeathAnimationStarted(int animationIndex, float grayTime) => wreckTimer.Start(grayTime);

    /// <summary>Shows how the vehicle dies. Returns the seconds until the wreck is removed.</summary>
    float ShowDeath(EKillType killType)
    {
        var mesh = mAgent.MeshDataProxy;
        var animationIndex = ChooseAnimation(mesh.DeathWeight);
        var shouldShake = ShakesCamera && (killType & EKillType.eShock) != 0;
        if (shouldShake && animationIndex < mesh.DeathCameraShockDelay?.Count)
            BattleStage.ShakeCamera?.Invoke(mAgent.m_position, mesh.DeathCameraShockDelay[animationIndex]);
        // An index after the last animation stands for an explosion in which the vehicle disappears.
        var leavesNoWreck = animationIndex >= AnimationCount;
        if (leavesNoWreck)
        {
            Spawn(mesh.DeathFxResId2);
            return 0f;
        }
        var grayTime = animationIndex < mesh.DarkMoment?.Count ? mesh.DarkMoment[animationIndex] : 0f;
        // This call lets the wreck turn grey after a while. If a tank loses its turret, the call changes its state to
        // TankStateDeadTurretParabola, which moves the turret and also turns the wreck grey. The steps after the call are the same for all
        // wrecks.
        OnDeathAnimationStarted(animationIndex, grayTime);
        if (animationIndex == 0) mAgent.animationSys.SetVehicleDeath1(true);
        else if (animationIndex == 1) mAgent.animationSys.SetVehicleDeath2(true);
        else mAgent.animationSys.SetVehicleDeath3(true);
        Spawn(mesh.DeathFxResId1);
        return mesh.DeathRemoveDelay is [var shortest, var longest, ..] ? RandTool.RandRangeFloat(shortest, longest) : 0f;
    }

    /// <summary>
    /// Chooses a death animation at random and returns its index. An index after the last animation stands for an explosion without a
    /// wreck.
    /// </summary>
    /// <param name="weights">
    /// The probabilities of the animations as running totals: each value includes the ones before it. What is missing to 1 is the
    /// probability of the explosion.
    /// </param>
    static int ChooseAnimation(List<float>? weights)
    {
        var randomValue = RandTool.RandRangeFloat(0f, 1f);
        var index = 0;
        while (index < weights?.Count && weights[index] < randomValue) index++;
        return index;
    }

    /// <summary>Shows effects at the point where the vehicle explodes.</summary>
    void Spawn(List<string>? effects)
    {
        const int ExplodePoint = (int)ECombatUnitDummyPointSlot.ExplodePoint;
        foreach (var resId in effects ?? [])
        {
            if (resId.Length == 0) continue;
            var position = mAgent.GetDummyPointPos(ExplodePoint);
            ResourcesUtil.SpawnFromResId(resId, null, position, mAgent.GetDummyPointRot(ExplodePoint), mAgent.FxScale);
        }
    }
}
