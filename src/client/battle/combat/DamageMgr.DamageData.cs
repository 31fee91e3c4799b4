namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    /// <summary>
    /// An event of a fight that the server has reported: a hit, or a weapon that starts or ends reloading. The target is stored by its ids,
    /// because its object may be reused for another figure before the event is applied.
    /// </summary>
    public sealed class DamageData
    {
        public DamageType damageType;

        /// <summary>Id of the weapon, or 0 for the skill of an officer.</summary>
        public uint weaponId;

        /// <summary>The ids of the target: its owner, its army or building, and the figure.</summary>
        public uint ownerId, uniqueId, unitId;

        /// <summary>Hit points that the target loses.</summary>
        public int damage;

        /// <summary>Hit points that each figure of the target's troop loses to splash damage.</summary>
        public int AOEdamage;

        /// <summary>True for a heavy hit, which is shown with its own effects.</summary>
        public bool isBreakDown;

        /// <summary>True when the hit kills the target.</summary>
        public bool isKill;

        /// <summary>Ids of the figures that the splash damage kills.</summary>
        public readonly List<uint> aoeDeathList = [];

        public bool IsHit => damageType == DamageType.E_Damage && damage > 0;

        /// <summary>True when the event is a hit on one particular figure. It may do splash damage, too.</summary>
        internal bool IsAimed => damageType == DamageType.E_Damage && (damage > 0 || isKill);

        /// <summary>
        /// Returns true when the event can be applied to the figure with the target's ids. A kill only applies to a figure that the server
        /// has reported as dead: after the target's death, a new figure may have got the same ids.
        /// </summary>
        internal bool Hits(InstancedCombatUnit figure) => IsAimed && figure.IsAlive && (!isKill || figure.isDoomed);

        /// <summary>Turns this record into a hit.</summary>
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

        /// <summary>Turns this record into the beginning or the end of reloading.</summary>
        public void CreateReloading(DamageType type, uint weaponId)
        {
            CreateDamage(
                weaponId, ownerId: 0, uniqueId: 0, unitId: 0, damage: 0, aoeDamage: 0, isKill: false, isBreakDown: false,
                aoeDeathList: null);
            damageType = type;
        }

        /// <summary>Turns this record into the effect of an officer's skill, which does only splash damage.</summary>
        public void CreateOfficerSkillDamge(uint ownerId, uint uniqueId, uint unitId, int damage, List<uint>? aoeDeathList) =>
            CreateDamage(
                weaponId: 0, ownerId, uniqueId, unitId, damage: 0, aoeDamage: damage, isKill: false, isBreakDown: false, aoeDeathList);

        /// <summary>Copies all values from another event.</summary>
        public void Copy(DamageData other)
        {
            if (other == this) return;
            CreateDamage(
                other.weaponId, other.ownerId, other.uniqueId, other.unitId, other.damage, other.AOEdamage, other.isKill, other.isBreakDown,
                other.aoeDeathList);
            // CreateDamage always sets the type of a hit, so copy the type last.
            damageType = other.damageType;
        }
    }
}
