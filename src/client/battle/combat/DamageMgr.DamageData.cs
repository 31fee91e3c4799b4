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

        /// <summary>The event is about one figure, and not only about its troop.</summary>
        internal bool IsAimed => damageType == DamageType.E_Damage && (damage > 0 || isKill);

        /// <summary>A kill is only for whom the server has reported dead: somebody else may have the ids by now.</summary>
        internal bool Hits(InstancedCombatUnit figure) => IsAimed && figure.IsAlive && (!isKill || figure.isDoomed);

        public void CreateDamage(uint weaponId, uint ownerId, uint uniqueId, uint unitId, int damage, int aoeDamage, bool isKill, bool isBreakDown, List<uint>? aoeDeathList)
        {
            (damageType, this.weaponId, this.ownerId, this.uniqueId, this.unitId) = (DamageType.E_Damage, weaponId, ownerId, uniqueId, unitId);
            (this.damage, AOEdamage, this.isKill, this.isBreakDown) = (damage, aoeDamage, isKill, isBreakDown);
            this.aoeDeathList.Clear();
            if (aoeDeathList is not null) this.aoeDeathList.AddRange(aoeDeathList);
        }

        public void CreateReloading(DamageType type, uint weaponId)
        {
            CreateDamage(weaponId, 0, 0, 0, 0, 0, isKill: false, isBreakDown: false, null);
            damageType = type;
        }

        public void CreateOfficerSkillDamge(uint ownerId, uint uniqueId, uint unitId, int damage, List<uint>? aoeDeathList) =>
            CreateDamage(0, ownerId, uniqueId, unitId, 0, damage, isKill: false, isBreakDown: false, aoeDeathList);

        public void Copy(DamageData other)
        {
            if (other == this) return;
            CreateDamage(other.weaponId, other.ownerId, other.uniqueId, other.unitId, other.damage, other.AOEdamage, other.isKill, other.isBreakDown, other.aoeDeathList);
            damageType = other.damageType;
        }
    }
}
