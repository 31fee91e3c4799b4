using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class FigureSignTests : SignFixture
{
    const string Bar = "ArmyHp";

    readonly BaseUnit army;

    public FigureSignTests()
    {
        AddTemplate(Bar, 4);
        SetLevel(1);
        army = AddArmy(Own, Soldiers, 1, new(5f, 0f, 2f));
    }

    InstancedCombatUnit Figure => Figures(army)[0];
    UIImage? Fill => Shown<UIImage>(FiguresRoot, Bar, 2);

    [Fact]
    public void A_bar_stays_for_a_while_after_a_hit_and_its_object_a_little_longer()
    {
        Pass(0.1f, army);
        Assert.Null(Fill);
        // in a bunker it has none
        army._bindedCombatTroop!.ChangeStateToBunkerIn();
        army._bindedCombatTroop.ChangeStateToBunkerOut();
        Figure.LogicHp = 50;
        Figure.Hurted(null, isDead: false, 50, EKillType.eNormal);
        Pass(0.1f, army);
        Assert.Equal((0.5f, BattleConst.ColHeadBarInjury, new Vector3(5f, 1f, 2f)), (Fill!.fillAmount, Fill.color, Fill.Transform.Parent!.Position));
        // what a bar lost before it was seen leaves no trail
        Assert.Equal(0.5f, Shown<UIImage>(FiguresRoot, Bar, 3)!.fillAmount);
        Figure.SetPosition(new(6f, 0f, 2f));
        Assert.Equal(6f, Fill.Transform.Parent!.Position.X);
        army.SetTroopMaxHp(1, 2 * Hp);
        Assert.Equal(0.25f, Fill.fillAmount);
        Pass(19f, army);
        Assert.NotNull(Fill);
        Pass(2f, army);
        Assert.Equal((null, 1), (Fill, FiguresRoot.GetTransform().ChildCount));
        army.isArmySelected = true;
        Pass(0.1f, army);
        Assert.NotNull(Fill);
        Figure.SetUIEnable(false);
        Pass(0.1f, army);
        Assert.Null(Fill);
        army.isArmySelected = false;
        Pass(11f, army);
        Assert.Equal(0, FiguresRoot.GetTransform().ChildCount);
    }

    [Theory]
    [InlineData(Soldiers, true)]
    [InlineData(Tanks, false)]
    public void Its_bar_its_level_and_its_recovery_suit_its_kind(uint kind, bool isMan)
    {
        AddTemplate("ArmyLv", 1);
        AddTemplate("ArmyHpUpFx", 2, (0, static part => part), (1, static part => part));
        var other = AddArmy(Foe, kind, 1, default);
        Figures(other)[0].SetSoldierLv(3);
        Pass(0.1f, other);
        Assert.Equal(BattleConst.GetSpriteNameUnitLv(3), Shown<UIImage>(FiguresRoot, "ArmyLv", 0)!.spriteName);
        other.isArmySelected = true;
        Pass(0.1f, other);
        Assert.Equal(isMan ? 15f : 30f, Fill!.Transform.Parent!.LocalScale.X);
        Assert.Null(Recovery());
        other.UpdateRecoverSpeed(1f);
        Figures(other)[0].UIHp = 50;
        Pass(0.1f, other);
        Assert.Equal((isMan, !isMan), (Recovery()!.Get<GameObject>(0)!.ActiveSelf, Recovery()!.Get<GameObject>(1)!.ActiveSelf));
        Figures(other)[0].SetPosition(new(6f, 0f, 2f));
        Assert.Equal(6f, Recovery()!.Transform.Position.X);

        HeadBarDepth? Recovery() => FiguresRoot.Object.GetAllBelow<HeadBarDepth>().Find(static sign => sign.Name.StartsWith("ArmyHpUpFx", StringComparison.Ordinal));
    }

    [Fact]
    public void A_fresh_figure_has_no_bar_of_its_predecessor()
    {
        Figure.Hurted(null, isDead: false, 50, EKillType.eNormal);
        army.isArmySelected = true;
        Pass(0.1f, army);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var next = AddArmy(Own, Soldiers, 1, default);
        Pass(0.1f, next);
        Assert.Null(Fill);
    }
}
