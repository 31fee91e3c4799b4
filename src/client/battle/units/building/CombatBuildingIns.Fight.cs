using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Hit points, targets, and the points of a building that shots hit.</summary>
public sealed partial class CombatBuildingIns
{
    /// <summary>The range of a building's weapon, in map nodes.</summary>
    const int RangeInNodes = 2;

    /// <summary>
    /// A point is on the attacker's side of the building if the directions from the middle of the building to the point and to the attacker
    /// differ by at most this many degrees.
    /// </summary>
    const float MaxAngleToAttacker = 90f;

    /// <summary>Shows the current hit points in the health bar. Without a bar, nothing changes.</summary>
    /// <param name="isActive">True if the health bar should appear for a while, as after a hit.</param>
    public override void RefreshHP(bool isActive)
    {
        if (headBar is null) return;
        UIHp = LogicHp;
        CacheHealHp = 0;
        headBar.SetHp(LogicHp, MaxHp, isActive);
    }

    public override float GetRecoverSpeed() => RecoverSpeed;

    /// <summary>
    /// Calculates the current hit points from the last value of the server and the time for which the building has recovered since then.
    /// </summary>
    public override void CalculateLogicHP()
    {
        var gained = 0;
        if (ArmyDataProxy is not null && baseUnit is { IsBattle: false } unit)
        {
            // The server's time is in milliseconds, RecoverTS in seconds. Limit both values, so that a wrong clock neither takes hit
            // points away nor adds more than the maximum.
            var seconds = Math.Max(0L, TimeStampUtil.GetServerTime() / 1000 - unit.RecoverTS);
            // RecoverSpeed is a percentage of MaxHp per second.
            gained = (int)Math.Clamp(RecoverSpeed * (MaxHp * seconds) / 100f, 0f, MaxHp);
        }
        LogicHp = Math.Min(ServerHp + gained, MaxHp);
    }

    /// <summary>Updates and shows the hit points of a building that recovers.</summary>
    public override void RecoverHP()
    {
        var canRecover = baseUnit is { IsBattle: false } && ArmyDataProxy is not null && IsAlive && RecoverSpeed > 0f;
        if (!canRecover) return;
        // UIHp is what players see. It can be full while LogicHp is lower, because a reported hit has not landed yet.
        var isFullyRecovered = UIHp >= MaxHp && UIHp == LogicHp;
        if (isFullyRecovered) return;
        var previousHp = LogicHp;
        CalculateLogicHP();
        if (LogicHp != previousHp) RefreshHP(isActive: true);
    }

    /// <summary>Shows a hit on the building when the shot lands, and destroys the building if the hit is deadly.</summary>
    /// <returns>The damage of this hit. For a deadly hit, these are all hit points that players still saw.</returns>
    public override int Hurted(InstancedCombatUnit? attacker, bool isDead, int deltaHp, EKillType killType)
    {
        var damage = isDead ? UIHp : deltaHp;
        var isOwn = MapUnitUtil.IsSelfOwned(ownerId);
        if (isDead) ChangeStateToDead(killType);
        else if (headBar is not null)
        {
            // This hit may have been subtracted from UIHp before: if the server sends the state of the building while the shot is on its
            // way, UIHp is set to the current hit points. So it must not fall below them now.
            UIHp = Math.Max(UIHp - deltaHp, LogicHp);
            headBar.SetHp(UIHp, MaxHp, isActive: true);
        }
        // For a building of the player that dies, ChangeStateToDead has already shown the number.
        var isNumberShown = isOwn ? !isDead : attacker is not null && MapUnitUtil.IsSelfOwned(attacker.ownerId);
        if (isNumberShown) AddBuildingDamageNum(damage);
        return damage;
    }

    /// <summary>Shows a damage number above a building that is in a battle.</summary>
    public void AddBuildingDamageNum(int inDamageNum)
    {
        if (inDamageNum > 0 && baseUnit is { IsBattle: true }) buildingDamageNum?.AddDamage(inDamageNum);
    }

    /// <summary>
    /// Hides the model of a destroyed building. A village only loses its hit points and stays, because villages cannot be destroyed.
    /// </summary>
    public override void ChangeStateToDead(EKillType killType)
    {
        LogicHp = 0;
        // A building of the player shows its last hit points as damage here. For the buildings of others, Hurted shows the damage, and only
        // if the player has attacked them.
        if (MapUnitUtil.IsSelfOwned(ownerId)) AddBuildingDamageNum(UIHp);
        // Update the health bar. With isActive: false, a hidden bar stays hidden.
        RefreshHP(isActive: false);
        // Apply the hits of the building's own shots that were not shown yet. They can kill figures, and scripts that react to a death can
        // release this building, which sets combatBuildingFSM to null.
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

    /// <summary>
    /// Chooses the current target and returns it: the target of the next reported hit, or else the target that the server has chosen.
    /// Reported hits that need no shot, for example because their target is already dead, are applied at once. This can run scripts.
    /// </summary>
    public override InstancedCombatUnit? SearchEnemy()
    {
        var target = m_damageMgr.GetTarget();
        if (target is not { IsAlive: true } || IsAlly(target)) target = GetValidServerTarget();
        m_attackTarget = target;
        return target;
    }

    public CombatUnitDummyPoint? GetDummyPointData(int inSlot) => m_dummyPoints.Find(point => point.slot == inSlot);

    public override Vector3 GetDummyPointPos(int slot) =>
        GetDummyPointData(slot) is { } point ? GetDummyPointPosByData(point) : GetPosition();

    public override Vector3 GetDummyPointPosByData(CombatUnitDummyPoint point) => GetPosition() + point.additionalMatrix.Translation;
    public override Quaternion GetDummyPointRot(int slot) => Quaternion.Identity;
    public override Quaternion GetDummyPointRotByData(CombatUnitDummyPoint point) => Quaternion.Identity;

    /// <summary>
    /// Returns where a shot hits the building: a named point on the side of the attacker, or the middle if there are no such points.
    /// </summary>
    /// <param name="inAttackerAreaId">Id of the map node on which the attacker stands.</param>
    /// <param name="inDummyType">An <see cref="ECombatUnitDummyPointSlot"/>: only points of this kind are chosen.</param>
    [NotExposed]
    public override TransformData GetBuildingHurtTrans(uint inAttackerAreaId, int inDummyType)
    {
        var middle = GetPosition();
        var toAttacker = (AreaUtil.CalcAreaPos(inAttackerAreaId) - middle) with { Y = 0f };
        var chosenPoint = new TransformData(middle, Quaternion.Identity, Vector3.One);
        var smallestAngle = float.MaxValue;
        var facingCount = 0;
        foreach (var point in m_dummyPoints)
        {
            if (point.slot != inDummyType) continue;
            var transform = Matrix.Place(middle, m_rotation, Vector3.One) * point.additionalMatrix;
            var toPoint = (transform.Translation - middle) with { Y = 0f };
            var angle = Maths.Angle(toAttacker, toPoint);
            // Choose a random one of the points on the attacker's side. The n-th such point replaces the earlier choice with a probability
            // of 1/n, which makes all of them equally likely. If there is no such point, choose the one with the smallest angle.
            if (angle <= MaxAngleToAttacker)
            {
                facingCount++;
                if (RandTool.RandNext(facingCount) != 0) continue;
            }
            else if (facingCount > 0 || angle >= smallestAngle) continue;
            chosenPoint = new(transform.Translation, transform.Rotation, Vector3.One);
            smallestAngle = angle;
        }
        return chosenPoint;
    }

    /// <summary>
    /// Returns the target that the server has chosen. If this target is dead, out of range or an ally, it is cleared, and the result is
    /// null.
    /// </summary>
    InstancedCombatUnit? GetValidServerTarget()
    {
        if (GetServerAttackTarget() is not { } target) return null;
        var isValid = target.IsAlive && AreaUtil.CalcDistBetweenAreaId(target.areaId, areaId) <= RangeInNodes && !IsAlly(target);
        if (isValid) return target;
        SetServerAttackTarget(null);
        return null;
    }

    bool IsAlly(InstancedCombatUnit unit) => MapUnitUtil.IsAlliance(unit.GetGuild(), _guildId);
}
