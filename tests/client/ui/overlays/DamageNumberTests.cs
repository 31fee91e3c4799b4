using Trelm.Battle;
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

        float NextAfter(float seconds)
        {
            GameLoop.Step(seconds);
            return UIDamageGen.GetOffset(times, 3, 0.5f, 0.5f);
        }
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
    public void Numbers_end_while_the_game_is_paused()
    {
        SetLevel(1);
        Figures(army)[0].ShowDamageNum(7, EKillType.eDamageNumNormal);
        Clock.Scale = 0f;
        GameLoop.Step(0.5f);
        Assert.Equal(0.5f, Numbers.GetTransform().Children[0].Get<UILabel>()!.alpha, 0.01f);
        GameLoop.Step(0.6f);
        Assert.Empty(Texts("One"));
    }

    List<string> Texts(string resId) => [.. Numbers.Object.GetAllBelow<UILabel>().Where(label => label.Name.StartsWith(resId, StringComparison.Ordinal)).Select(label => label.text)];

    static UIDamageNumber Look(string resId) => new GameObject(resId).Add<UIDamageNumber>(look =>
    {
        (look.resId, look.aniTotalTime, look.aniPosY, look.aniAlpha) = (resId, 1f, Curve.Constant(0f), Curve.Straight((0f, 1f), (1f, 0f)));
        look.aniScaleX = look.aniScaleY = Curve.Constant(1f);
    });
}
