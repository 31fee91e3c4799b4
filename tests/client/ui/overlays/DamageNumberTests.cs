using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests the numbers that rise over figures, troops and buildings. A troop or a building adds up its damage, and shows the sum as one
/// number.
/// </summary>
public sealed class DamageNumberTests : SignFixture
{
    /// <summary>Resource ids of the templates for the numbers of single figures, and for the sums of troops and buildings.</summary>
    const string FigureNumber = "Figure", Sum = "Sum";

    /// <summary>Id of the enemy's building.</summary>
    const uint DepotId = 5;

    /// <summary>Position of the army.</summary>
    static readonly Vector3 armyPlace = new(5f, 0f, 2f);

    readonly BaseUnit army;

    /// <summary>Creates the templates and the styles of the numbers, and an army of one soldier.</summary>
    public DamageNumberTests()
    {
        foreach (var resId in new[] { FigureNumber, Sum })
        {
            var template = GameObject.Template(resId);
            template.Add<UILabel>();
            var background = GameObject.Template("bg");
            background.Transform.SetParent(template.Transform, keepWorld: false);
            AddTemplate(resId, template);
        }
        var figureStyle = CreateStyle(FigureNumber);
        var sumStyle = CreateStyle(Sum);
        new GameObject("numbers").Add<UIDamageNumberMgr>(numbers =>
        {
            numbers.fastAni = figureStyle;
            numbers.normalAni = figureStyle;
            numbers.breakAni = figureStyle;
            numbers.aoeAni = figureStyle;
            numbers.skillAni = figureStyle;
            numbers.skillRecoverAni = figureStyle;
            numbers.troopAni = sumStyle;
            numbers.troopSkillAni = sumStyle;
            numbers.troopSkillRecoverAni = sumStyle;
            numbers.buildingAni = sumStyle;
        });
        army = AddArmy(Own, Soldiers, count: 1, armyPlace);
        InitSign(army, "");
        // A troop shows at most one number per second. Let a second pass, so that the first number of each test appears at once.
        Pass(1.1f, army);
    }

    [Fact]
    public void Numbers_of_quick_hits_appear_side_by_side()
    {
        List<double> times = [];
        // Damage numbers use three columns: in the middle, to the right and to the left. The fourth number uses the oldest column again.
        Assert.Equal([0f, 0.5f, -0.5f, 0f, 0.5f], Enumerable.Range(0, 5).Select(_ => NextAfter(0.1f)));
        // After half a second, all columns are free again.
        Assert.Equal(0f, NextAfter(0.6f));

        // The numbers of explosions have narrower columns, which are 0.2 apart. The camera looks along the negative x axis, so the columns
        // lie side by side along the z axis.
        SetZoomLevel(1);
        for (var i = 0; i < 2; i++) Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumAoe);
        var numbers = Numbers.GetTransform().Children;
        Assert.Equal(0.2f, numbers[1].Position.Z - numbers[0].Position.Z, 0.001f);

        // Lets some seconds pass, and returns the sideways offset of the next number.
        float NextAfter(float seconds)
        {
            GameLoop.Step(seconds);
            return UIDamageGen.GetOffset(times, column: 3, colInterval: 0.5f, colddown: 0.5f);
        }
    }

    [Fact]
    public void Skill_damage_appears_above_the_troop_and_soldiers_in_a_bunker_share_one_number()
    {
        const int Damage = 5;
        DamageMgr.DamageData splash = new();
        splash.CreateOfficerSkillDamge(Own, uniqueId: 1, unitId: 1, Damage, aoeDeathList: null);
        // Damage numbers only show hit points that the server has already subtracted. So subtract the three hits of this test first.
        var soldier = Figures(army)[0];
        soldier.ServerHp = soldier.LogicHp = Hp - 3 * Damage;

        // A skill hits the troop. Its damage appears as a number of the whole troop (Sums).
        DamageMgr.Damage(null, soldier, splash, EKillType.eDamageNumSkill);
        Pass(0.05f, army);
        Assert.Equal([$"-{Damage}"], Sums());

        // Now a normal hit follows, while the troop is in a bunker. The bunker hides the soldiers, so a single number with the damage of
        // all soldiers appears above the one that was hit. Numbers above soldiers (FigureNumbers) are visible only at the nearest zoom
        // level.
        SetZoomLevel(1);
        army._bindedCombatTroop!.ChangeStateToBunkerIdle();
        DamageMgr.Damage(null, soldier, splash, EKillType.eDamageNumNormal);
        Assert.Equal([$"-{Damage}"], FigureNumbers());

        // Let the numbers of the earlier hits disappear, which takes a second. Then a skill hits the bunker, too. From farther away, its
        // damage appears once above the troop.
        Pass(1.1f, army);
        SetZoomLevel(2);
        DamageMgr.Damage(null, soldier, splash, EKillType.eDamageNumSkill);
        Pass(0.05f, army);
        Assert.Equal([$"-{Damage}"], Sums());
    }

    /// <summary>
    /// The text is null when nothing appears. It is empty when only the mark of a hit that pierced the armour appears. A number has a
    /// background, and this mark has none.
    /// </summary>
    [Theory]
    [InlineData(1, EKillType.eDamageNumNormal, 7, "-7", true)]
    [InlineData(1, EKillType.eDamageNumSkillRecover | EKillType.eDamageNumNormal, 7, "+7", true)]
    [InlineData(1, EKillType.eDamageNumBreak, 0, "", false)]
    [InlineData(1, EKillType.eDamageNumNormal, 0, null, false)]
    [InlineData(3, EKillType.eDamageNumBreak, 7, "", false)]     // From farther away, the hit is marked without a number.
    [InlineData(3, EKillType.eDamageNumNormal, 7, null, false)]
    [InlineData(4, EKillType.eDamageNumBreak, 7, null, false)]
    public void Numbers_of_single_figures_appear_only_at_the_nearest_zoom_levels(
        int zoomLevel, EKillType kind, int number, string? text, bool hasBackground)
    {
        SetZoomLevel(zoomLevel);
        Figures(army)[0].ShowDamageNum(number, kind);
        Assert.Equal(text, FigureNumbers().SingleOrDefault());
        if (text is not null) Assert.Equal(hasBackground, Numbers.GetTransform().Children[0].Children[0].Object.ActiveSelf);
    }

    [Fact]
    public void Building_shows_its_damage_and_recovers_after_the_battle()
    {
        const long ServerSeconds = 1_700_000_000;
        TimeStampUtil.SetServerTimeStamp(ServerSeconds * 1000);
        var depot = AddBuilding(Foe, DepotId);
        depot.SetIsBattle(true);
        // The server reports a hit on the building. The damage appears when the soldier fires.
        const int HpAfterHit = 60;
        army.AddBattleDamage(
            attackerUnitId: 1, Rifle, Foe, DepotId, BuildingFigure, HpAfterHit, aoeDamage: 0, isKill: false, isBreakDown: false,
            aoeDeathIds: null);
        Figures(army)[0].MainWeapon.Fire(depot._bindedCombatBuilding);
        Pass(0.1f, depot);
        Assert.Equal([$"-{Hp - HpAfterHit}"], Sums());

        // After the battle, the building recovers one hit point per second, starting at the server's present time.
        depot.UpdateCombatBuilding(HpAfterHit, recoverTs: ServerSeconds, Hp, isBattle: false);
        depot.UpdateRecoverSpeed(1f);
        Pass(10f, depot);
        Assert.InRange(depot._bindedCombatBuilding!.UIHp, HpAfterHit + 9, HpAfterHit + 11);
    }

    [Fact]
    public void Troop_shows_its_damage_once_per_second_and_the_rest_when_it_is_removed()
    {
        var troop = army._bindedCombatTroop!;
        troop.AddTroopLeaderHP(-10, showNum: true);
        Pass(0.05f, army);
        Assert.Equal(["-10"], Sums());

        // Further damage within a second is added up, and then shown as one number.
        troop.AddTroopLeaderHP(-40, showNum: true);
        Pass(0.5f, army);
        troop.AddTroopLeaderHP(-60, showNum: true);
        Pass(0.45f, army);
        Assert.Equal(["-10"], Sums());
        Pass(0.1f, army);
        Assert.Contains($"-{40 + 60}", Sums());

        // The camera is too far away (zoom level 4) in the frame after this damage, so the damage is never shown.
        Pass(1.1f, army);
        troop.AddTroopLeaderHP(-5, showNum: true);
        SetZoomLevel(4);
        Pass(0.05f, army);
        SetZoomLevel(2);
        Pass(0.1f, army);
        Assert.Empty(Sums());

        // The next number would appear in the next frame. But the troop is removed before, so the number appears at once.
        troop.AddTroopLeaderHP(-3, showNum: true);
        MapUnitUtil.RemoveUnitFromLua(Own, uniqueId: 1);
        Assert.Equal(["-3"], Sums());
    }

    [Fact]
    public void Skill_numbers_appear_immediately_and_side_by_side_in_a_garrison()
    {
        // The figure has lost half of its hit points, so it can be healed.
        Figures(army)[0].ServerHp = Figures(army)[0].LogicHp = Hp / 2;
        // A skill damages the troop, and another one heals it. Both numbers appear at once.
        army._bindedCombatTroop!.troopDamageNum!.ShowTroopSkillNum(-7, EKillType.eDamageNumSkill);
        Heal();
        Assert.Equal(["-7", "+5"], Sums());

        // Single figures show numbers at the nearest zoom level, but not in a garrison, where they are not visible.
        const int ArmyNumber = 2;
        army._bindedCombatTroop.isInGarrison = true;
        army._armyId = ArmyNumber;
        SetZoomLevel(1);
        Figures(army)[0].SetGarrison(true);
        Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumNormal);
        Assert.Empty(FigureNumbers());

        // All armies in a garrison are in the same place, so the numbers of each army have an offset of their own. The first two numbers
        // appeared at the army before it was in the garrison, so only the third one has this offset.
        Heal();
        var places = Numbers.GetTransform().Children.Select(static number => number.Position).ToArray();
        var offset = BattleConst.Vec3GarrisonDamageNumOffset[ArmyNumber - 1];
        Assert.Equal(0f, Vector3.Distance(places[1] + offset, places[2]), 0.001f);
        Assert.Equal(armyPlace.X, places[0].X);
        // All numbers disappear after a second.
        Pass(1.1f, army);
        Assert.Empty(Sums());

        // Heals the figure by 5 hit points. The first call only stores the healing, and the second one shows it. The army keeps its unique
        // id, 1, when its number among the armies of the player (_armyId) changes.
        void Heal()
        {
            army.SubBattleRecover(Own, targetUniqueId: 1, healHp: 5);
            army.RecoverHp(hpChange: 5, troopHpChange: 0, (int)BattleConst.DamageNumType.eSkillRecover);
        }
    }

    [Fact]
    public void Building_shows_the_sum_of_its_damage_but_not_the_damage_while_hidden()
    {
        var depot = AddBuilding(Foe, DepotId);
        var numbers = depot._bindedCombatBuilding!.buildingDamageNum!;
        // The first damage happens while the camera is too far away.
        SetZoomLevel(4);
        numbers.AddDamage(40);
        Pass(0.05f, depot);
        SetZoomLevel(3);
        Pass(0.05f, depot);
        Assert.Empty(Sums());

        // The next damage is shown as a sum, above the middle of the building.
        numbers.AddDamage(10);
        numbers.AddDamage(20);
        Pass(0.05f, depot);
        Assert.Equal([$"-{10 + 20}"], Sums());
        Assert.Equal(BattleConst.vec3MainBaseCenterOffset.X, Numbers.GetTransform().Children[0].Position.X);

        // The building is removed before the next number is due, so the rest is shown at once.
        numbers.AddDamage(5);
        MapUnitUtil.RemoveUnitFromLua(Foe, DepotId);
        Assert.Equal([$"-{10 + 20}", "-5"], Sums());
        // Both numbers disappear after a second.
        GameLoop.Step(1.1f);
        Assert.Empty(Sums());
    }

    [Fact]
    public void Damage_numbers_disappear_even_while_the_game_is_paused()
    {
        const float SignScale = 3f;
        SetZoomLevel(1);
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom => zoom.headBarCurveScale = Curve.Constant(SignScale));
        Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumNormal);
        Clock.Scale = 0f;
        var number = Numbers.GetTransform().Children[0];
        var startHeight = number.Position.Y;

        // The number rises by 2 and fades out within a second. So after half a second, it is half transparent and has risen by 1. The scale
        // of the signs applies to the size of the number, and to this distance.
        GameLoop.Step(0.5f);
        Assert.Equal(0.5f, number.Get<UILabel>()!.alpha, 0.01f);
        Assert.Equal((SignScale, startHeight + 1f * SignScale), (number.LocalScale.X, MathF.Round(number.Position.Y, 3)));

        GameLoop.Step(0.6f);
        Assert.Empty(FigureNumbers());
    }

    /// <summary>Returns the texts of all visible numbers that belong to single figures.</summary>
    List<string> FigureNumbers() => Texts(FigureNumber);

    /// <summary>Returns the texts of all visible numbers that a troop or a building shows as a whole, without those of figures.</summary>
    List<string> Sums() => Texts(Sum);

    /// <summary>Returns the texts of all visible numbers that use a template.</summary>
    List<string> Texts(string resId)
    {
        var labels = Numbers.Object.GetAllBelow<UILabel>().Where(label => label.Name.StartsWith(resId, StringComparison.Ordinal));
        return [.. labels.Select(static label => label.text)];
    }

    /// <summary>Creates the style of numbers that rise by 2 and fade out within a second.</summary>
    static UIDamageNumber CreateStyle(string resId) => new GameObject(resId).Add<UIDamageNumber>(style =>
    {
        style.resId = resId;
        style.aniTotalTime = 1f;
        style.aniPosY = Curve.Straight((0f, 0f), (1f, 2f));
        style.aniAlpha = Curve.Straight((0f, 1f), (1f, 0f));
        style.aniScaleX = Curve.Constant(1f);
        style.aniScaleY = Curve.Constant(1f);
    });
}
