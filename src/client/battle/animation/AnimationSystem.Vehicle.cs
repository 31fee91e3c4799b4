using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Creates the states of vehicles and guns: idling, driving, firing to each side of the hull and dying in three ways. Towed guns also fold
/// and unfold.
/// </summary>
public sealed partial class AnimationSystem
{
    /// <summary>
    /// Seconds after which the special idle clip, the clip of a vehicle that stops, and the clip of a gun that unfolds are followed by the
    /// normal idle clip.
    /// </summary>
    const float SpecialIdleTime = 7.4f, StopTime = 1.35f, StretchTime = 2f;

    /// <summary>Speed at or below which a driving vehicle plays its stopping clip.</summary>
    const float HaltedSpeed = 0.1f;

    static bool Fires(AnimationSystem a, ECombatUnitDir side) => a._isFire && a.CheckTurretForward(side);
    static bool Drives(AnimationSystem a, ECombatUnitDir direction) => IsMoving(a) && a.CheckCombatUnitMoveDir(direction);
    static bool DrivesLeft(AnimationSystem a) => Drives(a, ECombatUnitDir.Left);
    static bool DrivesRight(AnimationSystem a) => Drives(a, ECombatUnitDir.Right);

    void InitForVehicle()
    {
        var idle = Clip(static mesh => mesh.IdleAnimIndex, isLoop: true);
        var special = Add(new AnimationState(static mesh => mesh.SpecialIdleAnimIndex, isLoop: false, 0.2f)
        {
            actionEnter = static unit => unit.PlayAudioTurretRot(isActive: true), actionExit = static unit => unit.PlayAudioTurretRot(isActive: false),
        });
        var idling = Add(new AnimationStateGroup([static mesh => mesh.IdleAnimIndex, static mesh => mesh.SpecialIdleAnimIndex], [0.9f, 1f]));
        AnimationState fireAhead = Clip(static mesh => mesh.FireForwardAnimIndex), fireBack = Clip(static mesh => mesh.FireBackwardAnimIndex),
            fireLeft = Clip(static mesh => mesh.FireLeftAnimIndex), fireRight = Clip(static mesh => mesh.FireRightAnimIndex);
        AnimationState run = Clip(static mesh => mesh.RunAnimIndex, isLoop: true), runLeft = Clip(static mesh => mesh.RunLeftAnimIndex, isLoop: true),
            runRight = Clip(static mesh => mesh.RunRightAnimIndex, isLoop: true), stop = Clip(static mesh => mesh.StopAnimIndex, fade: ConstantDefine.kVechileStopAnimTransition);
        AnimationState death1 = Clip(static mesh => mesh.DeadAnimIndex, fade: 0f), death2 = Clip(static mesh => mesh.Dead2AnimIndex, fade: 0f),
            death2End = Clip(static mesh => mesh.Dead2EndAnimIndex), death3 = Clip(static mesh => mesh.Dead3AnimIndex, fade: 0f);
        AnimationState stretch = Clip(static mesh => mesh.TowedArtilleryStretchAnimIndex), fold = Clip(static mesh => mesh.TowedArtilleryFoldAnimIndex),
            folded = Clip(static mesh => mesh.TowedArtilleryFoldIdleAnimIndex);

        idle.AddTransition(static a => a.CheckCurAnimationStatePastTime(IdleTime) && IsStill(a) && a.CheckTroopAttackState(false), idling)
            .AddTransition(static a => Fires(a, ECombatUnitDir.Forward), fireAhead).AddTransition(static a => Fires(a, ECombatUnitDir.Backward), fireBack)
            .AddTransition(static a => Fires(a, ECombatUnitDir.Left), fireLeft).AddTransition(static a => Fires(a, ECombatUnitDir.Right), fireRight);
        Drive(idle);
        idle.AddTransition(static a => a.CheckVehicleStateSOF(EStretchOrFold.E_Close), folded).AddTransition(static a => a.CheckVehicleStateSOF(EStretchOrFold.E_Folding), fold);
        Die(idle);

        special.AddTransition(static a => a.CheckCurAnimationStatePastTime(SpecialIdleTime), idle);
        Drive(special);
        Die(special);

        foreach (var fire in new[] { fireAhead, fireBack, fireLeft, fireRight })
        {
            fire.CreateAnimationEvent(static unit => unit.MainWeapon.m_data.FireFxDelayDuration, static a => a._bindedCombatUnit.PlayFirePerform()).AddTransition(IsShotOver, idle);
            Die(fire);
        }

        foreach (var driving in new[] { run, runLeft, runRight })
        {
            Drive(driving);
            driving.AddTransition(static a => a.CheckMoveSpeedLess(HaltedSpeed), stop);
            Die(driving);
        }

        stop.AddTransition(static a => a.CheckCurAnimationStatePastTime(StopTime), idle)
            .AddTransition(static a => Fires(a, ECombatUnitDir.Forward), fireAhead).AddTransition(static a => Fires(a, ECombatUnitDir.Backward), fireBack);
        Drive(stop);
        Die(stop);
        death2.AddTransition(static a => a._isVehicleDeath2End, death2End);

        stretch.AddTransition(static a => a.CheckCurAnimationStatePastTime(StretchTime) && a.BecomesFolded(EStretchOrFold.E_Open), idle)
            .AddTransition(static a => a.CheckVehicleStateSOF(EStretchOrFold.E_Folding), fold).AddTransition(static a => a._isDead && a._isVehicleDeath1, death1);
        // A gun can be ordered to fight while it is folding, so it has to be able to unfold at once. Otherwise it would stay folded and
        // never fire.
        fold.AddTransition(static a => a.CheckVehicleStateSOF(EStretchOrFold.E_Stretching), stretch)
            .AddTransition(static a => a.BecomesFolded(EStretchOrFold.E_Close), folded);
        folded.AddTransition(static a => a.CheckVehicleStateSOF(EStretchOrFold.E_Stretching), stretch).AddTransition(static a => a._isDead && a._isVehicleDeath1, death1);

        void Drive(AnimationState state)
        {
            if (state != run) state.AddTransition(static a => Drives(a, ECombatUnitDir.Forward) && a.StartsAnywhere(), run);
            if (state != runLeft) state.AddTransition(DrivesLeft, runLeft);
            if (state != runRight) state.AddTransition(DrivesRight, runRight);
        }

        void Die(AnimationState state) => state.AddTransition(static a => a._isDead && a._isVehicleDeath1, death1)
            .AddTransition(static a => a._isDead && a._isVehicleDeath2, death2).AddTransition(static a => a._isDead && a._isVehicleDeath3, death3);
    }

    /// <summary>Lets the driving clip start at a random position, so that the vehicles of a troop do not move in step.</summary>
    /// <returns>Always true, so that it can be part of a condition.</returns>
    bool StartsAnywhere()
    {
        _animationStates[GetAnimationStateIdx(_bindedCombatUnit.MeshDataProxy.RunAnimIndex)].startPercent = RandTool.RandRangeFloat(0f, 1f);
        return true;
    }

    /// <summary>Stores how far the gun is folded now.</summary>
    /// <returns>Always true, so that it can be part of a condition.</returns>
    bool BecomesFolded(EStretchOrFold state)
    {
        _vehicleStateSOF = state;
        return true;
    }
}
