using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>What goes with a troop and its figures: rings and arrows, smoke and dust.</summary>
public sealed class UnitMarkTests : SignFixture
{
    const string Ring = "FX_Army_Selected_02", Arrow = "FX_Army_Selected_Arrow", SmallRing = "FX_Army_Selected_03";

    static readonly string[] marks = [Ring, Arrow, SmallRing, Ring + "_R", Arrow + "_R", SmallRing + "_R"];

    [Fact]
    public void Who_is_selected_or_attacked_stands_in_a_ring()
    {
        AddMarks();
        var (army, foe) = (AddArmy(Own, Tanks, 1, new(4f, 0f, 0f)), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 12f)));
        foe.isArmySelected = true;
        Assert.Equal(("", ""), (Marks(2, army, foe), Marks(1, army, foe)));
        army.isArmySelected = true;
        Assert.Equal(($"{Ring} {Arrow}", SmallRing), (Marks(2, army, foe), Marks(1, army, foe)));
        PropertyBlock shown = new();
        Find(SmallRing)!.Children[0].Object.Get<MeshRenderer>()!.GetBlock(shown);
        Assert.Equal((0.235f, 0.5f), (shown.GetColor(MapShader.TintColor).A, Find(SmallRing)!.LocalScale.X));
        Meet(army, foe);
        foe.SetIsBattle(true);
        army.isArmySelected = false;
        Assert.Equal(($"{Ring}_R {Arrow}_R", $"{SmallRing}_R"), (Marks(2, army, foe), Marks(1, army, foe)));
    }

    [Fact]
    public void Rings_go_with_their_army_hide_in_a_garrison_and_serve_the_next_one()
    {
        AddMarks();
        var army = AddArmy(Own, Tanks, 1, default);
        army.isArmySelected = true;
        Marks(2, army);
        army.SetObjPos(Vector3.UnitX);
        var halo = army._bindedCombatTroop!.selectedHalo!;
        halo.UpdateRot(0.25f, -Vector3.UnitX);
        Assert.Equal(45f, Rotation.Angle(Quaternion.Identity, Find(Arrow)!.Rotation), 0.1f);
        halo.UpdateRot(1f, -Vector3.UnitX);
        Assert.Equal(0f, Vector3.Distance(-Vector3.UnitX, Find(Arrow)!.Forward), 0.001f);
        Assert.Equal((Vector3.UnitX, Vector3.UnitX), (Find(Ring)!.Position, Find(Arrow)!.Position));
        Marks(1, army);
        Figures(army)[0].SetPosition(Vector3.UnitX);
        Assert.Equal(Vector3.UnitX, Find(SmallRing)!.Position);
        army._bindedCombatTroop!.isInGarrison = true;
        Assert.Equal(("", ""), (Marks(2, army), Marks(1, army)));

        army._bindedCombatTroop!.isInGarrison = false;
        Marks(2, army);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        army = AddArmy(Own, Tanks, 1, default);
        army.isArmySelected = true;
        Assert.Equal(($"{Ring} {Arrow}", SmallRing), (Marks(2, army), Marks(1, army)));
    }

    [Fact]
    public void A_tank_smokes_the_more_the_worse_it_is_and_takes_its_smoke_along()
    {
        var (army, tank) = AddSmokingTank();
        Assert.Equal(["", "EtoW", "WtoB", "BtoW", "", "EtoB"], ((int[])[61, 60, 20, 21, 61, 10]).Select(Change));
        army._bindedCombatTroop!.ChangeStateToGarrison([3f, 0f, 0f], [1f, 0f, 0f], isTeleport: true);
        Pass(0.2f, army);
        Assert.Equal(0f, Vector3.Distance(new(2f, 0f, 0f), Find("Smoke")!.Position), 0.001f);

        string Change(int hp)
        {
            tank.UIHp = tank.LogicHp = hp;
            Pass(0.05f, army);
            return Find("Smoke")?.Object.Get<Animation>()!.States.Single(static state => state.IsPlaying).Name[^4..] ?? "";
        }
    }

    [Theory]
    [InlineData("from afar")]
    [InlineData("once it is dead")]
    [InlineData("once it has gone")]
    public void Nobody_sees_the_smoke_of_a_tank(string when)
    {
        var (army, tank) = AddSmokingTank();
        tank.UIHp = tank.LogicHp = 10;
        Pass(0.05f, army);
        Assert.NotNull(Find("Smoke"));
        if (when == "from afar") SetLevel(3);
        else if (when == "once it is dead") tank.ChangeStateToDead(EKillType.eNormal);
        else MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Pass(0.05f, army);
        Assert.Null(Find("Smoke"));
    }

    [Fact]
    public void An_effect_that_its_pool_has_lent_anew_is_nobody_elses()
    {
        AddTemplate("Puff", GameObject.Template("Puff"));
        var puff = Spawn("Puff");
        LentFx lent = new(puff);
        Assert.Same(puff, lent.Object);
        Pass(0.1f);
        ResourcesUtil.DespawnGameObj(puff, moveOutOfCamera: false, reparent: true);
        Assert.Same(puff, Spawn("Puff"));
        Assert.Null(lent.Object);
    }

    [Fact]
    public void The_dust_behind_a_vehicle_grows_and_fades_with_its_drive()
    {
        SetLevel(1);
        var dust = GameObject.Template("Dust");
        var fumes = GameObject.Template("fumes");
        fumes.Transform.SetParent(dust.Transform);
        dust.Add<VehicleSmokeParticle>(made =>
        {
            (made.ListPSA, made.CurveFadeInA, made.CurveFadeOutA) = ([dust.Add<ParticleSystem>()], Curve.Straight((0f, 0f), (1f, 8f)), Curve.Straight((0f, 8f), (1f, 0f)));
            (made.ListPSB, made.CurveFadeInB, made.RemoveTime) = ([fumes.Add<ParticleSystem>()], Curve.Straight((0f, 0f), (1f, 3f)), 2f);
        });
        AddTemplate("Dust", dust);
        Admin.dataCacheComp.meshDatas[1].DicRunSmokeResId = new() { [AreaUtil.Biome] = "Dust" };
        var (_, tank) = AddTank(ECombatUnitDummyPointSlot.RunSmokePoint);
        tank.GenerateStartEngineSmoke();
        Pass(0.5f);
        Assert.Equal(4f, Rate(), 1f);
        Pass(1f);
        Assert.Equal((8f, 3f), (Rate(), Find("Dust")!.Children[0].Object.Get<ParticleSystem>()!.EmissionRate));
        tank.SetPosition(Vector3.UnitX);
        tank.DrawSelf();
        tank.UpdateRunSmoke();
        Assert.Equal(new Vector3(1f, 0f, -1f), Find("Dust")!.Position);
        SetLevel(4);
        tank.UpdateRunSmoke();
        Assert.Null(Find("Dust"));
        SetLevel(1);
        tank.UpdateRunSmoke();
        tank.GenerateStopEngineSmoke();
        Pass(0.75f);
        Assert.Equal(2f, Rate(), 1f);
        Pass(2f);
        Assert.Null(Find("Dust"));

        static float Rate() => Find("Dust")!.Object.Get<ParticleSystem>()!.EmissionRate;
    }

    [Fact]
    public void What_is_left_stays_for_its_time_or_until_another_map_comes()
    {
        AddTemplate("Puff", GameObject.Template("Puff"));
        for (var time = 1f; time <= 2f; time++) Admin.residualBodySys.AddFx("Puff", Find("Puff")?.Object ?? Spawn("Puff"), 2f * time);
        Pass(3f);
        Assert.NotNull(Find("Puff"));
        Pass(1.5f);
        Assert.Null(Find("Puff"));
        Admin.residualBodySys.AddFx("Puff", Spawn("Puff"), 9f);
        Admin.OnChangeMap();
        Assert.Null(Find("Puff"));
    }

    static GameObject Spawn(string effect) => ResourcesUtil.SpawnFromResId(effect, null, default, Quaternion.Identity, Vector3.One)!;
    static Transform? Find(string effect) => Scenes.FindObject($"{effect}(Clone)")?.Transform;

    void AddMarks()
    {
        foreach (var mark in marks)
        {
            GameObject template = GameObject.Template(mark), ring = GameObject.Template("ring");
            ring.Add<MeshRenderer>();
            ring.Transform.SetParent(template.Transform);
            AddTemplate(mark, template);
        }
    }

    /// <summary>What is seen of them at a zoom level.</summary>
    string Marks(int level, params BaseUnit[] armies)
    {
        SetLevel(level);
        Pass(0.2f, armies);
        return string.Join(' ', marks.Where(static mark => Find(mark) is not null));
    }

    (BaseUnit Army, InstancedCombatUnit Tank) AddSmokingTank()
    {
        SetLevel(1);
        var smoke = GameObject.Template("Smoke");
        smoke.Add<Animation>(made => made.Clips = [.. ((string[])["EtoW", "EtoB", "WtoB", "BtoW"]).Select(static change => new AnimationClip { Name = $"FX_An_Tank_Hurt_Smoke_{change}", Length = 9f })]);
        AddTemplate("Smoke_hd", smoke);
        Admin.dataCacheComp.meshDatas[1].HardDamageFxResId = "Smoke";
        return AddTank(ECombatUnitDummyPointSlot.HardInjuredSmoke);
    }

    /// <param name="slot">Lies one metre behind it.</param>
    (BaseUnit Army, InstancedCombatUnit Tank) AddTank(ECombatUnitDummyPointSlot slot)
    {
        AddDoll();
        Admin.dataCacheComp.meshDatas[1].DummyPointDatas = new() { [(int)slot] = new() { additionalMatrix = Matrix.Place(-Vector3.UnitZ, Quaternion.Identity, Vector3.One) } };
        var army = AddArmy(Own, Tanks, 1, default);
        var tank = Figures(army)[0];
        tank.PlayAnimation(0, looping: true, 0f, 1f);
        return (army, tank);
    }
}
