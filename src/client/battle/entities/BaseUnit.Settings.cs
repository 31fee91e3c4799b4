namespace Trelm.Battle;

/// <summary>What the scripts set. It is passed on to troop or building, as far as they are there.</summary>
public partial class BaseUnit
{
    public void SetObjPos(Vector3 position) { }
    public void SetAreaId(uint areaId) { }
    public void SetGuild(uint guildId) { }
    public void SetArmyDataId(uint armyDataId) { }
    public void UpdateRecoverSpeed(float speed) { }

    /// <param name="state">An <see cref="EArmyState"/>.</param>
    public void SetState(EArmyState state, bool isBattle) => (State, IsBattle) = (state, isBattle);
    public void SetIsBattle(bool isBattle) => IsBattle = isBattle;
    public void SetRecoverTs(long recoverTs) => RecoverTS = recoverTs;
    public void SetBitFlag(EObjBitFlag flag) => bitFlag = flag;
    public void AddBattleTarget(uint ownerId, uint uniqueId) => (BattleTargetOwnerId, BattleTargetUniqueId) = (ownerId, uniqueId);

    public void SetMonsterData(bool isMonster, int monsterId, bool isAllianceMonster) =>
        (this.isMonster, MonsterId, this.isAllianceMonster) = (isMonster, monsterId, isAllianceMonster);

    public void SetSinglePower(int power) { }
    public void SetTroopMaxHp(int unitCount, int singleHp) { }
    public void SetTroopWeapons(uint mainWeaponId, uint secondaryWeaponId) { }
    public void SetTroopClipReloadTime(float seconds) { }
    public void ChangeTroopMesh(bool isEnemy) { }
    public void CombatTroopAddRewardBox(Vector3 offset, float size) { }

    /// <summary>Hides a chest as long as the troop lives; null lets go of it.</summary>
    public void BindMapChest(GameObject? chest) { }
    public void SetName(string name) { }
    public void SetMilltary(string military) { }
    public void SetTroopSoldierLv(int level) { }

    /// <summary>The scripts want to hear of the troop's death.</summary>
    public void SetDeadNotify(bool isDeadNotify) { }

    public void ClearOfficer() { }

    /// <inheritdoc cref="CombatTroopIns.UpdateOfficer"/>
    public void UpdateOfficer(int index, string officerId, uint skillId, int skillType, uint startTime, float leftTime, float allTime, string icon) { }

    /// <inheritdoc cref="CombatTroopIns.UpdateOfficerCD"/>
    public void UpdateOfficerCD(string officerId, int skillType, uint startTime, float leftTime, float allTime) { }

    /// <summary>How the numbers of an officer's skill look.</summary>
    public int GetOfficerSkillDamageNum(string officerId) => 1;

    public void ChangeHeadBarType(BarShowType type) { }
    public void PlayHeadBarDestroyFX() { }

    /// <summary>What the server says of a building.</summary>
    public void UpdateCombatBuilding(int serverHp, long recoverTs, int maxHp, bool isBattle) { }
}
