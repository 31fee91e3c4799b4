namespace Trelm.Battle;

/// <summary>Values that scripts set. They are passed on to the figures of the army or building, if there are any.</summary>
public partial class BaseUnit
{
    public void SetObjPos(Vector3 position)
    {
        _objPos = position;
        GetCombatTroop()?.SetPosition(position);
    }

    public void SetAreaId(uint areaId)
    {
        _areaId = areaId;
        _bindedCombatTroop?.SetAreaId(areaId);
        _bindedCombatBuilding?.areaId = areaId;
    }

    public void SetGuild(uint guildId)
    {
        _guildId = guildId;
        _bindedCombatTroop?.SetGuild(guildId);
        _bindedCombatBuilding?.SetGuild(guildId);
    }

    public void SetArmyDataId(uint armyDataId)
    {
        _bindedCombatTroop?.UpdateArmyData(armyDataId);
        _bindedCombatBuilding?.UpdateArmyData(armyDataId);
    }

    public void UpdateRecoverSpeed(float speed)
    {
        _bindedCombatTroop?.UpdateRecoverSpeed(speed);
        _bindedCombatBuilding?.RecoverSpeed = speed;
    }

    /// <param name="state">An <see cref="EArmyState"/>.</param>
    public void SetState(EArmyState state, bool isBattle)
    {
        State = state;
        IsBattle = isBattle;
    }

    public void SetIsBattle(bool isBattle) => IsBattle = isBattle;
    public void SetRecoverTs(long recoverTs) => RecoverTS = recoverTs;
    public void SetBitFlag(EObjBitFlag flag) => bitFlag = flag;

    public void AddBattleTarget(uint ownerId, uint uniqueId)
    {
        BattleTargetOwnerId = ownerId;
        BattleTargetUniqueId = uniqueId;
    }

    public void SetMonsterData(bool isMonster, int monsterId, bool isAllianceMonster)
    {
        this.isMonster = isMonster;
        MonsterId = monsterId;
        this.isAllianceMonster = isAllianceMonster;
    }

    public void SetSinglePower(int power)
    {
        if (SinglePower == power) return;
        SinglePower = power;
        _bindedCombatTroop?.UpdateHeadBarPower();
    }

    public void SetTroopMaxHp(int unitCount, int singleHp)
    {
        _bindedCombatTroop?.UpdateMaxHp(unitCount, singleHp);
        _bindedCombatTroop?.SetHp(_bindedCombatTroop.TroopCurHp);
    }

    public void SetTroopWeapons(uint mainWeaponId, uint secondaryWeaponId) =>
        _bindedCombatTroop?.ReplaceUnitsWeapon(mainWeaponId, secondaryWeaponId);

    public void SetTroopClipReloadTime(float seconds) => _bindedCombatTroop?.ClipReloadTime = seconds;
    public void ChangeTroopMesh(bool isEnemy) => _bindedCombatTroop?.ChangeUnitsMesh(isEnemy);
    public void CombatTroopAddRewardBox(Vector3 offset, float size) => _bindedCombatTroop?.AddRewardBox(offset, size);

    /// <summary>Hides a chest on the map until the troop that guards it is gone. Null makes the troop forget its chest.</summary>
    public void BindMapChest(GameObject? chest)
    {
        _bindedCombatTroop?.MapChest = chest;
        if (chest != null) chest.SetActive(_bindedCombatTroop is null);
    }

    public void SetName(string? name) => _bindedCombatTroop?.SetName(name);
    public void SetMilltary(string? military) => _bindedCombatTroop?.SetMilltary(military);
    public void SetTroopSoldierLv(int level) => _bindedCombatTroop?.SetTroopSoldierLv(level);

    /// <summary>Sets whether the scripts receive a message when the troop dies or is released.</summary>
    public void SetDeadNotify(bool isDeadNotify) => _bindedCombatTroop?.isDeadNotify = isDeadNotify;

    public void ClearOfficer() => _bindedCombatTroop?.ClearOfficer();

    /// <inheritdoc cref="CombatTroopIns.UpdateOfficer"/>
    public void UpdateOfficer(
        int index, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, string? icon) =>
        _bindedCombatTroop?.UpdateOfficer(index, officerId, skillId, skillType, startTime, leftTime, allTime, _guildId, icon);

    /// <inheritdoc cref="CombatTroopIns.UpdateOfficerCD"/>
    public void UpdateOfficerCD(string? officerId, int skillType, uint startTime, float leftTime, float allTime) =>
        _bindedCombatTroop?.UpdateOfficerCD(officerId, skillType, startTime, leftTime, allTime);

    /// <summary>The <see cref="BattleConst.DamageNumType"/> with which the numbers of an officer's skill are shown.</summary>
    public int GetOfficerSkillDamageNum(string? officerId) =>
        _bindedCombatTroop?.GetOfficerSkillDamageNum(officerId) ?? (int)BattleConst.DamageNumType.eNormal;

    public void ChangeHeadBarType(BarShowType type) => GetCombatTroop()?.ChangeHeadBarType(type);

    public void PlayHeadBarDestroyFX()
    {
        if (!BlockHeadDestroyFX) GetCombatTroop()?.m_troopHeadBarRoot?.PlayHeadBarDestroyFX();
    }

    /// <summary>Applies the state of a building that the server has sent.</summary>
    public void UpdateCombatBuilding(int serverHp, long recoverTs, int maxHp, bool isBattle)
    {
        IsBattle = isBattle;
        RecoverTS = recoverTs;
        if (_bindedCombatBuilding is not { } building) return;
        building.SetServerHp(serverHp);
        // A building that has hit points again is not about to be destroyed any more.
        building.isDoomed &= serverHp <= 0;
        building.SetMaxHp(maxHp);
        building.CalculateLogicHP();
        // Update the health bar. With isActive: false, a hidden bar stays hidden.
        building.RefreshHP(isActive: false);
    }
}
