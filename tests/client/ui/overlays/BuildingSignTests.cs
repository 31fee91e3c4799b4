using Trelm.Battle;
using Trelm.Content;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class BuildingSignTests : SignFixture
{
    static readonly ShaderProperty tint = "_TintCol", depthTest = "_ZTest";

    readonly GameObject bar = new("bar"), model = new("model");
    readonly ProduceBuildingAnimCtrl look;
    readonly MeshRenderer walls;
    readonly BaseUnit depot;

    public BuildingSignTests()
    {
        ShaderMgr.InitPropID();
        AddTemplate("Smoke", GameObject.Template("Smoke"));
        Admin.dataCacheComp.buildingDatas[7] = new() { id = 7, damage_eff = "Smoke" };
        walls = model.Add<MeshRenderer>(walls => walls.SharedMaterials = [new(Shader.Find("Lit"))]);
        look = model.Add<ProduceBuildingAnimCtrl>(look =>
            (look.m_HighlightRenders, look.buildFireSmallFx, look.buildFireLargeFx) = ([walls], new GameObject("small"), new GameObject("large")));
        depot = DataCacheUtil.CreateBaseUnit(BaseUnit.Building);
        depot.SetOwnerIdAndUniqueId(Foe, 5);
        depot.CreateTickGroup();
        MapUnitUtil.AddUnitFromLua(Foe, 5, depot);
        depot.CreateCombatBuilding(7, Tanks);
        Building.SetObjectFromLua("", model);
        Building.InitHeadBar(bar, bar.Add<UIImage>());
        depot.UpdateCombatBuilding(100, 0, 100, isBattle: false);
        depot.OnCreated();
    }

    CombatBuildingIns Building => depot._bindedCombatBuilding!;

    [Fact]
    public void The_bar_is_seen_while_it_matters()
    {
        Assert.False(Shown());
        Building.headBar!.SetHp(90, 100, isActive: true);
        Assert.True(Shown());
        SetLevel(4);
        Assert.False(Shown());
        Building.ShowHeadBar(1f);
        Assert.True(Shown());
        Building.isEnableDraw = false;
        Assert.False(Shown());
        (Building.isEnableDraw, Admin.dataCacheComp.zoomLv) = (true, 2);
        Pass(11f, depot);
        Assert.False(Shown());
        depot.SetIsBattle(true);
        Assert.True(Shown());
        Building.isHpActive = false;
        Assert.False(Shown());

        bool Shown()
        {
            Pass(0.05f, depot);
            return bar.ActiveSelf;
        }
    }

    [Theory]
    [InlineData(100, 100, 0f, false, false, false)]
    [InlineData(50, 100, 0.5f, false, true, false)]
    [InlineData(49, 100, 0.51f, true, true, false)]
    [InlineData(20, 100, 0.8f, true, false, true)]
    [InlineData(0, 0, 0f, false, false, false)]       // a village has nothing to lose
    public void It_looks_as_broken_as_it_is(int hp, int maxHp, float broken, bool smokes, bool burns, bool blazes)
    {
        var tower = new GameObject("tower").Add<ProduceBuildingAnimCtrl>(static tower => tower.buildFireLargeFx = new GameObject("blaze"));
        Building.extraRenderCtrl.Add(tower);
        Building.SetRot(Rotation.Euler(0f, 90f, 0f));
        Building.headBar!.SetHp(hp, maxHp, isActive: false);
        Pass(0.05f, depot);
        walls.GetBlock(ProduceBuildingAnimCtrl.cachedMatProperty);
        Assert.Equal(broken, ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat(ShaderMgr.propIDDestoryMin), 0.001f);
        Assert.Equal(1f - broken, bar.Get<UIImage>()!.fillAmount, 0.001f);
        Assert.Equal(broken > 0.7f, bar.Get<UIImage>()!.color == BattleConst.ColHeadBarAgony);
        if (smokes) Assert.Equal(90f, Scenes.FindObject("Smoke(Clone)")!.Transform.Euler.Y, 0.01f);
        Assert.Equal(blazes, tower.buildFireLargeFx!.ActiveSelf);
        Assert.Equal((smokes, burns, blazes), (Scenes.FindObject("Smoke(Clone)") is not null, look.buildFireSmallFx!.ActiveSelf, look.buildFireLargeFx!.ActiveSelf));
    }

    [Fact]
    public void A_building_that_goes_takes_its_smoke_along_and_the_scripts_hear_of_it()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtRemoveCombatBuildingUI = function(owner, id) gone = owner .. id end } }");
        Building.headBar!.SetHp(10, 100, isActive: false);
        Pass(0.05f, depot);
        MapUnitUtil.RemoveUnitFromLua(Foe, 5);
        Assert.Equal(("25", null), (scripts.RunText<string>("return gone"), Scenes.FindObject("Smoke(Clone)")));
    }

    [Fact]
    public void A_growing_fire_takes_over_from_the_small_one()
    {
        look.SetDestroyFactorByHP(0.5f);
        look.SetDestroyFactorByHP(0.8f);
        Assert.Equal((true, true), Fires());
        GameLoop.Step(1.1f);
        GameLoop.Step(0.1f);
        Assert.Equal((false, true), Fires());
        look.SetDestroyFactorByHP(0f);
        Assert.Equal((false, false), Fires());

        (bool, bool) Fires() => (look.buildFireSmallFx!.ActiveSelf, look.buildFireLargeFx!.ActiveSelf);
    }

    [Fact]
    public void It_works_while_something_is_made_and_nothing_burns()
    {
        var smoke = new GameObject("chimney");
        var clips = model.Add<Animation>(made => made.Clips = [new() { Name = "work", Length = 9f }, new() { Name = "rest", Length = 9f }]);
        (look.m_Animation, look.m_ProduceAnimName, look.m_NormalAnimName, look.m_ProduceObject) = (clips, "work", "rest", [smoke]);
        look.ChangeStateToProduce(true);
        Assert.Equal((true, true), Works());
        look.SetDestroyFactorByHP(0.5f);
        Assert.Equal((false, false), Works());
        look.SetDestroyFactorByHP(0f);
        look.ChangeStateToProduce(false);
        Assert.Equal((false, false), Works());
        // without a clip for it, whatever plays stands still
        look.m_NormalAnimName = "";
        look.ChangeStateToProduce(false);
        Assert.Equal(0f, clips.States[0].Speed);

        (bool, bool) Works() => (clips.IsPlayingClip("work"), smoke.ActiveSelf);
    }

    [Fact]
    public void Small_things_are_seen_from_near_alone()
    {
        GameObject arrow = new("arrow"), rail = new("rail", typeof(MeshRenderer));
        (look.arrowObj, look.hideRenders) = (arrow, [rail.Get<MeshRenderer>()]);
        look.SetArrowActive(true);
        foreach (var (height, isSeen) in new[] { (50f, true), (60f, false) })
        {
            View.Transform.Position = new(0f, height, 0f);
            GameLoop.Step(0.1f);
            look.UpdateHideRenders();
            Assert.Equal((isSeen, isSeen), (arrow.ActiveSelf, rail.Get<MeshRenderer>()!.Enabled));
        }
    }

    [Fact]
    public void Health_changes_nothing_while_the_look_fades()
    {
        look.FadeDestroyFactor(1f, 0.5f);
        look.SetDestroyFactorByHP(0f);
        GameLoop.Step(0.1f);
        Assert.InRange(Broken(), 0.05f, 0.5f);
        for (var i = 0; i < 6; i++) GameLoop.Step(0.1f);
        Assert.Equal(1f, Broken());
        look.SetDestroyFactorByHP(0.25f);
        Assert.Equal(0.25f, Broken());
        look.SetDestroyFactor(0.5f, allowHpControl: false);
        look.SetDestroyFactorByHP(0f);
        Assert.Equal(0.5f, Broken());

        float Broken()
        {
            walls.GetBlock(ProduceBuildingAnimCtrl.cachedMatProperty);
            return ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat(ShaderMgr.propIDDestoryMin);
        }
    }

    [Fact]
    public void What_a_renderer_was_told_stays_its_own()
    {
        var village = new GameObject("village").Add<ProduceVillageAnimCtrl>(village => village.m_rdFlag = village.Object.Add<MeshRenderer>());
        village.SetVillageFlag(null, Color.Red);
        var values = ProduceBuildingAnimCtrl.cachedMatProperty;
        look.SetHighlight(true);
        walls.GetBlock(values);
        Assert.Equal(1f, values.GetFloat(ShaderMgr.propIDStatusParam));
        look.SetUpgradeBuildingHighlight(true);
        look.SetDrawAfterFwdAlpha(3000);
        look.SetAttacked(true);
        look.villiageAoRenders = [walls];
        look.SetVilliageAO(3);
        walls.GetBlock(values);
        Assert.Equal((2f, 1f, 3f), (values.GetFloat(ShaderMgr.propIDStatusParam), values.GetFloat(ShaderMgr.propIDStatusLevel), values.GetFloat(ShaderMgr.propIDAOSel)));
        Assert.Equal((6f, default), (values.GetFloat(depthTest), values.GetColor(tint)));
        village.m_rdFlag!.GetBlock(values);
        Assert.Equal((0f, Color.Red), (values.GetFloat(depthTest), values.GetColor(tint)));
    }

    [Fact]
    public void A_shared_material_gets_its_queue_back_from_its_last_user()
    {
        var material = walls.SharedMaterial!;
        var own = material.RenderQueue;
        var twin = new GameObject("twin");
        twin.Add<MeshRenderer>(walls => walls.SharedMaterials = [material]);
        var second = twin.Add<ProduceBuildingAnimCtrl>();
        look.SetDrawAfterFwdAlpha(3000);
        second.SetDrawAfterFwdAlpha(3001);
        look.SetDrawAfterFwdAlpha(3000);
        look.ClearDrawAfterFwdAlpha();
        Assert.NotEqual(own, material.RenderQueue);
        EngineObject.DestroyNow(twin);
        Assert.Equal(own, material.RenderQueue);
    }
}
