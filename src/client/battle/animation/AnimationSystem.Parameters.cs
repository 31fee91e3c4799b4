namespace Trelm.Battle;

/// <summary>
/// The parameters by which the transitions decide, and the conditions that read them. The figure's own state machine, an
/// <see cref="FSMBase{T}"/>, sets them.
/// </summary>
public sealed partial class AnimationSystem
{
    float _curMoveSpeed, _stretchSpeedScale, _stretchStartPercent;
    bool _isAttacking, _isFire, _isSecondaryWeaponFire, _isReloading, _isAttachedUnitFire;
    bool _isDead, _isDeathFly, _isDeathSlide;
    bool _isVehicleDeath1, _isVehicleDeath2, _isVehicleDeath2End, _isVehicleDeath3;
    EStretchOrFold _vehicleStateSOF;
    ECombatUnitRotDir _eRotDir;

    public AnimationSystem() => SetParamDefault();

    /// <summary>Resets all parameters to those of a new figure.</summary>
    public void SetParamDefault()
    {
        _curMoveSpeed = _stretchStartPercent = 0f;
        _stretchSpeedScale = 1f;
        _isAttacking = _isFire = _isSecondaryWeaponFire = _isReloading = _isAttachedUnitFire = false;
        _isDead = _isDeathFly = _isDeathSlide = false;
        _isVehicleDeath1 = _isVehicleDeath2 = _isVehicleDeath2End = _isVehicleDeath3 = false;
        _vehicleStateSOF = EStretchOrFold.E_None;
        _eRotDir = ECombatUnitRotDir.None;
    }

    public void SetMoveSpeed(float speed) => _curMoveSpeed = speed;

    /// <summary>Sets whether the soldier is attacking and holds the weapon ready.</summary>
    public void SetIsAttack(bool isAttacking) => _isAttacking = isAttacking;

    /// <summary>
    /// Sets whether the figure has to fire. The firing clip then starts, and this value is cleared when the shot is fired.
    /// </summary>
    public void SetIsFire(bool isFire) => _isFire = isFire;

    /// <inheritdoc cref="SetIsFire"/>
    public void SetIsSecondaryWeaponFire(bool isFire) => _isSecondaryWeaponFire = isFire;

    public void SetIsReloading(bool isReloading) => _isReloading = isReloading;

    /// <summary>Sets whether the gun to which this crew member belongs has fired.</summary>
    public void SetAttachedUnitFire(bool isFire) => _isAttachedUnitFire = isFire;

    public void SetIsDead(bool isDead) => _isDead = isDead;

    /// <summary>Sets whether an explosion throws the dying soldier through the air.</summary>
    public void SetIsDeathFly(bool isFlying) => _isDeathFly = isFlying;

    /// <summary>Sets whether the thrown soldier slides along the ground.</summary>
    public void SetIsDeathSlide(bool isSliding) => _isDeathSlide = isSliding;

    // A vehicle has three death clips. Select one of them with these methods. It starts once SetIsDead has been called as well.

    /// <summary>Selects the first death clip, in which the vehicle keeps its turret.</summary>
    public void SetVehicleDeath1(bool isPlayed) => _isVehicleDeath1 = isPlayed;

    /// <summary>Selects the second death clip. If the vehicle is a tank, its turret is blown off at the same time.</summary>
    public void SetVehicleDeath2(bool isPlayed) => _isVehicleDeath2 = isPlayed;

    /// <summary>Sets whether the turret that was blown off has landed. The last clip of the wreck then starts.</summary>
    public void SetVehicleDeath2End(bool isPlayed) => _isVehicleDeath2End = isPlayed;

    /// <summary>Selects the third death clip, in which the vehicle keeps its turret.</summary>
    public void SetVehicleDeath3(bool isPlayed) => _isVehicleDeath3 = isPlayed;

    /// <summary>
    /// Sets whether a towed gun is folded. The values E_Folding and E_Stretching are orders: they start the clip that folds or unfolds it.
    /// </summary>
    public void SetVehicleStateSOF(EStretchOrFold state) => _vehicleStateSOF = state;

    /// <summary>Sets the side to which a lying soldier turns.</summary>
    public void SetRotDir(ECombatUnitRotDir direction) => _eRotDir = direction;

    /// <summary>Stores a factor for the speed of a gun that unfolds. No transition uses it; it can only be read again.</summary>
    public void SetStretchSpeedScale(float scale) => _stretchSpeedScale = scale;
    public float GetStretchSpeedScale() => _stretchSpeedScale;

    /// <summary>
    /// Stores a position in the clip of a gun that unfolds. The client neither uses nor checks this number; it can only be read again.
    /// </summary>
    public void SetStretchStartPercent(float percent) => _stretchStartPercent = percent;
    public float GetStretchStartPercent() => _stretchStartPercent;

    // Each of the following conditions returns true if the parameter has the given value.

    public bool CheckFireState(bool isFire) => _isFire == isFire;
    public bool CheckAttackingState(bool isAttacking) => _isAttacking == isAttacking;
    public bool CheckSecondaryWeaponFireState(bool isFire) => _isSecondaryWeaponFire == isFire;
    public bool CheckIsReloadingState(bool isReloading) => _isReloading == isReloading;
    public bool CheckIsAttachedUnitFire(bool isFire) => _isAttachedUnitFire == isFire;
    public bool CheckDeadState(bool isDead) => _isDead == isDead;
    public bool CheckIsDeathFly(bool isFlying) => _isDeathFly == isFlying;
    public bool CheckIsDeathSlide(bool isSliding) => _isDeathSlide == isSliding;
    public bool CheckPlayVehicleDeath1(bool isPlayed) => _isVehicleDeath1 == isPlayed;
    public bool CheckPlayVehicleDeath2(bool isPlayed) => _isVehicleDeath2 == isPlayed;
    public bool CheckPlayVehicleDeath2End(bool isPlayed) => _isVehicleDeath2End == isPlayed;
    public bool CheckPlayVehicleDeath3(bool isPlayed) => _isVehicleDeath3 == isPlayed;
    public bool CheckVehicleStateSOF(EStretchOrFold state) => _vehicleStateSOF == state;
    public bool CheckRotDir(ECombatUnitRotDir direction) => _eRotDir == direction;
    public bool CheckMoveSpeedGreater(float speed) => _curMoveSpeed >= speed;
    public bool CheckMoveSpeedLess(float speed) => _curMoveSpeed <= speed;

    // The following conditions do not depend on the parameters above, but on the current animation state, the figure or its troop.

    public bool CheckCurAnimationStatePastTime(float time) => _curAnimationState?.PastTime >= time;
    public bool CheckCurAnimationStateFinish(bool isFinished) => _bindedCombatUnit.IsAnimationFinished == isFinished;

    /// <summary>
    /// Returns whether the attack state of the figure's troop has the given value. A figure without a troop does not attack.
    /// </summary>
    public bool CheckTroopAttackState(bool isAttacking)
    {
        var isTroopAttacking = _bindedCombatUnit.Troop?.IsAttacking() ?? false;
        return isTroopAttacking == isAttacking;
    }

    public bool CheckTurretForward(ECombatUnitDir side) => _bindedCombatUnit.GetTurretToBodyAngleDegree() == side;
    public bool CheckCombatUnitMoveDir(ECombatUnitDir direction) => _bindedCombatUnit.GetMoveDirection() == direction;
}
