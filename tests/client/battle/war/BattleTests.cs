using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>From the server's message over queue, clip and shot to the death of the target.</summary>
public sealed class BattleTests : BattleFixture
{
    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    public void A_hit_is_known_at_once_and_seen_when_the_shot_falls(uint kind)
    {
        var attacker = AddArmy(Own, kind, 1, default);
        var target = AddArmy(Foe, Soldiers, 2, new(0f, 0f, 6f));
        Pass(2f, attacker, target);
        Meet(attacker, target);
        Pass(3f, attacker, target);

        attacker.AddBattleDamage(1, kind == Tanks ? Gun : Rifle, Foe, 1, 1, targetHp: 70, aoeDamage: 10, isKill: false, isBreakDown: false, []);
        var (hit, beside) = (Figures(target)[0], Figures(target)[1]);
        Assert.Equal((60, 90, 100, 100), (hit.LogicHp, beside.LogicHp, hit.UIHp, beside.UIHp));
        Pass(3f, attacker, target);
        Assert.Equal((60, 90), (hit.UIHp, beside.UIHp));
        Assert.Equal(150, target._bindedCombatTroop!.TroopCurHp);
        Assert.Equal(0, Figures(attacker)[0].m_damageMgr.Count);
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    public void A_figure_follows_its_troop_in_the_middle_of_a_fight(uint kind)
    {
        var (army, target) = (AddArmy(Own, kind, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 6f)));
        Meet(army, target);
        foreach (var place in (Vector3[])[new(4f, 0f, 0f), new(8f, 0f, 0f)])
        {
            army.SetObjPos(place);
            Pass(0.2f, army, target);
        }
        army.AddBattleDamage(1, kind == Tanks ? Gun : Rifle, Foe, 1, 1, 70, 0, isKill: false, isBreakDown: false, []);
        Pass(5f, army, target);
        Assert.Equal(70, Figures(target)[0].UIHp);
        Assert.InRange(Vector3.Distance(army.GetPos(), Figures(army)[0].position), 0f, 2.6f);
    }

    [Fact]
    public void Wounds_outlast_the_fight_and_heal_from_there()
    {
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        var (attacker, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 2, new(0f, 0f, 6f)));
        // long ago they had next to nothing
        target.UpdateCombatTroop(1, [1, 2], [1, 1], isBattle: false, 0, default);
        target.UpdateRecoverSpeed(1f);
        Pass(0.1f, attacker, target);
        Assert.Equal([100, 100], Figures(target).Select(static figure => figure.UIHp));

        Meet(attacker, target);
        Meet(target, attacker);
        attacker.AddBattleDamage(1, Gun, Foe, 1, 1, targetHp: 40, aoeDamage: 10, isKill: false, isBreakDown: false, []);
        Pass(3f, attacker, target);
        foreach (var army in (BaseUnit[])[attacker, target]) army.SetIsBattle(false);
        Pass(2f, attacker, target);
        Assert.InRange(Figures(target)[0].UIHp, 31, 36);
        // also where they are hit at rest
        target.SetBattleMsgImmediate(0, 0, 20, []);
        Pass(1f, attacker, target);
        Assert.InRange(Figures(target)[0].UIHp, 11, 17);
        Assert.InRange(Figures(target)[1].UIHp, 71, 77);
        // better in a garrison
        Admin.dataCacheComp.armyDatas[Soldiers].garrisonRecover = 9f;
        target.SetState(EArmyState.Garrison_Wait, isBattle: false);
        Pass(1f, attacker, target);
        Assert.InRange(Figures(target)[0].UIHp, 25, 50);
    }

    [Fact]
    public void The_dead_leave_their_troop_and_in_the_end_the_world()
    {
        var attacker = AddArmy(Own, Tanks, 2, default);
        var target = AddArmy(Foe, Soldiers, 3, new(0f, 0f, 6f));
        target.SetDeadNotify(true);
        Pass(2f, attacker, target);
        Meet(attacker, target);
        attacker.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, [2]);
        Pass(4f, attacker, target);
        var survivor = Assert.Single(Figures(target));
        Assert.Equal((3u, 1, true), (survivor.id, target._bindedCombatTroop!.AliveUnitNum, survivor.isTroopLeader));
        Assert.Null(MapUnitUtil.GetInstancedCombatById(Foe, 1, 1));

        // an event whose attacker stops fighting is applied at once
        attacker.AddBattleDamage(2, Gun, Foe, 1, 3, 0, 0, isKill: true, isBreakDown: false, []);
        attacker._bindedCombatTroop!.ChangeStateToIdle();
        Assert.False(survivor.IsAlive);
        Assert.False(target._bindedCombatTroop.isDeadNotify);
        Pass(4f, attacker, target);
        Assert.Empty(Figures(target));
        // their successors take orders again
        target.UpdateCombatTroop(1, [4], null, isBattle: false, 0, default);
        target._bindedCombatTroop.ChangeStateToAttack();
        Assert.Equal(CombatTroopFSM.E_State.Attack, target._bindedCombatTroop.combatTroopFSM.State);
    }

    [Fact]
    public void An_army_that_leaves_in_the_middle_of_a_fight_takes_all_its_figures_along()
    {
        var (army, foe) = (AddArmy(Own, Soldiers, 2, default), AddArmy(Foe, Tanks, 1, new(0f, 0f, 6f)));
        // the first soldier's last shot kills a tank, whose own one kills the second soldier
        army.AddBattleDamage(1, Rifle, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        foe.AddBattleDamage(1, Gun, Own, 1, 2, 0, 0, isKill: true, isBreakDown: false, []);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var next = AddArmy(Own, Soldiers, 2, default);
        Pass(5f, next);
        Assert.Equal(2, Figures(next).Count(static figure => figure.IsAlive));
    }

    [Fact]
    public void An_army_that_is_let_go_by_what_its_last_hit_does_goes_once()
    {
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id) MapUnitUtil.RemoveUnitFromLua(3 - owner, id) end } }");
        AddArmy(Foe, Soldiers, 1, default).SetDeadNotify(true);
        AddArmy(Own, Soldiers, 1, default).AddBattleDamage(1, Rifle, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        MapUnitUtil.GetUnit(Own, 1)!.OnDelayDestroyed();
        Assert.NotSame(Figures(AddArmy(Own, Soldiers, 1, default, id: 2)), Figures(AddArmy(Own, Soldiers, 1, default, id: 3)));
    }

    [Theory]
    [InlineData("MapUnitUtil.RemoveUnitFromLua(owner, id)")]
    [InlineData("MapUnitUtil.AddUnitFromLua(owner, id, DataCacheUtil.CreateBaseUnit(2))")]
    [InlineData("local next = DataCacheUtil.CreateBaseUnit(2) next.ownerId, next.uniqueId = owner, id MapUnitUtil.AddUnitFromLua(owner, id, next) next:CreateArmyCombatTroop(Vector3.New()) next:SetDeadNotify(true)")]
    public void An_army_takes_anothers_place_whatever_the_scripts_do_about_it(string answer)
    {
        Admin.luaMgr.Open().RunText($"luaEntityAdminInst = {{ ClientMsgUtil = {{ TrigCSharpTroopDeadNotify = function(owner, id) {answer} end }} }}");
        AddArmy(Own, Tanks, 1, default).SetDeadNotify(true);
        var army = AddArmy(Own, Tanks, 1, default);
        Assert.Same(army, MapUnitUtil.GetUnit(Own, 1));
        // the last one was given back once
        Assert.NotSame(DataCacheUtil.CreateBaseUnit(BaseUnit.Army), DataCacheUtil.CreateBaseUnit(BaseUnit.Army));
    }

    [Theory]
    [InlineData(Tanks, ECombatUnitType.Tank)]
    [InlineData(Soldiers, ECombatUnitType.Humanoid)]
    [InlineData(Guns, ECombatUnitType.TowedArtillery)]
    public void The_next_army_may_come_as_the_last_one_dies(uint kind, ECombatUnitType type)
    {
        Admin.luaMgr.Open().RunText($$"""
            luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id)
                MapUnitUtil.RemoveUnitFromLua(owner, id)
                local next = DataCacheUtil.CreateBaseUnit(2)
                next:SetOwnerIdAndUniqueId(owner, id)
                MapUnitUtil.AddUnitFromLua(owner, id, next)
                next:CreateArmyCombatTroop(Vector3.New())
                next:GetBindedTroop():InitCreateUnits(0, '', 2, {{Hp}}, {{kind}}, {{(int)type}})
                next:UpdateCombatTroop(1, { 1, 2 }, { {{Hp}}, {{Hp}} }, false, 0, Vector3.New())
                next:SetDeadNotify(true)
            end } }
            """);
        var attacker = AddArmy(Own, Tanks, 1, default);
        AddArmy(Foe, kind, 1, default).SetDeadNotify(true);
        attacker.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        Pass(1f, attacker);
        CheckNext();
        MapUnitUtil.GetUnit(Foe, 1)!.SetBattleMsgImmediate(0, 0, 20, [1, 2, 1]);
        CheckNext();

        void CheckNext()
        {
            var next = MapUnitUtil.GetUnit(Foe, 1)!;
            Pass(5f, next);
            Assert.Equal([(1u, Hp), (2u, Hp)], Figures(next).Select(static figure => (figure.id, figure.UIHp)));
            Assert.Equal(2 * Hp, next._bindedCombatTroop!.TroopCurHp);
        }
    }

    [Fact]
    public void What_is_left_of_a_skill_may_end_the_officers_own_army()
    {
        Admin.dataCacheComp.officerSkillDatas[9] = new() { Id = 9, MeshData = { ["mortar"] = new() { DamagePercent = 1f, DamageDelay = 1f, DisAppearEndTime = 0.05f } } };
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id) MapUnitUtil.RemoveUnitFromLua(3 - owner, id) end } }");
        foreach (var order in (Action<BaseUnit, BaseUnit>[])[static (army, _) => army.ClearOfficer(), static (army, _) => Call(army), static (army, foe) => army.AddOfficerSkillDamage("anna", foe, 10, [])])
        {
            var (army, foe) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 6f)));
            Assert.False(army._bindedCombatTroop!.IsHaveOfficer());
            foe.SetDeadNotify(true);
            Call(army);
            Pass(0.1f, army, foe);
            army.AddOfficerSkillDamage("anna", foe, Hp, [1]);
            Pass(0.1f, army, foe);
            order(army, foe);
            Assert.Null(MapUnitUtil.GetUnit(Own, 1));
            Pass(0.1f);
        }

        static void Call(BaseUnit army) => army.UpdateOfficer(1, "anna", 9, (int)SkillType.SkillRun, 0, 0f, 10000f, "");
    }

    [Fact]
    public void A_skill_counts_although_what_was_left_of_the_last_one_has_ended_the_officers_army()
    {
        Admin.dataCacheComp.officerSkillDatas[9] = new() { Id = 9, MeshData = { ["mortar"] = new() { DamagePercent = 1f, DamageDelay = 1f, DisAppearEndTime = 0.05f } } };
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id) MapUnitUtil.RemoveUnitFromLua(3 - owner, id) end } }");
        var other = AddArmy(Foe, Soldiers, 2, default, id: 2);
        other.SetBattleMsgImmediate(2, 40, 0, []);
        foreach (var order in (Action<BaseUnit>[])[army => army.AddOfficerSkillDamage("anna", other, 10, [1]), army => army.AddOfficerSkillHpChange("anna", other, 50)])
        {
            var (army, foe) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, default));
            foe.SetDeadNotify(true);
            army.UpdateOfficer(1, "anna", 9, (int)SkillType.SkillRun, 0, 0f, 10000f, "");
            army.AddOfficerSkillDamage("anna", foe, Hp, [1]);
            Pass(0.1f, army);
            order(army);
            Assert.Null(MapUnitUtil.GetUnit(Own, 1));
        }
        Assert.Equal((2u, 80), Figures(other).Where(static figure => figure.IsAlive).Select(static figure => (figure.id, figure.UIHp)).Single());
    }

    [Fact]
    public void All_die_and_leave_even_when_the_scripts_fail_to_hear_of_it()
    {
        Admin.luaMgr.Open().RunText("local function fail() error 'broken' end luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = fail, TrigEvtTroopUnitDead = fail } }");
        var (attacker, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 2, default));
        attacker.SetDeadNotify(true);
        attacker.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, [2]);
        Admin.OnRestartGame();
        Assert.Equal((null, null, 0u), (MapUnitUtil.GetUnit(Own, 1), MapUnitUtil.GetUnit(Foe, 1), Admin.dataCacheComp.selfPlayerId));
        Assert.Equal(3, Errors.Count);
        Errors.Clear();
    }

    [Fact]
    public void A_kill_strikes_nobody_who_came_later()
    {
        var attacker = AddArmy(Own, Tanks, 1, default);
        AddBuilding(Foe, 1);
        AddArmy(Foe, Soldiers, 2, default, id: 2);
        var (listed, dying) = (AddArmy(Foe, Soldiers, 1, default, id: 3), AddArmy(Foe, Soldiers, 1, default, id: 4));
        attacker.AddBattleDamage(1, Gun, Foe, 1, 0, 0, 0, isKill: true, isBreakDown: false, []);
        attacker.AddBattleDamage(1, Gun, Foe, 2, 1, 0, 0, isKill: true, isBreakDown: false, [2]);
        attacker.AddBattleDamage(1, Gun, Foe, 3, 1, 0, 0, isKill: true, isBreakDown: false, []);
        attacker.AddBattleDamage(1, Gun, Foe, 4, 1, 0, 0, isKill: true, isBreakDown: false, []);
        var (building, army) = (AddBuilding(Foe, 1), AddArmy(Foe, Soldiers, 2, default, id: 2));
        listed.UpdateCombatTroop(1, [1], [Hp], isBattle: true, 0, default);
        // the list may still name the dead
        dying.UpdateCombatTroop(1, [1], [0], isBattle: true, 0, default);
        Pass(1f, attacker);
        Assert.Equal(0, Figures(attacker)[0].m_damageMgr.Count);
        Assert.Empty(Figures(dying));
        Assert.Equal([Hp, Hp, Hp, Hp], [building._bindedCombatBuilding!.UIHp, .. Figures(army).Concat(Figures(listed)).Select(static figure => figure.UIHp)]);
    }

    [Theory]
    [InlineData(Tanks, (int)TankFSM.E_State.Dead)]
    [InlineData(Soldiers, (int)InfantryFSM.E_State.Dead)]
    [InlineData(Guns, (int)TowedArtilleryFSM.E_State.Dead)]
    public void Who_dies_while_he_looks_for_a_target_stays_dead(uint kind, int dead)
    {
        var figure = DieInSearch(kind);
        IFSM machine = figure switch { InstancedTank tank => tank.m_TankFSM, InstancedInfantry soldier => soldier.m_InfantryFSM, _ => ((InstancedTowedArtillery)figure).m_TowedArtilleryFSM };
        Assert.Equal((false, dead), (figure.IsAlive, machine.CurStateID));
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    [InlineData(Guns)]
    public void An_army_may_leave_while_its_last_figure_looks_for_a_target(uint kind)
    {
        Admin.luaMgr.Open().RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigCSharpTroopDeadNotify = MapUnitUtil.RemoveUnitFromLua } }");
        Assert.Null(DieInSearch(kind).Troop);
    }

    /// <summary>The hit that is next has no target any more, but its splash kills a foe, whose own hit kills the figure.</summary>
    InstancedCombatUnit DieInSearch(uint kind)
    {
        var (army, foe) = (AddArmy(Own, kind, 1, default), AddArmy(Foe, Soldiers, 3, new(0f, 0f, 6f)));
        var figure = Figures(army)[0];
        army.SetDeadNotify(true);
        Meet(army, foe);
        Pass(3f, army, foe);
        army.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, [2]);
        foe.AddBattleDamage(2, Rifle, Own, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        foe.SetBattleMsgImmediate(0, 0, 0, [1]);
        Pass(0.1f, army);
        return figure;
    }

    [Fact]
    public void Who_fights_the_player_is_his_opponent_and_nobody_is_allied_without_a_guild()
    {
        var (own, foe) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Tanks, 1, default));
        Assert.False(MapUnitUtil.IsUnitInBattleWithSelf(Foe, 1));
        Meet(own, foe);
        foe.SetIsBattle(true);
        Assert.True(MapUnitUtil.IsUnitInBattleWithSelf(Foe, 1));
        own.SetIsBattle(false);
        Assert.False(MapUnitUtil.IsUnitInBattleWithSelf(Foe, 1));
        foe.AddBattleTarget(Own, 1);
        Assert.True(MapUnitUtil.IsUnitInBattleWithSelf(Foe, 1));
        Assert.Equal((true, false, false), (MapUnitUtil.IsAlliance(7, 7), MapUnitUtil.IsAlliance(7, 8), MapUnitUtil.IsAlliance(0, 0)));
        Assert.False(MapUnitUtil.IsSelfGuild(0));
        // who becomes an ally is no target any more
        Assert.Equal(Figures(foe)[0], Figures(own)[0].SearchEnemy());
        foe.SetGuild(own.GetGuild());
        Assert.Null(Figures(own)[0].SearchEnemy());
    }

    [Fact]
    public void Scripts_hear_which_monster_the_player_has_beaten()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("beaten = 0 luaEntityAdminInst = { ViewCommonUtil = { JumpMapExpAddFromCS = function(place, monster) beaten = beaten + monster end } }");
        var (own, monster) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, default));
        monster.SetMonsterData(isMonster: true, monsterId: 7, isAllianceMonster: false);
        own.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        Pass(0.1f, own);
        Assert.Equal(7, scripts.RunText<int>("return beaten"));
    }

    [Fact]
    public void Unknown_ids_change_nothing()
    {
        var army = AddArmy(Own, Tanks, 1, default);
        army.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 50, isKill: true, isBreakDown: false, [1]);
        army.AddBattleDamage(9, Gun, Own, 1, 1, 0, 50, isKill: true, isBreakDown: false, [1]);
        army.AttackSwitchTarget(1, Foe, 1, 1);
        army.AddBattleReloading(1, Gun, 3);
        Assert.Equal((100, 0), (Figures(army)[0].LogicHp, Figures(army)[0].m_damageMgr.Count));
    }
}
