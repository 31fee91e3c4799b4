using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Creates the states of vehicles and guns: idling, driving, firing to each side of the hull and dying. Towed guns also fold and unfold.
/// </summary>
public sealed partial class AnimationSystem
{
    /// <summary>Duration of the special idle clip in seconds. After this time, the vehicle returns to the normal idle clip.</summary>
    const float SpecialIdleTime = 7.4f;

    /// <summary>Duration of the clip of a stopping vehicle in seconds. After this time, the vehicle plays the idle clip.</summary>
    const float StopTime = 1.35f;

    /// <summary>Duration of the clip of an unfolding gun in seconds. After this time, the gun plays the idle clip.</summary>
    const float StretchTime = 2f;

    /// <summary>Speed at or below which a driving vehicle plays its stopping clip.</summary>
    const float HaltedSpeed = 0.1f;

    static bool Fires(AnimationSystem system, ECombatUnitDir side) => system._isFire && system.CheckTurretForward(side);
    static bool FiresForward(AnimationSystem system) => Fires(system, ECombatUnitDir.Forward);
    static bool FiresBackward(AnimationSystem system) => Fires(system, ECombatUnitDir.Backward);
    static bool FiresLeft(AnimationSystem system) => Fires(system, ECombatUnitDir.Left);
    static bool FiresRight(AnimationSystem system) => Fires(system, ECombatUnitDir.Right);

    static bool Drives(AnimationSystem system, ECombatUnitDir direction) => IsMoving(system) && system.CheckCombatUnitMoveDir(direction);
    static bool DrivesLeft(AnimationSystem system) => Drives(system, ECombatUnitDir.Left);
    static bool DrivesRight(AnimationSystem system) => Drives(system, ECombatUnitDir.Right);

    /// <summary>
    /// Returns whether the vehicle drives forward. If so, the clip for this starts at a random position, so that the vehicles of a troop do
    /// not move in step.
    /// </summary>
    static bool TryStartDrivingForward(AnimationSystem system)
    {
        if (!Drives(system, ECombatUnitDir.Forward)) return false;
        var runClip = system._bindedCombatUnit.MeshDataProxy.RunAnimIndex;
        var run = system._animationStates[system.GetAnimationStateIdx(runClip)];
        run.startPercent = RandTool.RandRangeFloat(0f, 1f);
        return true;
    }

    static bool IsOrderedToFold(AnimationSystem system) => system.CheckVehicleStateSOF(EStretchOrFold.E_Folding);
    static bool IsOrderedToUnfold(AnimationSystem system) => system.CheckVehicleStateSOF(EStretchOrFold.E_Stretching);

    /// <summary>Returns whether the vehicle dies with the first of its three death clips.</summary>
    static bool DiesFirstWay(AnimationSystem system) => system._isDead && system._isVehicleDeath1;

    /// <summary>
    /// Creates the states of vehicles and guns and their transitions. The transitions of a state are checked in the order in which they are
    /// added.
    /// </summary>
    void InitForVehicle()
    {
        // First create all states, because a transition needs the index of its target.
        var idle = Clip(static mesh => mesh.IdleAnimIndex, isLoop: true);
        var specialIdle = Add(new AnimationState(static mesh => mesh.SpecialIdleAnimIndex, isLoop: false, transitionDuration: 0.2f)
        {
            actionEnter = static unit => unit.PlayAudioTurretRot(isActive: true),
            actionExit = static unit => unit.PlayAudioTurretRot(isActive: false),
        });
        // The probabilities are running totals: 90% for the normal clip, and the rest for the special one.
        var randomIdle = Add(new AnimationStateGroup(
            [static mesh => mesh.IdleAnimIndex, static mesh => mesh.SpecialIdleAnimIndex], [0.9f, 1f]));
        var fireForward = Clip(static mesh => mesh.FireForwardAnimIndex);
        var fireBackward = Clip(static mesh => mesh.FireBackwardAnimIndex);
        var fireLeft = Clip(static mesh => mesh.FireLeftAnimIndex);
        var fireRight = Clip(static mesh => mesh.FireRightAnimIndex);
        var run = Clip(static mesh => mesh.RunAnimIndex, isLoop: true);
        var runLeft = Clip(static mesh => mesh.RunLeftAnimIndex, isLoop: true);
        var runRight = Clip(static mesh => mesh.RunRightAnimIndex, isLoop: true);
        var stop = Clip(static mesh => mesh.StopAnimIndex, fade: ConstantDefine.kVechileStopAnimTransition);
        var death1 = Clip(static mesh => mesh.DeadAnimIndex, fade: 0f);
        var death2 = Clip(static mesh => mesh.Dead2AnimIndex, fade: 0f);
        var death2End = Clip(static mesh => mesh.Dead2EndAnimIndex);
        var death3 = Clip(static mesh => mesh.Dead3AnimIndex, fade: 0f);
        var unfold = Clip(static mesh => mesh.TowedArtilleryStretchAnimIndex);
        var fold = Clip(static mesh => mesh.TowedArtilleryFoldAnimIndex);
        var folded = Clip(static mesh => mesh.TowedArtilleryFoldIdleAnimIndex);

        idle.AddTransition(
                static system => system.CheckCurAnimationStatePastTime(IdleTime) && IsStill(system)
                    && system.CheckTroopAttackState(isAttacking: false),
                randomIdle)
            .AddTransition(FiresForward, fireForward)
            .AddTransition(FiresBackward, fireBackward)
            .AddTransition(FiresLeft, fireLeft)
            .AddTransition(FiresRight, fireRight);
        AddDriving(idle);
        idle.AddTransition(static system => system.CheckVehicleStateSOF(EStretchOrFold.E_Close), folded)
            .AddTransition(IsOrderedToFold, fold);
        AddDeath(idle);

        specialIdle.AddTransition(static system => system.CheckCurAnimationStatePastTime(SpecialIdleTime), idle);
        AddDriving(specialIdle);
        AddDeath(specialIdle);

        foreach (var fire in new[] { fireForward, fireBackward, fireLeft, fireRight })
        {
            fire.CreateAnimationEvent(
                static unit => unit.MainWeapon.m_data.FireFxDelayDuration, static system => system._bindedCombatUnit.PlayFirePerform());
            fire.AddTransition(TryEndShot, idle);
            AddDeath(fire);
        }

        foreach (var driving in new[] { run, runLeft, runRight })
        {
            AddDriving(driving);
            driving.AddTransition(static system => system.CheckMoveSpeedLess(HaltedSpeed), stop);
            AddDeath(driving);
        }

        stop.AddTransition(static system => system.CheckCurAnimationStatePastTime(StopTime), idle)
            .AddTransition(FiresForward, fireForward)
            .AddTransition(FiresBackward, fireBackward);
        AddDriving(stop);
        AddDeath(stop);
        death2.AddTransition(static system => system._isVehicleDeath2End, death2End);

        // Towed guns. The transitions at the end of folding and unfolding also store the new state of the gun.
        unfold.AddTransition(
                static system => system.CheckCurAnimationStatePastTime(StretchTime) && system.SetFoldState(EStretchOrFold.E_Open), idle)
            .AddTransition(IsOrderedToFold, fold)
            .AddTransition(DiesFirstWay, death1);
        // The state "fold" lasts only until the next update. If the gun has been ordered to fight meanwhile, it unfolds again. Otherwise
        // SetFoldState stores that the gun is folded now, and returns true.
        fold.AddTransition(IsOrderedToUnfold, unfold)
            .AddTransition(static system => system.SetFoldState(EStretchOrFold.E_Close), folded);
        folded.AddTransition(IsOrderedToUnfold, unfold)
            .AddTransition(DiesFirstWay, death1);

        void AddDriving(AnimationState state)
        {
            // Let the vehicle start to drive, or change its direction, in this state. No state has a transition to itself.
            if (state != run) state.AddTransition(TryStartDrivingForward, run);
            if (state != runLeft) state.AddTransition(DrivesLeft, runLeft);
            if (state != runRight) state.AddTransition(DrivesRight, runRight);
        }

        // Lets a vehicle die in this state, with one of three death clips.
        void AddDeath(AnimationState state)
        {
            state.AddTransition(DiesFirstWay, death1)
                .AddTransition(static system => system._isDead && system._isVehicleDeath2, death2)
                .AddTransition(static system => system._isDead && system._isVehicleDeath3, death3);
        }
    }

    /// <summary>Stores whether the gun is folded or unfolded now.</summary>
    /// <returns>Always true, so that it can be part of a condition.</returns>
    bool SetFoldState(EStretchOrFold state)
    {
        _vehicleStateSOF = state;
        return true;
    }
}
