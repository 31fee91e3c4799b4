using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// A figure that shows an officer's skill. It appears, fires, hits and disappears at configured times. It also serves as the weapon of its
/// own shots.
/// </summary>
/// <remarks>
/// In contrast to other figures, it has no state machine, no queue of hits, and no signs. Its times are measured in real time.
/// </remarks>
public sealed class InstancedOfficer : InstancedCombatUnit, IWeapon
{
    /// <summary>
    /// When the troop's officer is removed while this figure is still visible, the figure first fades out. It is released this many seconds
    /// later.
    /// </summary>
    const float ReleaseDelay = 0.2f;

    const int SkillPoint = (int)ECombatUnitDummyPointSlot.OfficerSkillPoint;

    OfficerSkillType _SkillType;

    /// <summary>The damage of the skill. Null once it was applied or passed on to a projectile.</summary>
    DamageMgr.DamageData? _skillDamageData;
    EKillType _skillDamageKillType;
    FigureRef _skillDamageTarget;
    BaseUnit? _skillRecoverTarget;
    int _SkillRecoverHp, _SkillTroopRecoverHp;

    /// <summary>True while the skill is shown.</summary>
    bool _startPlayAnim;

    /// <summary>When the skill began, in real time.</summary>
    float _startPlayAnimTime;

    /// <summary>
    /// True for each part of the skill that is over or not needed: the shot, the impact (<see cref="_hadHurt"/>), the damage and the
    /// figure's disappearance.
    /// </summary>
    bool _hadFired, _hadHurt, _hadDamage, _hadDisappear;

    /// <summary>The effect at the muzzle.</summary>
    LentFx _FireFx;

    /// <summary>True once <see cref="ResidualBodySystem"/> has taken over this figure and decides when it is released.</summary>
    bool isKept;

    public OfficerSkillMeshData SkillData { get; private set; } = null!;

    /// <summary>True if the camera is near enough to show a skill.</summary>
    static bool IsInShowFXLayer => CamLayerUtil.CurLayer < CamLayerUtil.Layer4;

    WeaponData Weapon => SkillData.weaponData;

    /// <summary>The scale of the effects at the impact.</summary>
    Vector3 EffectScale => SkillData.IsHitFxScale ? FxScale : Vector3.One;

    /// <summary>Initialises a figure from the pool. Without an army mesh it has no model and shows only effects.</summary>
    public void InitOfficer(CombatOfficerIns officer, OfficerSkillMeshData skillData, uint guildId)
    {
        _troop = officer.Troop;
        SkillData = skillData;
        _guildId = guildId;
        m_armyMeshId = skillData.ArmyMesh;
        ownerId = officer.ownerId;
        uniqueId = officer.uniqueId;
        areaId = officer.areaId;
        id = 0;
        _combatUnitType = ECombatUnitType.Officer;
        isDraw = true;
        isEnableDraw = true;
        m_isDead = false;
        _startPlayAnim = false;
        isKept = false;
        _combatUnitMeshData = CombatUnitDataProxy.DefaultVal;
        FxScale = Vector3.One;
        if (m_armyMeshId == 0) return;

        Color color = MapUnitUtil.IsSelfGuild(guildId) ? ConstantDefine.kCombatUnitFriendColor : ConstantDefine.kCombatUnitEnemyColor;
        _combatUnitMeshData = DataCacheUtil.InitMeshData(m_armyMeshId, color) ?? CombatUnitDataProxy.DefaultVal;
        m_character = EntityAdminUtil.Cache.Get<InstancedThread.Character>();
        m_character.Init(_combatUnitMeshData.MeshNames ?? [], color);
        InitAttachments(_combatUnitMeshData.AttachmentDatas);
        DefaultMeshScale = new(_combatUnitMeshData.MeshScale);
        m_scale = DefaultMeshScale;
        DefaultFxScale = new(_combatUnitMeshData.FxScale);
        FxScale = DefaultFxScale;
    }

    /// <summary>Starts to show a skill that damages the troop of the target. If nobody can see it, the damage is applied at once.</summary>
    /// <param name="damage">The damage of the whole skill. Each figure that shows the skill applies its share of it.</param>
    public void PlaySkill(InstancedCombatUnit target, int damage, List<uint>? deathIds)
    {
        Finish();
        _SkillType = OfficerSkillType.Damage;
        _skillDamageTarget = new(target);
        var damageOfThisFigure = (int)(damage * SkillData.DamagePercent);
        _skillDamageData = EntityAdminUtil.Cache.Get<DamageMgr.DamageData>();
        _skillDamageData.CreateOfficerSkillDamge(target.ownerId, target.uniqueId, target.id, damageOfThisFigure, deathIds);
        // A vehicle that is destroyed shakes the camera only if a unit of the player is involved.
        var isShock = MapUnitUtil.IsSelfOwned(target.ownerId) || MapUnitUtil.IsSelfOwned(ownerId);
        _skillDamageKillType = GetKillType(Weapon.IsFry, isShock, Weapon.EDamageNumType);
        // Finish may have applied the previous skill, whose consequences can release the troop.
        if (_troop is null || !IsSeen(target))
        {
            ApplyEffect();
            return;
        }
        Place(target);
        PlayAnimationPercent(SkillData.SkillAnimIndex, looping: false, percent: 0f, speedScale: 1f);
        // Mark the parts that this figure leaves out as already done. Without a model, the figure does not fire. A delay of 0 means that it
        // does not show the impact, or does not apply the damage.
        var hasNoImpact = SkillData.SkillHitDelay == 0f;
        var hasNoDamage = SkillData.DamageDelay == 0f;
        Begin(hadFired: !IsHaveArmyMesh(), hadHurt: hasNoImpact, hadDamage: hasNoDamage, hadDisappear: false);
    }

    /// <summary>Starts to show a skill that heals the target. If nobody can see it, the healing is applied at once.</summary>
    /// <param name="healHp">Passed on to <see cref="BaseUnit.RecoverHp"/>, where it has no effect.</param>
    /// <param name="troopHealHp">Passed on to <see cref="BaseUnit.RecoverHp"/>, where it has no effect.</param>
    public void PlaySkillRecover(BaseUnit target, int healHp, int troopHealHp)
    {
        Finish();
        _SkillType = OfficerSkillType.Recover;
        _skillRecoverTarget = target;
        _SkillRecoverHp = healHp;
        _SkillTroopRecoverHp = troopHealHp;
        // A skill that damages shows an impact and a figure that fades out at the end. Healing has neither, so mark both as already done.
        // The healing is applied at the time that is configured for the damage.
        if (_troop is not null && IsInShowFXLayer) Begin(hadFired: false, hadHurt: true, hadDamage: false, hadDisappear: true);
        else ApplyEffect();
    }

    /// <summary>
    /// Shows the skill, if one is running, and ends it at once when the camera is too far away. Returns true once the animation clip of the
    /// figure has ended.
    /// </summary>
    public override bool Update(float dt, bool isDraw)
    {
        if (!_startPlayAnim) return false;
        var time = Clock.RealTime - _startPlayAnimTime;
        if (!_hadDisappear && IsHaveArmyMesh())
        {
            DrawSelf();
            SetAlpha(Alpha(time));
        }
        _hadDisappear |= time >= SkillData.DisAppearEndTime;
        StartNextPart(time);
        var isCameraTooFar = CamLayerUtil.CurLayer > CamLayerUtil.Layer3;
        if (isCameraTooFar) Finish();
        else
        {
            // Do not call Finish when all parts are over: it would reset _SkillType, which GetCurFirePointPos still needs below to place
            // the effect at the muzzle. When the camera is too far away, nobody sees this effect.
            var isOver = _hadDisappear && _hadFired && _hadHurt && _hadDamage;
            if (isOver) _startPlayAnim = false;
        }
        _FireFx.Object?.Transform.Position = GetCurFirePointPos();
        if (m_character is { } character && _startPlayAnim) InstancedThread.Running?.UpdateCharacter(character, isDraw && isEnableDraw);
        return m_character?.animationFinished ?? false;
    }

    /// <summary>
    /// Releases the figure. If it is still visible, <see cref="ResidualBodySystem"/> takes it over first, and calls this method again when
    /// the figure has faded out.
    /// </summary>
    public override void OnDestroy()
    {
        var secondsLeft = SkillData.DisAppearEndTime - (Clock.RealTime - _startPlayAnimTime) + ReleaseDelay;
        var isStillVisible = _startPlayAnim && !_hadDisappear && secondsLeft > 0f;
        if (!isKept && isStillVisible)
        {
            isKept = true;
            EntityAdminUtil.MyEntityAdmin.residualBodySys.AddBody(this, secondsLeft);
            return;
        }
        Finish();
        m_character?.OnRecycled();
        EntityAdminUtil.Cache.Push(m_character);
        m_character = null;
        _troop = null;
        _guildId = 0;
        m_isDead = true;
        if (m_armyMeshId != 0) DataCacheUtil.DestroyMeshData(m_armyMeshId);
        EntityAdminUtil.PushLater(this);
    }

    /// <summary>True if the figure has a model. Without one, only the effects of the skill are seen.</summary>
    public bool IsHaveArmyMesh() => m_character is not null;

    public override Vector3 GetFxScale() => EffectScale;

    /// <inheritdoc cref="UnitWeapon.UseBullet"/>
    public bool UseBullet(int bulletType, InstancedCombatUnit target, DamageMgr.DamageData? data) =>
        BaseBullet.Launch(bulletType, this, this, target, data);

    /// <summary>
    /// Returns where the effect at the muzzle is shown. If this figure has no model, the effect is shown at the position of the figure.
    /// Healing shows it at the healed unit or at the officer's troop, depending on the configuration.
    /// </summary>
    public Vector3 GetCurFirePointPos()
    {
        switch (_SkillType)
        {
            case OfficerSkillType.Damage:
                return IsHaveArmyMesh() ? GetDummyPointPos(SkillPoint) : m_position;
            case OfficerSkillType.Recover:
                var isAtTarget = SkillData.SkillLocationType == SkillMeshLocationType.ETarget;
                return isAtTarget && _skillRecoverTarget is { } target ? target.GetPos() : GetTroopPos();
            default:
                return default;
        }
    }

    public Quaternion GetCurFirePointRot()
    {
        var isShotFromModel = _SkillType == OfficerSkillType.Damage && IsHaveArmyMesh();
        return isShotFromModel ? GetDummyPointRot(SkillPoint) : Quaternion.Identity;
    }

    public WeaponData GetWeaponData() => Weapon;

    /// <summary>Returns true if players can see a skill that hits this target.</summary>
    static bool IsSeen(InstancedCombatUnit target)
    {
        if (!IsInShowFXLayer) return false;
        return target.isDraw || target.uType == ECombatUnitType.Building || target.isInGarrison || target.isFxForcedDraw;
    }

    /// <summary>
    /// Starts to show the skill. Each parameter is true if the skill lacks this part, which then counts as done: the shot, the impact
    /// (<paramref name="hadHurt"/>), the damage or healing, and the disappearance of the figure.
    /// </summary>
    void Begin(bool hadFired, bool hadHurt, bool hadDamage, bool hadDisappear)
    {
        _hadFired = hadFired;
        _hadHurt = hadHurt;
        _hadDamage = hadDamage;
        _hadDisappear = hadDisappear;
        _startPlayAnim = true;
        _startPlayAnimTime = Clock.RealTime;
        _FireFx = default;
    }

    /// <summary>
    /// Starts one part of the skill that is due. If several are due at once, the shot comes first, then the impact, then the damage.
    /// </summary>
    /// <param name="time">Seconds since the beginning of the skill.</param>
    void StartNextPart(float time)
    {
        if (!_hadFired && time >= SkillData.FireDelayDuration)
        {
            _hadFired = true;
            Fire();
        }
        else if (!_hadHurt && time >= SkillData.SkillHitDelay)
        {
            _hadHurt = true;
            ShowImpact();
        }
        else if (!_hadDamage && time >= SkillData.DamageDelay)
        {
            _hadDamage = true;
            ApplyEffect();
        }
    }

    /// <summary>Ends a skill that is still running. Damage that has not been applied yet is applied now.</summary>
    void Finish()
    {
        if (_startPlayAnim)
        {
            // Apply the damage now if its time has not come yet. If only a projectile applies damage, _hadDamage is true from the
            // beginning, so also check whether the projectile was launched. Damage that was already applied is not applied again, because
            // ApplyEffect has cleared _skillDamageData.
            var isDamageTimeAhead = !_hadDamage;
            var isProjectileAhead = !_hadFired && Weapon.BulletType != (int)BaseBullet.BulletType.eNone;
            if (isDamageTimeAhead || isProjectileAhead) ApplyEffect();
        }
        EntityAdminUtil.Cache.Push(_skillDamageData);
        _startPlayAnim = false;
        _skillDamageData = null;
        _skillRecoverTarget = null;
        _SkillType = OfficerSkillType.None;
    }

    /// <summary>Returns the opacity of the figure, from 0 to 1. It fades in at the beginning of the skill and out at its end.</summary>
    /// <param name="time">Seconds since the beginning of the skill.</param>
    float Alpha(float time)
    {
        var isFadingIn = time >= SkillData.AppearStartTime && time < SkillData.AppearEndTime;
        if (isFadingIn) return Maths.Clamp01((time - SkillData.AppearStartTime) / SkillData.AppearTime);
        var isFadingOut = time > SkillData.DisAppearStartTime;
        if (isFadingOut) return 1f - Maths.Clamp01((time - SkillData.DisAppearStartTime) / SkillData.DisAppearTime);
        return 1f;
    }

    /// <summary>
    /// Puts the figure at its own troop or at that of the target, as configured for the skill, and turns it towards the target.
    /// </summary>
    void Place(InstancedCombatUnit target)
    {
        var troopPosition = _troop!.GetPosition();
        var direction = ((target.m_position - troopPosition) with { Y = 0f }).Normalised();
        var isAtTarget = SkillData.SkillLocationType == SkillMeshLocationType.ETarget;
        m_position = isAtTarget ? target.GetTroopPos() : troopPosition;
        RotTo(direction);
        m_position += Vector3.Transform(SkillData.ExtraPos, m_rotation);
        if (SkillData.RadomDir != 0f)
        {
            // Turn the figure by a random angle, so that it does not point exactly at the target.
            var turn = RandomSource.Range(-SkillData.RadomDir, SkillData.RadomDir);
            RotTo(Vector3.Transform(direction, Rotation.AngleAxis(turn, Vector3.UnitY)));
        }
        _turretWorldRot = m_rotation;
    }

    /// <summary>Shows the effect at the muzzle, and launches the projectile if the skill has one.</summary>
    void Fire()
    {
        _FireFx = new(ResourcesUtil.SpawnFromResId(Weapon.MuzzleFlashFxResId, null, GetCurFirePointPos(), GetCurFirePointRot(), FxScale));
        if (_SkillType != OfficerSkillType.Damage || _skillDamageTarget.Unit is not { } target) return;
        var isProjectileLaunched = UseBullet(Weapon.BulletType, target, _skillDamageData);
        if (!isProjectileLaunched) return;
        // A projectile shows the impact and applies the damage when it arrives, so skip both here.
        _hadHurt = true;
        _hadDamage = true;
    }

    /// <summary>Shows the impact of a skill without a projectile, at a random point on the ground near the target.</summary>
    void ShowImpact()
    {
        if (_skillDamageTarget.Unit is not { } target || _skillDamageData is null) return;
        var toTarget = target.m_position - m_position;
        var direction = toTarget.Normalised();
        var side = Vector3.Cross(direction, Vector3.UnitY);
        // The impact can be up to HitGroundMissLength in front of the target or behind it, but never behind the figure that shoots.
        var maxShortfall = MathF.Min(toTarget.Length(), Weapon.HitGroundMissLength);
        var lengthMiss = RandTool.RandRangeFloat(-maxShortfall, Weapon.HitGroundMissLength);
        var widthMiss = RandTool.RandRangeFloat(-Weapon.HitGroundMissWidth, Weapon.HitGroundMissWidth);
        var position = target.GetBasePos() + direction * lengthMiss + side * widthMiss;
        var effect = Weapon.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome);
        ResourcesUtil.SpawnFromResId(effect, null, position, Quaternion.Identity, EffectScale);
        // A skill can have a second effect, which is turned like the figure.
        var rotatedEffect = SkillData.DicRotGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome);
        ResourcesUtil.SpawnFromResId(rotatedEffect, null, position, m_rotation, EffectScale);
    }

    /// <summary>Applies the healing or the damage of the skill.</summary>
    void ApplyEffect()
    {
        if (_SkillType == OfficerSkillType.Recover)
            _skillRecoverTarget?.RecoverHp(_SkillRecoverHp, _SkillTroopRecoverHp, Weapon.EDamageNumType);
        // Applying the damage can run scripts that end this skill, so clear the field first to apply the damage only once.
        var data = _skillDamageData;
        _skillDamageData = null;
        if (data is null) return;
        if (_skillDamageTarget.Unit is { } target)
        {
            DamageMgr.Damage(this, target, data, _skillDamageKillType);
            target.Troop?.m_troopHeadBarRoot?.PlayOfficerSkillHintFx();
        }
        // The target no longer exists, but the skill also damages the other figures of its troop.
        else DamageMgr.Settle(this, data);
        EntityAdminUtil.Cache.Push(data);
    }

    /// <summary>The kind of skill that is shown.</summary>
    public enum OfficerSkillType { None, Damage, Recover }
}
