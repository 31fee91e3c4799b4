using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class DamageNumberTests : SignFixture
{
    readonly BaseUnit army;

    public DamageNumberTests()
    {
        foreach (var resId in new[] { "One", "Sum" })
        {
            var template = GameObject.Template(resId);
            template.Add<UILabel>();
            var picture = GameObject.Template("bg");
            picture.Transform.SetParent(template.Transform, keepWorld: false);
            AddTemplate(resId, template);
        }
        var (one, sum) = (Look("One"), Look("Sum"));
        new GameObject("numbers").Add<UIDamageNumberMgr>(numbers =>
        {
            numbers.fastAni = numbers.normalAni = numbers.breakAni = numbers.aoeAni = numbers.skillAni = numbers.skillRecoverAni = one;
            numbers.troopAni = numbers.troopSkillAni = numbers.troopSkillRecoverAni = numbers.buildingAni = sum;
        });
        army = AddArmy(Own, Soldiers, 1, new(5f, 0f, 2f));
        army._bindedCombatTroop!.InitHeadBar("", 0, "", 0, false, 1, "", Color.White, false);
        Pass(1.1f, army);
    }

    [Fact]
    public void Hits_in_quick_succession_lie_side_by_side()
    {
        List<double> times = [];
        Assert.Equal([0f, 0.5f, -0.5f, 0f, 0.5f], Enumerable.Range(0, 5).Select(_ => NextAfter(0.1f)));
        Assert.Equal(0f, NextAfter(0.6f));
        SetLevel(1);
        for (var i = 0; i < 2; i++) Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumAoe);
        var numbers = Numbers.GetTransform().Children;
        Assert.Equal(0.2f, numbers[1].Position.Z - numbers[0].Position.Z, 0.001f);

        float NextAfter(float seconds)
        {
            GameLoop.Step(seconds);
            return UIDamageGen.GetOffset(times, 3, 0.5f, 0.5f);
        }
    }

    [Fact]
    public void A_skill_shows_one_number_for_the_troop_and_any_hit_on_a_bunker_one_for_all()
    {
        DamageMgr.DamageData splash = new();
        splash.CreateOfficerSkillDamge(Own, 1, 1, 5, null);
        var soldier = Figures(army)[0];
        soldier.ServerHp = soldier.LogicHp = 90;
        DamageMgr.Damage(null, soldier, splash, EKillType.eDamageNumSkill);
        Pass(0.05f, army);
        Assert.Equal(["-5"], Texts("Sum"));

        SetLevel(1);
        army._bindedCombatTroop!.ChangeStateToBunkerIdle();
        DamageMgr.Damage(null, soldier, splash, EKillType.eDamageNumNormal);
        Assert.Equal(["-5"], Texts("One"));
    }

    [Theory]
    [InlineData(1, EKillType.eDamageNumNormal, 7, "-7", true)]
    [InlineData(1, EKillType.eDamageNumSkillRecover | EKillType.eDamageNumNormal, 7, "+7", true)]
    [InlineData(1, EKillType.eDamageNumBreak, 0, "", false)]
    [InlineData(1, EKillType.eDamageNumNormal, 0, null, false)]
    [InlineData(3, EKillType.eDamageNumBreak, 7, "", false)]     // only marked from farther away
    [InlineData(3, EKillType.eDamageNumNormal, 7, null, false)]
    [InlineData(4, EKillType.eDamageNumBreak, 7, null, false)]
    public void Single_numbers_are_for_the_nearest_view(int level, EKillType kind, int number, string? text, bool hasPicture)
    {
        SetLevel(level);
        Figures(army)[0].ShowDamageNum(number, kind);
        Assert.Equal(text, Texts("One").SingleOrDefault());
        if (text is not null) Assert.Equal(hasPicture, Numbers.GetTransform().Children[0].Children[0].Object.ActiveSelf);
    }

    [Fact]
    public void A_building_shows_what_it_loses_and_recovers_after_the_fight()
    {
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        var depot = AddBuilding(Foe, 5);
        depot.SetIsBattle(true);
        army.AddBattleDamage(1, Rifle, Foe, 5, 0, 60, 0, isKill: false, isBreakDown: false, null);
        Figures(army)[0].MainWeapon.Fire(depot._bindedCombatBuilding);
        Pass(0.1f, depot);
        Assert.Equal(["-40"], Texts("Sum"));
        depot.UpdateCombatBuilding(60, 1_700_000_000, Hp, isBattle: false);
        depot.UpdateRecoverSpeed(1f);
        Pass(10f, depot);
        Assert.InRange(depot._bindedCombatBuilding!.UIHp, 69, 71);
    }

    [Fact]
    public void A_troop_shows_one_sum_a_second_and_the_rest_at_its_end()
    {
        var troop = army._bindedCombatTroop!;
        troop.AddTroopLeaderHP(-10, showNum: true);
        Pass(0.05f, army);
        Assert.Equal(["-10"], Texts("Sum"));
        troop.AddTroopLeaderHP(-40, showNum: true);
        Pass(0.5f, army);
        troop.AddTroopLeaderHP(-60, showNum: true);
        Pass(0.45f, army);
        Assert.Equal(["-10"], Texts("Sum"));
        Pass(0.1f, army);
        Assert.Contains("-100", Texts("Sum"));

        Pass(1.1f, army);
        troop.AddTroopLeaderHP(-5, showNum: true);
        SetLevel(4);
        Pass(0.05f, army);
        SetLevel(2);
        Pass(0.1f, army);
        Assert.Empty(Texts("Sum"));
        troop.AddTroopLeaderHP(-3, showNum: true);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.Equal(["-3"], Texts("Sum"));
    }

    [Fact]
    public void Skills_show_at_once_what_they_do_side_by_side_in_a_garrison()
    {
        Figures(army)[0].ServerHp = Figures(army)[0].LogicHp = 50;
        army._bindedCombatTroop!.troopDamageNum!.ShowTroopSkillNum(-7, EKillType.eDamageNumSkill);
        Heal();
        Assert.Equal(["-7", "+5"], Texts("Sum"));
        army._bindedCombatTroop.isInGarrison = true;
        army._armyId = 2;
        // where no figure is seen that could show its own
        SetLevel(1);
        Figures(army)[0].SetGarrison(true);
        Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumNormal);
        Assert.Empty(Texts("One"));
        Heal();
        var places = Numbers.GetTransform().Children.Select(static number => number.Position).ToArray();
        Assert.Equal(0f, Vector3.Distance(places[1] + BattleConst.Vec3GarrisonDamageNumOffset[1], places[2]), 0.001f);
        Assert.Equal(5f, places[0].X);
        Pass(1.1f, army);
        Assert.Empty(Texts("Sum"));

        void Heal()
        {
            army.SubBattleRecover(Own, 1, 5);
            army.RecoverHp(5, 0, (int)BattleConst.DamageNumType.eSkillRecover);
        }
    }

    [Fact]
    public void A_building_shows_its_losses_in_a_sum_but_none_that_fell_out_of_sight()
    {
        var depot = AddBuilding(Foe, 5);
        var numbers = depot._bindedCombatBuilding!.buildingDamageNum!;
        SetLevel(4);
        numbers.AddDamage(40);
        Pass(0.05f, depot);
        SetLevel(3);
        Pass(0.05f, depot);
        Assert.Empty(Texts("Sum"));
        numbers.AddDamage(10);
        numbers.AddDamage(20);
        Pass(0.05f, depot);
        Assert.Equal(["-30"], Texts("Sum"));
        Assert.Equal(BattleConst.vec3MainBaseCenterOffset.X, Numbers.GetTransform().Children[0].Position.X);
        numbers.AddDamage(5);
        MapUnitUtil.RemoveUnitFromLua(Foe, 5);
        Assert.Equal(["-30", "-5"], Texts("Sum"));
        GameLoop.Step(1.1f);
        Assert.Empty(Texts("Sum"));
    }

    [Fact]
    public void Numbers_end_while_the_game_is_paused()
    {
        SetLevel(1);
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom => zoom.headBarCurveScale = Curve.Constant(3f));
        Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumNormal);
        Clock.Scale = 0f;
        var begin = Numbers.GetTransform().Children[0].Position.Y;
        GameLoop.Step(0.5f);
        Assert.Equal(0.5f, Numbers.GetTransform().Children[0].Get<UILabel>()!.alpha, 0.01f);
        // as large, and risen as far, as it looks from any height
        Assert.Equal((3f, begin + 3f), (Numbers.GetTransform().Children[0].LocalScale.X, MathF.Round(Numbers.GetTransform().Children[0].Position.Y, 3)));
        GameLoop.Step(0.6f);
        Assert.Empty(Texts("One"));
    }

    List<string> Texts(string resId) => [.. Numbers.Object.GetAllBelow<UILabel>().Where(label => label.Name.StartsWith(resId, StringComparison.Ordinal)).Select(label => label.text)];

    static UIDamageNumber Look(string resId) => new GameObject(resId).Add<UIDamageNumber>(look =>
    {
        (look.resId, look.aniTotalTime, look.aniPosY, look.aniAlpha) = (resId, 1f, Curve.Straight((0f, 0f), (1f, 2f)), Curve.Straight((0f, 1f), (1f, 0f)));
        look.aniScaleX = look.aniScaleY = Curve.Constant(1f);
    });
}
