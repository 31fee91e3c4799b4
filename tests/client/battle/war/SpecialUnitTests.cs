using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests towed guns, bunkers, garrisons, buildings and officers.</summary>
public sealed class SpecialUnitTests : BattleFixture
{
    /// <summary>Number of nodes in a row of the map. The id of a node is row * MapWidth + column.</summary>
    const uint MapWidth = 64;

    /// <summary>Id of the officers' skill.</summary>
    const uint Skill = 9;

    [Fact]
    public void Towed_gun_unfolds_to_fire_and_folds_to_move()
    {
        var army = AddArmy(Own, Guns, count: 2);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        var gun = (InstancedTowedArtillery)Figures(army)[0];
        Pass(1f, army, target);
        Assert.True(gun.m_towTruck!.IsGunFolded && gun.m_towTruck.isEnableDraw);

        // In the fight, the truck is hidden, and each gun has its own place.
        StartFight(army, target);
        ReportHit(army, Gun, Foe, targetHp: 40);
        Pass(6f, army, target);
        Assert.False(gun.m_towTruck.isEnableDraw);
        Assert.Equal(40, Figures(target)[0].UIHp);
        Assert.NotEqual(gun.position, Figures(army)[1].position);

        // The gun folds again when its troop moves on, and releases its truck when the army is removed.
        army.SetIsBattle(false);
        Pass(1f, army, target);
        army._bindedCombatTroop!.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true);
        Pass(3f, army, target);
        Assert.True(gun.m_towTruck.IsGunFolded);
        MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        Assert.Null(gun.m_towTruck);
    }

    [Fact]
    public void Towed_gun_stays_attached_to_the_hitch_of_its_truck()
    {
        // Distances of the hitch behind the truck, and of the gun's attachment point in front of the gun.
        const float Hitch = 1f, AttachmentPoint = 1.5f;
        new GameObject("Doll").Add<InstancedSkinnedMesh>(static mesh => mesh.name = "Doll");
        var gunMesh = Admin.dataCacheComp.meshDatas[MeshOfGuns];
        var truckMesh = Admin.dataCacheComp.meshDatas[MeshOfTrucks];
        gunMesh.MeshNames = truckMesh.MeshNames = ["Doll"];
        gunMesh.DummyPointDatas = new()
        {
            [(int)ECombatUnitDummyPointSlot.TowedObjectCenter] = new(),
            [(int)ECombatUnitDummyPointSlot.TowedArtilleryFollowPoint] = PointAt(AttachmentPoint),
        };
        truckMesh.DummyPointDatas = new()
        {
            [(int)ECombatUnitDummyPointSlot.TowedArtilleryTowPoint] = PointAt(-Hitch),
            [(int)ECombatUnitDummyPointSlot.RunSmokePoint] = new(),
        };
        AddTemplate("Dust", GameObject.Template("Dust"));
        truckMesh.DicRunSmokeResId = new() { [AreaUtil.Biome] = "Dust" };
        AddMap();
        // The ids of the nodes on the path: three in one row, and the last one in the next row.
        uint[] way = [8 * MapWidth + 8, 8 * MapWidth + 9, 8 * MapWidth + 10, 9 * MapWidth + 11];
        var start = AreaUtil.CalcAreaPos(way[0]);
        var end = AreaUtil.CalcAreaPos(way[^1]);
        var army = AddArmy(Own, Guns, count: 1, start);
        var troop = army._bindedCombatTroop!;
        troop.SetServerMoveSpeed(normal: 3f, slow: 1f);
        troop.SetDefaultMoveSpeed();
        var gun = (InstancedTowedArtillery)Figures(army)[0];
        // A figure is drawn only when it plays a clip.
        gun.PlayAnimation(0, looping: true, transitionTime: 0f, speedScale: 1f);
        Pass(0.1f, army);
        AssertHitched();

        // The troop moves from the start to the end within 60 frames. The truck follows it with dust behind it.
        troop.ChangeStateToMove(inPathIds: [.. way[1..]], inIsStart: true);
        for (var i = 1; i <= 60; i++)
        {
            army.SetObjPos(Vector3.Lerp(start, end, i / 60f));
            Pass(0.05f, army);
        }
        AssertHitched();
        Assert.InRange(Maths.Angle(gun.m_towTruck!.GetForward(), gun.GetForward()), 0f, 45f);
        Assert.Equal(0f, Vector3.Distance(gun.m_towTruck.position, Scenes.FindObject("Dust(Clone)")!.Transform.Position), 0.5f);

        // After a while, the gun stands at its place, and the dust is gone.
        Pass(20f, army);
        AssertHitched();
        Assert.Null(Scenes.FindObject("Dust(Clone)"));
        Assert.InRange(Vector3.Distance(gun.position, end + gun.GetOffsetPosInTroop()), 0f, gun.fNearbyDist + 0.1f);

        // The gun turns to the left to fight. The hidden truck stays in front of it.
        var target = AddArmy(Foe, Soldiers, count: 1, end - 8f * Vector3.UnitX);
        StartFight(army, target);
        Pass(8f, army, target);
        AssertHitched();
        Assert.Equal(0f, Maths.Angle(Figures(target)[0].position - gun.position, gun.GetForward()), 2f);

        static CombatUnitDummyPoint PointAt(float z) =>
            new() { additionalMatrix = Matrix.Place(new(0f, 0f, z), Quaternion.Identity, Vector3.One) };

        void AssertHitched()
        {
            var hitchPosition = gun.m_towTruck!.position - gun.m_towTruck.GetForward() * Hitch;
            var attachmentPosition = gun.position + gun.GetForward() * AttachmentPoint;
            Assert.Equal(0f, Vector3.Distance(hitchPosition, attachmentPosition), 0.01f);
        }
    }

    [Theory]
    [InlineData(ECombatUnitType.Tank, false)]
    [InlineData(ECombatUnitType.TankDestroyer, true)]
    [InlineData(ECombatUnitType.Artillery, true)]
    [InlineData(ECombatUnitType.TowedArtillery, true)]
    public void Crew_plays_the_firing_animation_with_its_vehicle_except_on_a_tank(ECombatUnitType type, bool isAnimated)
    {
        // The client asks this script for the type of the crew members. Each vehicle gets one soldier as its crew.
        Admin.luaMgr.Open().RunText($$"""
            luaEntityAdminInst = {
                DataConfigUtil = { GetConfigDataCombatUnitType = function() return {{(int)ECombatUnitType.Humanoid}} end },
            }
            """);
        const uint Vehicles = 20;
        const int VehicleMesh = 5;
        AddKind(Vehicles, VehicleMesh, type, Gun);
        Admin.dataCacheComp.meshDatas[VehicleMesh].attachCombatUnitDatas = [new() { armyId = (int)Soldiers }];
        // Only the towed gun has a truck. The other vehicles ignore this id.
        Admin.dataCacheComp.meshDatas[VehicleMesh].AttachedTruckArmyId = Trucks;
        var army = AddArmy(Own, Vehicles, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        var vehicle = Figures(army)[0];
        var member = vehicle.attachedInstancedCombatUnit![0];
        Pass(0.1f, army);
        // The crew of a towed gun is hidden while the gun is folded.
        Assert.Equal(type != ECombatUnitType.TowedArtillery, member.isEnableDraw);

        // Wait until the vehicle fires.
        StartFight(army, target);
        ReportHit(army, Gun, Foe, targetHp: 40);
        for (var frames = 0; frames < 100 && !vehicle.animationSys.CheckFireState(isFire: true); frames++) Pass(0.05f, army, target);
        Assert.True(vehicle.animationSys.CheckFireState(isFire: true));
        Assert.True(member.isEnableDraw && member.animationSys.CheckIsAttachedUnitFire(isFire: isAnimated));
    }

    [Fact]
    public void Guns_that_dig_in_while_their_trucks_drive_stay_unfolded_side_by_side()
    {
        // These guns are twice as large as usual, so their places in the emplacement are twice as far apart.
        const float Radius = 1f;
        Admin.dataCacheComp.meshDatas[MeshOfGuns].IdleSize = Radius;
        var army = AddArmy(Own, Guns, count: 2);
        var troop = army._bindedCombatTroop!;
        troop.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true);
        Pass(0.5f, army);
        troop.ChangeStateToEntrenchment(inTimeRemaining: 1f, inTimeTotal: 1f, inIsCreate: false);
        Pass(3f, army);
        // The truck is hidden while its gun is unfolded.
        var truck = ((InstancedTowedArtillery)Figures(army)[0]).m_towTruck!;
        Assert.Equal((false, false), (truck.IsGunFolded, truck.isEnableDraw));
        Assert.True(troop.artilleryEntrenchment!.HasBuilt());
        // The large guns stand next to each other without touching.
        Assert.InRange(Vector3.Distance(Figures(army)[0].position, Figures(army)[1].position), 2f * Radius - 0.1f, 3f * Radius);
    }

    [Fact]
    public void Emplacement_and_bunker_are_removed_when_their_troop_moves_away()
    {
        var guns = AddArmy(Own, Guns, count: 1)._bindedCombatTroop!;
        var soldiers = AddArmy(Own, Soldiers, count: 1, id: 2)._bindedCombatTroop!;
        Vector3 away = new(20f, 0f, 0f);
        Action[] waysToLeave =
        [
            () => guns.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true),
            () => guns.ChangeStateToGarrionIn(away),
            () => guns.Teleport(-away, showEffect: false),
        ];
        // The guns need a second for each emplacement.
        foreach (var leave in waysToLeave)
        {
            guns.ChangeStateToIdle();
            guns.ChangeStateToEntrenchment(inTimeRemaining: 1f, inTimeTotal: 1f, inIsCreate: false);
            Pass(2f, guns.BindedArmy!);
            // A teleport to the same position does not remove the emplacement.
            guns.Teleport(guns.GetPosition(), showEffect: false);
            Assert.True(guns.artilleryEntrenchment!.HasBuilt());
            leave();
            Assert.False(guns.artilleryEntrenchment.HasBuilt());
        }

        soldiers.ChangeStateToBunkerIdle();
        soldiers.Teleport(away, showEffect: false);
        Assert.Equal(away, soldiers.m_units![0].position);
        // E_None means that there is no bunker any more.
        Assert.True(IsBunkerInState(soldiers, InfantryBunker.BunkerState.E_None));
    }

    [Fact]
    public void Finished_emplacement_is_announced_only_once_even_if_the_leading_gun_changes()
    {
        // The client calls this function to announce that an emplacement is finished.
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("""
            hints = 0
            luaEntityAdminInst = { ClientMsgUtil = { TrigEvtBattleHint = function() hints = hints + 1 end } }
            """);
        var army = AddArmy(Own, Guns, count: 2);
        var troop = army._bindedCombatTroop!;

        // Digging in takes a second. After half of this time the first gun, which leads the troop, dies, and the second gun becomes the
        // leader.
        Dig();
        Pass(0.5f, army);
        Figures(army)[0].ChangeStateToDead(EKillType.eNormal);
        Pass(2f, army);
        Assert.Equal(1, scripts.RunText<int>("return hints"));

        // The emplacement still exists when the troop digs in at the same place again. Only a troop that has moved needs a new one.
        troop.ChangeStateToIdle();
        Dig();
        Pass(2f, army);
        Assert.Equal(1, scripts.RunText<int>("return hints"));
        troop.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true);
        Dig();
        Pass(2f, army);
        Assert.Equal(2, scripts.RunText<int>("return hints"));

        void Dig() => troop.ChangeStateToEntrenchment(inTimeRemaining: 1f, inTimeTotal: 1f, inIsCreate: false);
    }

    [Fact]
    public void Smoke_and_sound_of_a_truck_end_when_its_gun_is_destroyed()
    {
        var army = AddArmy(Own, Guns, count: 1);
        var gun = (InstancedTowedArtillery)Figures(army)[0];
        var truck = gun.m_towTruck!;
        army._bindedCombatTroop!.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true);
        truck.PlayAudioMoving(isActive: true);
        GameObject smoke = new("smoke");
        truck.m_runSmokeFxObj = smoke;
        gun.ChangeStateToDead(EKillType.eNormal);
        Assert.Equal((null, false), (truck.m_runSmokeFxObj, truck.isAudioMovingPlay));
        // The smoke fades for 2 seconds where it is.
        Pass(2.1f, army);
        Assert.False(smoke.IsAlive());
        // The truck itself exists as long as the body of the gun.
        Assert.NotNull(gun.m_towTruck);
    }

    [Fact]
    public void Gun_that_has_to_fight_while_it_folds_unfolds_again()
    {
        var army = AddArmy(Own, Guns, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        // Interrupt the folding after 1 to 4 frames. Each shot takes one hit point more, so that the shots can be told apart.
        for (var frames = 1; frames <= 4; frames++)
        {
            StartFight(army, target);
            Pass(4f, army, target);
            army._bindedCombatTroop!.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true);
            Pass(frames * 0.05f, army, target);
            StartFight(army, target);
            ReportHit(army, Gun, Foe, targetHp: Hp - frames);
            Pass(6f, army, target);
            Assert.Equal(Hp - frames, Figures(target)[0].UIHp);
        }
    }

    [Fact]
    public void Gun_that_was_pushed_away_still_applies_hits_of_weapons_that_it_does_not_have()
    {
        var army = AddArmy(Own, Guns, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        StartFight(army, target);
        Pass(4f, army, target);
        // Other figures can push a gun away during a fight. It then rolls back to its place, in the state AttackMove.
        ((InstancedTowedArtillery)Figures(army)[0]).m_TowedArtilleryFSM.ChangeState(TowedArtilleryFSM.E_State.AttackMove);
        // The weapons of a figure can be replaced, so a hit can belong to a weapon that the gun no longer has. Here this is a rifle. The
        // hit has to be applied all the same.
        ReportHit(army, Rifle, Foe, targetHp: 40);
        Pass(0.1f, army, target);
        Assert.Equal(40, Figures(target)[0].UIHp);
    }

    [Fact]
    public void New_weapon_with_fewer_muzzles_than_the_old_one_fires_from_its_first_muzzle()
    {
        // The old weapon fires from two muzzles in turn. The first one is at a height of 1 metre.
        Admin.dataCacheComp.weaponDatas[Gun].FirePointNum = 2;
        var muzzle = Matrix.Place(Vector3.UnitY, Quaternion.Identity, Vector3.One);
        Admin.dataCacheComp.meshDatas[MeshOfTanks].DummyPointDatas = new()
        {
            [(int)ECombatUnitDummyPointSlot.FirePoint] = new() { additionalMatrix = muzzle },
        };
        var tank = Figures(AddArmy(Own, Tanks, count: 1))[0];
        tank.MainWeapon.Fire(Figures(AddArmy(Foe, Soldiers, count: 1))[0]);
        // Now it would be the turn of the second muzzle, but the new weapon has only one.
        tank.ReplaceWeapon(mainId: Rifle, secondaryId: 0);
        Assert.Equal(Vector3.UnitY, tank.MainWeapon.GetCurFirePointPos());
    }

    [Fact]
    public void Bunker_hides_its_soldiers_and_explodes_when_all_of_them_are_dead()
    {
        var army = AddArmy(Own, Soldiers, count: 3, new(4f, 0f, 4f));
        var troop = army._bindedCombatTroop!;
        Pass(1f, army);

        // A soldier who is still on the way to the bunker stays visible.
        Figures(army)[0].SetPosition(default);
        troop.ChangeStateToBunkerIn();
        Pass(0.05f, army);
        Assert.Equal([true, false, false], Figures(army).Select(static figure => figure.isEnableDraw));
        troop.ChangeStateToBunkerIdle();
        Assert.True(troop.isInfantryBunker);

        // The muzzle flash of a hidden soldier is shown, even if the target is not in view.
        AddTemplate("Flash", GameObject.Template("Flash"));
        Admin.dataCacheComp.weaponDatas[Rifle].MuzzleFlashFxResId = "Flash";
        Pass(0.1f, army);
        var unseen = Figures(AddArmy(Foe, Soldiers, count: 1))[0];
        unseen.isDraw = false;
        Figures(army)[1].MainWeapon.Fire(unseen);
        Assert.NotNull(Scenes.FindObject("Flash(Clone)"));
        Assert.All(Figures(army), figure => Assert.False(figure.isEnableDraw));

        // Soldiers who fight from the bunker stand within half a metre of its middle. When they leave the bunker, it is dismantled.
        troop.ChangeStateToBunkerAttack();
        Assert.All(Figures(army), figure => Assert.InRange(Vector3.Distance(figure.position, army.GetPos()), 0f, 0.51f));
        troop.ChangeStateToBunkerOut();
        Assert.False(troop.isInfantryBunker);
        Assert.All(Figures(army), figure => Assert.True(figure.isEnableDraw));
        Assert.True(IsBunkerInState(troop, InfantryBunker.BunkerState.E_Dismantle));

        // The soldiers get a bunker again. When all of them die in it, the bunker explodes, and their bodies appear.
        troop.ChangeStateToBunkerIdle();
        InstancedCombatUnit[] soldiers = [.. Figures(army)];
        army.SetBattleMsgImmediate(NoFigure, newHp: 0, aoeDamage: 0, deathIds: [1, 2, 3]);
        Assert.True(IsBunkerInState(troop, InfantryBunker.BunkerState.E_Explode));
        Assert.All(soldiers, static soldier => Assert.True(soldier.isEnableDraw));
    }

    /// <summary>
    /// Returns true if the bunker of a troop is in the given state. In spite of its name, IsInvaildState returns true in exactly this case.
    /// In all other cases it changes the state.
    /// </summary>
    static bool IsBunkerInState(CombatTroopIns troop, InfantryBunker.BunkerState state) => troop.m_infantryBunker!.IsInvaildState(state);

    [Fact]
    public void Figures_in_a_garrison_are_hidden_while_they_wait_fight_and_move()
    {
        var army = AddArmy(Own, Soldiers, count: 2);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        var troop = army._bindedCombatTroop!;
        Vector3 gate = new(3f, 0f, 0f);
        troop.ChangeStateToGarrionWait(gate);
        // New figures that appear in the garrison are hidden, too.
        army.UpdateCombatTroop(unitLv: 1, unitIds: [1, 2, 3], serverHps: null, isBattle: false, recoverTs: 0, mainBaseDoor: default);
        Pass(0.1f, army);
        Assert.All(Figures(army), figure => Assert.Equal((false, true, gate), (figure.isDraw, figure.isInGarrison, figure.position)));

        // The hidden soldiers can fight.
        army.SetState(EArmyState.Garrison_Attack, isBattle: true);
        troop.ChangeStateToGarrionAttack(gate);
        ReportHit(army, Rifle, Foe, targetHp: 70);
        Pass(3f, army, target);
        Assert.Equal((70, false), (Figures(target)[0].UIHp, Figures(army)[0].isDraw));

        army.SetState(EArmyState.Garrison_Move, isBattle: false);
        // The troop moves 8 metres to the next garrison within 4 seconds, so it has moved 2 metres after the first second.
        troop.ChangeStateToGarrionMove(gate + new Vector3(8f, 0f, 0f), inCostTime: 4f);
        Pass(1f, army);
        Assert.Equal(gate.X + 2f, army.GetPos().X, 0.2f);

        // The soldiers appear only when they have left the garrison.
        troop.ChangeStateToGarrionOut(default);
        Assert.True(Figures(army)[0].isInGarrison);
        troop.ChangeStateToIdle();
        Pass(0.1f, army);
        Assert.All(Figures(army), static figure => Assert.Equal((true, false), (figure.isDraw, figure.isInGarrison)));
    }

    [Fact]
    public void Figures_without_a_place_of_their_own_in_a_garrison_are_hidden()
    {
        var army = AddArmy(Own, Soldiers, count: 3);
        var troop = army._bindedCombatTroop!;
        // A garrison without places is ignored, so the troop stays in the state in which it was created.
        troop.ChangeStateToGarrison(inPos: [], inRot: [], isTeleport: true);
        Assert.Equal(CombatTroopFSM.E_State.Teleport, troop.combatTroopFSM.State);

        // This garrison has places for two of the three soldiers, at (1, 0, 0) and (2, 0, 0). The only direction, which is backwards,
        // applies to both places.
        troop.ChangeStateToGarrison(inPos: [1f, 0f, 0f, 2f, 0f, 0f], inRot: [0f, 0f, -1f], isTeleport: false);
        Pass(3f, army);
        Assert.Equal(-1f, Figures(army)[0].GetForward().Z, 0.01f);
        Assert.Equal([true, true, false], Figures(army).Select(figure => figure.isEnableDraw));

        troop.ChangeStateToIdle();
        Assert.All(Figures(army), figure => Assert.True(figure.isEnableDraw));
    }

    [Theory]
    [InlineData(1, false)]  // Type 1 is a main base.
    [InlineData(2, true)]   // Type 2 is a village.
    public void Buildings_can_be_destroyed_but_villages_cannot(int type, bool isAlive)
    {
        const int Kind = 7;
        const uint DepotId = 5;
        Admin.dataCacheComp.buildingDatas[Kind] = new() { id = Kind, type = type };
        var depot = AddBuilding(Foe, DepotId, Kind);
        var building = depot._bindedCombatBuilding!;
        var model = new GameObject("model");
        building.SetObjectFromLua("", model);
        var attacker = AddArmy(Own, Tanks, count: 1, new(3f, 0f, 0f));
        ReportHit(attacker, Gun, Foe, targetArmy: DepotId, targetFigure: BuildingFigure, targetHp: 0, isKill: true);
        // The end of the attack applies the reported hit.
        attacker._bindedCombatTroop!.ChangeStateToAttack();
        attacker._bindedCombatTroop.ChangeStateToIdle();
        Assert.Equal((0, isAlive, isAlive), (building.LogicHp, building.IsAlive, model.ActiveSelf));
        MapUnitUtil.RemoveUnitFromLua(Foe, DepotId);
        Assert.Null(MapUnitUtil.GetInstancedCombatById(Foe, DepotId, BuildingFigure));
    }

    [Fact]
    public void Building_has_a_range_of_two_nodes_and_is_hit_on_the_side_of_the_attacker()
    {
        const uint Home = 8 * MapWidth + 8;
        const int Kind = 7, HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;
        AddMap();
        // Shots can hit the building at a point on its left side, at x = -1, and at one on its right side, at x = 1.
        Admin.dataCacheComp.buildingHurtPoints[Kind] = [.. ((float[])[-1f, 1f]).Select(static x => new CombatUnitDummyPoint
        {
            slot = HurtPoint,
            additionalMatrix = Matrix.Place(new(x, 0f, 0f), Quaternion.Identity, Vector3.One),
        })];
        var building = AddBuilding(Own, id: 5, Kind)._bindedCombatBuilding!;
        var foe = Figures(AddArmy(Foe, Soldiers, count: 1))[0];
        building.areaId = Home;
        building.SetPosition(AreaUtil.CalcAreaPos(Home));

        // Put the enemy 2 and then 3 nodes to the right of the building.
        foreach (var (distance, isReached) in ((uint, bool)[])[(2, true), (3, false)])
        {
            foe.areaId = Home + distance;
            building.SetServerAttackTarget(foe);
            Assert.Equal(isReached, building.SearchEnemy() == foe);
        }

        // An attacker on the next node to the left hits the point on the left, and one on the right hits the point on the right.
        foreach (var side in (int[])[-1, 1])
        {
            var hurtPosition = building.GetBuildingHurtTrans((uint)(Home + side), HurtPoint).position;
            Assert.Equal(side, hurtPosition.X - building.GetPosition().X, 0.01f);
        }
    }

    [Fact]
    public void Building_without_named_points_fires_from_its_centre_and_is_hit_there()
    {
        var depot = AddBuilding(Foe, id: 5);
        var building = depot._bindedCombatBuilding!;
        Vector3 place = new(0f, 0f, 8f);
        building.SetPosition(place);
        Assert.Equal(place, building.GetBuildingHurtTrans(inAttackerAreaId: 0, (int)ECombatUnitDummyPointSlot.HurtPoint).position);
        Assert.Equal(place, building.MainWeapon.GetCurFirePointPos());

        var target = AddArmy(Own, Soldiers, count: 1);
        building.ChangeStateToAttack();
        ReportHit(depot, Gun, Own, attackerFigure: BuildingFigure, targetHp: 40);
        Pass(1f, depot, target);
        Assert.Equal(40, Figures(target)[0].UIHp);
    }

    [Fact]
    public void Skill_that_is_missing_in_the_configuration_takes_effect_at_once()
    {
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 3, new(0f, 0f, 8f));
        const uint MissingSkill = 999;
        AddOfficer(army, MissingSkill);

        // The skill kills one of the three soldiers and damages the others.
        army.AddOfficerSkillDamage(OfficerName, target, damage: 30, deathIds: [2]);
        Assert.Equal((Hp - 30, 2), (Figures(target)[0].UIHp, target._bindedCombatTroop!.AliveUnitNum));
        army.AddOfficerSkillHpChange(OfficerName, target, hpChange: 10);
        Assert.Equal(Hp - 30 + 10, Figures(target)[0].UIHp);

        // Buildings can be healed, too.
        var depot = AddBuilding(Foe, id: 5);
        depot.SetBattleMsgImmediate(BuildingFigure, newHp: 50, aoeDamage: 0, deathIds: null);
        army.AddOfficerSkillHpChange(OfficerName, depot, hpChange: 10);
        Assert.Equal(50 + 10, depot._bindedCombatBuilding!.UIHp);
    }

    [Fact]
    public void Building_without_hit_points_is_shown_with_a_full_bar()
    {
        var depot = AddBuilding(Foe, id: 5);
        var building = depot._bindedCombatBuilding!;
        depot.UpdateCombatBuilding(serverHp: 0, recoverTs: 0, maxHp: 0, isBattle: false);
        Pass(0.2f, depot);
        Assert.Equal((1f, true), (building.GetHeadBarHpPer(), building.IsAlive));
    }

    [Fact]
    public void Cooldown_of_an_officer_skill_is_shown_in_steps_of_a_fifth()
    {
        var army = AddArmy(Own, Tanks, count: 1);
        // 4.3 of 10 seconds are left, so 57 % of the cooldown are over. This is rounded down to two fifths.
        AddOfficer(army, Skill, leftTime: 4300f);
        Assert.Equal(2f / 5f, army._bindedCombatTroop!.GetSkillCDPercent(), 0.01f);

        // A change by 10 seconds extends both the whole cooldown and the time that is left. Now 14.3 of 20 seconds are left, so 28 % of the
        // cooldown are over. This is rounded down to one fifth.
        army.AddOfficerSkillCDChange(change: 10000f);
        Assert.Equal(1f / 5f, army._bindedCombatTroop.GetSkillCDPercent(), 0.01f);
    }

    [Fact]
    public void Officer_skill_damages_the_whole_troop_even_if_the_next_skill_ends_it_early()
    {
        // Two figures show the skill. Each of them applies half of the damage after a second.
        OfficerSkillData skill = new() { Id = Skill };
        skill.MeshData["a"] = new() { DamagePercent = 0.5f, DamageDelay = 1f, DisAppearEndTime = 2f };
        skill.MeshData["b"] = new() { DamagePercent = 0.5f, DamageDelay = 1f, DisAppearEndTime = 2f };
        Admin.dataCacheComp.officerSkillDatas[Skill] = skill;
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 2, new(0f, 0f, 8f));
        Pass(0.1f, army, target);
        AddOfficer(army, Skill);

        // Each soldier of the target loses 20 hit points. Players see this only when the figures of the skill apply the damage.
        army.AddOfficerSkillDamage(OfficerName, target, damage: 20, deathIds: null);
        Assert.Equal((Hp - 20, Hp), (Figures(target)[0].LogicHp, Figures(target)[0].UIHp));
        Pass(2.5f, army, target);
        Assert.Equal(Hp - 20, Figures(target)[0].UIHp);

        // The first of these skills also kills soldier 2. The second one ends it, so the first one applies its damage at once. The damage
        // of the second skill is not due yet.
        army.AddOfficerSkillDamage(OfficerName, target, damage: 40, deathIds: [2]);
        army.AddOfficerSkillDamage(OfficerName, target, damage: 10, deathIds: null);
        Assert.Equal((Hp - 20 - 40, 1), (Figures(target)[0].UIHp, target._bindedCombatTroop!.AliveUnitNum));
    }
}
