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
        Building.headBar!.SetHp(hp, maxHp, isActive: false);
        Pass(0.05f, depot);
        walls.GetBlock(ProduceBuildingAnimCtrl.cachedMatProperty);
        Assert.Equal(broken, ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat(ShaderMgr.propIDDestoryMin), 0.001f);
        Assert.Equal((smokes, burns, blazes), (Scenes.FindObject("Smoke(Clone)") is not null, look.buildFireSmallFx!.ActiveSelf, look.buildFireLargeFx!.ActiveSelf));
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
        look.SetHighlight(true);
        look.SetDrawAfterFwdAlpha(3000);
        look.SetAttacked(true);
        var values = ProduceBuildingAnimCtrl.cachedMatProperty;
        walls.GetBlock(values);
        Assert.Equal((2f, 6f, default), (values.GetFloat(ShaderMgr.propIDStatusParam), values.GetFloat(depthTest), values.GetColor(tint)));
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
