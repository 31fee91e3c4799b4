using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Hit points, death, and how the dead body sinks into the ground.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>How grey a sinking soldier is, from 0 to 1.</summary>
    const float SinkingGray = 0.8f;

    /// <summary>
    /// Hit points: the maximum, the last value from the server, the current value, the value that players see until the next shot lands,
    /// and healing that players do not see yet.
    /// </summary>
    public int MaxHp, ServerHp, LogicHp, UIHp, CacheHealHp;

    /// <summary>True when the server has reported the death of this figure, but the deadly shot has not landed yet.</summary>
    internal bool isDoomed;

    /// <summary>Hit points that the figure recovers in a second, in percent of <see cref="MaxHp"/>.</summary>
    public float RecoverSpeed;

    internal bool m_IsUnitUpdateResidual = true;
    internal bool m_isFirstDeadSink, m_isDeadSink;
    internal float m_deadFirstSinkStartTime, m_deadSinkStartTime;
    internal Vector3 m_deadFirstSinkStartPos, m_deadFirstSinkEndPos, m_deadSinkStartPos, m_deadSinkEndPos;

    /// <summary>False while the dead body still flies or slides. The time until the body is removed does not run meanwhile.</summary>
    public virtual bool IsUnitUpdateResidual
    {
        get => m_IsUnitUpdateResidual;
        set => m_IsUnitUpdateResidual = value;
    }

    /// <summary>
    /// Calculates <see cref="LogicHp"/> from the last value of the server and the time for which the figure has recovered since then.
    /// </summary>
    public virtual void CalculateLogicHP()
    {
        var gained = 0;
        if (ArmyDataProxy is not null && _troop?.BindedArmy is { IsBattle: false } army)
        {
            // Limit both values, so that a wrong clock neither takes hit points away nor adds more than the maximum.
            var seconds = Math.Max(0L, TimeStampUtil.GetServerTime() / 1000 - army.RecoverTS);
            gained = (int)Math.Clamp(GetRecoverSpeed() * (MaxHp * seconds) / 100f, 0f, MaxHp);
        }
        LogicHp = Math.Min(ServerHp + gained, MaxHp);
    }

    /// <summary>Shows how the figure recovers hit points. Called in each frame.</summary>
    public virtual void RecoverHP()
    {
        var army = _troop?.BindedArmy;
        if (army is { IsBattle: true })
        {
            m_unitScanIsRecover = false;
            return;
        }
        var isOwn = MapUnitUtil.IsSelfOwned(ownerId);
        if (_troop is not null && !isOwn && CamLayerUtil.CurLayer >= CamLayerUtil.Layer3) return;
        m_unitScanIsRecover = ArmyDataProxy is not null && IsAlive && GetRecoverSpeed() > 0f && (UIHp < MaxHp || UIHp != LogicHp);
        if (!m_unitScanIsRecover) return;
        var old = LogicHp;
        CalculateLogicHP();
        if (LogicHp == old) return;
        var wasWhole = _troop?.TroopCurHp >= _troop?.TroopMaxHp;
        ShowBelieved();
        if (_troop is { } troop && isOwn && !wasWhole && troop.TroopCurHp == troop.TroopMaxHp && troop.unitMaxNum == troop.AliveUnitNum) Say(ArmyDataProxy?.sdTroopWell);
    }

    public virtual float GetRecoverSpeed() =>
        _troop?.BindedArmy is { } army && army.IsStateInGarrison() ? RecoverSpeed + (ArmyDataProxy?.garrisonRecover ?? 0f) : RecoverSpeed;

    /// <summary>Shows the current hit points, <see cref="LogicHp"/>, above the figure.</summary>
    /// <param name="isActive">True if the health bar should appear for a while, as after a hit.</param>
    public virtual void RefreshHP(bool isActive)
    {
        (UIHp, CacheHealHp) = (LogicHp, 0);
        m_UI?.SetHp(UIHp, MaxHp, isActive);
    }

    /// <summary>Shows the current hit points at once, both above the figure and in the health bar of the troop.</summary>
    internal void ShowBelieved()
    {
        var shown = UIHp;
        RefreshHP(isActive: true);
        _troop?.ChangeLeaderHp(UIHp - shown);
    }

    public void SetServerHp(int hp) => ServerHp = hp;

    public void SetMaxHp(int maxHp)
    {
        MaxHp = maxHp;
        (UIHp, LogicHp) = (Math.Min(UIHp, maxHp), Math.Min(LogicHp, maxHp));
    }

    /// <summary>Shows a hit on this figure. Returns how many hit points players have seen it lose.</summary>
    public virtual int Hurted(InstancedCombatUnit? attacker, bool isDead, int deltaHp, EKillType killType)
    {
        var shown = isDead ? UIHp : deltaHp;
        if (isDead)
        {
            LogicHp = UIHp = 0;
            // Copy these fields first: a script that is notified of the death can release the troop, and this figure with it.
            var (place, troopOfVictim, level) = (m_position, _troop, SoldierLevel);
            ChangeStateToDead(killType);
            TellExperience(attacker, troopOfVictim, level);
            if (m_damageMgr is null)
            {
                Shake(killType, place);
                return shown;
            }
        }
        else UIHp -= deltaHp;

        // Never show less than the current hit points without the healing that is still to be shown. If that healing is larger than the
        // current hit points, the figure would be dead without it, so the surplus counts as shown.
        CacheHealHp = Math.Min(CacheHealHp, LogicHp);
        var least = LogicHp - CacheHealHp;
        if (UIHp < least)
        {
            shown += UIHp - least;
            UIHp = least;
        }
        if (m_UI is not null) ShowHit(attacker, shown, killType);
        Shake(killType, m_position);
        return shown;
    }

    /// <summary>
    /// Whether to show a damage number: only if the player owns the attacker or the target, or if a monster of an alliance lands a
    /// break-down hit.
    /// </summary>
    public bool IsShowDamageNum(InstancedCombatUnit? attacker, EKillType killType) =>
        MapUnitUtil.IsSelfOwned(ownerId)
        || attacker is not null && (MapUnitUtil.IsSelfOwned(attacker.ownerId) || (killType & EKillType.eDamageNumBreak) != 0 && attacker.isAllianceMonster);

    public void ShowDamageNum(int number, EKillType killType) => m_UI?.DamageNum(killType, number);

    public void ShowDamageNum(InstancedCombatUnit? attacker, EKillType killType, int deltaHp)
    {
        if (IsShowDamageNum(attacker, killType)) ShowDamageNum(deltaHp, killType);
    }

    /// <summary>
    /// The part of the pending healing that fits in below the maximum. While earlier hits have not landed yet, players still see high hit
    /// points, which leave less room for healing.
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

    /// <param name="isFry">Whether the weapon explodes.</param>
    /// <param name="isShock">
    /// Whether the player owns the attacker or the target. Then a vehicle that is destroyed shakes the camera.
    /// </param>
    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>, the style of the damage number.</param>
    public static EKillType GetKillType(bool isFry, bool isShock, int damageNumType) =>
        (isFry ? EKillType.eExplode : EKillType.eNormal) | (isShock ? EKillType.eShock : EKillType.eNormal) | (BattleConst.DamageNumType)damageNumType switch
        {
            BattleConst.DamageNumType.eNormal => EKillType.eDamageNumNormal,
            BattleConst.DamageNumType.eFast => EKillType.eDamageNumFast,
            BattleConst.DamageNumType.eSkillDamage => EKillType.eDamageNumSkill,
            BattleConst.DamageNumType.eSkillRecover => EKillType.eDamageNumSkillRecover,
            _ => EKillType.eNormal,
        };

    public void SetAlive(bool isAttachedUnit)
    {
        m_isDead = false;
        if (isAttachedUnit || _troop is not { } troop) return;
        troop.AliveUnitNum++;
        troop.UpdateHeadBarPower();
    }

    public void SetDead()
    {
        if (m_isDead) return;
        m_isDead = true;
        if (_troop is not { } troop) return;
        if (isTroopLeader)
        {
            isTroopLeader = false;
            m_scale = DefaultMeshScale;
            troop.FindTroopLeader();
        }
        if (isAttachedUnit) return;
        troop.AliveUnitNum--;
        troop.UpdateHeadBarPower();
    }

    /// <summary>
    /// Removes the figure from the registry, applies the hits that it has not fired yet, and marks it as dead. Subclasses then show how it
    /// dies.
    /// </summary>
    public virtual void ChangeStateToDead(EKillType killType)
    {
        MapUnitUtil.RemoveInstancedCombatId(ownerId, uniqueId, id, this);
        m_damageMgr?.Clear();
        SetDead();
        instForceManager?.SetColliderEnable(false);
        // A crew dies after its gun, whose death has already been reported to the troop.
        if (isAttachedUnit || _troop is not { } troop || troop.IsAnyUnitAlive()) return;
        troop.ChangeStateToDead();
        if (MapUnitUtil.IsSelfOwned(ownerId)) Say(ArmyDataProxy?.sdTroopDead);
    }

    /// <summary>Moves the dead body from the troop to <see cref="ResidualBodySystem"/>, which later releases it.</summary>
    /// <param name="delayRemoveTime">Seconds until the body is released.</param>
    public void RemoveFromTroop(float delayRemoveTime)
    {
        _troop?.RemoveCombatUnit(this);
        EntityAdminUtil.MyEntityAdmin.residualBodySys.AddBody(this, delayRemoveTime);
    }

    /// <param name="pastTime">Seconds since the death of the figure.</param>
    public void TryStartFirstDeadSink(float pastTime)
    {
        if (m_isFirstDeadSink || _combatUnitMeshData == CombatUnitDataProxy.DefaultVal || pastTime < _combatUnitMeshData.DeathFirstSinkTime) return;
        if (_combatUnitType == ECombatUnitType.Humanoid) m_character?.SetGray(SinkingGray);
        (m_isFirstDeadSink, m_deadFirstSinkStartTime, m_deadFirstSinkStartPos) = (true, Clock.RealTime, m_position);
        m_deadFirstSinkEndPos = m_position - new Vector3(0f, _combatUnitMeshData.DeathFirstSinkHeight, 0f);
    }

    /// <param name="leftTime">Seconds until the body is released.</param>
    public void TryStartDeadSink(float leftTime)
    {
        if (m_isDeadSink || _combatUnitMeshData == CombatUnitDataProxy.DefaultVal || leftTime > _combatUnitMeshData.DeathSecondSinkDur) return;
        (m_isDeadSink, m_deadSinkStartTime, m_deadSinkStartPos) = (true, Clock.RealTime, m_position);
        m_deadSinkEndPos = m_position - new Vector3(0f, _combatUnitMeshData.DeathSecondSinkHeight, 0f);
    }

    public void UpdateSink()
    {
        if (m_isFirstDeadSink) Sink(m_deadFirstSinkStartTime, _combatUnitMeshData.DeathFirstSinkDur, m_deadFirstSinkStartPos, m_deadFirstSinkEndPos);
        if (m_isDeadSink) Sink(m_deadSinkStartTime, _combatUnitMeshData.DeathSecondSinkDur, m_deadSinkStartPos, m_deadSinkEndPos);
    }

    /// <summary>Moves a body that sinks into the ground. After <paramref name="duration"/> seconds the body stays where it is.</summary>
    void Sink(float since, float duration, Vector3 from, Vector3 to)
    {
        var time = Clock.RealTime - since;
        if (time < duration) SetPosition(Maths.Lerp(from, to, time / duration));
    }

    void ShowHit(InstancedCombatUnit? attacker, int lost, EKillType killType)
    {
        var isNumberShown = IsShowDamageNum(attacker, killType);
        if (_troop is { } troop)
        {
            var before = (float)troop.TroopCurHp / troop.TroopMaxHp;
            troop.AddTroopLeaderHP(-lost, isNumberShown && (killType & EKillType.eNotShowTroopDamage) == 0);
            var after = (float)troop.TroopCurHp / troop.TroopMaxHp;
            if (before >= BattleConst.FHeadBarInjury && after < BattleConst.FHeadBarInjury && MapUnitUtil.IsSelfOwned(ownerId)) Say(ArmyDataProxy?.sdTroopInjury);
        }
        m_UI.SetHp(UIHp, MaxHp, isActive: true);
        if (isNumberShown) m_UI.DamageNum(killType, lost);
    }

    /// <summary>Tells the scripts that a figure of the player has killed a monster, so that they can show the experience gained.</summary>
    static void TellExperience(InstancedCombatUnit? attacker, CombatTroopIns? victims, int victimLevel)
    {
        if (attacker is null || victims?.BindedArmy is not { isMonster: true } monster || !MapUnitUtil.IsSelfOwned(attacker.ownerId)) return;
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.LuaFuncJumpMapExpAddFromCS, attacker.GetTroopPos(), monster.MonsterId, attacker.SoldierLevel, victimLevel);
    }

    static void Shake(EKillType killType, Vector3 place)
    {
        if ((killType & EKillType.eDamageNumBreak) != 0) BattleStage.ShakeCamera?.Invoke(place, 0f);
    }

    void Say(string? sound)
    {
        if (!string.IsNullOrEmpty(sound)) BattleStage.Sounds?.Play3D(sound, this, isLoop: false);
    }
}
