using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>
/// Tests a battle from the server's messages to the death of a figure, including scripts that remove or create armies in the middle of it.
/// </summary>
public sealed class BattleTests : BattleFixture
{
    /// <summary>Id of the officers' skill, see <see cref="AddOfficerSkill"/>.</summary>
    const uint Skill = 9;

    /// <summary>
    /// Lua code for <see cref="RunWhenTroopDies"/> that removes the army with the same id on the other side. The owners have the ids 1 and
    /// 2, so 3 minus one of them is the other one.
    /// </summary>
    const string RemoveEnemyOfDeadTroop = "MapUnitUtil.RemoveUnitFromLua(3 - owner, id)";

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    public void Hit_changes_the_current_hit_points_at_once_and_the_visible_ones_when_the_shot_lands(uint kind)
    {
        var attacker = AddArmy(Own, kind, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 2, new(0f, 0f, 6f));
        Pass(2f, attacker, target);
        StartFight(attacker, target);
        Pass(3f, attacker, target);

        // The hit leaves figure 1 only 70 hit points, and its splash damage takes another 10 from each figure.
        const int ExpectedHp = 70 - 10, ExpectedHpBeside = Hp - 10;
        var weapon = kind == Tanks ? Gun : Rifle;
        ReportHit(attacker, weapon, Foe, targetHp: 70, aoeDamage: 10);
        var hit = Figures(target)[0];
        var beside = Figures(target)[1];
        // LogicHp contains the current hit points, and UIHp those that players see.
        Assert.Equal((ExpectedHp, ExpectedHpBeside), (hit.LogicHp, beside.LogicHp));
        Assert.Equal((Hp, Hp), (hit.UIHp, beside.UIHp));

        // After 3 seconds, the shot has landed, so no hit is waiting any more.
        Pass(3f, attacker, target);
        Assert.Equal((ExpectedHp, ExpectedHpBeside), (hit.UIHp, beside.UIHp));
        Assert.Equal(ExpectedHp + ExpectedHpBeside, target._bindedCombatTroop!.TroopCurHp);
        Assert.Equal(0, Figures(attacker)[0].m_damageMgr.Count);
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    public void Figure_follows_its_troop_during_a_fight(uint kind)
    {
        var army = AddArmy(Own, kind, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 6f));
        StartFight(army, target);
        // Move the troop away while its figure fights.
        foreach (var place in (Vector3[])[new(4f, 0f, 0f), new(8f, 0f, 0f)])
        {
            army.SetObjPos(place);
            Pass(0.2f, army, target);
        }
        // The figure can fire from its new place, too.
        ReportHit(army, kind == Tanks ? Gun : Rifle, Foe, targetHp: 70);
        Pass(5f, army, target);
        Assert.Equal(70, Figures(target)[0].UIHp);
        // A soldier may be up to 2.5 metres away from its troop, which is half the width of a map node. A tank stays closer.
        Assert.InRange(Vector3.Distance(army.GetPos(), Figures(army)[0].position), 0f, 2.6f);
    }

    [Fact]
    public void Hit_points_recover_from_what_was_left_after_the_fight()
    {
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        var attacker = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 2, new(0f, 0f, 6f));
        // The figures had only one hit point each, but this was so long ago that they have recovered completely. They recover one hit point
        // in a second.
        target.UpdateCombatTroop(unitLv: 1, unitIds: [1, 2], serverHps: [1, 1], isBattle: false, recoverTs: 0, mainBaseDoor: default);
        target.UpdateRecoverSpeed(1f);
        Pass(0.1f, attacker, target);
        Assert.Equal([Hp, Hp], Figures(target).Select(static figure => figure.UIHp));

        // A shot leaves figure 1 only 40 hit points, and its splash damage takes another 10 from each figure. The fight ends 3 seconds
        // later, and 2 more seconds pass.
        StartFight(attacker, target);
        StartFight(target, attacker);
        ReportHit(attacker, Gun, Foe, targetHp: 40, aoeDamage: 10);
        Pass(3f, attacker, target);
        foreach (var army in (BaseUnit[])[attacker, target]) army.SetIsBattle(false);
        Pass(2f, attacker, target);
        const int LeftAfterFight = 40 - 10, LeftAfterFightBeside = Hp - 10;
        // When the fight is over, the client adds one hit point for each second since the last hit, including the rest of the fight. Times
        // are rounded to whole seconds, so it can be one more.
        const int MaxRecovered = 3 + 2 + 1;
        Assert.InRange(Figures(target)[0].UIHp, LeftAfterFight + 1, LeftAfterFight + MaxRecovered);

        // Splash damage outside of a fight is subtracted from the hit points that were recovered until then. One more second follows.
        target.SetBattleMsgImmediate(NoFigure, newHp: 0, aoeDamage: 20, deathIds: []);
        Pass(1f, attacker, target);
        Assert.InRange(Figures(target)[0].UIHp, LeftAfterFight - 20 + 1, LeftAfterFight - 20 + MaxRecovered + 1);
        Assert.InRange(Figures(target)[1].UIHp, LeftAfterFightBeside - 20 + 1, LeftAfterFightBeside - 20 + MaxRecovered + 1);

        // In a garrison, figures recover 9 more hit points in a second, so 10 in total. This applies to the whole time since the last hit,
        // which is two seconds: the one above and the one below.
        Admin.dataCacheComp.armyDatas[Soldiers].garrisonRecover = 9f;
        target.SetState(EArmyState.Garrison_Wait, isBattle: false);
        Pass(1f, attacker, target);
        // The last hit left figure 1 about 30 + 5 - 20 = 15 hit points: 30 were left after the fight, 5 had recovered, and the splash
        // damage took 20. So it has about 15 + 2 * 10 = 35 now. Times are rounded to whole seconds, so it can be about 10 more or less.
        Assert.InRange(Figures(target)[0].UIHp, 25, 50);
    }

    [Fact]
    public void Dead_figures_leave_their_troop_and_are_removed()
    {
        var attacker = AddArmy(Own, Tanks, count: 2);
        var target = AddArmy(Foe, Soldiers, count: 3, new(0f, 0f, 6f));
        target.SetDeadNotify(true);
        Pass(2f, attacker, target);
        StartFight(attacker, target);
        // One shot kills figures 1 and 2, so only figure 3 is left.
        ReportHit(attacker, Gun, Foe, targetHp: 0, isKill: true, aoeDeathIds: [2]);
        Pass(4f, attacker, target);
        var survivor = Assert.Single(Figures(target));
        Assert.Equal((3u, 1, true), (survivor.id, target._bindedCombatTroop!.AliveUnitNum, survivor.isTroopLeader));
        Assert.Null(MapUnitUtil.GetInstancedCombatById(Foe, DefaultArmyId, unitId: 1));

        // If the attacker stops fighting, its remaining hits are applied at once.
        ReportHit(attacker, Gun, Foe, attackerFigure: 2, targetFigure: 3, targetHp: 0, isKill: true);
        attacker._bindedCombatTroop!.ChangeStateToIdle();
        Assert.False(survivor.IsAlive);
        // The troop clears isDeadNotify when it has reported its death, so that it reports it only once.
        Assert.False(target._bindedCombatTroop.isDeadNotify);
        Pass(4f, attacker, target);
        Assert.Empty(Figures(target));

        // A troop that gets new figures after its death can fight again.
        target.UpdateCombatTroop(unitLv: 1, unitIds: [4], serverHps: null, isBattle: false, recoverTs: 0, mainBaseDoor: default);
        target._bindedCombatTroop.ChangeStateToAttack();
        Assert.Equal(CombatTroopFSM.E_State.Attack, target._bindedCombatTroop.combatTroopFSM.State);
    }

    [Fact]
    public void Army_that_is_removed_during_a_fight_leaves_no_figures_to_the_next_army()
    {
        var army = AddArmy(Own, Soldiers, count: 2);
        var foe = AddArmy(Foe, Tanks, count: 1, new(0f, 0f, 6f));
        // No shot has been fired yet, so both hits are still pending.
        ReportHit(army, Rifle, Foe, targetHp: 0, isKill: true);
        ReportHit(foe, Gun, Own, targetFigure: 2, targetHp: 0, isKill: true);
        // Removing the army applies the pending hit of its first soldier, which kills the tank. A figure that dies still applies its own
        // hits, so the tank kills the second soldier.
        MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        // The next army gets the same ids, but none of the hits may reach its soldiers.
        var next = AddArmy(Own, Soldiers, count: 2);
        Pass(5f, next);
        Assert.Equal(2, Figures(next).Count(static figure => figure.IsAlive));
    }

    [Fact]
    public void Army_that_a_script_removes_because_of_its_last_hit_is_released_only_once()
    {
        RunWhenTroopDies(RemoveEnemyOfDeadTroop);
        AddArmy(Foe, Soldiers, count: 1).SetDeadNotify(true);
        var army = AddArmy(Own, Soldiers, count: 1);
        ReportHit(army, Rifle, Foe, targetHp: 0, isKill: true);
        // Releasing the army applies its last hit, which kills the enemy. The script then removes the army, although it is already being
        // released.
        army.OnDelayDestroyed();
        // If the list of figures had been released twice, both of the next armies would use it.
        var second = AddArmy(Own, Soldiers, count: 1, id: 2);
        var third = AddArmy(Own, Soldiers, count: 1, id: 3);
        Assert.NotSame(Figures(second), Figures(third));
    }

    [Theory]
    [InlineData("MapUnitUtil.RemoveUnitFromLua(owner, id)")]
    [InlineData("MapUnitUtil.AddUnitFromLua(owner, id, DataCacheUtil.CreateBaseUnit(2))")]
    [InlineData("""
        local next = DataCacheUtil.CreateBaseUnit(2)
        next.ownerId, next.uniqueId = owner, id
        MapUnitUtil.AddUnitFromLua(owner, id, next)
        next:CreateArmyCombatTroop(Vector3.New())
        next:SetDeadNotify(true)
        """)]
    public void Army_replaces_another_one_with_the_same_ids_whatever_scripts_do_when_they_are_notified(string luaCode)
    {
        // The code removes the dying army, or replaces it by another one with the same ids. CreateBaseUnit(2) creates an army.
        RunWhenTroopDies(luaCode);
        AddArmy(Own, Tanks, count: 1).SetDeadNotify(true);
        // The second army has the same ids. So the first one is removed, and the script is notified.
        var army = AddArmy(Own, Tanks, count: 1);
        Assert.Same(army, MapUnitUtil.GetUnit(Own, DefaultArmyId));
        // An object that was released twice would be returned by both of these calls.
        Assert.NotSame(DataCacheUtil.CreateBaseUnit(BaseUnit.Army), DataCacheUtil.CreateBaseUnit(BaseUnit.Army));
    }

    [Theory]
    [InlineData(Tanks, ECombatUnitType.Tank)]
    [InlineData(Soldiers, ECombatUnitType.Humanoid)]
    [InlineData(Guns, ECombatUnitType.TowedArtillery)]
    public void Script_can_create_the_next_army_while_the_last_one_dies(uint kind, ECombatUnitType type)
    {
        // When an army dies, this script replaces it by a new army with two figures. InitCreateUnits configures them, and UpdateCombatTroop
        // creates the figures 1 and 2.
        Admin.luaMgr.Open().RunText($$"""
            luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id)
                MapUnitUtil.RemoveUnitFromLua(owner, id)
                local next = DataCacheUtil.CreateBaseUnit({{BaseUnit.Army}})
                next:SetOwnerIdAndUniqueId(owner, id)
                MapUnitUtil.AddUnitFromLua(owner, id, next)
                next:CreateArmyCombatTroop(Vector3.New())
                local attackRange, count, level, isBattle, recoverTime, door = 0, 2, 1, false, 0, Vector3.New()
                next:GetBindedTroop():InitCreateUnits(attackRange, '', count, {{Hp}}, {{kind}}, {{(int)type}})
                next:UpdateCombatTroop(level, { 1, 2 }, { {{Hp}}, {{Hp}} }, isBattle, recoverTime, door)
                next:SetDeadNotify(true)
            end } }
            """);
        var attacker = AddArmy(Own, Tanks, count: 1);
        AddArmy(Foe, kind, count: 1).SetDeadNotify(true);
        ReportHit(attacker, Gun, Foe, targetHp: 0, isKill: true);
        Pass(1f, attacker);
        CheckNext();

        // This message damages the figures 1 and 2 and then kills them. The script reacts by creating the next army. So the last id in the
        // list now belongs to a figure of this army, which must survive.
        MapUnitUtil.GetUnit(Foe, DefaultArmyId)!.SetBattleMsgImmediate(NoFigure, newHp: 0, aoeDamage: 20, deathIds: [1, 2, 1]);
        CheckNext();

        // Checks that the army of the script has two figures with all their hit points.
        void CheckNext()
        {
            var next = MapUnitUtil.GetUnit(Foe, DefaultArmyId)!;
            Pass(5f, next);
            Assert.Equal([(1u, Hp), (2u, Hp)], Figures(next).Select(static figure => (figure.id, figure.UIHp)));
            Assert.Equal(2 * Hp, next._bindedCombatTroop!.TroopCurHp);
        }
    }

    [Fact]
    public void Running_skill_that_is_ended_early_can_remove_the_officers_own_army()
    {
        // The damage of a skill is due a second after its start. If the skill is ended before, it applies its damage at once.
        AddOfficerSkill();
        // When the skill kills the enemy army, the script removes the officer's own army. This happens in the middle of the call that ends
        // the skill.
        RunWhenTroopDies(RemoveEnemyOfDeadTroop);
        const uint EnemyFigure = 1;
        Action<BaseUnit, BaseUnit>[] callsThatEndTheSkill =
        [
            static (army, _) => army.ClearOfficer(),
            // A new officer replaces the old one.
            static (army, _) => AddOfficer(army, Skill),
            // The officer uses another skill.
            static (army, foe) => army.AddOfficerSkillDamage(OfficerName, foe, damage: 10, deathIds: []),
        ];
        foreach (var endSkill in callsThatEndTheSkill)
        {
            var army = AddArmy(Own, Tanks, count: 1);
            var foe = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 6f));
            // The army can reuse the objects of the previous one, but must not have its officer.
            Assert.False(army._bindedCombatTroop!.IsHaveOfficer());
            foe.SetDeadNotify(true);
            AddOfficer(army, Skill);
            Pass(0.1f, army, foe);
            // The damage of this skill kills the only enemy. It is applied when endSkill ends the skill.
            army.AddOfficerSkillDamage(OfficerName, foe, damage: Hp, deathIds: [EnemyFigure]);
            Pass(0.1f, army, foe);
            endSkill(army, foe);
            Assert.Null(MapUnitUtil.GetUnit(Own, DefaultArmyId));
            Pass(0.1f);
        }
    }

    [Fact]
    public void Skill_takes_effect_even_if_the_end_of_the_previous_skill_removes_the_officers_army()
    {
        // Each round of the loop below has these steps:
        // 1. The officer uses a skill against the army "foe". Its damage is due a second later.
        // 2. Before that, the officer uses another skill on the army "other". This ends the first skill, which applies its damage at once.
        // 3. The damage kills "foe", and the script then removes its enemy, which is the officer's army.
        // 4. The other skill must still take effect.
        AddOfficerSkill();
        RunWhenTroopDies(RemoveEnemyOfDeadTroop);
        const uint OtherArmyId = 2, WoundedFigure = 2;
        var other = AddArmy(Foe, Soldiers, count: 2, id: OtherArmyId);
        other.SetBattleMsgImmediate(targetUnitId: WoundedFigure, newHp: 40, aoeDamage: 0, deathIds: []);
        Action<BaseUnit>[] otherSkills =
        [
            army => army.AddOfficerSkillDamage(OfficerName, other, damage: 10, deathIds: [1]),
            army => army.AddOfficerSkillHpChange(OfficerName, other, hpChange: 50),
        ];
        foreach (var useOtherSkill in otherSkills)
        {
            var army = AddArmy(Own, Tanks, count: 1);
            var foe = AddArmy(Foe, Soldiers, count: 1);
            foe.SetDeadNotify(true);
            AddOfficer(army, Skill);
            army.AddOfficerSkillDamage(OfficerName, foe, damage: Hp, deathIds: [1]);
            Pass(0.1f, army);
            useOtherSkill(army);
            // The script has removed the officer's army.
            Assert.Null(MapUnitUtil.GetUnit(Own, DefaultArmyId));
        }
        // In the first round, the other skill has killed figure 1 and taken 10 of the 40 hit points of the wounded figure. In the second
        // round, it has healed this figure by 50.
        var survivor = Figures(other).Single(static figure => figure.IsAlive);
        Assert.Equal((WoundedFigure, 40 - 10 + 50), (survivor.id, survivor.UIHp));
    }

    [Fact]
    public void Errors_in_scripts_that_are_notified_of_a_death_do_not_keep_any_army_alive()
    {
        Admin.luaMgr.Open().RunText("""
            local function fail() error 'broken' end
            luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = fail, TrigEvtTroopUnitDead = fail } }
            """);
        var attacker = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 2);
        attacker.SetDeadNotify(true);
        ReportHit(attacker, Gun, Foe, targetHp: 0, isKill: true, aoeDeathIds: [2]);
        // Releasing the attacker applies its last hit.
        Admin.OnRestartGame();
        // In spite of the errors, the restart has removed both armies and the id of the player.
        Assert.Equal((null, null), (MapUnitUtil.GetUnit(Own, DefaultArmyId), MapUnitUtil.GetUnit(Foe, DefaultArmyId)));
        Assert.Equal(0u, Admin.dataCacheComp.selfPlayerId);
        // Both dead soldiers were reported to the scripts, and so was the end of the attacker's army. Each report has logged an error.
        Assert.Equal(3, Errors.Count);
        Errors.Clear();
    }

    [Fact]
    public void Reported_kill_does_not_hit_a_later_figure_with_the_same_ids()
    {
        const uint BuildingId = 1, ReplacedId = 2, RevivedId = 3, DyingId = 4;
        // The server reports the deaths of all enemies, but the shots have not been fired yet.
        var attacker = AddArmy(Own, Tanks, count: 1);
        AddBuilding(Foe, BuildingId);
        AddArmy(Foe, Soldiers, count: 2, id: ReplacedId);
        var revived = AddArmy(Foe, Soldiers, count: 1, id: RevivedId);
        var dying = AddArmy(Foe, Soldiers, count: 1, id: DyingId);
        ReportHit(attacker, Gun, Foe, targetArmy: BuildingId, targetFigure: BuildingFigure, targetHp: 0, isKill: true);
        ReportHit(attacker, Gun, Foe, targetArmy: ReplacedId, targetHp: 0, isKill: true, aoeDeathIds: [2]);
        ReportHit(attacker, Gun, Foe, targetArmy: RevivedId, targetHp: 0, isKill: true);
        ReportHit(attacker, Gun, Foe, targetArmy: DyingId, targetHp: 0, isKill: true);

        // Meanwhile, a new building and a new army with the same ids replace the first two units.
        var newBuilding = AddBuilding(Foe, BuildingId);
        var newArmy = AddArmy(Foe, Soldiers, count: 2, id: ReplacedId);
        // The server sends the figures of the other two armies with their hit points. One figure is healthy again, the other one is dying.
        revived.UpdateCombatTroop(unitLv: 1, unitIds: [1], serverHps: [Hp], isBattle: true, recoverTs: 0, mainBaseDoor: default);
        dying.UpdateCombatTroop(unitLv: 1, unitIds: [1], serverHps: [0], isBattle: true, recoverTs: 0, mainBaseDoor: default);

        // Now all reported hits are applied, so none is waiting any more. Only the dying figure is killed.
        Pass(1f, attacker);
        Assert.Equal(0, Figures(attacker)[0].m_damageMgr.Count);
        Assert.Empty(Figures(dying));
        InstancedCombatUnit[] laterFigures = [newBuilding._bindedCombatBuilding!, .. Figures(newArmy), .. Figures(revived)];
        Assert.Equal([Hp, Hp, Hp, Hp], laterFigures.Select(static figure => figure.UIHp));
    }

    [Theory]
    [InlineData(Tanks, (int)TankFSM.E_State.Dead)]
    [InlineData(Soldiers, (int)InfantryFSM.E_State.Dead)]
    [InlineData(Guns, (int)TowedArtilleryFSM.E_State.Dead)]
    public void Figure_that_dies_while_it_looks_for_a_target_stays_dead(uint kind, int deadState)
    {
        var figure = KillDuringSearch(kind);
        IFSM machine = figure switch
        {
            InstancedTank tank => tank.m_TankFSM,
            InstancedInfantry soldier => soldier.m_InfantryFSM,
            _ => ((InstancedTowedArtillery)figure).m_TowedArtilleryFSM,
        };
        Assert.Equal((false, deadState), (figure.IsAlive, machine.CurStateID));
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    [InlineData(Guns)]
    public void Script_can_remove_an_army_whose_last_figure_dies_while_it_looks_for_a_target(uint kind)
    {
        RunWhenTroopDies("MapUnitUtil.RemoveUnitFromLua(owner, id)");
        Assert.Null(KillDuringSearch(kind).Troop);
    }

    /// <summary>Creates a figure that dies while it looks for a target.</summary>
    /// <remarks>
    /// A figure that looks for a target also applies its reported hits on targets that have died meanwhile. Here, the splash damage of such
    /// a hit kills an enemy. An enemy that dies applies its own reported hits at once, and one of them kills the figure.
    /// </remarks>
    InstancedCombatUnit KillDuringSearch(uint kind)
    {
        var army = AddArmy(Own, kind, count: 1);
        var foe = AddArmy(Foe, Soldiers, count: 3, new(0f, 0f, 6f));
        var figure = Figures(army)[0];
        // Notify the scripts when this army dies, because one of the tests removes the army then.
        army.SetDeadNotify(true);
        // Let the figure aim at enemy 1. It fires only when the server reports a hit.
        StartFight(army, foe);
        Pass(3f, army, foe);

        // Hit A: the figure kills enemy 1, and the splash damage of this hit kills enemy 2.
        ReportHit(army, Gun, Foe, targetHp: 0, isKill: true, aoeDeathIds: [2]);
        // Hit B: enemy 2 kills the figure.
        ReportHit(foe, Rifle, Own, attackerFigure: 2, targetHp: 0, isKill: true);
        // Enemy 1 dies for another reason, before the figure has fired the shot for hit A.
        foe.SetBattleMsgImmediate(NoFigure, newHp: 0, aoeDamage: 0, deathIds: [1]);
        // When the figure looks for a target now, it cannot shoot at the dead enemy 1. So it applies hit A without a shot, and the splash
        // damage kills enemy 2. As enemy 2 dies, it applies hit B, which kills the figure.
        Pass(0.1f, army);
        return figure;
    }

    [Fact]
    public void Units_that_attack_each_other_are_in_battle_and_units_without_a_guild_are_no_allies()
    {
        var own = AddArmy(Own, Tanks, count: 1);
        var foe = AddArmy(Foe, Tanks, count: 1);
        Assert.False(MapUnitUtil.IsUnitInBattleWithSelf(Foe, DefaultArmyId));

        // First the player's unit attacks the enemy. When it stops, the enemy attacks it instead.
        StartFight(own, foe);
        foe.SetIsBattle(true);
        Assert.True(MapUnitUtil.IsUnitInBattleWithSelf(Foe, DefaultArmyId));
        own.SetIsBattle(false);
        Assert.False(MapUnitUtil.IsUnitInBattleWithSelf(Foe, DefaultArmyId));
        foe.AddBattleTarget(Own, DefaultArmyId);
        Assert.True(MapUnitUtil.IsUnitInBattleWithSelf(Foe, DefaultArmyId));

        // Guild 0 stands for no guild.
        Assert.Equal((true, false, false), (MapUnitUtil.IsAlliance(7, 7), MapUnitUtil.IsAlliance(7, 8), MapUnitUtil.IsAlliance(0, 0)));
        Assert.False(MapUnitUtil.IsSelfGuild(0));

        // A unit that becomes an ally is no longer a target.
        Assert.Equal(Figures(foe)[0], Figures(own)[0].SearchEnemy());
        foe.SetGuild(own.GetGuild());
        Assert.Null(Figures(own)[0].SearchEnemy());
    }

    [Fact]
    public void Scripts_are_notified_which_monster_the_player_has_killed()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        // The script adds up the ids of the killed monsters. So the sum is 7 only if monster 7 is reported exactly once.
        scripts.RunText("""
            killed = 0
            luaEntityAdminInst = { ViewCommonUtil = { JumpMapExpAddFromCS = function(place, monster) killed = killed + monster end } }
            """);
        var own = AddArmy(Own, Tanks, count: 1);
        var monster = AddArmy(Foe, Soldiers, count: 1);
        monster.SetMonsterData(isMonster: true, monsterId: 7, isAllianceMonster: false);
        ReportHit(own, Gun, Foe, targetHp: 0, isKill: true);
        Pass(0.1f, own);
        Assert.Equal(7, scripts.RunText<int>("return killed"));
    }

    [Fact]
    public void Messages_with_unknown_ids_change_nothing()
    {
        // The messages below name an enemy, a figure 9 and a kind 3 of reloading, which do not exist.
        var army = AddArmy(Own, Tanks, count: 1);
        ReportHit(army, Gun, Foe, targetHp: 0, aoeDamage: 50, isKill: true, aoeDeathIds: [1]);
        ReportHit(army, Gun, Own, attackerFigure: 9, targetHp: 0, aoeDamage: 50, isKill: true, aoeDeathIds: [1]);
        army.AttackSwitchTarget(attackerUnitId: 1, targetOwnerId: Foe, targetUniqueId: 1, targetUnitId: 1);
        army.AddBattleReloading(attackerUnitId: 1, Gun, reloadingType: 3);
        Assert.Equal((Hp, 0), (Figures(army)[0].LogicHp, Figures(army)[0].m_damageMgr.Count));
    }

    /// <summary>Runs Lua code whenever a troop dies or is released. The code finds the ids of the army in "owner" and "id".</summary>
    void RunWhenTroopDies(string luaCode) => Admin.luaMgr.Open().RunText($$"""
        luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id)
            {{luaCode}}
        end } }
        """);

    /// <summary>Adds the officers' skill. Its damage is due after a second, so that a test can end the skill before.</summary>
    /// <remarks>
    /// The figure that shows the skill disappears after 0.05 seconds. If it were still visible when its officer is removed, it would first
    /// fade out, and the skill would end later.
    /// </remarks>
    void AddOfficerSkill() => Admin.dataCacheComp.officerSkillDatas[Skill] = new()
    {
        Id = Skill,
        MeshData = { ["mortar"] = new() { DamagePercent = 1f, DamageDelay = 1f, DisAppearEndTime = 0.05f } },
    };
}
