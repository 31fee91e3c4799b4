using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Creates the states of soldiers: idling, running and walking, fighting while they stand, squat or lie, and dying.</summary>
public sealed partial class AnimationSystem
{
    /// <summary>Seconds that a unit stands still before it plays a random idle clip.</summary>
    const float IdleTime = 4f;

    /// <summary>
    /// Seconds that soldiers need to get ready for an attack while they stand or squat, to lie down for one, and to end it; and the seconds
    /// that a crew member without a weapon needs to fire a gun.
    /// </summary>
    const float BeginTime = 0.2f, LyingDownTime = 0.4f, EndTime = 0.1f, CrewFireTime = 2f;

    static bool IsStill(AnimationSystem a) => a.CheckMoveSpeedLess(ConstantDefine.kStopSpeedMul);
    static bool IsMoving(AnimationSystem a) => a.CheckMoveSpeedGreater(ConstantDefine.kStopSpeedMul);
    static bool IsFast(AnimationSystem a) => a.CheckMoveSpeedGreater(ConstantDefine.kWalkSpeed);
    static bool Walks(AnimationSystem a, ECombatUnitDir direction) => IsMoving(a) && a.CheckMoveSpeedLess(ConstantDefine.kWalkSpeed) && a.CheckCombatUnitMoveDir(direction);
    static bool WalksAhead(AnimationSystem a) => Walks(a, ECombatUnitDir.Forward);
    static bool WalksBack(AnimationSystem a) => Walks(a, ECombatUnitDir.Backward);
    static bool WalksLeft(AnimationSystem a) => Walks(a, ECombatUnitDir.Left);
    static bool WalksRight(AnimationSystem a) => Walks(a, ECombatUnitDir.Right);
    static bool IsAttacking(AnimationSystem a) => a._isAttacking;
    static bool IsCalm(AnimationSystem a) => !a._isAttacking;
    static bool HasDied(AnimationSystem a) => a._isDead && !a._isDeathFly;
    static bool IsThrown(AnimationSystem a) => a._isDead && a._isDeathFly;

    /// <summary>Returns whether the firing clip of the main weapon has ended, and if so, tells the unit.</summary>
    static bool IsShotOver(AnimationSystem a)
    {
        if (!a.CheckCurAnimationStatePastTime(a._bindedCombatUnit.MainWeapon.m_data.FireAnimDuration)) return false;
        a._bindedCombatUnit.MainWeaponFireEnd();
        return true;
    }

    /// <summary>Returns whether the firing clip of the secondary weapon has ended, and if so, tells the unit.</summary>
    static bool IsThrowOver(AnimationSystem a)
    {
        if (!a.CheckCurAnimationStatePastTime(a._bindedCombatUnit.SecondaryWeapon.m_data.FireAnimDuration)) return false;
        a._bindedCombatUnit.SecondaryWeaponFireEnd();
        return true;
    }

    void InitForInfantry()
    {
        var idle = Clip(static mesh => mesh.NormalIdleIndex, isLoop: true);
        AnimationState[] fidgets =
        [
            Clip(static mesh => mesh.IdleHeadLeftRight), Clip(static mesh => mesh.IdleDustedIndex), Clip(static mesh => mesh.IdleTurnLeftRightIndex),
            Clip(static mesh => mesh.IdleJumpIndex), Clip(static mesh => mesh.IdleCheckGunIndex),
        ];
        var idling = Add(new AnimationStateGroup(
            [
                static mesh => mesh.NormalIdleIndex, static mesh => mesh.IdleHeadLeftRight, static mesh => mesh.IdleDustedIndex,
                static mesh => mesh.IdleTurnLeftRightIndex, static mesh => mesh.IdleJumpIndex, static mesh => mesh.IdleCheckGunIndex,
            ],
            [0.8f, 0.84f, 0.9f, 0.94f, 0.98f, 1f]));
        Stance standing = new(
            Clip(static mesh => mesh.StandAttackBeginIndex), Clip(static mesh => mesh.StandAttackingIndex),
            Clip(static mesh => mesh.StandAttackIdleIndex), Clip(static mesh => mesh.StandAttackEndIndex));
        Stance squatting = new(
            Clip(static mesh => mesh.SquatAttackBeginIndex), Clip(static mesh => mesh.SquatAttackingIndex),
            Clip(static mesh => mesh.SquatAttackIdleIndex), Clip(static mesh => mesh.SquatAttackEndIndex));
        Stance lying = new(
            Clip(static mesh => mesh.ProneAttackBeginIndex), Clip(static mesh => mesh.ProneAttackingIndex),
            Clip(static mesh => mesh.ProneAttackIdleIndex), Clip(static mesh => mesh.ProneAttackEndIndex));
        var attack = Add(new AnimationStateGroup(
            [static mesh => mesh.StandAttackBeginIndex, static mesh => mesh.SquatAttackBeginIndex, static mesh => mesh.ProneAttackBeginIndex],
            [1f, 1f, 1f], static mesh => mesh.InfantryAttackTypeProbability));
        AnimationState run1 = Clip(static mesh => mesh.RunFowardIndex1, isLoop: true), run2 = Clip(static mesh => mesh.RunFowardIndex2, isLoop: true);
        var run = Add(new AnimationStateGroup([static mesh => mesh.RunFowardIndex1, static mesh => mesh.RunFowardIndex2], [0.5f, 1f]));
        var ahead = Clip(static mesh => mesh.WalkForwardIndex3, isLoop: true);
        var back = Clip(static mesh => mesh.WalkBackwardIndex1, isLoop: true);
        var left = Clip(static mesh => mesh.WalkLeftIndex1, isLoop: true);
        var right = Clip(static mesh => mesh.WalkRightIndex1, isLoop: true);

        Clip(static mesh => mesh.DeathIndex1, fade: 0f);
        Clip(static mesh => mesh.DeathIndex2, fade: 0f);
        Clip(static mesh => mesh.DeathIndex3, fade: 0f);
        var death = Add(new AnimationStateGroup(
            [static mesh => mesh.DeathIndex1, static mesh => mesh.DeathIndex2, static mesh => mesh.DeathIndex3], [0.6f, 0.8f, 1f], static mesh => mesh.DeathWeight));
        AnimationState squatDeath = Clip(static mesh => mesh.DeathSquatIndex), lyingDeath = Clip(static mesh => mesh.DeathProneIndex);
        AnimationState fly1 = Clip(static mesh => mesh.DeathFlyIndex1, fade: 0f), fly2 = Clip(static mesh => mesh.DeathFlyIndex2, fade: 0f);
        var fly = Add(new AnimationStateGroup([static mesh => mesh.DeathFlyIndex1, static mesh => mesh.DeathFlyIndex2], [1f, 1f], static mesh => mesh.DeathFlyWeight));
        fly1.AddTransition(static a => a._isDeathSlide, Clip(static mesh => mesh.DeathFlySlide1, fade: 0f));
        fly2.AddTransition(static a => a._isDeathSlide, Clip(static mesh => mesh.DeathFlySlide2, fade: 0f));

        var crewFire = Clip(static mesh => mesh.ArtillerymenFireIndex).CreateAnimationEvent(static _ => 0.1f, static a => a._isAttachedUnitFire = false);
        var grenade = Clip(static mesh => mesh.ThrowGrenadeIndex)
            .CreateAnimationEvent(static unit => unit.SecondaryWeapon.m_data.FireFxDelayDuration, static a => a._bindedCombatUnit.PlaySecondaryFirePerform());
        var reload = Clip(static mesh => mesh.InfantryReloadingIndex);
        var squatReload = Clip(static mesh => mesh.InfantrySquatReloadingIndex);
        var lyingReload = Clip(static mesh => mesh.InfantryProneReloadingIndex);
        var turnLeft = Clip(static mesh => mesh.InfantryProneTurnLeftIndex, isLoop: true);
        var turnRight = Clip(static mesh => mesh.InfantryProneTurnRightIndex, isLoop: true);

        idle.AddTransition(static a => a.CheckCurAnimationStatePastTime(IdleTime) && IsStill(a) && !a._isAttacking, idling)
            .AddTransition(IsAttacking, attack)
            .AddTransition(static a => a._isSecondaryWeaponFire, grenade)
            .AddTransition(static a => a._isAttachedUnitFire, crewFire)
            .AddTransition(IsFast, run)
            .AddTransition(WalksAhead, ahead).AddTransition(WalksBack, back).AddTransition(WalksLeft, left).AddTransition(WalksRight, right);
        Dies(idle, death);
        foreach (var (fidget, time) in fidgets.Zip([5.3f, 2.3f, 6f, 8.2f, 7.2f]))
            fidget.AddTransition(a => a.CheckCurAnimationStatePastTime(time) || a._isAttacking || IsMoving(a) || a._isDead, idle);

        Fights(standing, BeginTime, death, reload);
        Fights(squatting, BeginTime, squatDeath, squatReload);
        lying.Aim.AddTransition(IsCalm, lying.End)
            .AddTransition(static a => a.CheckRotDir(ECombatUnitRotDir.Left), turnLeft)
            .AddTransition(static a => a.CheckRotDir(ECombatUnitRotDir.Right), turnRight);
        Fights(lying, LyingDownTime, lyingDeath, lyingReload);
        // Soldiers who die while they stand and reload fall like lying ones.
        reload.AddTransition(static a => !a._isReloading, standing.Aim);
        Dies(reload, lyingDeath);
        squatReload.AddTransition(static a => !a._isReloading, squatting.Aim);
        Dies(squatReload, squatDeath);
        lyingReload.AddTransition(static a => !a._isReloading, lying.Aim);
        Dies(lyingReload, lyingDeath);
        turnLeft.AddTransition(static a => a.CheckRotDir(ECombatUnitRotDir.None), lying.Aim).AddTransition(static a => a.CheckRotDir(ECombatUnitRotDir.Right), turnRight);
        Dies(turnLeft, lyingDeath);
        turnRight.AddTransition(static a => a.CheckRotDir(ECombatUnitRotDir.None), lying.Aim).AddTransition(static a => a.CheckRotDir(ECombatUnitRotDir.Left), turnLeft);
        Dies(turnRight, lyingDeath);

        foreach (var going in new[] { run1, run2, ahead, back, left, right })
        {
            going.AddTransition(IsStill, idle);
            if (going != run1 && going != run2) going.AddTransition(IsFast, run);
            if (going != ahead) going.AddTransition(WalksAhead, ahead);
            if (going != back) going.AddTransition(WalksBack, back);
            if (going != left) going.AddTransition(WalksLeft, left);
            if (going != right) going.AddTransition(WalksRight, right);
            going.AddTransition(IsAttacking, attack).AddTransition(static a => a._isSecondaryWeaponFire, grenade);
            Dies(going, death);
        }

        crewFire.AddTransition(
            static a => a.CheckCurAnimationStatePastTime(a._bindedCombatUnit.MainWeapon is { m_data.id: not 0 } weapon ? weapon.m_data.FireAnimDuration : CrewFireTime), idle);
        Dies(crewFire, lyingDeath);
        grenade.AddTransition(IsThrowOver, idle);
        Dies(grenade, death);

        void Dies(AnimationState state, AnimationState falling) => state.AddTransition(HasDied, falling).AddTransition(IsThrown, fly);

        void Fights(Stance stance, float beginTime, AnimationState falling, AnimationState reloading)
        {
            stance.Begin.AddTransition(a => a.CheckCurAnimationStatePastTime(beginTime), stance.Aim);
            stance.Fire.CreateAnimationEvent(static unit => unit.MainWeapon.m_data.FireFxDelayDuration, static a => a._bindedCombatUnit.PlayFirePerform())
                .AddTransition(stance == lying ? static a => IsShotOver(a) || !a._isAttacking || !a.CheckRotDir(ECombatUnitRotDir.None) : static a => IsShotOver(a) || !a._isAttacking, stance.Aim);
            if (stance != lying) stance.Aim.AddTransition(IsCalm, stance.End);
            stance.Aim.AddTransition(static a => a._isFire, stance.Fire).AddTransition(static a => a._isReloading, reloading);
            stance.End.AddTransition(static a => a.CheckCurAnimationStatePastTime(EndTime), idle);
            Dies(stance.Begin, falling);
            Dies(stance.Fire, falling);
            Dies(stance.Aim, falling);
            Dies(stance.End, falling);
        }
    }

    /// <summary>The states of an attack in one posture: standing, squatting or lying.</summary>
    sealed record Stance(AnimationState Begin, AnimationState Fire, AnimationState Aim, AnimationState End);
}
