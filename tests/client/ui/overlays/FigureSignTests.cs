using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>The bar, the badge and the recovery effect over a single figure.</summary>
public sealed class FigureSignTests : SignFixture
{
    /// <summary>Resource ids of the templates for the bar, the badge with the level, and the recovery effect.</summary>
    const string Bar = "ArmyHp", Badge = "ArmyLv", RecoveryEffect = "ArmyHpUpFx";

    /// <summary>Indices of two images in the template of the bar: the hit points, and the trail that shows what a hit has cost.</summary>
    const int BarFill = 2, BarTrail = 3;

    /// <summary>Position of the army, which consists of a single figure.</summary>
    static readonly Vector3 place = new(5f, 0f, 2f);

    readonly BaseUnit army;

    public FigureSignTests()
    {
        AddTemplate(Bar, count: 4);
        SetZoomLevel(1);
        army = AddArmy(Own, Soldiers, count: 1, place);
    }

    InstancedCombatUnit Figure => Figures(army)[0];

    /// <summary>The image that shows the hit points of the figure, or null while its bar is hidden.</summary>
    UIImage? Fill => Shown<UIImage>(FigureSigns, Bar, BarFill);

    [Fact]
    public void Bar_of_a_figure_stays_for_a_while_after_a_hit_and_its_object_a_little_longer()
    {
        // The figure has not been hit, so it has no bar.
        Pass(0.1f, army);
        Assert.Null(Fill);

        // The figure has no bar in a bunker. The bar must work again after the figure has left the bunker.
        army._bindedCombatTroop!.ChangeStateToBunkerIn();
        army._bindedCombatTroop.ChangeStateToBunkerOut();

        // A hit takes half of the hit points. The server subtracts them first (LogicHp), and the player sees it when the shot lands
        // (Hurted). Then the bar appears one unit above the figure.
        Figure.LogicHp = Hp / 2;
        Figure.Hurted(attacker: null, isDead: false, deltaHp: Hp / 2, EKillType.eNormal);
        Pass(0.1f, army);
        Assert.Equal((0.5f, BattleConst.ColHeadBarInjury), (Fill!.fillAmount, Fill.color));
        Assert.Equal(place with { Y = 1f }, Fill.Transform.Parent!.Position);
        // The trail behind the bar shows only losses that happen while the bar is visible. This hit came before, so the trail is as long as
        // the bar.
        Assert.Equal(0.5f, Shown<UIImage>(FigureSigns, Bar, BarTrail)!.fillAmount);

        // The bar follows the figure. When the figure can have twice as many hit points, the bar is half as long.
        Figure.SetPosition(new(6f, 0f, 2f));
        Assert.Equal(6f, Fill.Transform.Parent!.Position.X);
        army.SetTroopMaxHp(1, 2 * Hp);
        Assert.Equal(0.5f / 2f, Fill.fillAmount);

        // The bar disappears 20 seconds after the hit. Its object is kept for another ten seconds.
        Pass(19f, army);
        Assert.NotNull(Fill);
        Pass(2f, army);
        Assert.Equal((null, 1), (Fill, ObjectCount()));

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
        Assert.Equal(0, ObjectCount());

        // Returns the number of objects that signs of figures use, including hidden ones.
        int ObjectCount() => FigureSigns.GetTransform().ChildCount;
    }

    [Theory]
    [InlineData(Soldiers, true)]
    [InlineData(Tanks, false)]
    public void Signs_of_a_figure_fit_its_kind(uint kind, bool isSoldier)
    {
        // The template of the recovery effect contains two objects: one for soldiers and one for vehicles.
        const int SoldierEffect = 0, VehicleEffect = 1;
        AddTemplate(RecoveryEffect, count: 2, (SoldierEffect, static part => part), (VehicleEffect, static part => part));
        AddTemplate(Badge, count: 1);
        // The badge shows the level of the figure.
        const int SoldierLevel = 3;
        var other = AddArmy(Foe, kind, count: 1);
        Figures(other)[0].SetSoldierLv(SoldierLevel);
        Pass(0.1f, other);
        Assert.Equal(BattleConst.GetSpriteNameUnitLv(SoldierLevel), Shown<UIImage>(FigureSigns, Badge, index: 0)!.spriteName);

        // The bar of a soldier is scaled by 15, and that of a tank is twice as wide.
        other.isArmySelected = true;
        Pass(0.1f, other);
        const float SoldierScale = 15f;
        Assert.Equal(isSoldier ? SoldierScale : 2f * SoldierScale, Fill!.Transform.Parent!.LocalScale.X);

        // The recovery effect appears while the figure recovers lost hit points.
        Assert.Null(Recovery());
        other.UpdateRecoverSpeed(1f);
        Figures(other)[0].UIHp = Hp / 2;
        Pass(0.1f, other);
        var effect = Recovery()!;
        var isForSoldier = effect.Get<GameObject>(SoldierEffect)!.ActiveSelf;
        var isForVehicle = effect.Get<GameObject>(VehicleEffect)!.ActiveSelf;
        Assert.Equal((isSoldier, !isSoldier), (isForSoldier, isForVehicle));
        // The effect follows the figure.
        Figures(other)[0].SetPosition(new(6f, 0f, 2f));
        Assert.Equal(6f, Recovery()!.Transform.Position.X);

        // Returns the visible recovery effect, or null.
        HeadBarDepth? Recovery()
        {
            var signs = FigureSigns.Object.GetAllBelow<HeadBarDepth>();
            return signs.Find(static sign => sign.Name.StartsWith(RecoveryEffect, StringComparison.Ordinal));
        }
    }

    [Fact]
    public void New_figure_does_not_show_the_bar_of_the_previous_one()
    {
        // The bar of the first figure is visible when the army is removed. The next figure gets the same objects from the pools.
        Figure.Hurted(attacker: null, isDead: false, deltaHp: Hp / 2, EKillType.eNormal);
        army.isArmySelected = true;
        Pass(0.1f, army);
        MapUnitUtil.RemoveUnitFromLua(Own, uniqueId: 1);
        var next = AddArmy(Own, Soldiers, count: 1);
        Pass(0.1f, next);
        Assert.Null(Fill);
    }
}
