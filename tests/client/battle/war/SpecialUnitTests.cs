using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Guns that are towed, bunkers and garrisons, buildings and officers.</summary>
public sealed class SpecialUnitTests : BattleFixture
{
    [Fact]
    public void A_towed_gun_unfolds_fires_and_folds_again()
    {
        var army = AddArmy(Own, Guns, 2, default);
        var target = AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f));
        var gun = (InstancedTowedArtillery)Figures(army)[0];
        Pass(1f, army, target);
        Assert.True(gun.m_towTruck!.IsGunFolded && gun.m_towTruck.isEnableDraw);

        Meet(army, target);
        army.AddBattleDamage(1, Gun, Foe, 1, 1, 40, 0, isKill: false, isBreakDown: false, null);
        Pass(6f, army, target);
        Assert.False(gun.m_towTruck.isEnableDraw);
        Assert.Equal(40, Figures(target)[0].UIHp);
        Assert.NotEqual(gun.position, Figures(army)[1].position);

        army.SetIsBattle(false);
        Pass(1f, army, target);
        army._bindedCombatTroop!.ChangeStateToMove([1], inIsStart: true);
        Pass(3f, army, target);
        Assert.True(gun.m_towTruck.IsGunFolded);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.Null(gun.m_towTruck);
    }

    [Fact]
    public void A_gun_hangs_on_its_truck_wherever_that_goes()
    {
        const float Hitch = 1f, Held = 1.5f;
        new GameObject("Doll").Add<InstancedSkinnedMesh>(static mesh => mesh.name = "Doll");
        var (gunMesh, truckMesh) = (Admin.dataCacheComp.meshDatas[3], Admin.dataCacheComp.meshDatas[4]);
        gunMesh.MeshNames = truckMesh.MeshNames = ["Doll"];
        gunMesh.DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.TowedObjectCenter] = new(), [(int)ECombatUnitDummyPointSlot.TowedArtilleryFollowPoint] = At(Held) };
        truckMesh.DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.TowedArtilleryTowPoint] = At(-Hitch), [(int)ECombatUnitDummyPointSlot.RunSmokePoint] = new() };
        AddTemplate("Dust", GameObject.Template("Dust"));
        truckMesh.DicRunSmokeResId = new() { [AreaUtil.Biome] = "Dust" };
        AddMap();
        uint[] way = [64 * 8 + 8, 64 * 8 + 9, 64 * 8 + 10, 64 * 9 + 11];
        var (start, end) = (AreaUtil.CalcAreaPos(way[0]), AreaUtil.CalcAreaPos(way[^1]));
        var army = AddArmy(Own, Guns, 1, start);
        var troop = army._bindedCombatTroop!;
        troop.SetServerMoveSpeed(3f, 1f);
        troop.SetDefaultMoveSpeed();
        var gun = (InstancedTowedArtillery)Figures(army)[0];
        gun.PlayAnimation(0, looping: true, 0f, 1f);
        Pass(0.1f, army);
        AssertHitched();

        troop.ChangeStateToMove([.. way[1..]], inIsStart: true);
        for (var i = 1; i <= 60; i++)
        {
            army.SetObjPos(Vector3.Lerp(start, end, i / 60f));
            Pass(0.05f, army);
        }
        AssertHitched();
        Assert.InRange(Maths.Angle(gun.m_towTruck!.GetForward(), gun.GetForward()), 0f, 45f);
        Assert.Equal(0f, Vector3.Distance(gun.m_towTruck.position, Scenes.FindObject("Dust(Clone)")!.Transform.Position), 0.5f);
        Pass(20f, army);
        AssertHitched();
        Assert.Null(Scenes.FindObject("Dust(Clone)"));
        Assert.InRange(Vector3.Distance(gun.position, end + gun.GetOffsetPosInTroop()), 0f, gun.fNearbyDist + 0.1f);

        // the truck waits where it will be needed, whatever way the gun turns
        var target = AddArmy(Foe, Soldiers, 1, end - 8f * Vector3.UnitX);
        Meet(army, target);
        Pass(8f, army, target);
        AssertHitched();
        Assert.Equal(0f, Maths.Angle(Figures(target)[0].position - gun.position, gun.GetForward()), 2f);

        static CombatUnitDummyPoint At(float z) => new() { additionalMatrix = Matrix.Place(new(0f, 0f, z), Quaternion.Identity, Vector3.One) };

        void AssertHitched() =>
            Assert.Equal(0f, Vector3.Distance(gun.m_towTruck!.position - gun.m_towTruck.GetForward() * Hitch, gun.position + gun.GetForward() * Held), 0.01f);
    }

    [Theory]
    [InlineData(ECombatUnitType.Tank, false)]
    [InlineData(ECombatUnitType.TankDestroyer, true)]
    [InlineData(ECombatUnitType.Artillery, true)]
    [InlineData(ECombatUnitType.TowedArtillery, true)]
    public void Who_sits_on_a_vehicle_serves_its_gun_unless_it_is_a_tank(ECombatUnitType type, bool serves)
    {
        Admin.luaMgr.Open().RunText($"luaEntityAdminInst = {{ DataConfigUtil = {{ GetConfigDataCombatUnitType = function() return {(int)ECombatUnitType.Humanoid} end }} }}");
        AddKind(20, 5, type, Gun);
        (Admin.dataCacheComp.meshDatas[5].attachCombatUnitDatas, Admin.dataCacheComp.meshDatas[5].AttachedTruckArmyId) = ([new() { armyId = (int)Soldiers }], Trucks);
        var army = AddArmy(Own, 20, 1, default);
        var target = AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f));
        var vehicle = Figures(army)[0];
        var member = vehicle.attachedInstancedCombatUnit![0];
        Pass(0.1f, army);
        // who is towed has left his gun
        Assert.Equal(type != ECombatUnitType.TowedArtillery, member.isEnableDraw);
        Meet(army, target);
        army.AddBattleDamage(1, Gun, Foe, 1, 1, 40, 0, isKill: false, isBreakDown: false, null);
        for (var frames = 0; frames < 100 && !vehicle.animationSys.CheckFireState(true); frames++) Pass(0.05f, army, target);
        Assert.True(vehicle.animationSys.CheckFireState(true));
        Assert.True(member.isEnableDraw && member.animationSys.CheckIsAttachedUnitFire(serves));
    }

    [Fact]
    public void A_gun_that_digs_in_while_its_truck_drives_is_not_folded_again()
    {
        Admin.dataCacheComp.meshDatas[3].IdleSize = 1f;
        var army = AddArmy(Own, Guns, 2, default);
        var troop = army._bindedCombatTroop!;
        troop.ChangeStateToMove([1], inIsStart: true);
        Pass(0.5f, army);
        troop.ChangeStateToEntrenchment(1f, 1f, inIsCreate: false);
        Pass(3f, army);
        var truck = ((InstancedTowedArtillery)Figures(army)[0]).m_towTruck!;
        Assert.Equal((false, false), (truck.IsGunFolded, truck.isEnableDraw));
        Assert.True(troop.artilleryEntrenchment!.HasBuilt());
        Assert.InRange(Vector3.Distance(Figures(army)[0].position, Figures(army)[1].position), 1.9f, 3f);
    }

    [Fact]
    public void Whoever_is_put_elsewhere_leaves_no_works_behind()
    {
        var (guns, soldiers) = (AddArmy(Own, Guns, 1, default)._bindedCombatTroop!, AddArmy(Own, Soldiers, 1, default, id: 2)._bindedCombatTroop!);
        Vector3 away = new(20f, 0f, 0f);
        Action[] ways = [() => guns.ChangeStateToMove([1], inIsStart: true), () => guns.ChangeStateToGarrionIn(away), () => guns.Teleport(-away, showEffect: false)];
        foreach (var leave in ways)
        {
            guns.ChangeStateToIdle();
            guns.ChangeStateToEntrenchment(1f, 1f, inIsCreate: false);
            Pass(2f, guns.BindedArmy!);
            guns.Teleport(guns.GetPosition(), showEffect: false);
            Assert.True(guns.artilleryEntrenchment!.HasBuilt());
            leave();
            Assert.False(guns.artilleryEntrenchment.HasBuilt());
        }

        soldiers.ChangeStateToBunkerIdle();
        soldiers.Teleport(away, showEffect: false);
        Assert.Equal(away, soldiers.m_units![0].position);
        Assert.True(soldiers.m_infantryBunker!.IsInvaildState(InfantryBunker.BunkerState.E_None));
    }

    [Fact]
    public void An_emplacement_is_announced_once_whoever_leads_its_guns()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("told = 0 luaEntityAdminInst = { ClientMsgUtil = { TrigEvtBattleHint = function() told = told + 1 end } }");
        var army = AddArmy(Own, Guns, 2, default);
        var troop = army._bindedCombatTroop!;
        Dig();
        Pass(0.5f, army);
        Figures(army)[0].ChangeStateToDead(EKillType.eNormal);
        Pass(2f, army);
        Assert.Equal(1, scripts.RunText<int>("return told"));

        troop.ChangeStateToIdle();
        Dig();
        Pass(2f, army);
        Assert.Equal(1, scripts.RunText<int>("return told"));
        troop.ChangeStateToMove([1], inIsStart: true);
        Dig();
        Pass(2f, army);
        Assert.Equal(2, scripts.RunText<int>("return told"));

        void Dig() => troop.ChangeStateToEntrenchment(1f, 1f, inIsCreate: false);
    }

    [Fact]
    public void A_gun_that_dies_on_the_march_leaves_no_smoke_and_no_sound_of_its_truck()
    {
        var army = AddArmy(Own, Guns, 1, default);
        var gun = (InstancedTowedArtillery)Figures(army)[0];
        var truck = gun.m_towTruck!;
        army._bindedCombatTroop!.ChangeStateToMove([1], inIsStart: true);
        truck.PlayAudioMoving(isActive: true);
        GameObject smoke = new("smoke");
        truck.m_runSmokeFxObj = smoke;
        gun.ChangeStateToDead(EKillType.eNormal);
        Assert.Equal((null, false), (truck.m_runSmokeFxObj, truck.isAudioMovingPlay));
        Pass(2.1f, army);
        Assert.False(smoke.IsAlive());
        Assert.NotNull(gun.m_towTruck);
    }

    [Fact]
    public void A_gun_that_is_to_fight_while_it_folds_unfolds_again()
    {
        var army = AddArmy(Own, Guns, 1, default);
        var target = AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f));
        // whatever moment of the folding it is
        for (var frames = 1; frames <= 4; frames++)
        {
            Meet(army, target);
            Pass(4f, army, target);
            army._bindedCombatTroop!.ChangeStateToMove([1], inIsStart: true);
            Pass(frames * 0.05f, army, target);
            Meet(army, target);
            army.AddBattleDamage(1, Gun, Foe, 1, 1, Hp - frames, 0, isKill: false, isBreakDown: false, null);
            Pass(6f, army, target);
            Assert.Equal(Hp - frames, Figures(target)[0].UIHp);
        }
    }

    [Fact]
    public void A_gun_that_was_pushed_off_its_place_holds_back_no_hit()
    {
        var army = AddArmy(Own, Guns, 1, default);
        var target = AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f));
        Meet(army, target);
        Pass(4f, army, target);
        ((InstancedTowedArtillery)Figures(army)[0]).m_TowedArtilleryFSM.ChangeState(TowedArtilleryFSM.E_State.AttackMove);
        // it doesn't carry this weapon
        army.AddBattleDamage(1, Rifle, Foe, 1, 1, 40, 0, isKill: false, isBreakDown: false, null);
        Pass(0.1f, army, target);
        Assert.Equal(40, Figures(target)[0].UIHp);
    }

    [Fact]
    public void A_weapon_with_fewer_barrels_than_the_last_fires_from_its_first()
    {
        Admin.dataCacheComp.weaponDatas[Gun].FirePointNum = 2;
        Admin.dataCacheComp.meshDatas[1].DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.FirePoint] = new() { additionalMatrix = Matrix.Place(Vector3.UnitY, Quaternion.Identity, Vector3.One) } };
        var tank = Figures(AddArmy(Own, Tanks, 1, default))[0];
        tank.MainWeapon.Fire(Figures(AddArmy(Foe, Soldiers, 1, default))[0]);
        tank.ReplaceWeapon(Rifle, 0);
        Assert.Equal(Vector3.UnitY, tank.MainWeapon.GetCurFirePointPos());
    }

    [Fact]
    public void A_bunker_hides_its_soldiers_and_ends_with_them()
    {
        var army = AddArmy(Own, Soldiers, 3, new(4f, 0f, 4f));
        var troop = army._bindedCombatTroop!;
        Pass(1f, army);
        // who comes from afar is seen until he is there
        Figures(army)[0].SetPosition(default);
        troop.ChangeStateToBunkerIn();
        Pass(0.05f, army);
        Assert.Equal([true, false, false], Figures(army).Select(static figure => figure.isEnableDraw));
        troop.ChangeStateToBunkerIdle();
        Assert.True(troop.isInfantryBunker);
        // they are seen to shoot, also at somebody out of view
        AddTemplate("Flash", GameObject.Template("Flash"));
        Admin.dataCacheComp.weaponDatas[Rifle].MuzzleFlashFxResId = "Flash";
        Pass(0.1f, army);
        var unseen = Figures(AddArmy(Foe, Soldiers, 1, default))[0];
        unseen.isDraw = false;
        Figures(army)[1].MainWeapon.Fire(unseen);
        Assert.NotNull(Scenes.FindObject("Flash(Clone)"));
        Assert.All(Figures(army), figure => Assert.False(figure.isEnableDraw));
        troop.ChangeStateToBunkerAttack();
        Assert.All(Figures(army), figure => Assert.InRange(Vector3.Distance(figure.position, army.GetPos()), 0f, 0.51f));
        troop.ChangeStateToBunkerOut();
        Assert.False(troop.isInfantryBunker);
        Assert.All(Figures(army), figure => Assert.True(figure.isEnableDraw));
        Assert.True(troop.m_infantryBunker!.IsInvaildState(InfantryBunker.BunkerState.E_Dismantle));

        troop.ChangeStateToBunkerIdle();
        InstancedCombatUnit[] soldiers = [.. Figures(army)];
        army.SetBattleMsgImmediate(0, 0, 0, [1, 2, 3]);
        Assert.True(troop.m_infantryBunker.IsInvaildState(InfantryBunker.BunkerState.E_Explode));
        Assert.All(soldiers, static soldier => Assert.True(soldier.isEnableDraw));
    }

    [Fact]
    public void Who_waits_or_fights_in_a_garrison_is_not_seen()
    {
        var (army, target) = (AddArmy(Own, Soldiers, 2, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f)));
        var troop = army._bindedCombatTroop!;
        Vector3 gate = new(3f, 0f, 0f);
        troop.ChangeStateToGarrionWait(gate);
        // also who joins them there
        army.UpdateCombatTroop(1, [1, 2, 3], null, isBattle: false, 0, default);
        Pass(0.1f, army);
        Assert.All(Figures(army), figure => Assert.Equal((false, true, gate), (figure.isDraw, figure.isInGarrison, figure.position)));

        army.SetState(EArmyState.Garrison_Attack, isBattle: true);
        troop.ChangeStateToGarrionAttack(gate);
        army.AddBattleDamage(1, Rifle, Foe, 1, 1, 70, 0, isKill: false, isBreakDown: false, []);
        Pass(3f, army, target);
        Assert.Equal((70, false), (Figures(target)[0].UIHp, Figures(army)[0].isDraw));

        army.SetState(EArmyState.Garrison_Move, isBattle: false);
        troop.ChangeStateToGarrionMove(gate + new Vector3(8f, 0f, 0f), 4f);
        Pass(1f, army);
        Assert.Equal(5f, army.GetPos().X, 0.2f);
        troop.ChangeStateToGarrionOut(default);
        Assert.True(Figures(army)[0].isInGarrison);
        troop.ChangeStateToIdle();
        Pass(0.1f, army);
        Assert.All(Figures(army), static figure => Assert.Equal((true, false), (figure.isDraw, figure.isInGarrison)));
    }

    [Fact]
    public void Who_finds_no_place_in_a_garrison_vanishes_in_the_last_one()
    {
        var army = AddArmy(Own, Soldiers, 3, default);
        var troop = army._bindedCombatTroop!;
        troop.ChangeStateToGarrison([], [], isTeleport: true);
        Assert.Equal(CombatTroopFSM.E_State.Teleport, troop.combatTroopFSM.State);
        troop.ChangeStateToGarrison([1f, 0f, 0f, 2f, 0f, 0f], [0f, 0f, -1f], isTeleport: false);
        Pass(3f, army);
        Assert.Equal(-1f, Figures(army)[0].GetForward().Z, 0.01f);
        Assert.Equal([true, true, false], Figures(army).Select(figure => figure.isEnableDraw));
        troop.ChangeStateToIdle();
        Assert.All(Figures(army), figure => Assert.True(figure.isEnableDraw));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]   // a village
    public void Buildings_fall_but_villages_stay(int type, bool isAlive)
    {
        Admin.dataCacheComp.buildingDatas[7] = new() { id = 7, type = type };
        var depot = AddBuilding(Foe, 5, 7);
        var (building, model) = (depot._bindedCombatBuilding!, new GameObject("model"));
        building.SetObjectFromLua("", model);
        var attacker = AddArmy(Own, Tanks, 1, new(3f, 0f, 0f));
        attacker.AddBattleDamage(1, Gun, Foe, 5, 0, 0, 0, isKill: true, isBreakDown: false, null);
        attacker._bindedCombatTroop!.ChangeStateToAttack();
        attacker._bindedCombatTroop.ChangeStateToIdle();
        Assert.Equal((0, isAlive, isAlive), (building.LogicHp, building.IsAlive, model.ActiveSelf));
        MapUnitUtil.RemoveUnitFromLua(Foe, 5);
        Assert.Null(MapUnitUtil.GetInstancedCombatById(Foe, 5, 0));
    }

    [Fact]
    public void A_building_reaches_two_nodes_and_is_hit_on_the_side_where_the_shot_comes_from()
    {
        const uint Home = 64 * 8 + 8;
        AddMap();
        Admin.dataCacheComp.buildingHurtPoints[7] = [.. ((float[])[-1f, 1f]).Select(static x => new CombatUnitDummyPoint
        {
            slot = (int)ECombatUnitDummyPointSlot.HurtPoint, additionalMatrix = Matrix.Place(new(x, 0f, 0f), Quaternion.Identity, Vector3.One),
        })];
        var building = AddBuilding(Own, 5, 7)._bindedCombatBuilding!;
        var foe = Figures(AddArmy(Foe, Soldiers, 1, default))[0];
        building.areaId = Home;
        building.SetPosition(AreaUtil.CalcAreaPos(Home));
        foreach (var (distance, isReached) in ((uint, bool)[])[(2, true), (3, false)])
        {
            foe.areaId = Home + distance;
            building.SetServerAttackTarget(foe);
            Assert.Equal(isReached, building.SearchEnemy() == foe);
        }
        foreach (var side in (int[])[-1, 1])
            Assert.Equal(side, building.GetBuildingHurtTrans((uint)(Home + side), (int)ECombatUnitDummyPointSlot.HurtPoint).position.X - building.GetPosition().X, 0.01f);
    }

    [Fact]
    public void A_building_without_points_fires_and_is_hit_where_it_stands()
    {
        var depot = AddBuilding(Foe, 5);
        var building = depot._bindedCombatBuilding!;
        Vector3 place = new(0f, 0f, 8f);
        building.SetPosition(place);
        Assert.Equal(place, building.GetBuildingHurtTrans(0, (int)ECombatUnitDummyPointSlot.HurtPoint).position);
        Assert.Equal(place, building.MainWeapon.GetCurFirePointPos());

        var target = AddArmy(Own, Soldiers, 1, default);
        building.ChangeStateToAttack();
        depot.AddBattleDamage(0, Gun, Own, 1, 1, 40, 0, isKill: false, isBreakDown: false, null);
        Pass(1f, depot, target);
        Assert.Equal(40, Figures(target)[0].UIHp);
    }

    [Fact]
    public void A_skill_that_the_tables_do_not_know_hurts_and_heals_at_once()
    {
        var army = AddArmy(Own, Tanks, 1, default);
        var target = AddArmy(Foe, Soldiers, 3, new(0f, 0f, 8f));
        army.UpdateOfficer(1, "anna", 999, (int)SkillType.SkillRun, 0, 0f, 10000f, "");
        army.AddOfficerSkillDamage("anna", target, 30, [2]);
        Assert.Equal((70, 2), (Figures(target)[0].UIHp, target._bindedCombatTroop!.AliveUnitNum));
        army.AddOfficerSkillHpChange("anna", target, 10);
        Assert.Equal(80, Figures(target)[0].UIHp);

        var depot = AddBuilding(Foe, 5);
        depot.SetBattleMsgImmediate(0, 50, 0, null);
        army.AddOfficerSkillHpChange("anna", depot, 10);
        Assert.Equal(60, depot._bindedCombatBuilding!.UIHp);
    }

    [Fact]
    public void A_building_without_hit_points_is_shown_whole()
    {
        var depot = AddBuilding(Foe, 5);
        var building = depot._bindedCombatBuilding!;
        depot.UpdateCombatBuilding(0, 0, 0, isBattle: false);
        Pass(0.2f, depot);
        Assert.Equal((1f, true), (building.GetHeadBarHpPer(), building.IsAlive));
    }

    [Fact]
    public void An_officers_skill_hurts_the_whole_troop_even_when_it_is_cut()
    {
        OfficerSkillData skill = new() { Id = 9 };
        skill.MeshData["a"] = new() { DamagePercent = 0.5f, DamageDelay = 1f, DisAppearEndTime = 2f };
        skill.MeshData["b"] = new() { DamagePercent = 0.5f, DamageDelay = 1f, DisAppearEndTime = 2f };
        Admin.dataCacheComp.officerSkillDatas[9] = skill;
        var army = AddArmy(Own, Tanks, 1, default);
        var target = AddArmy(Foe, Soldiers, 2, new(0f, 0f, 8f));
        Pass(0.1f, army, target);
        army.UpdateOfficer(1, "anna", 9, (int)SkillType.SkillRun, 0, 4300f, 10000f, "");
        Assert.Equal(0.4f, army._bindedCombatTroop!.GetSkillCDPercent(), 0.01f);
        army.AddOfficerSkillCDChange(10000f);
        Assert.Equal(0.2f, army._bindedCombatTroop.GetSkillCDPercent(), 0.01f);

        army.AddOfficerSkillDamage("anna", target, 20, null);
        Assert.Equal((80, 100), (Figures(target)[0].LogicHp, Figures(target)[0].UIHp));
        Pass(2.5f, army, target);
        Assert.Equal(80, Figures(target)[0].UIHp);

        army.AddOfficerSkillDamage("anna", target, 40, [2]);
        army.AddOfficerSkillDamage("anna", target, 10, null);
        Assert.Equal((40, 1), (Figures(target)[0].UIHp, target._bindedCombatTroop!.AliveUnitNum));
    }
}
