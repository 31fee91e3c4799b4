namespace Trelm.Battle;

/// <summary>Hit points, dying, and what becomes of the body.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>What the server said last; what is believed now; what is shown; and healing that is believed, but not shown yet.</summary>
    public int MaxHp, ServerHp, LogicHp, UIHp, CacheHealHp;

    /// <summary>Percent of the full hit points in a second.</summary>
    public float RecoverSpeed;

    internal bool m_IsUnitUpdateResidual = true;
    internal bool m_isFirstDeadSink, m_isDeadSink;
    internal float m_deadFirstSinkStartTime, m_deadSinkStartTime;
    internal Vector3 m_deadFirstSinkStartPos, m_deadFirstSinkEndPos, m_deadSinkStartPos, m_deadSinkEndPos;

    /// <summary>False holds the time of its body, while it flies or slides.</summary>
    public virtual bool IsUnitUpdateResidual
    {
        get => m_IsUnitUpdateResidual;
        set => m_IsUnitUpdateResidual = value;
    }

    /// <summary>Reckons from what the server said, and the time since, what it has now.</summary>
    public virtual void CalculateLogicHP() { }

    /// <summary>Shows each frame how it recovers.</summary>
    public virtual void RecoverHP() { }
    public virtual float GetRecoverSpeed() => 0f;

    /// <inheritdoc cref="UnitSign.SetHp"/>
    public virtual void RefreshHP(bool isActive) { }
    public void SetServerHp(int hp) => ServerHp = hp;
    public void SetMaxHp(int maxHp) { }

    /// <summary>Shows one hit; the hit points that were seen to go.</summary>
    public virtual int Hurted(InstancedCombatUnit? attacker, bool isDead, int deltaHp, EKillType killType) => 0;

    public bool IsShowDamageNum(InstancedCombatUnit? attacker, EKillType killType) => false;
    public void ShowDamageNum(int number, EKillType killType) { }
    public void ShowDamageNum(InstancedCombatUnit? attacker, EKillType killType, int deltaHp) { }

    /// <summary>Shows the healing that was held back.</summary>
    public void AddCacheHealHp(EKillType killType) { }
    public static bool IsSkillNumType(EKillType killType) => (killType & EKillType.eDamageNumSkill) != 0;

    /// <param name="isFry">The weapon explodes.</param>
    /// <param name="isShock">The player's own are involved.</param>
    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>.</param>
    public static EKillType GetKillType(bool isFry, bool isShock, int damageNumType) => EKillType.eNormal;

    public void SetAlive(bool isAttachedUnit) { }
    public void SetDead() { }

    /// <summary>It leaves the registry, and its own events are applied; then the kind shows how it dies.</summary>
    public virtual void ChangeStateToDead(EKillType killType) { }

    /// <summary>Hands the body from the troop to <see cref="ResidualBodySystem"/>, which releases it.</summary>
    /// <param name="delayRemoveTime">In seconds.</param>
    public void RemoveFromTroop(float delayRemoveTime) { }

    /// <param name="pastTime">Seconds since its death.</param>
    public void TryStartFirstDeadSink(float pastTime) { }

    /// <param name="leftTime">Seconds until it is released.</param>
    public void TryStartDeadSink(float leftTime) { }
    public void UpdateSink() { }
}
