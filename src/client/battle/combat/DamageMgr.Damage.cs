namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    /// <summary>Applies an event: a shot has arrived.</summary>
    /// <param name="attacker">Null where it is gone.</param>
    public static void Damage(InstancedCombatUnit? attacker, InstancedCombatUnit? target, DamageData? data, EKillType killType) { }

    // other ways to show the same hit

    public static EKillType TransToNoDamageNum(EKillType killType) => killType;
    public static EKillType TransToNormalDamageNum(EKillType killType) => killType;
    public static EKillType TransToAoeDamageNum(EKillType killType) => killType;
    public static EKillType AddNotShowTroopNum(EKillType killType) => killType;
}
