using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>The bar, the badge and the recovery effect over a single figure.</summary>
public sealed class FigureSignTests : SignFixture
{
    const string Bar = "ArmyHp";

    readonly BaseUnit army;

    public FigureSignTests()
    {
        AddTemplate(Bar, 4);
        SetZoomLevel(1);
        army = AddArmy(Own, Soldiers, 1, new(5f, 0f, 2f));
    }

    InstancedCombatUnit Figure => Figures(army)[0];

    /// <summary>The image that shows the hit points of the figure, or null while its bar is hidden.</summary>
    UIImage? Fill => Shown<UIImage>(FiguresRoot, Bar, 2);

    [Fact]
    public void Bar_of_a_figure_stays_for_a_while_after_a_hit_and_its_object_a_little_longer()
    {
        // The figure has not been hit.
        Pass(0.1f, army);
        Assert.Null(Fill);

        // The figure has no bar in a bunker. The bar must work again after the figure has left the bunker.
        army._bindedCombatTroop!.ChangeStateToBunkerIn();
        army._bindedCombatTroop.ChangeStateToBunkerOut();

        // A hit takes half of the hit points. The bar appears above the figure.
        Figure.LogicHp = Hp / 2;
        Figure.Hurted(null, isDead: false, Hp / 2, EKillType.eNormal);
        Pass(0.1f, army);
        Assert.Equal((0.5f, BattleConst.ColHeadBarInjury), (Fill!.fillAmount, Fill.color));
        Assert.Equal(new Vector3(5f, 1f, 2f), Fill.Transform.Parent!.Position);
        // The trail behind the bar shows only losses that happen while the bar is visible.
        Assert.Equal(0.5f, Shown<UIImage>(FiguresRoot, Bar, 3)!.fillAmount);

        // The bar follows the figure. When the figure can have twice as many hit points, the bar is half as long.
        Figure.SetPosition(new(6f, 0f, 2f));
        Assert.Equal(6f, Fill.Transform.Parent!.Position.X);
        army.SetTroopMaxHp(1, 2 * Hp);
        Assert.Equal(0.5f / 2f, Fill.fillAmount);

        // The bar disappears 20 seconds after the hit. Its object is kept for another ten seconds.
        Pass(19f, army);
        Assert.NotNull(Fill);
        Pass(2f, army);
        Assert.Equal((null, 1), (Fill, FiguresRoot.GetTransform().ChildCount));

        // While the army is selected, the bar is visible without a hit, unless the signs of the figure are switched off.
        army.isArmySelected = true;
        Pass(0.1f, army);
        Assert.NotNull(Fill);
        Figure.SetUIEnable(false);
        Pass(0.1f, army);
        Assert.Null(Fill);

        // After ten more seconds, the object has been released.
        army.isArmySelected = false;
        Pass(11f, army);
        Assert.Equal(0, FiguresRoot.GetTransform().ChildCount);
    }

    [Theory]
    [InlineData(Soldiers, true)]
    [InlineData(Tanks, false)]
    public void Signs_of_a_figure_fit_its_kind(uint kind, bool isSoldier)
    {
        AddTemplate("ArmyLv", 1);
        AddTemplate("ArmyHpUpFx", 2, (0, static part => part), (1, static part => part));
        // The badge shows the level of the figure.
        var other = AddArmy(Foe, kind, 1, default);
        Figures(other)[0].SetSoldierLv(3);
        Pass(0.1f, other);
        Assert.Equal(BattleConst.GetSpriteNameUnitLv(3), Shown<UIImage>(FiguresRoot, "ArmyLv", 0)!.spriteName);

        // The bar of a tank is twice as wide as that of a soldier.
        other.isArmySelected = true;
        Pass(0.1f, other);
        const float SoldierScale = 15f;
        Assert.Equal(isSoldier ? SoldierScale : 2f * SoldierScale, Fill!.Transform.Parent!.LocalScale.X);

        // The recovery effect appears while the figure recovers lost hit points. Its template contains one object for soldiers and one for
        // vehicles.
        Assert.Null(Recovery());
        other.UpdateRecoverSpeed(1f);
        Figures(other)[0].UIHp = Hp / 2;
        Pass(0.1f, other);
        var effect = Recovery()!;
        Assert.Equal((isSoldier, !isSoldier), (effect.Get<GameObject>(0)!.ActiveSelf, effect.Get<GameObject>(1)!.ActiveSelf));
        Figures(other)[0].SetPosition(new(6f, 0f, 2f));
        Assert.Equal(6f, Recovery()!.Transform.Position.X);

        HeadBarDepth? Recovery()
        {
            var signs = FiguresRoot.Object.GetAllBelow<HeadBarDepth>();
            return signs.Find(static sign => sign.Name.StartsWith("ArmyHpUpFx", StringComparison.Ordinal));
        }
    }

    [Fact]
    public void New_figure_does_not_show_the_bar_of_the_previous_one()
    {
        // The bar of the first figure is visible when the army is removed. The next figure gets the same objects from the pools.
        Figure.Hurted(null, isDead: false, Hp / 2, EKillType.eNormal);
        army.isArmySelected = true;
        Pass(0.1f, army);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var next = AddArmy(Own, Soldiers, 1, default);
        Pass(0.1f, next);
        Assert.Null(Fill);
    }
}
