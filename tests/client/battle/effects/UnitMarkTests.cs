using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>The effects that accompany a troop and its figures: rings and arrows on the ground, smoke and dust.</summary>
public sealed class UnitMarkTests : SignFixture
{
    /// <summary>Resource ids of the markers for a selected troop, and of the ring for each of its figures.</summary>
    const string Ring = "FX_Army_Selected_02", Arrow = "FX_Army_Selected_Arrow", SmallRing = "FX_Army_Selected_03";

    /// <summary>Names of the clips that change the smoke of a tank between none, pale and dark.</summary>
    const string
        NoneToPale = "FX_An_Tank_Hurt_Smoke_EtoW", NoneToDark = "FX_An_Tank_Hurt_Smoke_EtoB",
        PaleToDark = "FX_An_Tank_Hurt_Smoke_WtoB", DarkToPale = "FX_An_Tank_Hurt_Smoke_BtoW";

    /// <summary>All markers. Those for an attacked troop end with "_R".</summary>
    static readonly string[] markers = [Ring, Arrow, SmallRing, Ring + "_R", Arrow + "_R", SmallRing + "_R"];

    [Fact]
    public void Markers_are_shown_for_own_selected_troops_and_for_attacked_ones()
    {
        AddMarkers();
        var army = AddArmy(Own, Tanks, count: 1, new(4f, 0f, 0f));
        var enemy = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 12f));
        // Selecting an enemy shows no markers.
        enemy.isArmySelected = true;
        Assert.Equal(("", ""), (GetMarkers(zoomLevel: 2, army, enemy), GetMarkers(zoomLevel: 1, army, enemy)));

        // An own troop has a common ring and arrow at zoom level 2, and a small ring for each figure at level 1.
        army.isArmySelected = true;
        Assert.Equal(($"{Ring} {Arrow}", SmallRing), (GetMarkers(zoomLevel: 2, army, enemy), GetMarkers(zoomLevel: 1, army, enemy)));
        // The rings of vehicles have the opacity 0.235. Their scale is the size of the vehicle, which is 0.5.
        PropertyBlock shaderValues = new();
        Find(SmallRing)!.Children[0].Object.Get<MeshRenderer>()!.GetBlock(shaderValues);
        Assert.Equal((0.235f, 0.5f), (shaderValues.GetColor(MapShader.TintColor).A, Find(SmallRing)!.LocalScale.X));

        // An attacked enemy has other markers, whose names end with "_R". The own army has none, because it is not selected any more.
        StartFight(army, enemy);
        enemy.SetIsBattle(true);
        army.isArmySelected = false;
        Assert.Equal(
            ($"{Ring}_R {Arrow}_R", $"{SmallRing}_R"), (GetMarkers(zoomLevel: 2, army, enemy), GetMarkers(zoomLevel: 1, army, enemy)));
    }

    [Fact]
    public void Markers_follow_their_troop_and_are_hidden_in_a_garrison()
    {
        AddMarkers();
        var army = AddArmy(Own, Tanks, count: 1);
        army.isArmySelected = true;
        // Updating the army at this zoom level creates the ring and the arrow.
        GetMarkers(zoomLevel: 2, army);
        army.SetObjPos(Vector3.UnitX);
        var halo = army._bindedCombatTroop!.selectedHalo!;
        // The arrow turns by 180 degrees per second, so its turn to the left takes half a second.
        halo.UpdateRot(dt: 0.25f, direction: -Vector3.UnitX);
        Assert.Equal(180f * 0.25f, Rotation.Angle(Quaternion.Identity, Find(Arrow)!.Rotation), 0.1f);
        halo.UpdateRot(dt: 1f, direction: -Vector3.UnitX);
        Assert.Equal(0f, Vector3.Distance(-Vector3.UnitX, Find(Arrow)!.Forward), 0.001f);

        // The markers of the troop follow the troop, and the small ring follows its figure.
        Assert.Equal((Vector3.UnitX, Vector3.UnitX), (Find(Ring)!.Position, Find(Arrow)!.Position));
        GetMarkers(zoomLevel: 1, army);
        Figures(army)[0].SetPosition(Vector3.UnitX);
        Assert.Equal(Vector3.UnitX, Find(SmallRing)!.Position);

        // In a garrison, there are no markers at any zoom level.
        army._bindedCombatTroop!.isInGarrison = true;
        Assert.Equal(("", ""), (GetMarkers(zoomLevel: 2, army), GetMarkers(zoomLevel: 1, army)));

        // The next troop reuses the objects of the markers.
        army._bindedCombatTroop!.isInGarrison = false;
        GetMarkers(zoomLevel: 2, army);
        MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        army = AddArmy(Own, Tanks, count: 1);
        army.isArmySelected = true;
        Assert.Equal(($"{Ring} {Arrow}", SmallRing), (GetMarkers(zoomLevel: 2, army), GetMarkers(zoomLevel: 1, army)));
    }

    [Fact]
    public void Smoke_of_a_tank_changes_with_its_hit_points_and_follows_the_tank()
    {
        var (army, tank) = AddSmokingTank();
        // With more than 60 hit points, the tank has no smoke. With 21 to 60, its smoke is pale, and with 20 or less, it is dark.
        string[] expectedClips = ["", NoneToPale, PaleToDark, DarkToPale, "", NoneToDark];
        Assert.Equal(expectedClips, ((int[])[61, 60, 20, 21, 61, 10]).Select(GetClipForHp));

        // Teleport the tank to (3, 0, 0), where it looks to the right. The smoke rises at a distance of 1 behind the tank.
        army._bindedCombatTroop!.ChangeStateToGarrison(inPos: [3f, 0f, 0f], inRot: [1f, 0f, 0f], isTeleport: true);
        Pass(0.2f, army);
        Assert.Equal(0f, Vector3.Distance(new(2f, 0f, 0f), Find("Smoke")!.Position), 0.001f);

        string GetClipForHp(int hp)
        {
            tank.UIHp = hp;
            tank.LogicHp = hp;
            Pass(0.05f, army);
            return Find("Smoke")?.Object.Get<Animation>()!.States.Single(static state => state.IsPlaying).Name ?? "";
        }
    }

    [Theory]
    [InlineData("the camera moves away")]
    [InlineData("the tank dies")]
    [InlineData("the army is removed")]
    public void Smoke_of_a_tank_disappears_when(string change)
    {
        // With 10 of its 100 hit points, the tank shows smoke.
        var (army, tank) = AddSmokingTank();
        tank.UIHp = 10;
        tank.LogicHp = 10;
        Pass(0.05f, army);
        Assert.NotNull(Find("Smoke"));
        if (change == "the camera moves away") SetZoomLevel(3);
        else if (change == "the tank dies") tank.ChangeStateToDead(EKillType.eNormal);
        else MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        Pass(0.05f, army);
        Assert.Null(Find("Smoke"));
    }

    [Fact]
    public void Reference_to_an_effect_is_empty_after_its_object_was_reused()
    {
        AddTemplate("Puff", GameObject.Template("Puff"));
        var puff = Spawn("Puff");
        LentFx reference = new(puff);
        Assert.Same(puff, reference.Object);

        // The reference compares the times at which the pool has handed out the object, so let some time pass.
        Pass(0.1f);
        // The effect returns to its pool, and the next effect gets the same object.
        ResourcesUtil.DespawnGameObj(puff, moveOutOfCamera: false, reparent: true);
        Assert.Same(puff, Spawn("Puff"));
        Assert.Null(reference.Object);
    }

    [Fact]
    public void Dust_behind_a_vehicle_fades_in_when_it_starts_and_out_when_it_stops()
    {
        SetZoomLevel(1);
        // The effect consists of dust and fumes. Curves define their emission rates while the vehicle starts (fade in) and stops (fade
        // out): the dust reaches a rate of 8 within a second, and the fumes reach 3.
        var dust = GameObject.Template("Dust");
        var fumes = GameObject.Template("fumes");
        fumes.Transform.SetParent(dust.Transform);
        dust.Add<VehicleSmokeParticle>(made =>
        {
            made.ListPSA = [dust.Add<ParticleSystem>()];
            made.CurveFadeInA = Curve.Straight((0f, 0f), (1f, 8f));
            made.CurveFadeOutA = Curve.Straight((0f, 8f), (1f, 0f));
            made.ListPSB = [fumes.Add<ParticleSystem>()];
            made.CurveFadeInB = Curve.Straight((0f, 0f), (1f, 3f));
            made.RemoveTime = 2f;
        });
        AddTemplate("Dust", dust);
        Admin.dataCacheComp.meshDatas[MeshOfTanks].DicRunSmokeResId = new() { [AreaUtil.Biome] = "Dust" };
        var (_, tank) = AddTank(ECombatUnitDummyPointSlot.RunSmokePoint);
        tank.GenerateStartEngineSmoke();
        Pass(0.5f);
        Assert.Equal(8f * 0.5f, GetDustRate(), 1f);
        Pass(1f);
        var fumesRate = Find("Dust")!.Children[0].Object.Get<ParticleSystem>()!.EmissionRate;
        Assert.Equal((8f, 3f), (GetDustRate(), fumesRate));

        // The dust stays at a distance of 1 behind the tank, and disappears when the camera is far away.
        tank.SetPosition(Vector3.UnitX);
        tank.DrawSelf();
        tank.UpdateRunSmoke();
        Assert.Equal(Vector3.UnitX - Vector3.UnitZ, Find("Dust")!.Position);
        SetZoomLevel(4);
        tank.UpdateRunSmoke();
        Assert.Null(Find("Dust"));

        // When the tank stops, the dust fades within one second.
        SetZoomLevel(1);
        tank.UpdateRunSmoke();
        tank.GenerateStopEngineSmoke();
        Pass(0.75f);
        Assert.Equal(8f * 0.25f, GetDustRate(), 1f);
        Pass(2f);
        Assert.Null(Find("Dust"));

        static float GetDustRate() => Find("Dust")!.Object.Get<ParticleSystem>()!.EmissionRate;
    }

    [Fact]
    public void Remaining_effect_is_released_after_its_delay_or_when_the_map_changes()
    {
        AddTemplate("Puff", GameObject.Template("Puff"));
        var puff = Spawn("Puff");
        // The second call replaces the delay of 2 seconds by one of 4 seconds.
        Admin.residualBodySys.AddFx("Puff", puff, delayRemoveTime: 2f);
        Admin.residualBodySys.AddFx("Puff", puff, delayRemoveTime: 4f);
        Pass(3f);
        Assert.NotNull(Find("Puff"));
        Pass(1.5f);
        Assert.Null(Find("Puff"));

        // A change of the map releases the effect long before its delay is over.
        Admin.residualBodySys.AddFx("Puff", Spawn("Puff"), delayRemoveTime: 9f);
        Admin.OnChangeMap();
        Assert.Null(Find("Puff"));
    }

    static GameObject Spawn(string effect) => ResourcesUtil.SpawnFromResId(effect, null, default, Quaternion.Identity, Vector3.One)!;

    /// <summary>Returns the object that was spawned with a resource id, or null when there is no active one.</summary>
    static Transform? Find(string effect) => Scenes.FindObject($"{effect}(Clone)")?.Transform;

    /// <summary>Adds the resources of all markers. Each of them has a ring with a renderer.</summary>
    void AddMarkers()
    {
        foreach (var marker in markers)
        {
            GameObject template = GameObject.Template(marker), ring = GameObject.Template("ring");
            ring.Add<MeshRenderer>();
            ring.Transform.SetParent(template.Transform);
            AddTemplate(marker, template);
        }
    }

    /// <summary>Updates the armies at a zoom level, and returns the resource ids of the markers that are visible then.</summary>
    string GetMarkers(int zoomLevel, params BaseUnit[] armies)
    {
        SetZoomLevel(zoomLevel);
        Pass(0.2f, armies);
        return string.Join(' ', markers.Where(static marker => Find(marker) is not null));
    }

    /// <summary>Adds a tank that shows smoke when it is damaged.</summary>
    (BaseUnit Army, InstancedCombatUnit Tank) AddSmokingTank()
    {
        // Smoke is shown only at the two nearest zoom levels.
        SetZoomLevel(1);
        var smoke = GameObject.Template("Smoke");
        string[] clips = [NoneToPale, NoneToDark, PaleToDark, DarkToPale];
        smoke.Add<Animation>(made => made.Clips = [.. clips.Select(static clip => new AnimationClip { Name = clip, Length = 9f })]);
        // At the normal quality level, the client adds "_hd" to the configured id of the effect.
        AddTemplate("Smoke_hd", smoke);
        Admin.dataCacheComp.meshDatas[MeshOfTanks].HardDamageFxResId = "Smoke";
        return AddTank(ECombatUnitDummyPointSlot.HardInjuredSmoke);
    }

    /// <summary>Adds a tank whose mesh has one named point, at a distance of 1 behind the tank.</summary>
    (BaseUnit Army, InstancedCombatUnit Tank) AddTank(ECombatUnitDummyPointSlot pointSlot)
    {
        AddFigureMesh();
        var placeBehindTank = Matrix.Place(-Vector3.UnitZ, Quaternion.Identity, Vector3.One);
        CombatUnitDummyPoint point = new() { additionalMatrix = placeBehindTank };
        Admin.dataCacheComp.meshDatas[MeshOfTanks].DummyPointDatas = new() { [(int)pointSlot] = point };
        var army = AddArmy(Own, Tanks, count: 1);
        var tank = Figures(army)[0];
        // A figure is drawn only when it plays a clip.
        tank.PlayAnimation(0, looping: true, transitionTime: 0f, speedScale: 1f);
        return (army, tank);
    }
}
