using Trelm.Battle;
using Trelm.Content;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the bar above an enemy's depot, and how damaged its model looks.</summary>
public sealed class BuildingSignTests : SignFixture
{
    const uint DepotId = 5;

    /// <summary>Share of lost hit points, from 0 to 1, of a building that has all its hit points.</summary>
    const float Undamaged = 0f;

    static readonly ShaderProperty tint = "_TintCol", depthTest = "_ZTest";

    readonly GameObject bar = new("bar"), model = new("model");
    readonly ProduceBuildingAnimCtrl look;
    readonly MeshRenderer walls;
    readonly BaseUnit depot;

    /// <summary>Creates the depot, which is undamaged, with its model and its bar.</summary>
    public BuildingSignTests()
    {
        // Buildings of the kind 7 smoke when they are badly damaged.
        const int DepotKind = 7;
        ShaderMgr.InitPropID();
        AddTemplate("Smoke", GameObject.Template("Smoke"));
        Admin.dataCacheComp.buildingDatas[DepotKind] = new() { id = DepotKind, damage_eff = "Smoke" };
        walls = model.Add<MeshRenderer>(walls => walls.SharedMaterials = [new(Shader.Find("Lit"))]);
        look = model.Add<ProduceBuildingAnimCtrl>(added =>
        {
            added.m_HighlightRenders = [walls];
            added.buildFireSmallFx = new GameObject("small");
            added.buildFireLargeFx = new GameObject("large");
        });
        depot = DataCacheUtil.CreateBaseUnit(BaseUnit.Building);
        depot.SetOwnerIdAndUniqueId(Foe, DepotId);
        depot.CreateTickGroup();
        MapUnitUtil.AddUnitFromLua(Foe, DepotId, depot);
        // A building gets its weapons from an army configuration. These tests need no weapons, so any configuration will do.
        depot.CreateCombatBuilding(DepotKind, armyDataId: Tanks);
        Building.SetObjectFromLua("", model);
        Building.InitHeadBar(bar, bar.Add<UIImage>());
        depot.UpdateCombatBuilding(serverHp: 100, recoverTs: 0, maxHp: 100, isBattle: false);
        depot.OnCreated();
    }

    CombatBuildingIns Building => depot._bindedCombatBuilding!;

    [Fact]
    public void Bar_of_a_building_is_visible_in_battle_and_after_a_hit()
    {
        // After a hit, isActive makes the bar appear.
        Assert.False(Shown());
        Building.headBar!.SetHp(90, 100, isActive: true);
        Assert.True(Shown());

        // From far away, the bar is hidden unless a script asks for it, here for one second.
        SetZoomLevel(4);
        Assert.False(Shown());
        Building.ShowHeadBar(duration: 1f);
        Assert.True(Shown());

        // A building that is not drawn has no bar.
        Building.isEnableDraw = false;
        Assert.False(Shown());
        Building.isEnableDraw = true;

        // Near the ground, the bar is visible until ten seconds after the hit.
        SetZoomLevel(2);
        Pass(11f, depot);
        Assert.False(Shown());

        // In battle, the bar is visible without a hit, unless the scripts have switched it off.
        depot.SetIsBattle(true);
        Assert.True(Shown());
        Building.isHpActive = false;
        Assert.False(Shown());

        // Updates the building, and returns true when its bar is visible.
        bool Shown()
        {
            Pass(0.05f, depot);
            return bar.ActiveSelf;
        }
    }

    /// <summary>
    /// The building smokes when less than half of its hit points is left. It has a small fire when less than two thirds are left, and a
    /// large one instead when less than one third is left.
    /// </summary>
    [Theory]
    [InlineData(100, 100, 0f, false, false, false)]
    [InlineData(50, 100, 0.5f, false, true, false)]
    [InlineData(49, 100, 0.51f, true, true, false)]
    [InlineData(20, 100, 0.8f, true, false, true)]
    [InlineData(0, 0, 0f, false, false, false)]       // A village has no hit points.
    public void Building_looks_more_damaged_the_fewer_hit_points_it_has(
        int hp, int maxHp, float damage, bool hasSmoke, bool hasSmallFire, bool hasLargeFire)
    {
        var tower = new GameObject("tower").Add<ProduceBuildingAnimCtrl>(static tower => tower.buildFireLargeFx = new GameObject("blaze"));
        Building.extraRenderCtrl.Add(tower);
        Building.SetRot(Rotation.Euler(0f, 90f, 0f));
        Building.headBar!.SetHp(hp, maxHp, isActive: false);
        Pass(0.05f, depot);

        // The shader of the walls gets the lost share of the hit points, and the bar shows the remaining one.
        walls.GetBlock(ProduceBuildingAnimCtrl.cachedMatProperty);
        Assert.Equal(damage, ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat(ShaderMgr.propIDDestoryMin), 0.001f);
        Assert.Equal(1f - damage, bar.Get<UIImage>()!.fillAmount, 0.001f);
        // The bar has the colour for the worst state when at most a fifth of the hit points is left.
        Assert.Equal(damage >= 0.8f, bar.Get<UIImage>()!.color == BattleConst.ColHeadBarAgony);

        // The smoke is turned like the building. The tower, which is a part of the building, has a large fire of its own.
        var smoke = Scenes.FindObject("Smoke(Clone)");
        if (hasSmoke) Assert.Equal(90f, smoke!.Transform.Euler.Y, 0.01f);
        Assert.Equal(hasLargeFire, tower.buildFireLargeFx!.ActiveSelf);
        var fires = (look.buildFireSmallFx!.ActiveSelf, look.buildFireLargeFx!.ActiveSelf);
        Assert.Equal((hasSmoke, (hasSmallFire, hasLargeFire)), (smoke is not null, fires));
    }

    [Fact]
    public void Removed_building_releases_its_smoke_and_notifies_the_scripts()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("""
            luaEntityAdminInst = { ClientMsgUtil = { TrigEvtRemoveCombatBuildingUI = function(owner, id) gone = owner .. id end } }
            """);
        // With a tenth of its hit points, the building smokes.
        Building.headBar!.SetHp(10, 100, isActive: false);
        Pass(0.05f, depot);
        MapUnitUtil.RemoveUnitFromLua(Foe, DepotId);
        // The scripts have received the owner and the id of the building, and the smoke has disappeared.
        Assert.Equal(($"{Foe}{DepotId}", null), (scripts.RunText<string>("return gone"), Scenes.FindObject("Smoke(Clone)")));
    }

    [Fact]
    public void Large_fire_replaces_the_small_one()
    {
        // First half of the hit points is lost, and then most of them. The small fire burns on for a second, so that the large one does not
        // replace it abruptly.
        look.SetDestroyFactorByHP(0.5f);
        look.SetDestroyFactorByHP(0.8f);
        Assert.Equal((true, true), Fires());
        // After this second, the small fire has ended. It must not come back in the next frame.
        GameLoop.Step(1.1f);
        GameLoop.Step(0.1f);
        Assert.Equal((false, true), Fires());

        // The repaired building does not burn.
        look.SetDestroyFactorByHP(Undamaged);
        Assert.Equal((false, false), Fires());

        // Returns whether the small and the large fire burn.
        (bool Small, bool Large) Fires() => (look.buildFireSmallFx!.ActiveSelf, look.buildFireLargeFx!.ActiveSelf);
    }

    [Fact]
    public void Production_animation_plays_only_in_an_undamaged_building()
    {
        var smoke = new GameObject("chimney");
        var clips = model.Add<Animation>(static added =>
            added.Clips = [new() { Name = "work", Length = 9f }, new() { Name = "rest", Length = 9f }]);
        look.m_Animation = clips;
        look.m_ProduceAnimName = "work";
        look.m_NormalAnimName = "rest";
        look.m_ProduceObject = [smoke];

        // The undamaged building produces something.
        look.ChangeStateToProduce(true);
        Assert.Equal((true, true), Works());

        // The building has lost half of its hit points.
        look.SetDestroyFactorByHP(0.5f);
        Assert.Equal((false, false), Works());

        // The building is repaired, but produces nothing.
        look.SetDestroyFactorByHP(Undamaged);
        look.ChangeStateToProduce(false);
        Assert.Equal((false, false), Works());

        // Without a clip for the normal state, the clip for the production is paused instead.
        look.m_NormalAnimName = "";
        look.ChangeStateToProduce(false);
        Assert.Equal(0f, clips["work"]!.Speed);

        // Returns whether the clip for the production plays, and whether the chimney is visible.
        (bool, bool) Works() => (clips.IsPlayingClip("work"), smoke.ActiveSelf);
    }

    [Fact]
    public void Small_details_are_hidden_from_far_away()
    {
        GameObject arrow = new("arrow"), rail = new("rail", typeof(MeshRenderer));
        look.arrowObj = arrow;
        look.hideRenders = [rail.Get<MeshRenderer>()];
        look.SetArrowActive(true);
        // The details disappear above a height of 55.
        foreach (var (height, isVisible) in new[] { (50f, true), (60f, false) })
        {
            View.Transform.Position = new(0f, height, 0f);
            GameLoop.Step(0.1f);
            look.UpdateHideRenders();
            Assert.Equal((isVisible, isVisible), (arrow.ActiveSelf, rail.Get<MeshRenderer>()!.Enabled));
        }
    }

    [Fact]
    public void Hit_points_do_not_change_the_look_of_a_building_during_a_fade()
    {
        // A fade makes the building look completely destroyed within half a second. The building still has all its hit points, but this
        // does not stop the fade.
        look.FadeDestroyFactor(toVal: 1f, fadeTime: 0.5f);
        look.SetDestroyFactorByHP(Undamaged);
        GameLoop.Step(0.1f);
        Assert.InRange(VisibleDamage(), 0.05f, 0.5f);
        for (var i = 0; i < 6; i++) GameLoop.Step(0.1f);
        Assert.Equal(1f, VisibleDamage());

        // After the fade, the hit points decide again. A quarter of them is lost.
        look.SetDestroyFactorByHP(0.25f);
        Assert.Equal(0.25f, VisibleDamage());

        // A script can also set the damage in such a way that hit points do not change it any more.
        look.SetDestroyFactor(0.5f, allowHpControl: false);
        look.SetDestroyFactorByHP(Undamaged);
        Assert.Equal(0.5f, VisibleDamage());

        // Returns how destroyed the shader of the walls makes them look, from 0 to 1.
        float VisibleDamage()
        {
            walls.GetBlock(ProduceBuildingAnimCtrl.cachedMatProperty);
            return ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat(ShaderMgr.propIDDestoryMin);
        }
    }

    [Fact]
    public void Walls_of_a_building_and_flag_of_a_village_keep_their_own_shader_values()
    {
        // Only the flag gets a colour, and only the walls get a depth test below. Both are set through the same block of shader values, but
        // the colour must not reach the walls, and the depth test must not reach the flag.
        var village = new GameObject("village").Add<ProduceVillageAnimCtrl>(static added =>
            added.m_rdFlag = added.Object.Add<MeshRenderer>());
        village.SetVillageFlag(flag: null, background: Color.Red);

        // Set several values of the walls. The state "attacked" replaces the state "highlighted".
        var values = ProduceBuildingAnimCtrl.cachedMatProperty;
        const float Highlighted = 1f, Attacked = 2f, UpgradeHighlight = 1f;
        look.SetHighlight(true);
        walls.GetBlock(values);
        Assert.Equal(Highlighted, values.GetFloat(ShaderMgr.propIDStatusParam));
        look.SetUpgradeBuildingHighlight(true);
        look.SetAttacked(true);
        // A building that is drawn later than usual also gets the depth test "not equal", so that it is visible behind other objects.
        const float NotEqual = 6f;
        look.SetDrawAfterFwdAlpha(renderQueue: 3000);
        // The number is passed to the shader unchanged, so any number will do.
        const int AmbientOcclusion = 3;
        look.villiageAoRenders = [walls];
        look.SetVilliageAO(AmbientOcclusion);
        walls.GetBlock(values);
        Assert.Equal(Attacked, values.GetFloat(ShaderMgr.propIDStatusParam));
        Assert.Equal(UpgradeHighlight, values.GetFloat(ShaderMgr.propIDStatusLevel));
        Assert.Equal(AmbientOcclusion, values.GetFloat(ShaderMgr.propIDAOSel));

        // The walls have the depth test and no colour. The flag has the colour and no depth test.
        Assert.Equal((NotEqual, default), (values.GetFloat(depthTest), values.GetColor(tint)));
        village.m_rdFlag!.GetBlock(values);
        Assert.Equal((0f, Color.Red), (values.GetFloat(depthTest), values.GetColor(tint)));
    }

    [Fact]
    public void Render_queue_of_a_shared_material_is_restored_by_its_last_user()
    {
        var material = walls.SharedMaterial!;
        var usualQueue = material.RenderQueue;
        var twin = new GameObject("twin");
        twin.Add<MeshRenderer>(walls => walls.SharedMaterials = [material]);
        var second = twin.Add<ProduceBuildingAnimCtrl>();
        // Two buildings use the material. The first one asks twice for a later render queue, but that counts only once.
        look.SetDrawAfterFwdAlpha(renderQueue: 3000);
        second.SetDrawAfterFwdAlpha(renderQueue: 3001);
        look.SetDrawAfterFwdAlpha(renderQueue: 3000);

        // The first building returns to the usual render queue. The second one still needs the later one, until it is destroyed.
        look.ClearDrawAfterFwdAlpha();
        Assert.NotEqual(usualQueue, material.RenderQueue);
        EngineObject.DestroyNow(twin);
        Assert.Equal(usualQueue, material.RenderQueue);
    }
}
