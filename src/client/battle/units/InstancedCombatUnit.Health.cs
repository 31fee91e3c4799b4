using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Hit points, death, and how the dead body sinks into the ground.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>How grey a sinking soldier is, from 0 to 1.</summary>
    const float SinkingGray = 0.8f;

    public int MaxHp;

    /// <summary>The hit points that the server has reported last.</summary>
    public int ServerHp;

    /// <summary>The current hit points: <see cref="ServerHp"/> and what the figure has recovered since then.</summary>
    public int LogicHp;

    /// <summary>
    /// The hit points that players see. Damage is subtracted from <see cref="LogicHp"/> as soon as the server reports it, but from this
    /// value only when the shot lands.
    /// </summary>
    public int UIHp;

    /// <summary>Healing that is included in <see cref="LogicHp"/>, but that players do not see yet.</summary>
    public int CacheHealHp;

    /// <summary>True when the server has reported the death of this figure, but the deadly shot has not landed yet.</summary>
    internal bool isDoomed;

    /// <summary>Hit points that the figure recovers in a second, in percent of <see cref="MaxHp"/>.</summary>
    public float RecoverSpeed;

    internal bool m_IsUnitUpdateResidual = true;

    // A dead body sinks into the ground in two steps. Soon after the death, it sinks a little. Shortly before it is removed, it sinks
    // completely.
    internal bool m_isFirstDeadSink, m_isDeadSink;
    internal float m_deadFirstSinkStartTime, m_deadSinkStartTime;
    internal Vector3 m_deadFirstSinkStartPos, m_deadFirstSinkEndPos, m_deadSinkStartPos, m_deadSinkEndPos;

    /// <summary>
    /// True if the time until the dead body is removed may run. False while the body still flies or slides after an explosion.
    /// </summary>
    public virtual bool IsUnitUpdateResidual
    {
        get => m_IsUnitUpdateResidual;
        set => m_IsUnitUpdateResidual = value;
    }

    /// <summary>
    /// Calculates <see cref="LogicHp"/> from the last value of the server and the time for which the figure has recovered since then.
    /// Figures do not recover during a battle.
    /// </summary>
    public virtual void CalculateLogicHP()
    {
        var gained = 0;
        if (ArmyDataProxy is not null && _troop?.BindedArmy is { IsBattle: false } army)
        {
            // The server's time is in milliseconds, RecoverTS in seconds. Limit both values, so that a wrong clock neither takes hit
            // points away nor adds more than the maximum.
            var recoverySeconds = Math.Max(0L, TimeStampUtil.GetServerTime() / 1000 - army.RecoverTS);
            // The recovery speed is a percentage of MaxHp per second.
            gained = (int)Math.Clamp(GetRecoverSpeed() * (MaxHp * recoverySeconds) / 100f, 0f, MaxHp);
        }
        LogicHp = Math.Min(ServerHp + gained, MaxHp);
    }

    /// <summary>
    /// Updates the hit points of a figure that recovers, and plays the voice of the player's troop once the troop is completely healthy.
    /// Called in each frame.
    /// </summary>
    public virtual void RecoverHP()
    {
        if (_troop?.BindedArmy is { IsBattle: true })
        {
            // Figures do not recover during a battle, so switch off the light that is shown on a recovering figure.
            m_unitScanIsRecover = false;
            return;
        }
        var isOwn = MapUnitUtil.IsSelfOwned(ownerId);
        // The recovery is calculated from the time that has passed, so other players' figures need no updates while the camera is far away.
        var isTooFarToSee = _troop is not null && !isOwn && CamLayerUtil.CurLayer >= CamLayerUtil.Layer3;
        if (isTooFarToSee) return;
        var canRecover = ArmyDataProxy is not null && IsAlive && GetRecoverSpeed() > 0f;
        // UIHp is what players see. It can be full while LogicHp is lower, because a reported hit has not landed yet.
        var isFullyRecovered = UIHp >= MaxHp && UIHp == LogicHp;
        m_unitScanIsRecover = canRecover && !isFullyRecovered;
        if (!m_unitScanIsRecover) return;

        var previousHp = LogicHp;
        CalculateLogicHP();
        if (LogicHp == previousHp) return;
        var wasTroopFull = _troop?.TroopCurHp >= _troop?.TroopMaxHp;
        ShowCurrentHp();
        if (_troop is not { } troop || !isOwn || wasTroopFull) return;
        var isTroopComplete = troop.TroopCurHp == troop.TroopMaxHp && troop.unitMaxNum == troop.AliveUnitNum;
        if (isTroopComplete) PlayVoice(ArmyDataProxy?.sdTroopWell);
    }

    /// <summary>Returns the percentage of <see cref="MaxHp"/> that the figure recovers in a second. A garrison adds to it.</summary>
    public virtual float GetRecoverSpeed()
    {
        var isInGarrison = _troop?.BindedArmy is { } army && army.IsStateInGarrison();
        return isInGarrison ? RecoverSpeed + (ArmyDataProxy?.garrisonRecover ?? 0f) : RecoverSpeed;
    }

    /// <summary>Shows the current hit points, <see cref="LogicHp"/>, above the figure.</summary>
    /// <param name="isActive">True if the health bar should appear for a while, as after a hit.</param>
    public virtual void RefreshHP(bool isActive)
    {
        UIHp = LogicHp;
        CacheHealHp = 0;
        m_UI?.SetHp(UIHp, MaxHp, isActive);
    }

    /// <summary>Shows the current hit points at once, both above the figure and in the health bar of the troop.</summary>
    internal void ShowCurrentHp()
    {
        var previousHp = UIHp;
        RefreshHP(isActive: true);
        _troop?.ChangeLeaderHp(UIHp - previousHp);
    }

    public void SetServerHp(int hp) => ServerHp = hp;

    public void SetMaxHp(int maxHp)
    {
        MaxHp = maxHp;
        UIHp = Math.Min(UIHp, maxHp);
        LogicHp = Math.Min(LogicHp, maxHp);
    }

    /// <summary>
    /// Shows a hit on this figure when the shot lands, and kills the figure if the hit is deadly. Returns how many hit points players have
    /// seen it lose.
    /// </summary>
    /// <remarks>
    /// The damage was already subtracted from <see cref="LogicHp"/> when the server reported the hit. Now <see cref="UIHp"/> follows.
    /// </remarks>
    /// <param name="isDead">True if the hit kills the figure, whatever <paramref name="deltaHp"/> says.</param>
    /// <param name="deltaHp">The damage.</param>
    public virtual int Hurted(InstancedCombatUnit? attacker, bool isDead, int deltaHp, EKillType killType)
    {
        var shownDamage = isDead ? UIHp : deltaHp;
        if (isDead)
        {
            LogicHp = 0;
            UIHp = 0;
            // Copy these fields first: a script that is notified of the death can release the troop, and this figure with it.
            var position = m_position;
            var troop = _troop;
            var level = SoldierLevel;
            ChangeStateToDead(killType);
            ReportExperience(attacker, troop, level);
            var isReleased = m_damageMgr is null;
            if (isReleased)
            {
                ShakeCamera(killType, position);
                return shownDamage;
            }
        }
        else UIHp -= deltaHp;

        // LogicHp includes the healing that players do not see yet. Later damage can leave fewer hit points than this healing, so limit it.
        CacheHealHp = Math.Min(CacheHealHp, LogicHp);
        // UIHp must not be below the current hit points without this healing. It can be above them while other shots are on their way.
        var lowestShownHp = LogicHp - CacheHealHp;
        if (UIHp < lowestShownHp)
        {
            // The damage was subtracted from UIHp twice. For example, a hit of 30 lowers LogicHp from 100 to 70. While the shot is on its
            // way, the server sends its list of figures, which sets UIHp to 70, too. The landing shot then lowers UIHp to 40.
            shownDamage -= lowestShownHp - UIHp;
            UIHp = lowestShownHp;
        }
        if (m_UI is not null) ShowHit(attacker, shownDamage, killType);
        ShakeCamera(killType, m_position);
        return shownDamage;
    }

    /// <summary>
    /// Returns true if the player sees a number for a hit on this figure: the player owns the attacker or the target, or a monster of an
    /// alliance lands a heavy hit (break-down hit).
    /// </summary>
    public bool IsShowDamageNum(InstancedCombatUnit? attacker, EKillType killType)
    {
        if (MapUnitUtil.IsSelfOwned(ownerId)) return true;
        if (attacker is null) return false;
        if (MapUnitUtil.IsSelfOwned(attacker.ownerId)) return true;
        var isBreakDown = (killType & EKillType.eDamageNumBreak) != 0;
        return isBreakDown && attacker.isAllianceMonster;
    }

    public void ShowDamageNum(int number, EKillType killType) => m_UI?.DamageNum(killType, number);

    public void ShowDamageNum(InstancedCombatUnit? attacker, EKillType killType, int deltaHp)
    {
        if (IsShowDamageNum(attacker, killType)) ShowDamageNum(deltaHp, killType);
    }

    /// <summary>
    /// The part of the pending healing that can be added to <see cref="UIHp"/> without exceeding <see cref="MaxHp"/>. The rest heals damage
    /// that players have not seen yet, because the shots have not landed.
    /// </summary>
    internal int HealingToShow => Math.Min(CacheHealHp, MaxHp - UIHp);

    /// <summary>Adds the pending healing to the hit points that players see.</summary>
    public void AddCacheHealHp(EKillType killType)
    {
        if (m_UI is null) return;
        UIHp += HealingToShow;
        CacheHealHp = 0;
        m_UI.SetHp(UIHp, MaxHp, isActive: true);
    }

    public static bool IsSkillNumType(EKillType killType) => (killType & EKillType.eDamageNumSkill) != 0;

    /// <summary>Returns the flags that tell how a hit is shown: the style of its number, an explosion, and a shaking camera.</summary>
    /// <param name="isFry">Whether the weapon explodes.</param>
    /// <param name="isShock">
    /// Whether the player owns the attacker or the target. Then a vehicle that is destroyed shakes the camera.
    /// </param>
    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>, the style of the damage number.</param>
    public static EKillType GetKillType(bool isFry, bool isShock, int damageNumType)
    {
        var killType = (BattleConst.DamageNumType)damageNumType switch
        {
            BattleConst.DamageNumType.eNormal => EKillType.eDamageNumNormal,
            BattleConst.DamageNumType.eFast => EKillType.eDamageNumFast,
            BattleConst.DamageNumType.eSkillDamage => EKillType.eDamageNumSkill,
            BattleConst.DamageNumType.eSkillRecover => EKillType.eDamageNumSkillRecover,
            _ => EKillType.eNormal,
        };
        if (isFry) killType |= EKillType.eExplode;
        if (isShock) killType |= EKillType.eShock;
        return killType;
    }

    /// <summary>Marks the figure as alive and adds it to the number of living figures in its troop.</summary>
    /// <param name="isAttachedUnit">True for a crew member or a truck, which does not count as a figure of the troop.</param>
    public void SetAlive(bool isAttachedUnit)
    {
        m_isDead = false;
        if (isAttachedUnit || _troop is not { } troop) return;
        troop.AliveUnitNum++;
        troop.UpdateHeadBarPower();
    }

    /// <summary>Marks the figure as dead. If it was the leader of its troop, another figure becomes the leader.</summary>
    public void SetDead()
    {
        if (m_isDead) return;
        m_isDead = true;
        if (_troop is not { } troop) return;
        if (isTroopLeader)
        {
            isTroopLeader = false;
            // The leader was enlarged, so return to the normal size.
            m_scale = DefaultMeshScale;
            troop.FindTroopLeader();
        }
        // Crew members and trucks do not count as figures of the troop.
        if (isAttachedUnit) return;
        troop.AliveUnitNum--;
        troop.UpdateHeadBarPower();
    }

    /// <summary>
    /// Kills the figure: removes it from the registry, applies the hits of its own shots that were not shown yet, and marks it as dead.
    /// Subclasses then show how it dies.
    /// </summary>
    public virtual void ChangeStateToDead(EKillType killType)
    {
        MapUnitUtil.RemoveInstancedCombatId(ownerId, uniqueId, id, this);
        // Clear applies the hits that still wait for a shot, because a dead figure does not fire any more.
        m_damageMgr?.Clear();
        SetDead();
        instForceManager?.SetColliderEnable(false);
        // A crew dies after its gun, whose death has already been reported to the troop.
        if (isAttachedUnit) return;
        if (_troop is not { } troop || troop.IsAnyUnitAlive()) return;
        troop.ChangeStateToDead();
        if (MapUnitUtil.IsSelfOwned(ownerId)) PlayVoice(ArmyDataProxy?.sdTroopDead);
    }

    /// <summary>Moves the dead body from the troop to <see cref="ResidualBodySystem"/>, which later releases it.</summary>
    /// <param name="delayRemoveTime">Seconds until the body is released.</param>
    public void RemoveFromTroop(float delayRemoveTime)
    {
        _troop?.RemoveCombatUnit(this);
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddBody(this, delayRemoveTime);
    }

    /// <summary>Makes the dead body sink a little into the ground, once the configured time after the death is over.</summary>
    /// <param name="pastTime">Seconds since the death of the figure.</param>
    public void TryStartFirstDeadSink(float pastTime)
    {
        if (m_isFirstDeadSink || !HasMeshConfiguration) return;
        if (pastTime < _combatUnitMeshData.DeathFirstSinkTime) return;
        if (_combatUnitType == ECombatUnitType.Humanoid) m_character?.SetGray(SinkingGray);
        m_isFirstDeadSink = true;
        m_deadFirstSinkStartTime = Clock.RealTime;
        m_deadFirstSinkStartPos = m_position;
        m_deadFirstSinkEndPos = m_position - new Vector3(0f, _combatUnitMeshData.DeathFirstSinkHeight, 0f);
    }

    /// <summary>Makes the dead body sink completely into the ground shortly before it is released.</summary>
    /// <param name="leftTime">Seconds until the body is released.</param>
    public void TryStartDeadSink(float leftTime)
    {
        if (m_isDeadSink || !HasMeshConfiguration) return;
        if (leftTime > _combatUnitMeshData.DeathSecondSinkDur) return;
        m_isDeadSink = true;
        m_deadSinkStartTime = Clock.RealTime;
        m_deadSinkStartPos = m_position;
        m_deadSinkEndPos = m_position - new Vector3(0f, _combatUnitMeshData.DeathSecondSinkHeight, 0f);
    }

    /// <summary>Moves a dead body that is sinking into the ground.</summary>
    public void UpdateSink()
    {
        var mesh = _combatUnitMeshData;
        if (m_isFirstDeadSink) Sink(m_deadFirstSinkStartTime, mesh.DeathFirstSinkDur, m_deadFirstSinkStartPos, m_deadFirstSinkEndPos);
        if (m_isDeadSink) Sink(m_deadSinkStartTime, mesh.DeathSecondSinkDur, m_deadSinkStartPos, m_deadSinkEndPos);
    }

    /// <summary>False for buildings and unknown meshes, which do not sink into the ground.</summary>
    bool HasMeshConfiguration => _combatUnitMeshData != CombatUnitDataProxy.DefaultVal;

    /// <summary>Moves a body that sinks into the ground. After <paramref name="duration"/> seconds the body stays where it is.</summary>
    void Sink(float startTime, float duration, Vector3 from, Vector3 to)
    {
        var time = Clock.RealTime - startTime;
        if (time < duration) SetPosition(Maths.Lerp(from, to, time / duration));
    }

    /// <summary>Shows the damage in the health bars and numbers of the figure and its troop.</summary>
    void ShowHit(InstancedCombatUnit? attacker, int damage, EKillType killType)
    {
        var isNumberShown = IsShowDamageNum(attacker, killType);
        if (_troop is { } troop)
        {
            var isTroopNumberShown = isNumberShown && (killType & EKillType.eNotShowTroopDamage) == 0;
            var hpPartBefore = (float)troop.TroopCurHp / troop.TroopMaxHp;
            // AddTroopLeaderHP changes the hit points of the whole troop, not only those of its leader.
            troop.AddTroopLeaderHP(-damage, isTroopNumberShown);
            var hpPartAfter = (float)troop.TroopCurHp / troop.TroopMaxHp;
            var isBadlyHurtNow = hpPartBefore >= BattleConst.FHeadBarInjury && hpPartAfter < BattleConst.FHeadBarInjury;
            if (isBadlyHurtNow && MapUnitUtil.IsSelfOwned(ownerId)) PlayVoice(ArmyDataProxy?.sdTroopInjury);
        }
        m_UI.SetHp(UIHp, MaxHp, isActive: true);
        if (isNumberShown) m_UI.DamageNum(killType, damage);
    }

    /// <summary>Tells the scripts that a figure of the player has killed a monster, so that they can show the experience gained.</summary>
    static void ReportExperience(InstancedCombatUnit? attacker, CombatTroopIns? victims, int victimLevel)
    {
        if (victims?.BindedArmy is not { isMonster: true } monster) return;
        if (attacker is null || !MapUnitUtil.IsSelfOwned(attacker.ownerId)) return;
        var showExperience = LuaMgr.Running?.LuaFuncJumpMapExpAddFromCS;
        LuaFunctionCallUtil.Notify(showExperience, attacker.GetTroopPos(), monster.MonsterId, attacker.SoldierLevel, victimLevel);
    }

    /// <summary>Shakes the camera if the hit is a heavy one (break-down hit).</summary>
    static void ShakeCamera(EKillType killType, Vector3 position)
    {
        if ((killType & EKillType.eDamageNumBreak) != 0) BattleStage.ShakeCamera?.Invoke(position, 0f);
    }

    void PlayVoice(string? sound)
    {
        if (!string.IsNullOrEmpty(sound)) BattleStage.Sounds?.Play3D(sound, this, isLoop: false);
    }
}
