using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>
/// Tests which animation clip a figure plays. Each clip in these tests has the name of its <see cref="ECombatUnitAnimationType"/>.
/// </summary>
public sealed class FigureClipTests : BattleFixture
{
    /// <summary>Id of another kind of soldiers, with a mesh of its own.</summary>
    const uint OtherSoldiers = 20;

    /// <summary>Ids of the meshes for both kinds of soldiers.</summary>
    const int SoldierMesh = 2, OtherSoldierMesh = 5;

    /// <summary>Seconds of one update.</summary>
    const float Step = 0.05f;

    readonly AnimationDataSet clips;

    /// <summary>Gives all figures a mesh that has every clip.</summary>
    public FigureClipTests()
    {
        AddKind(OtherSoldiers, OtherSoldierMesh, ECombatUnitType.Humanoid, Rifle);
        var names = Enum.GetValues<ECombatUnitAnimationType>().ToDictionary(static clip => (int)clip, static clip => $"{clip}");
        // Each clip is a second long, which is 30 frames.
        clips = new GameObject("clips").Add<AnimationDataSet>();
        clips.m_animationData =
        [
            .. names.Values.Select(static name => new AnimationDataSet.AnimationData
            {
                m_name = name,
                m_frames = new AnimationDataSet.AnimationData.Frame[30],
            }),
        ];
        AddFigureMesh(clips);
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values)
        {
            // Vehicles reach their full speed within one update.
            mesh.Acceleration = 100f;
            // PostInitAnimations looks up these names among the clips of the character.
            mesh.animations = names;
            mesh.character = new();
            mesh.character.Init(mesh.MeshNames!, Color.White);
            mesh.PostInitAnimations();
        }
    }

    /// <summary>Checks which clip a figure plays while a force moves it, and which one when it stops.</summary>
    /// <param name="x">Force to the right that moves the figure. With 5 it moves at full speed, and with 1.2 a soldier walks.</param>
    /// <param name="z">Force that moves the figure forward.</param>
    [Theory]
    [InlineData(Soldiers, 0f, 1.2f, "InfantryWalkForward", "InfantryNormalIdle")]
    [InlineData(Soldiers, 0f, -1.2f, "InfantryWalkBackward", "InfantryNormalIdle")]
    [InlineData(Soldiers, -1.2f, 0f, "InfantryWalkLeft", "InfantryNormalIdle")]
    [InlineData(Soldiers, 1.2f, 0f, "InfantryWalkRight", "InfantryNormalIdle")]
    [InlineData(Soldiers, 0f, 5f, "InfantryRunFoward", "InfantryNormalIdle")]
    [InlineData(Tanks, 0f, 5f, "VehicleRunAnim", "VehicleStopAnim")]
    [InlineData(Tanks, -5f, 0f, "VehicleRunLeftAnim", "VehicleStopAnim")]
    [InlineData(Tanks, 5f, 0f, "VehicleRunRightAnim", "VehicleStopAnim")]
    public void Figure_plays_the_clip_of_its_movement_until_it_stops(uint kind, float x, float z, string moving, string standing)
    {
        var figure = Figures(AddArmy(Own, kind, count: 1))[0];
        // In this style, the figure moves without turning. So it can also move to the side and backwards.
        figure.Move(new(x, 0f, z), EMoveStyle.E_ForceDirNoRot, Step, isBattle: false);
        // For some movements there are several clips, whose names end with a number.
        Assert.StartsWith(moving, Next(figure));
        // The clip is a loop, so it does not end by itself.
        for (var second = 0; second < 5; second++) figure.m_character!.Advance(deltaTime: 1f, drawn: []);
        Assert.False(figure.m_character!.animationFinished);
        figure.StopMove();
        Assert.Equal(standing, Next(figure));
        // The clip of a stopping tank takes 1.35 seconds. Then its idle clip follows.
        Assert.Equal(kind == Tanks ? "VehicleIdleAnim" : standing, Next(figure, 1.5f));
    }

    [Fact]
    public void Vehicles_of_a_troop_start_their_driving_clips_at_different_frames()
    {
        // The first frame of each tank's driving clip is random. The random numbers are the same in each run of this test, and they never
        // give all four tanks the same frame.
        HashSet<int> frames = [];
        foreach (var tank in Figures(AddArmy(Own, Tanks, count: 4)))
        {
            tank.Move(new(0f, 0f, 5f), EMoveStyle.E_ForceDirNoRot, Step, isBattle: false);
            // Update the animation once, so that the driving clip starts.
            Next(tank);
            // Without any time, this call only stores the frame that is shown first.
            tank.m_character!.Advance(deltaTime: 0f, drawn: []);
            frames.Add(tank.m_character.m_meshes![0]!.drawn.m_currentFrame0);
        }
        Assert.True(frames.Count > 1);
    }

    [Fact]
    public void Walking_soldier_can_start_to_run_and_throws_only_one_grenade()
    {
        var soldier = Figures(AddArmy(Own, Soldiers, count: 1))[0];
        var orders = soldier.animationSys;
        // Soldiers run at speeds of more than 1.1 metres per second.
        orders.SetMoveSpeed(0.5f);
        Assert.StartsWith("InfantryWalk", Next(soldier));
        orders.SetMoveSpeed(5f);
        Assert.StartsWith("InfantryRun", Next(soldier));

        // The soldier has thrown the grenade after one update, and then stands still.
        orders.SetIsSecondaryWeaponFire(true);
        Assert.Equal("InfantryThrowGrenade", Next(soldier));
        orders.SetMoveSpeed(0f);
        Assert.Equal(("InfantryNormalIdle", "InfantryNormalIdle"), (Next(soldier), Next(soldier)));
    }

    [Theory]
    [InlineData(0f, "VehicleFireForwardAnim")]
    [InlineData(-90f, "VehicleFireLeftAnim")]
    [InlineData(90f, "VehicleFireRightAnim")]
    [InlineData(180f, "VehicleFireBackwardAnim")]
    public void Firing_clip_depends_on_the_direction_of_the_turret(float turretAngle, string clip)
    {
        var tank = Figures(AddArmy(Own, Tanks, count: 1))[0];
        tank.InitSetTurretForward(Rotation.AngleAxis(turretAngle, Vector3.UnitY));
        tank.animationSys.SetIsFire(true);
        Assert.Equal(clip, Next(tank));
    }

    [Fact]
    public void Towed_gun_plays_the_clips_of_folding_and_unfolding()
    {
        var gun = Figures(AddArmy(Own, Guns, count: 1))[0];
        var orders = gun.animationSys;
        orders.SetVehicleStateSOF(EStretchOrFold.E_Close);
        Assert.Equal("TowedArtilleryFoldIdle", Next(gun));
        orders.SetVehicleStateSOF(EStretchOrFold.E_Stretching);
        Assert.Equal("TowedArtilleryStretch", Next(gun));
        // After two seconds, the gun is unfolded.
        Assert.Equal("VehicleIdleAnim", Next(gun, 2.1f));
        // Folding takes no time of its own: the gun counts as folded from the next update on.
        orders.SetVehicleStateSOF(EStretchOrFold.E_Folding);
        Assert.Equal(("TowedArtilleryFold", "TowedArtilleryFoldIdle"), (Next(gun), Next(gun)));
    }

    /// <summary>Checks the clips of a soldier that fights, reloads and dies.</summary>
    /// <param name="stance">0 for standing, 1 for squatting, and 2 for lying.</param>
    [Theory]
    [InlineData(0, "InfantryStandAttack", "InfantryReloading", "InfantryDeath1")]
    [InlineData(1, "InfantrySquatAttack", "InfantrySquatReloading", "InfantrySquatDeath")]
    [InlineData(2, "InfantryProneAttack", "InfantryProneReloading", "InfantryProneDeath")]
    public void Soldier_fights_in_the_posture_that_its_configuration_prefers(int stance, string fight, string reload, string death)
    {
        // The probabilities are running totals: each value includes the ones before it. So the first value of 1 selects the posture.
        var meshes = Admin.dataCacheComp.meshDatas;
        meshes[SoldierMesh].InfantryAttackTypeProbability = [.. Enumerable.Range(0, 3).Select(slot => slot < stance ? 0f : 1f)];
        meshes[SoldierMesh].DeathWeight = [1f, 1f, 1f];
        // The configuration of another kind of soldier must have no influence.
        meshes[OtherSoldierMesh].InfantryAttackTypeProbability = stance == 0 ? [0f, 0f, 1f] : [1f, 1f, 1f];
        var soldier = Figures(AddArmy(Own, Soldiers, count: 1))[0];
        AddArmy(Foe, OtherSoldiers, count: 1);
        var orders = soldier.animationSys;

        // The soldier takes up the posture, and then waits in it. Lying down takes longest, with 0.4 seconds.
        const float TimeToTakeUpPosture = 0.5f;
        orders.SetIsAttack(true);
        Assert.Equal(fight + "Begin", Next(soldier));
        Assert.Equal(fight + "Idle", Next(soldier, TimeToTakeUpPosture));
        foreach (var side in (ECombatUnitRotDir[])[ECombatUnitRotDir.Left, ECombatUnitRotDir.Right])
        {
            orders.SetRotDir(side);
            // Only lying soldiers have clips for turning.
            Assert.Equal(stance == 2 ? $"InfantryProneTurn{side}" : fight + "Idle", Next(soldier));
            orders.SetRotDir(ECombatUnitRotDir.None);
            Assert.Equal(fight + "Idle", Next(soldier));
        }

        // After each shot and each reloading, the soldier waits again. The firing clip takes half a second.
        orders.SetIsFire(true);
        Assert.Equal(fight + "ing", Next(soldier));
        Assert.Equal(fight + "Idle", Next(soldier, 0.6f));
        orders.SetIsReloading(true);
        Assert.Equal(reload, Next(soldier));
        orders.SetIsReloading(false);
        Assert.Equal(fight + "Idle", Next(soldier));

        // The soldier stands up after the fight. But if he dies while he fights, he falls from his posture.
        orders.SetIsAttack(false);
        Assert.Equal(fight + "End", Next(soldier));
        Assert.Equal("InfantryNormalIdle", Next(soldier, 0.2f));
        orders.SetIsAttack(true);
        Next(soldier, TimeToTakeUpPosture);
        orders.SetIsDead(true);
        Assert.Equal(death, Next(soldier));
    }

    [Theory]
    [InlineData(Soldiers, 0f, EKillType.eNormal, "InfantryDeath2")]
    [InlineData(Soldiers, 1f, EKillType.eExplode, "InfantryDeathFlySlide1")]    // The body has landed and slides along the ground.
    [InlineData(Tanks, 1f, EKillType.eNormal, "VehicleDeadAnim")]
    [InlineData(Tanks, 0f, EKillType.eNormal, "VehicleDead2EndAnim")]           // The turret was blown off and has landed.
    public void Death_clip_depends_on_the_kind_of_hit_and_the_configuration(uint kind, float probability, EKillType killType, string clip)
    {
        // DeathWeight contains running totals: each value is the probability of its clip and of all clips before it. So with [1, 1, 1], the
        // first clip is always chosen, and with [0, 1, 1] the second one. DeathFlyProbability decides whether an explosion throws a soldier
        // through the air.
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values)
        {
            mesh.DeathFlyProbability = probability;
            mesh.DeathWeight = [probability, 1f, 1f];
            mesh.DeathParabolaVelocity = [2f, 2f];
            mesh.DeathParabolaAngle = [45f, 45f];
            mesh.DeathParabolaGravity = 10f;
            mesh.DeathSlideAcceleration = 1f;
        }
        var army = AddArmy(Own, kind, count: 1);
        var figure = Figures(army)[0];
        figure.ChangeStateToDead(killType);
        Pass(1f, army);
        Assert.Equal(clip, Shown(figure));
    }

    [Theory]
    [InlineData(Soldiers, "InfantryNormalIdle")]
    [InlineData(Tanks, "VehicleIdleAnim")]
    public void Waiting_figure_sometimes_plays_another_idle_clip_and_can_still_move(uint kind, string idleClip)
    {
        var army = AddArmy(Own, kind, count: 8);
        HashSet<string> seen = [];
        for (var time = 0; time < 60; time++)
        {
            Pass(1f, army);
            seen.UnionWith(Figures(army).Select(Shown));
        }
        Assert.Contains(idleClip, seen);
        Assert.True(seen.Count > 1);
        // Wait until a figure plays another idle clip, and then move it. The figure does not finish this clip first, but starts to move
        // within two updates.
        InstancedCombatUnit? busy;
        while ((busy = Figures(army).Find(figure => Shown(figure) != idleClip)) is null) Pass(0.5f, army);
        busy.Move(new(0f, 0f, 5f), EMoveStyle.E_ForceDirNoRot, Step, isBattle: false);
        Next(busy);
        Assert.Contains("Run", Next(busy), StringComparison.Ordinal);
    }

    [Fact]
    public void Crew_sits_on_its_vehicle_and_is_animated_hidden_and_killed_with_it()
    {
        // The client asks this script for the type of the crew members.
        Admin.luaMgr.Open().RunText($$"""
            luaEntityAdminInst = {
                DataConfigUtil = { GetConfigDataCombatUnitType = function() return {{(int)ECombatUnitType.Humanoid}} end },
            }
            """);
        // The vehicle has a seat for one soldier.
        const uint MannedGuns = 21;
        const int MannedGunMesh = 6;
        AddKind(MannedGuns, MannedGunMesh, ECombatUnitType.Artillery, Gun);
        const int SeatSlot = (int)ECombatUnitDummyPointSlot.ArtillerySoldierRight;
        Vector3 seat = new(1f, 0f, -2f);
        var mesh = Admin.dataCacheComp.meshDatas[MannedGunMesh];
        mesh.attachCombatUnitDatas = [new() { armyId = (int)Soldiers, dummyPointSlot = SeatSlot }];
        mesh.DummyPointDatas = new() { [SeatSlot] = new() { additionalMatrix = Matrix.Place(seat, Quaternion.Identity, Vector3.One) } };
        var army = AddArmy(Own, MannedGuns, count: 1);
        var vehicle = Figures(army)[0];
        var soldier = vehicle.attachedInstancedCombatUnit![0];
        Pass(0.1f, army);
        Assert.Equal(seat, soldier.m_character!.GetMatrix(0).Translation);

        vehicle.TrySetAttachedCombatUnitsIsFire(isFire: true);
        Pass(0.05f, army);
        Assert.Equal("InfantryArtilleryFire", Shown(soldier));
        // The crew fires only once.
        Pass(1f, army);
        for (var i = 0; i < 10; i++)
        {
            Pass(0.05f, army);
            Assert.NotEqual("InfantryArtilleryFire", Shown(soldier));
        }

        // Figures that wait in a garrison are hidden.
        army._bindedCombatTroop!.ChangeStateToGarrionWait(default);
        Assert.False(soldier.isEnableDraw);

        vehicle.ChangeStateToDead(EKillType.eNormal);
        Assert.False(soldier.IsAlive);
    }

    /// <summary>Advances the animation of a figure and returns the name of its clip.</summary>
    string Next(InstancedCombatUnit figure, float seconds = Step)
    {
        for (var left = seconds; left > 0f; left -= Step) figure.animationSys.OnUpdate(Step);
        return Shown(figure);
    }

    /// <summary>Returns the name of the clip that a figure plays.</summary>
    string Shown(InstancedCombatUnit figure) => clips.m_animationData[figure.animationSys.GetCurAnimationStateIdx()].m_name;
}
