using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Hit points, targets, and the points of a building that shots hit.</summary>
public sealed partial class CombatBuildingIns
{
    /// <summary>The range of a building, in map nodes.</summary>
    const int Reach = 2;

    /// <summary>
    /// A point faces the attacker if their directions from the middle of the building differ by at most this many degrees.
    /// </summary>
    const float FacingSide = 90f;

    public override void RefreshHP(bool isActive)
    {
        if (headBar is null) return;
        (UIHp, CacheHealHp) = (LogicHp, 0);
        headBar.SetHp(LogicHp, MaxHp, isActive);
    }

    public override float GetRecoverSpeed() => RecoverSpeed;

    public override void CalculateLogicHP()
    {
        var gained = 0;
        if (ArmyDataProxy is not null && baseUnit is { IsBattle: false } unit)
        {
            // Limit both values, so that a wrong clock neither takes hit points away nor adds more than the maximum.
            var seconds = Math.Max(0L, TimeStampUtil.GetServerTime() / 1000 - unit.RecoverTS);
            gained = (int)Math.Clamp(RecoverSpeed * (MaxHp * seconds) / 100f, 0f, MaxHp);
        }
        LogicHp = Math.Min(ServerHp + gained, MaxHp);
    }

    public override void RecoverHP()
    {
        if (baseUnit is not { IsBattle: false } || ArmyDataProxy is null || !IsAlive || RecoverSpeed <= 0f || UIHp >= MaxHp && UIHp == LogicHp) return;
        var old = LogicHp;
        CalculateLogicHP();
        if (LogicHp != old) RefreshHP(isActive: true);
    }

    public override int Hurted(InstancedCombatUnit? attacker, bool isDead, int deltaHp, EKillType killType)
    {
        var lost = isDead ? UIHp : deltaHp;
        var isOwn = MapUnitUtil.IsSelfOwned(ownerId);
        if (isDead) ChangeStateToDead(killType);
        else if (headBar is not null)
        {
            UIHp = Math.Max(UIHp - deltaHp, LogicHp);
            headBar.SetHp(UIHp, MaxHp, isActive: true);
        }
        // For a building of the player that dies, ChangeStateToDead has already shown the number.
        if (isOwn ? !isDead : attacker is not null && MapUnitUtil.IsSelfOwned(attacker.ownerId)) AddBuildingDamageNum(lost);
        return lost;
    }

    public void AddBuildingDamageNum(int inDamageNum)
    {
        if (inDamageNum > 0 && baseUnit is { IsBattle: true }) buildingDamageNum?.AddDamage(inDamageNum);
    }

    public override void ChangeStateToDead(EKillType killType)
    {
        LogicHp = 0;
        if (MapUnitUtil.IsSelfOwned(ownerId)) AddBuildingDamageNum(UIHp);
        RefreshHP(isActive: false);
        m_damageMgr.Clear();
        if (isVillage() || combatBuildingFSM is null) return;
        m_isDead = true;
        SetActive(false);
        isHpActive = false;
        combatBuildingFSM.ChangeState(CombatBuildingFSM.E_State.Dead);
    }

    public override void ChangeStateToIdle() => combatBuildingFSM.ChangeState(CombatBuildingFSM.E_State.Idle);

    public override void ChangeStateToAttack()
    {
        if (combatBuildingFSM.State == CombatBuildingFSM.E_State.Attack) return;
        MainWeapon.InitMaxClipCapacity();
        combatBuildingFSM.ChangeState(CombatBuildingFSM.E_State.Attack);
    }

    public override InstancedCombatUnit? SearchEnemy()
    {
        if (m_damageMgr.GetTarget() is { IsAlive: true } next && !MapUnitUtil.IsAlliance(next.GetGuild(), _guildId)) return m_attackTarget = next;
        if (GetServerAttackTarget() is { } chosen)
        {
            if (chosen.IsAlive && AreaUtil.CalcDistBetweenAreaId(chosen.areaId, areaId) <= Reach && !MapUnitUtil.IsAlliance(chosen.GetGuild(), _guildId)) return m_attackTarget = chosen;
            SetServerAttackTarget(null);
        }
        return m_attackTarget = null;
    }

    public CombatUnitDummyPoint? GetDummyPointData(int inSlot) => m_dummyPoints.Find(point => point.slot == inSlot);

    public override Vector3 GetDummyPointPos(int slot) => GetDummyPointData(slot) is { } point ? GetDummyPointPosByData(point) : GetPosition();
    public override Vector3 GetDummyPointPosByData(CombatUnitDummyPoint point) => GetPosition() + point.additionalMatrix.Translation;
    public override Quaternion GetDummyPointRot(int slot) => Quaternion.Identity;
    public override Quaternion GetDummyPointRotByData(CombatUnitDummyPoint point) => Quaternion.Identity;

    [NotExposed]
    public override TransformData GetBuildingHurtTrans(uint inAttackerAreaId, int inDummyType)
    {
        var middle = GetPosition();
        var attackerSide = (AreaUtil.CalcAreaPos(inAttackerAreaId) - middle) with { Y = 0f };
        var (best, bestAngle, facing) = (new TransformData(middle, Quaternion.Identity, Vector3.One), float.MaxValue, 0);
        foreach (var point in m_dummyPoints)
        {
            if (point.slot != inDummyType) continue;
            var place = Matrix.Place(middle, m_rotation, Vector3.One) * point.additionalMatrix;
            var angle = Maths.Angle(attackerSide, (place.Translation - middle) with { Y = 0f });
            // Choose a random one of the points that face the attacker, all with the same probability. If there is none, choose the point
            // whose direction is closest to that of the attacker.
            if (angle <= FacingSide ? RandTool.RandNext(++facing) != 0 : facing > 0 || angle >= bestAngle) continue;
            (best, bestAngle) = (new(place.Translation, place.Rotation, Vector3.One), angle);
        }
        return best;
    }
}
