using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Creates the states of soldiers: idling, running and walking, fighting while they stand, squat or lie, and dying.</summary>
public sealed partial class AnimationSystem
{
    /// <summary>Seconds that a figure stands still before it plays a random idle clip.</summary>
    const float IdleTime = 4f;

    /// <summary>Seconds after which a standing or squatting soldier has raised the weapon.</summary>
    const float BeginTime = 0.2f;

    /// <summary>Seconds that a soldier needs to lie down for an attack.</summary>
    const float LyingDownTime = 0.4f;

    /// <summary>Seconds that a soldier needs to end an attack.</summary>
    const float EndTime = 0.1f;

    /// <summary>Seconds that a crew member without a weapon needs to fire a gun.</summary>
    const float CrewFireTime = 2f;

    static bool IsStill(AnimationSystem system) => system.CheckMoveSpeedLess(ConstantDefine.kStopSpeedMul);
    static bool IsMoving(AnimationSystem system) => system.CheckMoveSpeedGreater(ConstantDefine.kStopSpeedMul);
    static bool IsRunning(AnimationSystem system) => system.CheckMoveSpeedGreater(ConstantDefine.kWalkSpeed);

    static bool IsWalking(AnimationSystem system, ECombatUnitDir direction) =>
        IsMoving(system) && system.CheckMoveSpeedLess(ConstantDefine.kWalkSpeed) && system.CheckCombatUnitMoveDir(direction);

    static bool IsWalkingForward(AnimationSystem system) => IsWalking(system, ECombatUnitDir.Forward);
    static bool IsWalkingBackward(AnimationSystem system) => IsWalking(system, ECombatUnitDir.Backward);
    static bool IsWalkingLeft(AnimationSystem system) => IsWalking(system, ECombatUnitDir.Left);
    static bool IsWalkingRight(AnimationSystem system) => IsWalking(system, ECombatUnitDir.Right);

    static bool IsAttacking(AnimationSystem system) => system._isAttacking;
    static bool IsNotAttacking(AnimationSystem system) => !system._isAttacking;

    /// <summary>Returns whether the soldier has died and falls to the ground.</summary>
    static bool DiesOnGround(AnimationSystem system) => system._isDead && !system._isDeathFly;

    /// <summary>Returns whether the soldier has died and an explosion throws it through the air.</summary>
    static bool DiesFlying(AnimationSystem system) => system._isDead && system._isDeathFly;

    /// <summary>Returns whether the firing clip of the main weapon has ended. If so, the figure is notified first.</summary>
    static bool TryEndShot(AnimationSystem system)
    {
        var unit = system._bindedCombatUnit;
        if (!system.CheckCurAnimationStatePastTime(unit.MainWeapon.m_data.FireAnimDuration)) return false;
        unit.MainWeaponFireEnd();
        return true;
    }

    /// <summary>Returns whether the firing clip of the secondary weapon has ended. If so, the figure is notified first.</summary>
    static bool TryEndSecondaryShot(AnimationSystem system)
    {
        var unit = system._bindedCombatUnit;
        if (!system.CheckCurAnimationStatePastTime(unit.SecondaryWeapon.m_data.FireAnimDuration)) return false;
        unit.SecondaryWeaponFireEnd();
        return true;
    }

    /// <summary>Returns whether the clip in which a crew member fires a gun has ended.</summary>
    static bool HasCrewFired(AnimationSystem system)
    {
        // A weapon with the id 0 stands for no weapon.
        var hasWeapon = system._bindedCombatUnit.MainWeapon is { m_data.id: not 0 };
        var duration = hasWeapon ? system._bindedCombatUnit.MainWeapon.m_data.FireAnimDuration : CrewFireTime;
        return system.CheckCurAnimationStatePastTime(duration);
    }

    /// <summary>
    /// Creates the states of soldiers and their transitions. The transitions of a state are checked in the order in which they are added.
    /// </summary>
    void InitForInfantry()
    {
        // First create all states, because a transition needs the index of its target. The order of the states matters, too: if several
        // states have the same clip, GetAnimationStateIdx finds the first one.
        var idle = Clip(static mesh => mesh.NormalIdleIndex, isLoop: true);
        AnimationState[] idleVariants =
        [
            Clip(static mesh => mesh.IdleHeadLeftRight),
            Clip(static mesh => mesh.IdleDustedIndex),
            Clip(static mesh => mesh.IdleTurnLeftRightIndex),
            Clip(static mesh => mesh.IdleJumpIndex),
            Clip(static mesh => mesh.IdleCheckGunIndex),
        ];
        // The probabilities are running totals: 80% for the normal clip, 4% for the next one, and so on.
        var randomIdle = Add(new AnimationStateGroup(
            [
                static mesh => mesh.NormalIdleIndex, static mesh => mesh.IdleHeadLeftRight, static mesh => mesh.IdleDustedIndex,
                static mesh => mesh.IdleTurnLeftRightIndex, static mesh => mesh.IdleJumpIndex, static mesh => mesh.IdleCheckGunIndex,
            ],
            [0.8f, 0.84f, 0.9f, 0.94f, 0.98f, 1f]));

        Stance standing = new(
            Begin: Clip(static mesh => mesh.StandAttackBeginIndex), Fire: Clip(static mesh => mesh.StandAttackingIndex),
            Aim: Clip(static mesh => mesh.StandAttackIdleIndex), End: Clip(static mesh => mesh.StandAttackEndIndex));
        Stance squatting = new(
            Begin: Clip(static mesh => mesh.SquatAttackBeginIndex), Fire: Clip(static mesh => mesh.SquatAttackingIndex),
            Aim: Clip(static mesh => mesh.SquatAttackIdleIndex), End: Clip(static mesh => mesh.SquatAttackEndIndex));
        Stance lying = new(
            Begin: Clip(static mesh => mesh.ProneAttackBeginIndex), Fire: Clip(static mesh => mesh.ProneAttackingIndex),
            Aim: Clip(static mesh => mesh.ProneAttackIdleIndex), End: Clip(static mesh => mesh.ProneAttackEndIndex));
        // The probabilities are running totals: 100% for the standing attack, and nothing is left for the others. A model can define other
        // probabilities.
        var attack = Add(new AnimationStateGroup(
            [
                static mesh => mesh.StandAttackBeginIndex, static mesh => mesh.SquatAttackBeginIndex,
                static mesh => mesh.ProneAttackBeginIndex,
            ],
            [1f, 1f, 1f], static mesh => mesh.InfantryAttackTypeProbability));

        var run1 = Clip(static mesh => mesh.RunFowardIndex1, isLoop: true);
        var run2 = Clip(static mesh => mesh.RunFowardIndex2, isLoop: true);
        var run = Add(new AnimationStateGroup([static mesh => mesh.RunFowardIndex1, static mesh => mesh.RunFowardIndex2], [0.5f, 1f]));
        var walkForward = Clip(static mesh => mesh.WalkForwardIndex3, isLoop: true);
        var walkBackward = Clip(static mesh => mesh.WalkBackwardIndex1, isLoop: true);
        var walkLeft = Clip(static mesh => mesh.WalkLeftIndex1, isLoop: true);
        var walkRight = Clip(static mesh => mesh.WalkRightIndex1, isLoop: true);

        // No transition leads directly to these three states. The group finds them by their clips.
        Clip(static mesh => mesh.DeathIndex1, fade: 0f);
        Clip(static mesh => mesh.DeathIndex2, fade: 0f);
        Clip(static mesh => mesh.DeathIndex3, fade: 0f);
        var death = Add(new AnimationStateGroup(
            [static mesh => mesh.DeathIndex1, static mesh => mesh.DeathIndex2, static mesh => mesh.DeathIndex3],
            [0.6f, 0.8f, 1f], static mesh => mesh.DeathWeight));
        var squattingDeath = Clip(static mesh => mesh.DeathSquatIndex);
        var lyingDeath = Clip(static mesh => mesh.DeathProneIndex);
        var fly1 = Clip(static mesh => mesh.DeathFlyIndex1, fade: 0f);
        var fly2 = Clip(static mesh => mesh.DeathFlyIndex2, fade: 0f);
        // The probabilities are running totals: 100% for the first clip. A model can define other probabilities.
        var flyingDeath = Add(new AnimationStateGroup(
            [static mesh => mesh.DeathFlyIndex1, static mesh => mesh.DeathFlyIndex2], [1f, 1f], static mesh => mesh.DeathFlyWeight));
        var slide1 = Clip(static mesh => mesh.DeathFlySlide1, fade: 0f);
        var slide2 = Clip(static mesh => mesh.DeathFlySlide2, fade: 0f);

        // The crew has to fire only once for each shot of its gun, so clear the order shortly after the clip has started.
        var crewFire = Clip(static mesh => mesh.ArtillerymenFireIndex)
            .CreateAnimationEvent(static _ => 0.1f, static system => system._isAttachedUnitFire = false);
        var throwGrenade = Clip(static mesh => mesh.ThrowGrenadeIndex).CreateAnimationEvent(
            static unit => unit.SecondaryWeapon.m_data.FireFxDelayDuration,
            static system => system._bindedCombatUnit.PlaySecondaryFirePerform());
        var standingReload = Clip(static mesh => mesh.InfantryReloadingIndex);
        var squattingReload = Clip(static mesh => mesh.InfantrySquatReloadingIndex);
        var lyingReload = Clip(static mesh => mesh.InfantryProneReloadingIndex);
        var lyingTurnLeft = Clip(static mesh => mesh.InfantryProneTurnLeftIndex, isLoop: true);
        var lyingTurnRight = Clip(static mesh => mesh.InfantryProneTurnRightIndex, isLoop: true);

        // Idling.
        idle.AddTransition(
                static system => system.CheckCurAnimationStatePastTime(IdleTime) && IsStill(system) && !system._isAttacking, randomIdle)
            .AddTransition(IsAttacking, attack)
            .AddTransition(static system => system._isSecondaryWeaponFire, throwGrenade)
            .AddTransition(static system => system._isAttachedUnitFire, crewFire)
            .AddTransition(IsRunning, run)
            .AddTransition(IsWalkingForward, walkForward)
            .AddTransition(IsWalkingBackward, walkBackward)
            .AddTransition(IsWalkingLeft, walkLeft)
            .AddTransition(IsWalkingRight, walkRight);
        AddDeath(idle, death);
        // The duration of each of these clips in seconds. After this time, the soldier returns to the normal idle clip.
        float[] variantDurations = [5.3f, 2.3f, 6f, 8.2f, 7.2f];
        foreach (var (variant, duration) in idleVariants.Zip(variantDurations))
        {
            variant.AddTransition(
                system => system.CheckCurAnimationStatePastTime(duration) || system._isAttacking || IsMoving(system) || system._isDead,
                idle);
        }

        // Attacking.
        AddAttack(standing, BeginTime, death, standingReload);
        AddAttack(squatting, BeginTime, squattingDeath, squattingReload);
        lying.Aim.AddTransition(IsNotAttacking, lying.End)
            .AddTransition(static system => system.CheckRotDir(ECombatUnitRotDir.Left), lyingTurnLeft)
            .AddTransition(static system => system.CheckRotDir(ECombatUnitRotDir.Right), lyingTurnRight);
        AddAttack(lying, LyingDownTime, lyingDeath, lyingReload);

        standingReload.AddTransition(static system => !system._isReloading, standing.Aim);
        // By design, soldiers who die while they stand and reload play the same clip as lying ones.
        AddDeath(standingReload, lyingDeath);
        squattingReload.AddTransition(static system => !system._isReloading, squatting.Aim);
        AddDeath(squattingReload, squattingDeath);
        lyingReload.AddTransition(static system => !system._isReloading, lying.Aim);
        AddDeath(lyingReload, lyingDeath);

        lyingTurnLeft.AddTransition(static system => system.CheckRotDir(ECombatUnitRotDir.None), lying.Aim)
            .AddTransition(static system => system.CheckRotDir(ECombatUnitRotDir.Right), lyingTurnRight);
        AddDeath(lyingTurnLeft, lyingDeath);
        lyingTurnRight.AddTransition(static system => system.CheckRotDir(ECombatUnitRotDir.None), lying.Aim)
            .AddTransition(static system => system.CheckRotDir(ECombatUnitRotDir.Left), lyingTurnLeft);
        AddDeath(lyingTurnRight, lyingDeath);

        crewFire.AddTransition(HasCrewFired, idle);
        // By design, crew members who die while they fire play the same clip as lying soldiers.
        AddDeath(crewFire, lyingDeath);
        throwGrenade.AddTransition(TryEndSecondaryShot, idle);
        AddDeath(throwGrenade, death);

        // Running and walking.
        foreach (var moving in new[] { run1, run2, walkForward, walkBackward, walkLeft, walkRight })
        {
            var isRun = moving == run1 || moving == run2;
            moving.AddTransition(IsStill, idle);
            if (!isRun) moving.AddTransition(IsRunning, run);
            if (moving != walkForward) moving.AddTransition(IsWalkingForward, walkForward);
            if (moving != walkBackward) moving.AddTransition(IsWalkingBackward, walkBackward);
            if (moving != walkLeft) moving.AddTransition(IsWalkingLeft, walkLeft);
            if (moving != walkRight) moving.AddTransition(IsWalkingRight, walkRight);
            moving.AddTransition(IsAttacking, attack)
                .AddTransition(static system => system._isSecondaryWeaponFire, throwGrenade);
            AddDeath(moving, death);
        }

        // A soldier that was thrown by an explosion slides along the ground when it lands.
        fly1.AddTransition(static system => system._isDeathSlide, slide1);
        fly2.AddTransition(static system => system._isDeathSlide, slide2);

        // Lets a soldier die in this state, either on the ground or thrown by an explosion.
        void AddDeath(AnimationState state, AnimationState deathOnGround) =>
            state.AddTransition(DiesOnGround, deathOnGround).AddTransition(DiesFlying, flyingDeath);

        void AddAttack(Stance stance, float beginTime, AnimationState deathOnGround, AnimationState reload)
        {
            // In each posture, the soldier raises the weapon, aims, fires or reloads, aims again, and finally lowers the weapon.
            stance.Begin.AddTransition(system => system.CheckCurAnimationStatePastTime(beginTime), stance.Aim);
            stance.Fire.CreateAnimationEvent(
                static unit => unit.MainWeapon.m_data.FireFxDelayDuration, static system => system._bindedCombatUnit.PlayFirePerform());
            if (stance == lying)
            {
                // Only the lying posture has clips for turning, and these start from Aim. So return to it when the soldier has to turn.
                stance.Fire.AddTransition(
                    static system => TryEndShot(system) || !system._isAttacking || !system.CheckRotDir(ECombatUnitRotDir.None), stance.Aim);
            }
            else
            {
                stance.Fire.AddTransition(static system => TryEndShot(system) || !system._isAttacking, stance.Aim);
                // For a lying soldier, this transition was added above, because it has to come before those for turning.
                stance.Aim.AddTransition(IsNotAttacking, stance.End);
            }
            stance.Aim.AddTransition(static system => system._isFire, stance.Fire)
                .AddTransition(static system => system._isReloading, reload);
            stance.End.AddTransition(static system => system.CheckCurAnimationStatePastTime(EndTime), idle);
            AddDeath(stance.Begin, deathOnGround);
            AddDeath(stance.Fire, deathOnGround);
            AddDeath(stance.Aim, deathOnGround);
            AddDeath(stance.End, deathOnGround);
        }
    }

    /// <summary>The states of an attack in one posture: standing, squatting or lying.</summary>
    sealed record Stance(AnimationState Begin, AnimationState Fire, AnimationState Aim, AnimationState End);
}
