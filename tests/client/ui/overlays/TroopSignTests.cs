using Trelm.Battle;
using Trelm.Map;
using Trelm.UI;
using static Trelm.UI.TroopHeadBarRoot;

namespace Trelm.Tests;

/// <summary>The sign above a troop. Its parts have templates of their own, whose entries are found by their index.</summary>
public sealed class TroopSignTests : SignFixture
{
    /// <summary>Resource ids of the templates for the parts of the sign.</summary>
    const string Battle = "TroopHeadBarBattle", Selected = "TroopHeadBarSelected", Name = "TroopHeadBarName", Rally = "TroopHeadBarRally",
        Countdown = "TroopHeadBarReloading", Bunker = "TroopHeadBarBunkerHp";

    readonly BaseUnit army;
    readonly CombatTroopIns troop;

    public TroopSignTests()
    {
        Func<GameObject, EngineObject> itself = static part => part, label = static part => part.Add<UILabel>();
        AddTemplate("TroopHeadBarRoot", 3, (0, itself), (2, label));
        AddTemplate(
            Battle, 44, (0, itself), (19, itself), (22, itself),
            (21, static part => part.Add<Animation>(added => added.Clips = [Clip("Army", 1f), Clip("Officer", 2f), Clip("head", 3f)])),
            (32, static part => part.Add<FadeTween>().Object.Add<UIImage>()),
            (42, static part => part.Add<UIStarObjCtrl>()),
            (43, static part => part.Add<TableLayout>()));
        AddTemplate(Selected, 5, (2, label), (3, label));
        AddTemplate(Countdown, 2, (1, label));
        AddTemplate(Bunker, 2);
        AddTemplate(Rally, 1);
        AddTemplate(Name, 2, (0, label));
        army = AddArmy(Own, Soldiers, 3, new(12.9f, 0f, 3f));
        troop = army._bindedCombatTroop!;
        InitSign("First");
        Pass(0.05f, army);

        // Creates a clip that moves the banner to an x position, by which the tests recognise the clip.
        static AnimationClip Clip(string name, float x)
        {
            var track = new ClipTrack { Member = "position", Curves = [Curve.Constant(x), new(), new()] };
            return new() { Name = "An_ArmyHpBig_" + name, Length = 0.1f, Tracks = [track] };
        }
    }

    TroopHeadBarRoot Sign => (TroopHeadBarRoot)troop.m_troopHeadBarRoot!;

    [Fact]
    public void State_of_the_troop_decides_which_parts_of_its_sign_are_visible()
    {
        Assert.Equal((E_TroopHeadBarState.idle, true, false, false), VisibleParts());
        var name = Shown<UILabel>(Troops, Name, 0)!;
        Assert.Equal((Color.Blue, 17f), (name.color, name.Transform.LocalPosition.Y));
        army.SetIsBattle(true);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.battle, true, true, false), VisibleParts());
        // The name moves above the banner. The depth of the banner follows the position of the sign (x is 12.9).
        Assert.Equal(90f, Shown<UILabel>(Troops, Name, 0)!.Transform.LocalPosition.Y);
        Assert.Equal(12 + 16, Shown<UIImage>(Troops, Battle, 16)!.depth);
        troop.SetRelation(0, Color.Green);
        Sign.SetPower(950);
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, false, true, true), VisibleParts());
        Assert.Equal((Color.Green, Color.Green, "950"), NameAndPower());
        troop.SetRelation(2, Color.Red);
        Sign.SetName("Renamed");
        Sign.SetPower(1);
        Assert.Equal((Color.Red, Color.Red, "1"), NameAndPower());
        Assert.Equal(("Renamed", "UI_BGAlly"), (Shown<UILabel>(Troops, Selected, 2)!.text, Shown<UIImage>(Troops, Battle, 18)!.spriteName));
        // A troop without an officer has no skill, so its cooldown is hidden.
        Assert.False(Shown<UIImage>(Troops, Battle, 9)!.Object.ActiveSelf);

        SetZoomLevel(4);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, false, false, false), VisibleParts());
        SetZoomLevel(2);
        army.isArmySelected = false;
        army.IsBattle = false;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, true, false, false), VisibleParts());
        Assert.DoesNotContain(Errors, error => error.Contains("HeadBarDepth"));

        Assert.Equal(Color.Red, Shown<UILabel>(Troops, Name, 0)!.color);
        troop.isInGarrison = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, false, false, false), VisibleParts());

        (Color NameColor, Color PowerColor, string Power) NameAndPower()
        {
            var power = Shown<UILabel>(Troops, Selected, 3)!;
            return (Shown<UILabel>(Troops, Selected, 2)!.color, power.color, power.text);
        }

        (E_TroopHeadBarState State, bool HasName, bool HasBanner, bool IsSelected) VisibleParts() =>
            (Sign.state, Shown<UILabel>(Troops, Name, 0) is not null, IsShown(Battle), IsShown(Selected));
    }

    [Fact]
    public void Banner_shows_the_side_the_stars_the_officers_and_their_skills()
    {
        troop.InitHeadBar("Foe", 0, "Kind", 1, false, 1, "7.2", Color.White, false);
        army.UpdateOfficer(1, "anna", 0, (int)SkillType.SkillRun, 0, 5000f, 10000f, "Anna");
        army.UpdateOfficer(2, "ben", 0, (int)SkillType.SkillRun, 0, 5000f, 10000f, "Ben");
        army.ChangeHeadBarType(BarShowType.Officer);
        army.SetIsBattle(true);
        Pass(0.1f, army);
        Assert.Equal(("UI_BGEnemy", "Anna", "Ben"), (Entry(18).spriteName, Entry(8).spriteName, Entry(4).spriteName));
        // The stars, the skill bar, the cooldown of the skill, and the side of the banner with the officer are visible.
        Assert.True(Shown<UIStarObjCtrl>(Troops, Battle, 42)!.Object.ActiveSelf);
        Assert.Equal((true, 0.4f), (Entry(41).Object.ActiveSelf, Entry(10).fillAmount));
        Assert.Equal(2f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);
        army.ChangeHeadBarType(BarShowType.Army);
        Pass(0.2f, army);
        Assert.Equal(1f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);

        // Play three effects: the second officer uses a skill, this troop is the target of a skill, and a skill has damaged it.
        Assert.False(Entry(2).Object.ActiveSelf);
        troop.PlayOfficerSkillDamage("ben", null, 0, null);
        Sign.PlayOfficerSkillTargetFx();
        Sign.PlayOfficerSkillHintFx();
        Assert.Equal((true, true, true), VisibleEffects());
        Pass(1.1f, army);
        Assert.Equal((true, true, false), VisibleEffects());
        Pass(1f, army);
        Assert.Equal((false, false, false), VisibleEffects());
        Sign.PlayOfficerSkillAnim(isMainOfficer: true);
        Pass(0.2f, army);
        Assert.Equal(3f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);

        // A banner that turns while it is hidden shows its new side when it becomes visible again.
        army.IsBattle = false;
        Pass(0.05f, army);
        army.ChangeHeadBarType(BarShowType.Army);
        army.IsBattle = true;
        Pass(0.05f, army);
        Assert.Equal(1f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);

        army.isArmySelected = true;
        army.IsBattle = false;
        Pass(0.05f, army);
        Assert.False(Entry(41).Object.ActiveSelf);

        AddTemplate("FX_HeadBarBurn", GameObject.Template("FX_HeadBarBurn"));
        MapMgr.Instance.UI3DCommonRoot = Numbers;
        Sign.PlayHeadBarDestroyFX();
        Assert.Equal(1, Numbers.GetTransform().ChildCount);

        (bool, bool, bool) VisibleEffects() => (Entry(2).Object.ActiveSelf, Entry(31).Object.ActiveSelf, Entry(32).Object.ActiveSelf);
        UIImage Entry(int index) => Shown<UIImage>(Troops, Battle, index)!;
    }

    [Fact]
    public void Reused_sign_shows_nothing_of_its_previous_troop()
    {
        army.SetIsBattle(true);
        SetZoomLevel(1);
        troop.SetHp(10);
        troop.SetRelation(1, Color.Red);
        Pass(0.05f, army);
        Assert.False(Shown<UIImage>(Troops, Battle, 16)!.Enabled);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.Equal(0, Troops.GetTransform().ChildCount);

        // The next troop gets the same object from the pool. All its parts must show the new values.
        SetZoomLevel(2);
        var next = AddArmy(Foe, Soldiers, 2, default);
        next._bindedCombatTroop!.InitHeadBar("Next", 0, "Kind", 2, false, 7, "", Color.White, false);
        next.SetIsBattle(true);
        Pass(0.05f, next);
        var fill = Shown<UIImage>(Troops, Battle, 16)!;
        var side = Shown<UIImage>(Troops, Battle, 18)!;
        var level = Shown<UIImage>(Troops, Battle, 15)!;
        Assert.Equal((1f, BattleConst.ColHeadBarWell, true), (fill.fillAmount, fill.color, fill.Enabled));
        Assert.Equal(("UI_BGAlly", "UI_Common3_Armylv01", true), (side.spriteName, level.spriteName, level.Enabled));
        Assert.Equal("Next", Shown<UILabel>(Troops, Name, 0)!.text);
        next._bindedCombatTroop.SetTroopSoldierLv(3);
        next._bindedCombatTroop.SetHp(100);
        next.SetSinglePower(10);
        Figures(next)[0].ChangeStateToDead(EKillType.eNormal);
        var sign = (TroopHeadBarRoot)next._bindedCombatTroop.m_troopHeadBarRoot!;
        Assert.Equal(("UI_Common3_Armylv03", 0.5f, 10), (level.spriteName, fill.fillAmount, sign.iPower));
    }

    [Fact]
    public void Sign_stays_above_its_troop_after_repeated_setup()
    {
        InitSign("Second");
        InitSign("Third");
        Pass(0.05f, army);
        Assert.Equal(new(12.9f, 4f, 3f), Sign.GetSelf()!.Position);
        Assert.Equal((12, "Third"), (Sign.GetDepth(), Shown<UILabel>(Troops, Name, 0)!.text));
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom => zoom.headBarCurveScale = Curve.Constant(2f));
        Pass(0.1f, army);
        Assert.Equal(new(2f), Sign.GetRoot()!.Transform.LocalScale);

        InitSign("Fourth", updateDepth: false);
        army.SetObjPos(new(40f, 0f, 0f));
        Pass(0.1f, army);
        Assert.Equal(12, Sign.GetDepth());

        // A sign that was hidden while its troop moved appears at the new position.
        SetZoomLevel(4);
        Pass(0.1f, army);
        army.SetObjPos(new(50f, 0f, 0f));
        Pass(0.1f, army);
        SetZoomLevel(2);
        Pass(0.05f, army);
        Assert.Equal(new(50f, 4f, 0f), Sign.GetSelf()!.Position);
    }

    [Fact]
    public void Signs_make_room_for_the_own_troops_of_the_player_and_for_the_selected_one()
    {
        View.Transform.Position = new(12.9f, 40f, 3f);
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        Troops.Transform.LocalScale = new(0.03f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, new(12.9f, 0f, 3f));
        other._bindedCombatTroop!.InitHeadBar("Other", 0, "Kind", 1, false, 1, "", Color.Red, true);
        Assert.Equal((true, false), AreInPlaceAfter(1f));
        other.isArmySelected = true;
        Assert.Equal((false, true), AreInPlaceAfter(1f));
        // A touch finds each sign at its shifted position, and also a little beside it.
        Assert.Equal((army, other), (TouchSignOf(army), TouchSignOf(other)));
        Assert.Equal((army, null), (TouchSignOf(army, 1.7f), TouchSignOf(army, 2.3f)));
        army.SetObjPos(new(45f, 0f, 3f));
        Assert.Equal((true, true), AreInPlaceAfter(1f));
        other._bindedCombatTroop.SetHeadBarEnable(false);
        Pass(0.1f, other);
        Assert.Null(TouchSignOf(other));

        var name = new GameObject("name").Add<UIImage>();
        name.Transform.Position = new(20f, 0f, 3f);
        Assert.Equal((true, false), (IsMeant(20f), IsMeant(30f)));
        // A sign covers the widget until the widget has to be kept clear.
        army.SetObjPos(new(20f, 0f, 3f));
        Assert.Equal((true, true), AreInPlaceAfter(1f));
        Manager.KeepClear(name);
        Assert.Equal((false, true), AreInPlaceAfter(1f));
        // The widget is scaled like the signs, even while no sign is visible.
        troop.SetHeadBarEnable(false);
        Pass(0.1f, army);
        Troops.Transform.LocalScale = new(0.3f);
        Assert.True(IsMeant(30f));

        bool IsMeant(float x) => Manager.IsMeant(name, View.WorldToScreen(new(x, 0f, 3f)));

        // Touches the screen at the sign of an army, or at a distance beside it, and returns the army whose sign was touched.
        BaseUnit? TouchSignOf(BaseUnit army, float distance = 0f)
        {
            var sign = (TroopHeadBarRoot)army._bindedCombatTroop!.m_troopHeadBarRoot!;
            return Manager.GetUnitAt(View.WorldToScreen(sign.GetSelf()!.Position + Vector3.UnitX * distance));
        }

        (bool Own, bool Other) AreInPlaceAfter(float seconds)
        {
            Pass(seconds, army, other);
            return (IsInPlace(army), IsInPlace(other));
        }

        // Returns true when the sign of an army is directly above the army, and has not moved aside.
        static bool IsInPlace(BaseUnit army)
        {
            var sign = (TroopHeadBarRoot)army._bindedCombatTroop!.m_troopHeadBarRoot!;
            return Vector3.Distance(sign.GetSelf()!.Position, army._bindedCombatTroop.GetPosition() with { Y = 4f }) < 0.1f;
        }
    }

    [Fact]
    public void New_sign_appears_directly_at_its_final_position()
    {
        View.Transform.Position = new(12.9f, 280f, 3f);
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        Troops.Transform.LocalScale = new(0.2f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, new(12.9f, 0f, 3f));
        other._bindedCombatTroop!.InitHeadBar("Other", 0, "Kind", 1, false, 1, "", Color.Red, true);
        var sign = ((TroopHeadBarRoot)other._bindedCombatTroop.m_troopHeadBarRoot!).GetSelf()!;
        Pass(1f, army, other);
        // Both troops are in the same place, so the second sign makes room. From far away, signs are larger, and so is the shift.
        var shiftFromAfar = Shift();
        // At this zoom level, the signs are hidden.
        SetZoomLevel(4);
        Pass(0.1f, army, other);

        SetZoomLevel(2);
        View.Transform.Position = new(12.9f, 40f, 3f);
        Troops.Transform.LocalScale = new(0.03f);
        army.Update();
        other.Update();
        GameLoop.Step(0.01f);
        // After a single short frame near the ground, the sign is already where it stays.
        var firstShift = Shift();
        Assert.InRange(firstShift, 1f, shiftFromAfar / 3f);
        Pass(1f, army, other);
        Assert.Equal(Shift(), firstShift, 0.1f);

        // Returns how far the second sign is from its normal position.
        float Shift() => Vector3.Distance(sign.Position, new(12.9f, 4f, 3f));
    }

    [Theory]
    [InlineData("7.2", 7, 2)]
    [InlineData("5", 5, 0)]
    [InlineData("", 0, 0)]
    [InlineData("many.x", 0, 0)]
    public void Stars_are_read_from_a_text(string text, int stars, int steps)
    {
        Sign.SetStar(text);
        Assert.Equal((stars, steps), (Sign.iStarCount, Sign.iSmallStar));
    }

    [Fact]
    public void Countdown_follows_one_figure_until_it_dies_and_then_the_next_one()
    {
        Figures(army)[0].MeshDataProxy.iReloadingType = 1;
        StartFight(army, AddArmy(Foe, Soldiers, 1, new(12f, 0f, 6f)));
        army.InitUnitEnterTime(1, 9f);
        army.InitUnitEnterTime(2, 7f);
        army.InitUnitEnterTime(3, 4f);
        Pass(1f, army);
        Assert.Equal("8", Shown<UILabel>(Troops, Countdown, 1)!.text);
        Assert.Equal(8f / 9f, Shown<UIImage>(Troops, Countdown, 0)!.fillAmount, 0.01f);
        Assert.Equal(120f, Height());
        army.isArmySelected = true;
        Figures(army)[0].m_isDead = true;
        Pass(0.05f, army);
        Assert.Equal(("3", 100f), (Shown<UILabel>(Troops, Countdown, 1)!.text, Height()));
        // When all may fire, the countdown shows the reloading time of the troop.
        army.SetTroopClipReloadTime(20f);
        Pass(5f, army);
        Assert.InRange(int.Parse(Shown<UILabel>(Troops, Countdown, 1)!.text), 10, 20);

        float Height() => Shown<UIImage>(Troops, Countdown, 0)!.Transform.LocalPosition.Y;
    }

    [Fact]
    public void Monster_always_shows_its_level_but_its_name_only_on_request()
    {
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var monster = AddArmy(0, Soldiers, 1, default);
        foreach (var isNamed in (bool[])[false, true])
        {
            monster._bindedCombatTroop!.InitHeadBar("Wolves", 7, "Kind", 1, isNamed, 1, "", Color.White, false);
            Pass(0.05f, monster);
            var level = Shown<UILabel>(Troops, "TroopHeadBarRoot", 2)!;
            Assert.Equal(("7", true, isNamed), (level.text, level.Object.ActiveSelf, IsShown(Name)));
        }
    }

    [Fact]
    public void Soldiers_in_a_bunker_share_one_bar_at_the_nearest_zoom_level()
    {
        troop.isInfantryBunker = true;
        Pass(0.05f, army);
        Assert.False(IsShown(Bunker));
        Sign.SetHp(50, 100);
        SetZoomLevel(1);
        Pass(0.05f, army);
        Assert.Equal(0.5f, Shown<UIImage>(Troops, Bunker, 1)!.fillAmount);
        Sign.SetHp(30, 100);
        Assert.Equal(0.3f, Shown<UIImage>(Troops, Bunker, 1)!.fillAmount);
    }

    [Fact]
    public void Rally_flag_is_placed_beside_the_name()
    {
        Shown<UIImage>(Troops, Name, 1)!.width = 100;
        army.SetBitFlag(EObjBitFlag.Rally | EObjBitFlag.RallyWait);
        Pass(0.05f, army);
        Assert.Equal(-38f, Shown<UIImage>(Troops, Rally, 0)!.Transform.LocalPosition.X);
        Shown<UIImage>(Troops, Name, 1)!.width = 140;
        Sign.SetName("A longer name");
        Assert.Equal(-58f, Shown<UIImage>(Troops, Rally, 0)!.Transform.LocalPosition.X);
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal(-69f, Shown<UIImage>(Troops, Rally, 0)!.Transform.LocalPosition.X);
        army.SetBitFlag(EObjBitFlag.Rally);
        Pass(0.05f, army);
        Assert.False(IsShown(Rally));

        // The flag is also placed correctly when the name appears after the flag, as for an army that was selected before.
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var next = AddArmy(Foe, Soldiers, 2, default);
        next._bindedCombatTroop!.InitHeadBar("Next", 0, "Kind", 2, false, 7, "", Color.White, false);
        next.SetBitFlag(EObjBitFlag.Rally | EObjBitFlag.RallyWait);
        next.isArmySelected = true;
        Pass(0.05f, next);
        next.isArmySelected = false;
        Pass(0.05f, next);
        Assert.Equal(Shown<UIImage>(Troops, Name, 1)!.width * -0.5f + 12f, Shown<UIImage>(Troops, Rally, 0)!.Transform.LocalPosition.X);
    }

    [Fact]
    public void Scripts_are_notified_of_state_changes_while_a_figure_is_alive()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("""
            told = ''
            local function onStateChanged(owner, id, state) told = told .. owner .. id .. state .. ' ' end
            luaEntityAdminInst = { MapArmyUtil = { OnMapArmyHeadBarStatusChanged = onStateChanged } }
            """);
        army.isArmySelected = true;
        Pass(0.1f, army);
        army.SetIsBattle(true);
        Pass(0.1f, army);
        foreach (var figure in Figures(army)) figure.m_isDead = true;
        army.isArmySelected = false;
        Pass(0.1f, army);
        // Each call has the owner 1, the id 1 and the state 3 (selected). The second one came when the battle began, and none after the
        // death of the last figure.
        Assert.Equal("113 113 ", scripts.RunText<string>("return told"));
    }

    /// <summary>Returns true while the part of the sign with this template is visible.</summary>
    bool IsShown(string resId) =>
        Troops.Object.GetAllBelow<HeadBarDepth>().Exists(sign => sign.Name.StartsWith(resId, StringComparison.Ordinal));

    void InitSign(string name, bool updateDepth = true) => troop.InitHeadBar(name, 0, "Kind", 0, false, 1, "", Color.Blue, updateDepth);
}
