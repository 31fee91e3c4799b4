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

    // Indices of the widgets in the template of the banner, which is the part for battles.

    const int SecondOfficer = 2, SecondPortrait = 4, MainPortrait = 8, CooldownFrame = 9, Cooldown = 10, Level = 15, HitPoints = 16,
        Side = 18, Turning = 21, TargetMark = 31, HitFlash = 32, SkillBar = 41, Stars = 42;

    /// <summary>
    /// The clips of the banner: two that turn it to one of its faces, and one for a skill. In these tests, each clip sets the x position of
    /// the banner to its own number, which tells the tests which clip was played last.
    /// </summary>
    enum BannerClip { ArmyFace = 1, OfficerFace = 2, OfficerSkill = 3 }

    readonly BaseUnit army;
    readonly CombatTroopIns troop;

    /// <summary>Creates the templates for the parts of the sign, and an army of three soldiers that has a sign.</summary>
    public TroopSignTests()
    {
        // Most entries of the templates are images. All others are listed with their index and a function that creates them.
        Func<GameObject, EngineObject> itself = static part => part, label = static part => part.Add<UILabel>();
        AddTemplate("TroopHeadBarRoot", 3, (0, itself), (2, label));
        AddTemplate(
            Battle, 44, (0, itself), (19, itself), (22, itself),
            (Turning, static part => part.Add<Animation>(static added => added.Clips =
            [
                Clip("Army", BannerClip.ArmyFace), Clip("Officer", BannerClip.OfficerFace), Clip("head", BannerClip.OfficerSkill),
            ])),
            (HitFlash, static part => part.Add<FadeTween>().Object.Add<UIImage>()),
            (Stars, static part => part.Add<UIStarObjCtrl>()),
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

        static AnimationClip Clip(string name, BannerClip clip)
        {
            var track = new ClipTrack { Member = "position", Curves = [Curve.Constant((float)clip), new(), new()] };
            return new() { Name = "An_ArmyHpBig_" + name, Length = 0.1f, Tracks = [track] };
        }
    }

    TroopHeadBarRoot Sign => (TroopHeadBarRoot)troop.m_troopHeadBarRoot!;

    /// <summary>The label with the name of an army that is not selected.</summary>
    UILabel NameLabel => Shown<UILabel>(Troops, Name, 0)!;

    /// <summary>Returns an image of the visible banner.</summary>
    UIImage BannerImage(int index) => Shown<UIImage>(Troops, Battle, index)!;

    [Fact]
    public void State_of_the_troop_decides_which_parts_of_its_sign_are_visible()
    {
        // Height of the name within the sign, without and with the banner below it.
        const float NameHeight = 17f, NameHeightAboveBanner = 90f;
        var nothing = (HasName: false, HasBanner: false, IsSelected: false);

        // An idle troop shows only its name.
        Assert.Equal((E_TroopHeadBarState.idle, nothing with { HasName = true }), VisibleParts());
        Assert.Equal((Color.Blue, NameHeight), (NameLabel.color, NameLabel.Transform.LocalPosition.Y));

        // In battle, the banner appears, and the name moves above it.
        army.SetIsBattle(true);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.battle, nothing with { HasName = true, HasBanner = true }), VisibleParts());
        Assert.Equal(NameHeightAboveBanner, NameLabel.Transform.LocalPosition.Y);
        // The depth of each image of the banner is its index, plus the whole part of the sign's x coordinate (12.9).
        Assert.Equal(12 + HitPoints, BannerImage(HitPoints).depth);

        // A selected troop shows its name together with its power.
        troop.SetRelation(0, Color.Green);
        Sign.SetPower(950);
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, nothing with { HasBanner = true, IsSelected = true }), VisibleParts());
        Assert.Equal((Color.Green, Color.Green, "950"), NameAndPower());

        // The troop becomes an ally (2), and gets another name and another power.
        troop.SetRelation(2, Color.Red);
        Sign.SetName("Renamed");
        Sign.SetPower(1);
        Assert.Equal((Color.Red, Color.Red, "1"), NameAndPower());
        Assert.Equal(("Renamed", "UI_BGAlly"), (Shown<UILabel>(Troops, Selected, 2)!.text, BannerImage(Side).spriteName));
        // A troop without an officer has no skill, so its cooldown is hidden.
        Assert.False(BannerImage(CooldownFrame).Object.ActiveSelf);

        // From far away, the whole sign is hidden.
        SetZoomLevel(4);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, nothing), VisibleParts());

        // The troop is idle again, and its name has the new colour.
        SetZoomLevel(2);
        army.isArmySelected = false;
        army.IsBattle = false;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, nothing with { HasName = true }), VisibleParts());
        Assert.DoesNotContain(Errors, error => error.Contains("HeadBarDepth"));
        Assert.Equal(Color.Red, NameLabel.color);

        // A troop in a garrison has no sign.
        troop.isInGarrison = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, nothing), VisibleParts());

        (Color NameColor, Color PowerColor, string Power) NameAndPower()
        {
            var power = Shown<UILabel>(Troops, Selected, 3)!;
            return (Shown<UILabel>(Troops, Selected, 2)!.color, power.color, power.text);
        }

        (E_TroopHeadBarState State, (bool HasName, bool HasBanner, bool IsSelected) Parts) VisibleParts() =>
            (Sign.state, (Shown<UILabel>(Troops, Name, 0) is not null, IsShown(Battle), IsShown(Selected)));
    }

    [Fact]
    public void Banner_shows_the_side_the_stars_the_officers_and_their_skills()
    {
        // The army of an enemy (1) has seven stars and two officers. The cooldown of their skills is half over.
        InitSign(army, "Foe", side: 1, stars: "7.2");
        army.UpdateOfficer(
            index: 1, "anna", skillId: 0, (int)SkillType.SkillRun, startTime: 0, leftTime: 5000f, allTime: 10000f, icon: "Anna");
        army.UpdateOfficer(
            index: 2, "ben", skillId: 0, (int)SkillType.SkillRun, startTime: 0, leftTime: 5000f, allTime: 10000f, icon: "Ben");
        army.ChangeHeadBarType(BarShowType.Officer);
        army.SetIsBattle(true);
        Pass(0.1f, army);
        Assert.Equal("UI_BGEnemy", BannerImage(Side).spriteName);
        Assert.Equal(("Anna", "Ben"), (BannerImage(MainPortrait).spriteName, BannerImage(SecondPortrait).spriteName));
        Assert.True(Shown<UIStarObjCtrl>(Troops, Battle, Stars)!.Object.ActiveSelf);
        // The cooldown is shown in steps of a fifth, and rounded down.
        Assert.Equal((true, 0.4f), (BannerImage(SkillBar).Object.ActiveSelf, BannerImage(Cooldown).fillAmount));

        // The banner first shows its face with the officer, and then turns to that with the army.
        Assert.Equal(BannerClip.OfficerFace, LastClip());
        army.ChangeHeadBarType(BarShowType.Army);
        Pass(0.2f, army);
        Assert.Equal(BannerClip.ArmyFace, LastClip());

        // Play three effects: the second officer uses a skill, this troop is the target of a skill, and a skill has damaged it. The first
        // two last for two seconds, and the third one for one second.
        Assert.False(BannerImage(SecondOfficer).Object.ActiveSelf);
        troop.PlayOfficerSkillDamage("ben", target: null, damage: 0, deathIds: null);
        Sign.PlayOfficerSkillTargetFx();
        Sign.PlayOfficerSkillHintFx();
        Assert.Equal((true, true, true), VisibleEffects());
        Pass(1.1f, army);
        Assert.Equal((true, true, false), VisibleEffects());
        Pass(1f, army);
        Assert.Equal((false, false, false), VisibleEffects());

        // The main officer uses a skill, which turns the banner.
        Sign.PlayOfficerSkillAnim(isMainOfficer: true);
        Pass(0.2f, army);
        Assert.Equal(BannerClip.OfficerSkill, LastClip());

        // A banner that turns while it is hidden shows its new face when it becomes visible again.
        army.IsBattle = false;
        Pass(0.05f, army);
        army.ChangeHeadBarType(BarShowType.Army);
        army.IsBattle = true;
        Pass(0.05f, army);
        Assert.Equal(BannerClip.ArmyFace, LastClip());

        // A selected troop has a banner without a battle, but no skill bar.
        army.isArmySelected = true;
        army.IsBattle = false;
        Pass(0.05f, army);
        Assert.False(BannerImage(SkillBar).Object.ActiveSelf);

        // When the troop is destroyed, the banner burns up.
        AddTemplate("FX_HeadBarBurn", GameObject.Template("FX_HeadBarBurn"));
        MapMgr.Instance.UI3DCommonRoot = Numbers;
        Sign.PlayHeadBarDestroyFX();
        Assert.Equal(1, Numbers.GetTransform().ChildCount);

        (bool OfficerUsesSkill, bool IsTarget, bool IsHit) VisibleEffects() =>
            (IsActive(SecondOfficer), IsActive(TargetMark), IsActive(HitFlash));

        bool IsActive(int index) => BannerImage(index).Object.ActiveSelf;

        BannerClip LastClip() => (BannerClip)Shown<Animation>(Troops, Battle, Turning)!.Transform.LocalPosition.X;
    }

    [Fact]
    public void Reused_sign_shows_nothing_of_its_previous_troop()
    {
        // The first troop belongs to an enemy (1) and has lost hit points. Near the ground, these are hidden in the banner.
        army.SetIsBattle(true);
        SetZoomLevel(1);
        troop.SetHp(10);
        troop.SetRelation(1, Color.Red);
        Pass(0.05f, army);
        Assert.False(BannerImage(HitPoints).Enabled);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.Equal(0, Troops.GetTransform().ChildCount);

        // The next troop gets the same object from the pool. All its parts must show the new values.
        SetZoomLevel(2);
        var next = AddArmy(Foe, Soldiers, 2, default);
        InitSign(next, "Next", side: 2, soldierLevel: 7);
        next.SetIsBattle(true);
        Pass(0.05f, next);
        var fill = BannerImage(HitPoints);
        var level = BannerImage(Level);
        Assert.Equal((1f, BattleConst.ColHeadBarWell, true), (fill.fillAmount, fill.color, fill.Enabled));
        // Level 7 has no badge, so the badge of level 1 is used.
        Assert.Equal(("UI_BGAlly", "UI_Common3_Armylv01", true), (BannerImage(Side).spriteName, level.spriteName, level.Enabled));
        Assert.Equal("Next", NameLabel.text);

        // Changes of the troop reach the sign: the level 3, 100 of its 200 hit points, and the power of the only soldier who is left.
        next._bindedCombatTroop!.SetTroopSoldierLv(3);
        next._bindedCombatTroop.SetHp(100);
        next.SetSinglePower(10);
        Figures(next)[0].ChangeStateToDead(EKillType.eNormal);
        var sign = (TroopHeadBarRoot)next._bindedCombatTroop.m_troopHeadBarRoot!;
        Assert.Equal(("UI_Common3_Armylv03", 0.5f, 10), (level.spriteName, fill.fillAmount, sign.iPower));
    }

    [Fact]
    public void Sign_stays_above_its_troop_after_repeated_setup()
    {
        // The army is at (12.9, 0, 3), and its sign 4 units above it. The depth of the sign is the whole part of its x coordinate.
        InitSign("Second");
        InitSign("Third");
        Pass(0.05f, army);
        Assert.Equal(new(12.9f, 4f, 3f), Sign.GetSelf()!.Position);
        Assert.Equal((12, "Third"), (Sign.GetDepth(), NameLabel.text));

        // The camera settings of the scene define the scale of all signs.
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom => zoom.headBarCurveScale = Curve.Constant(2f));
        Pass(0.1f, army);
        Assert.Equal(new(2f), Sign.GetRoot()!.Transform.LocalScale);

        // With this setting, the depth of the sign no longer follows its position.
        InitSign("Fourth", moves: false);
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
        // The camera looks straight down at two armies in the same place. One belongs to the player, the other one to an enemy (1).
        View.Transform.Position = new(12.9f, 40f, 3f);
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        Troops.Transform.LocalScale = new(0.03f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, new(12.9f, 0f, 3f));
        InitSign(other, "Other", side: 1, color: Color.Red, moves: true);
        Assert.Equal((true, false), AreInPlaceAfter(1f));

        // The sign of the selected army stays in its place, and that of the player's army makes room.
        other.isArmySelected = true;
        Assert.Equal((false, true), AreInPlaceAfter(1f));

        // A touch finds each sign at its shifted position, and also a little beside it.
        Assert.Equal((army, other), (TouchSignOf(army), TouchSignOf(other)));
        Assert.Equal((army, null), (TouchSignOf(army, distance: 1.7f), TouchSignOf(army, distance: 2.3f)));

        // The armies are far apart, so both signs are in their places.
        army.SetObjPos(new(45f, 0f, 3f));
        Assert.Equal((true, true), AreInPlaceAfter(1f));

        // A hidden sign cannot be touched.
        other._bindedCombatTroop!.SetHeadBarEnable(false);
        Pass(0.1f, other);
        Assert.Null(TouchSignOf(other));

        // The name of a village is a widget on the map. A touch finds the widget, too.
        var name = new GameObject("name").Add<UIImage>();
        name.Transform.Position = new(20f, 0f, 3f);
        Assert.Equal((true, false), (IsMeant(20f), IsMeant(30f)));

        // A sign covers the widget until the widget has to be kept clear.
        army.SetObjPos(new(20f, 0f, 3f));
        Assert.Equal((true, true), AreInPlaceAfter(1f));
        Manager.KeepClear(name);
        Assert.Equal((false, true), AreInPlaceAfter(1f));

        // The widget is scaled like the signs, even while no sign is visible. At ten times the scale, it reaches to the second place.
        troop.SetHeadBarEnable(false);
        Pass(0.1f, army);
        Troops.Transform.LocalScale = new(0.3f);
        Assert.True(IsMeant(30f));

        // Returns true when a touch of the ground at this x coordinate is on or close to the widget.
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
        // Both troops are in the same place, so the second sign makes room. From far away, signs are larger, and so is the shift.
        View.Transform.Position = new(12.9f, 280f, 3f);
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        Troops.Transform.LocalScale = new(0.2f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, new(12.9f, 0f, 3f));
        InitSign(other, "Other", side: 1, color: Color.Red, moves: true);
        var sign = ((TroopHeadBarRoot)other._bindedCombatTroop!.m_troopHeadBarRoot!).GetSelf()!;
        Pass(1f, army, other);
        var shiftFromAfar = Shift();

        // At this zoom level, the signs are hidden.
        SetZoomLevel(4);
        Pass(0.1f, army, other);

        // After a single short frame near the ground, the sign is already where it stays. It is much nearer to its normal position now.
        SetZoomLevel(2);
        View.Transform.Position = new(12.9f, 40f, 3f);
        Troops.Transform.LocalScale = new(0.03f);
        army.Update();
        other.Update();
        GameLoop.Step(0.01f);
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
        // Height of the countdown within the sign.
        const float HeightInBattle = 120f, HeightWhileSelected = 100f;
        // Only figures whose mesh has a reloading type other than 0 have a countdown.
        Figures(army)[0].MeshDataProxy.iReloadingType = 1;
        // The figures 1, 2 and 3 may open fire after 9, 7 and 4 seconds. The countdown already follows figure 1, so it keeps this figure.
        StartFight(army, AddArmy(Foe, Soldiers, 1, new(12f, 0f, 6f)));
        army.InitUnitEnterTime(1, 9f);
        army.InitUnitEnterTime(2, 7f);
        army.InitUnitEnterTime(3, 4f);
        Pass(1f, army);
        Assert.Equal($"{9 - 1}", Seconds());
        Assert.Equal((9f - 1f) / 9f, Shown<UIImage>(Troops, Countdown, 0)!.fillAmount, 0.01f);
        Assert.Equal(HeightInBattle, Height());

        // Figure 1 dies. Now the countdown follows figure 3, which may open fire first. The countdown of a selected troop is lower.
        army.isArmySelected = true;
        Figures(army)[0].m_isDead = true;
        Pass(0.05f, army);
        Assert.Equal(($"{4 - 1}", HeightWhileSelected), (Seconds(), Height()));

        // When all may fire, the countdown shows the reloading time of the troop.
        army.SetTroopClipReloadTime(20f);
        Pass(5f, army);
        Assert.InRange(int.Parse(Seconds()), 10, 20);

        string Seconds() => Shown<UILabel>(Troops, Countdown, 1)!.text;
        float Height() => Shown<UIImage>(Troops, Countdown, 0)!.Transform.LocalPosition.Y;
    }

    [Fact]
    public void Monster_always_shows_its_level_but_its_name_only_on_request()
    {
        // Monsters have no owner.
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var monster = AddArmy(owner: 0, Soldiers, 1, default);
        foreach (var isNamed in (bool[])[false, true])
        {
            InitSign(monster, "Wolves", side: 1, monsterLevel: 7, isNamed);
            Pass(0.05f, monster);
            var level = Shown<UILabel>(Troops, "TroopHeadBarRoot", 2)!;
            Assert.Equal(("7", true, isNamed), (level.text, level.Object.ActiveSelf, IsShown(Name)));
        }
    }

    [Fact]
    public void Soldiers_in_a_bunker_share_one_bar_at_the_nearest_zoom_level()
    {
        // At zoom level 2, the bar is hidden.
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
        // The middle of the name plate is at x = 0. The flag is at its left edge, which it overlaps by 12 pixels.
        const float Overlap = 12f;
        NamePlate().width = 100;
        army.SetBitFlag(EObjBitFlag.Rally | EObjBitFlag.RallyWait);
        Pass(0.05f, army);
        Assert.Equal(-100f / 2f + Overlap, FlagX());
        NamePlate().width = 140;
        Sign.SetName("A longer name");
        Assert.Equal(-140f / 2f + Overlap, FlagX());

        // While the army is selected, the flag is beside the banner, which is always equally wide.
        const float LeftOfBanner = -69f;
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal(LeftOfBanner, FlagX());

        // An army that no longer waits for others has no flag.
        army.SetBitFlag(EObjBitFlag.Rally);
        Pass(0.05f, army);
        Assert.False(IsShown(Rally));

        // The flag is also placed correctly when the name appears after the flag, as for an army that was selected before.
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        var next = AddArmy(Foe, Soldiers, 2, default);
        InitSign(next, "Next", side: 2, soldierLevel: 7);
        next.SetBitFlag(EObjBitFlag.Rally | EObjBitFlag.RallyWait);
        next.isArmySelected = true;
        Pass(0.05f, next);
        next.isArmySelected = false;
        Pass(0.05f, next);
        Assert.Equal(NamePlate().width * -0.5f + Overlap, FlagX());

        UIImage NamePlate() => Shown<UIImage>(Troops, Name, 1)!;
        float FlagX() => Shown<UIImage>(Troops, Rally, 0)!.Transform.LocalPosition.X;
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
        // The army is selected, and then its battle begins. After the death of all figures, the selection ends.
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

    /// <summary>Gives the army of the player a sign with a blue name, or shows new values in it.</summary>
    void InitSign(string name, bool moves = true) => InitSign(army, name, color: Color.Blue, moves: moves);
}
