namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    /// <summary>One event of a fight. Its target is named by ids, as the figure may serve another by then.</summary>
    public sealed class DamageData
    {
        public DamageType damageType;

        /// <summary>0 for an officer's skill.</summary>
        public uint weaponId;
        public uint ownerId, uniqueId, unitId;

        /// <summary>Hit points that the target loses, and all of its troop.</summary>
        public int damage, AOEdamage;
        public bool isBreakDown, isKill;

        /// <summary>Whom the splash kills; the record's own list.</summary>
        public readonly List<uint> aoeDeathList = [];

        public bool IsHit => damageType == DamageType.E_Damage && damage > 0;

        public void CreateDamage(uint weaponId, uint ownerId, uint uniqueId, uint unitId, int damage, int aoeDamage, bool isKill, bool isBreakDown, List<uint>? aoeDeathList) { }
        public void CreateReloading(DamageType type, uint weaponId) { }
        public void CreateOfficerSkillDamge(uint ownerId, uint uniqueId, uint unitId, int damage, List<uint>? aoeDeathList) { }
        public void Copy(DamageData other) { }
    }
}
