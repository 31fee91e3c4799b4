using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// A figure that shows an officer's skill: it appears, fires, hits and disappears at configured times. It also serves as the weapon of its
/// own shots.
/// </summary>
/// <remarks>
/// In contrast to other figures, it has no state machine, no queue of hits, and no signs. Its times are measured in real time.
/// </remarks>
public sealed class InstancedOfficer : InstancedCombatUnit, IWeapon
{
    /// <summary>Seconds from the end of the fade until the release of a figure whose officer was released earlier.</summary>
    const float AfterFading = 0.2f;

    const int SkillPoint = (int)ECombatUnitDummyPointSlot.OfficerSkillPoint;

    OfficerSkillType _SkillType;
    DamageMgr.DamageData? _skillDamageData;
    EKillType _skillDamageKillType;
    FigureRef _skillDamageTarget;
    BaseUnit? _skillRecoverTarget;
    int _SkillRecoverHp, _SkillTroopRecoverHp;
    float _startPlayAnimTime;
    bool _startPlayAnim, _hadFired, _hadHurt, _hadDisappear, _hadDamage;
    LentFx _FireFx;

    /// <summary>True once <see cref="ResidualBodySystem"/> has taken over this figure and decides when it is released.</summary>
    bool isKept;

    /// <summary>The kind of skill that is shown.</summary>
    public enum OfficerSkillType { None, Damage, Recover }

    public OfficerSkillMeshData SkillData { get; private set; } = null!;

    /// <summary>True if the camera is near enough to show a skill.</summary>
    static bool IsInShowFXLayer => CamLayerUtil.CurLayer < CamLayerUtil.Layer4;

    WeaponData Weapon => SkillData.weaponData;
    Vector3 EffectScale => SkillData.IsHitFxScale ? FxScale : Vector3.One;

    public void InitOfficer(CombatOfficerIns officer, OfficerSkillMeshData skillData, uint guildId)
    {
        (_troop, SkillData, _guildId, m_armyMeshId) = (officer.Troop, skillData, guildId, skillData.ArmyMesh);
        (ownerId, uniqueId, areaId, id) = (officer.ownerId, officer.uniqueId, officer.areaId, 0);
        (_combatUnitType, isDraw, isEnableDraw, m_isDead, _startPlayAnim) = (ECombatUnitType.Officer, true, true, false, false);
        isKept = false;
        _combatUnitMeshData = CombatUnitDataProxy.DefaultVal;
        if (m_armyMeshId == 0) return;
        Color color = MapUnitUtil.IsSelfGuild(guildId) ? ConstantDefine.kCombatUnitFriendColor : ConstantDefine.kCombatUnitEnemyColor;
        _combatUnitMeshData = DataCacheUtil.InitMeshData(m_armyMeshId, color) ?? CombatUnitDataProxy.DefaultVal;
        m_character = EntityAdminUtil.Cache.Get<InstancedThread.Character>();
        m_character.Init(_combatUnitMeshData.MeshNames ?? [], color);
        InitAttachments(_combatUnitMeshData.AttachmentDatas);
        m_scale = DefaultMeshScale = new(_combatUnitMeshData.MeshScale);
        FxScale = DefaultFxScale = new(_combatUnitMeshData.FxScale);
    }

    public void PlaySkill(InstancedCombatUnit target, int damage, List<uint>? deathIds)
    {
        Finish();
        _SkillType = OfficerSkillType.Damage;
        _skillDamageTarget = new(target);
        (_skillDamageData = EntityAdminUtil.Cache.Get<DamageMgr.DamageData>())
            .CreateOfficerSkillDamge(target.ownerId, target.uniqueId, target.id, (int)(damage * SkillData.DamagePercent), deathIds);
        var isShock = MapUnitUtil.IsSelfOwned(target.ownerId) || MapUnitUtil.IsSelfOwned(ownerId);
        _skillDamageKillType = GetKillType(Weapon.IsFry, isShock, Weapon.EDamageNumType);
        // Finish may have applied the previous skill, whose consequences can release the troop.
        if (_troop is null || !IsSeen(target))
        {
            TrigDamage();
            return;
        }
        Place(target);
        PlayAnimationPercent(SkillData.SkillAnimIndex, looping: false, 0f, 1f);
        Begin(hadFired: !IsHaveArmyMesh(), hadHurt: SkillData.SkillHitDelay == 0f, hadDamage: SkillData.DamageDelay == 0f, hadDisappear: false);
    }

    public void PlaySkillRecover(BaseUnit target, int healHp, int troopHealHp)
    {
        Finish();
        (_SkillType, _skillRecoverTarget, _SkillRecoverHp, _SkillTroopRecoverHp) = (OfficerSkillType.Recover, target, healHp, troopHealHp);
        if (_troop is not null && IsInShowFXLayer) Begin(hadFired: false, hadHurt: true, hadDamage: false, hadDisappear: true);
        else TrigDamage();
    }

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
        Act(time);
        if (CamLayerUtil.CurLayer > CamLayerUtil.Layer3) Finish();
        else if (_hadDisappear && _hadFired && _hadHurt && _hadDamage) _startPlayAnim = false;
        _FireFx.Object?.Transform.Position = GetCurFirePointPos();
        if (m_character is { } character && _startPlayAnim) InstancedThread.Running?.UpdateCharacter(character, isDraw && isEnableDraw);
        return m_character?.animationFinished ?? false;
    }

    /// <summary>
    /// Releases the figure. A figure that is still visible is first handed to <see cref="ResidualBodySystem"/>, which calls this method
    /// again when the figure has faded out.
    /// </summary>
    public override void OnDestroy()
    {
        var left = SkillData.DisAppearEndTime - (Clock.RealTime - _startPlayAnimTime) + AfterFading;
        if (!isKept && _startPlayAnim && !_hadDisappear && left > 0f)
        {
            isKept = true;
            EntityAdminUtil.MyEntityAdmin.residualBodySys.AddBody(this, left);
            return;
        }
        Finish();
        m_character?.OnRecycled();
        EntityAdminUtil.Cache.Push(m_character);
        (m_character, _troop, _guildId, m_isDead) = (null, null, 0, true);
        if (m_armyMeshId != 0) DataCacheUtil.DestroyMeshData(m_armyMeshId);
        EntityAdminUtil.PushLater(this);
    }

    /// <summary>True if the figure has a model. Without one, only the effects of the skill are seen.</summary>
    public bool IsHaveArmyMesh() => m_character is not null;

    public override Vector3 GetFxScale() => EffectScale;

    /// <inheritdoc cref="UnitWeapon.UseBullet"/>
    public bool UseBullet(int bulletType, InstancedCombatUnit target, DamageMgr.DamageData? data) => BaseBullet.Launch(bulletType, this, this, target, data);

    public Vector3 GetCurFirePointPos() => _SkillType switch
    {
        OfficerSkillType.Damage => !IsHaveArmyMesh() ? m_position : GetDummyPointPos(SkillPoint),
        OfficerSkillType.Recover => SkillData.SkillLocationType == SkillMeshLocationType.ETarget && _skillRecoverTarget is { } target ? target.GetPos() : GetTroopPos(),
        _ => default,
    };

    public Quaternion GetCurFirePointRot() => _SkillType == OfficerSkillType.Damage && IsHaveArmyMesh() ? GetDummyPointRot(SkillPoint) : Quaternion.Identity;
    public WeaponData GetWeaponData() => Weapon;

    static bool IsSeen(InstancedCombatUnit target) =>
        IsInShowFXLayer && (target.isDraw || target.uType == ECombatUnitType.Building || target.isInGarrison || target.isFxForcedDraw);

    void Begin(bool hadFired, bool hadHurt, bool hadDamage, bool hadDisappear)
    {
        (_hadFired, _hadHurt, _hadDamage, _hadDisappear) = (hadFired, hadHurt, hadDamage, hadDisappear);
        (_startPlayAnim, _startPlayAnimTime, _FireFx) = (true, Clock.RealTime, default);
    }

    /// <summary>
    /// Starts the next part of the skill that is due: the shot, the impact or the damage. Only one of them starts in each frame.
    /// </summary>
    void Act(float time)
    {
        if (!_hadFired && time >= SkillData.FireDelayDuration)
        {
            _hadFired = true;
            Fire();
        }
        else if (!_hadHurt && time >= SkillData.SkillHitDelay)
        {
            _hadHurt = true;
            NoBulletHit();
        }
        else if (!_hadDamage && time >= SkillData.DamageDelay)
        {
            _hadDamage = true;
            TrigDamage();
        }
    }

    /// <summary>Ends a skill that is still running. Damage that has not been applied yet is applied now.</summary>
    void Finish()
    {
        if (_startPlayAnim && (!_hadDamage || !_hadFired && Weapon.BulletType != 0)) TrigDamage();
        EntityAdminUtil.Cache.Push(_skillDamageData);
        (_startPlayAnim, _skillDamageData, _skillRecoverTarget, _SkillType) = (false, null, null, OfficerSkillType.None);
    }

    float Alpha(float time) =>
        time >= SkillData.AppearStartTime && time < SkillData.AppearEndTime ? Maths.Clamp01((time - SkillData.AppearStartTime) / SkillData.AppearTime)
        : time > SkillData.DisAppearStartTime ? 1f - Maths.Clamp01((time - SkillData.DisAppearStartTime) / SkillData.DisAppearTime) : 1f;

    /// <summary>Puts the figure at its own troop or at that of the target, and turns it towards the target.</summary>
    void Place(InstancedCombatUnit target)
    {
        var own = _troop!.GetPosition();
        var direction = ((target.m_position - own) with { Y = 0f }).Normalised();
        m_position = SkillData.SkillLocationType == SkillMeshLocationType.ETarget ? target.GetTroopPos() : own;
        RotTo(direction);
        m_position += Vector3.Transform(SkillData.ExtraPos, m_rotation);
        if (SkillData.RadomDir != 0f) RotTo(Vector3.Transform(direction, Rotation.AngleAxis(RandomSource.Range(-SkillData.RadomDir, SkillData.RadomDir), Vector3.UnitY)));
        _turretWorldRot = m_rotation;
    }

    void Fire()
    {
        _FireFx = new(ResourcesUtil.SpawnFromResId(Weapon.MuzzleFlashFxResId, null, GetCurFirePointPos(), GetCurFirePointRot(), FxScale));
        // A projectile shows the impact and applies the damage when it arrives, so skip both here.
        if (_SkillType == OfficerSkillType.Damage && _skillDamageTarget.Unit is { } target && UseBullet(Weapon.BulletType, target, _skillDamageData)) _hadHurt = _hadDamage = true;
    }

    void NoBulletHit()
    {
        if (_skillDamageTarget.Unit is not { } target || _skillDamageData is null) return;
        var way = target.m_position - m_position;
        var direction = way.Normalised();
        var along = RandTool.RandRangeFloat(-MathF.Min(way.Length(), Weapon.HitGroundMissLength), Weapon.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-Weapon.HitGroundMissWidth, Weapon.HitGroundMissWidth);
        var place = target.GetBasePos() + direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
        ResourcesUtil.SpawnFromResId(Weapon.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome), null, place, Quaternion.Identity, EffectScale);
        ResourcesUtil.SpawnFromResId(SkillData.DicRotGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome), null, place, m_rotation, EffectScale);
    }

    void TrigDamage()
    {
        if (_SkillType == OfficerSkillType.Recover) _skillRecoverTarget?.RecoverHp(_SkillRecoverHp, _SkillTroopRecoverHp, Weapon.EDamageNumType);
        // Applying the damage can run scripts that end this skill, so clear the field first to apply the damage only once.
        var data = _skillDamageData;
        _skillDamageData = null;
        if (data is null) return;
        if (_skillDamageTarget.Unit is { } target)
        {
            DamageMgr.Damage(this, target, data, _skillDamageKillType);
            target.Troop?.m_troopHeadBarRoot?.PlayOfficerSkillHintFx();
        }
        else DamageMgr.Settle(this, data);
        EntityAdminUtil.Cache.Push(data);
    }
}
