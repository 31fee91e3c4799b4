namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    /// <summary>
    /// An event of a fight that the server has reported. The target is stored by its ids, because the object of a dead figure may be reused
    /// for another one before the event is applied.
    /// </summary>
    public sealed class DamageData
    {
        public DamageType damageType;

        /// <summary>Id of the weapon, or 0 for the skill of an officer.</summary>
        public uint weaponId;
        public uint ownerId, uniqueId, unitId;

        /// <summary>Hit points that the target loses.</summary>
        public int damage;

        /// <summary>Hit points that each figure of the target's troop loses to splash damage.</summary>
        public int AOEdamage;
        public bool isBreakDown, isKill;

        /// <summary>Ids of the figures that the splash damage kills. The list belongs to this record.</summary>
        public readonly List<uint> aoeDeathList = [];

        public bool IsHit => damageType == DamageType.E_Damage && damage > 0;

        /// <summary>True when the event hurts or kills one certain figure, and not only its troop by splash damage.</summary>
        internal bool IsAimed => damageType == DamageType.E_Damage && (damage > 0 || isKill);

        /// <summary>
        /// True when the event applies to the figure. A kill applies only to a figure that the server has reported dead, because another
        /// one may have got the same ids since.
        /// </summary>
        internal bool Hits(InstancedCombatUnit figure) => IsAimed && figure.IsAlive && (!isKill || figure.isDoomed);

        public void CreateDamage(
            uint weaponId, uint ownerId, uint uniqueId, uint unitId, int damage, int aoeDamage, bool isKill, bool isBreakDown,
            List<uint>? aoeDeathList)
        {
            damageType = DamageType.E_Damage;
            this.weaponId = weaponId;
            this.ownerId = ownerId;
            this.uniqueId = uniqueId;
            this.unitId = unitId;
            this.damage = damage;
            AOEdamage = aoeDamage;
            this.isKill = isKill;
            this.isBreakDown = isBreakDown;
            this.aoeDeathList.Clear();
            if (aoeDeathList is not null) this.aoeDeathList.AddRange(aoeDeathList);
        }

        public void CreateReloading(DamageType type, uint weaponId)
        {
            CreateDamage(
                weaponId, ownerId: 0, uniqueId: 0, unitId: 0, damage: 0, aoeDamage: 0, isKill: false, isBreakDown: false,
                aoeDeathList: null);
            damageType = type;
        }

        public void CreateOfficerSkillDamge(uint ownerId, uint uniqueId, uint unitId, int damage, List<uint>? aoeDeathList) =>
            CreateDamage(
                weaponId: 0, ownerId, uniqueId, unitId, damage: 0, aoeDamage: damage, isKill: false, isBreakDown: false, aoeDeathList);

        public void Copy(DamageData other)
        {
            if (other == this) return;
            CreateDamage(
                other.weaponId, other.ownerId, other.uniqueId, other.unitId, other.damage, other.AOEdamage, other.isKill, other.isBreakDown,
                other.aoeDeathList);
            damageType = other.damageType;
        }
    }
}
