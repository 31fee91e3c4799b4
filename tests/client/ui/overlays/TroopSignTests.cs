using Trelm.Battle;
using Trelm.Map;
using Trelm.UI;
using static Trelm.UI.TroopHeadBarRoot;

namespace Trelm.Tests;

/// <summary>
/// Tests the sign above a troop. Each part of the sign, such as its banner, has a template with a list of widgets. The tests find a widget
/// by its index in this list.
/// </summary>
public sealed class TroopSignTests : SignFixture
{
    /// <summary>Resource ids of the templates for the parts of the sign. The banner is visible in battle.</summary>
    const string BannerPart = "TroopHeadBarBattle", SelectedPart = "TroopHeadBarSelected", NamePart = "TroopHeadBarName",
        RallyPart = "TroopHeadBarRally", CountdownPart = "TroopHeadBarReloading", BunkerPart = "TroopHeadBarBunkerHp";

    /// <summary>Indices of the widgets in the template of the banner.</summary>
    const int SecondOfficer = 2, SecondPortrait = 4, MainPortrait = 8, CooldownFrame = 9, Cooldown = 10, Level = 15, HitPoints = 16,
        Side = 18, DamagePosition = 19, Turning = 21, ScaledPart = 22, TargetMark = 31, HitFlash = 32, SkillBar = 41, Stars = 42,
        StarTable = 43;

    /// <summary>Index of the widget with the level of a monster. It is in the template of the whole sign.</summary>
    const int MonsterLevel = 2;

    /// <summary>Indices of the widgets that a selected troop has instead of the name plate.</summary>
    const int SelectedName = 2, SelectedPower = 3;

    /// <summary>Indices of the widgets in the template of the name plate.</summary>
    const int NameText = 0, NameBackground = 1;

    /// <summary>Index of the flag above an army that waits for others. It is the only widget in the template of this part.</summary>
    const int RallyFlag = 0;

    /// <summary>Indices of the widgets in the template of the countdown to the next shot.</summary>
    const int CountdownFill = 0, CountdownSeconds = 1;

    /// <summary>Index of the widget that shows the hit points of soldiers in a bunker.</summary>
    const int BunkerFill = 1;

    /// <summary>Position of the player's army.</summary>
    static readonly Vector3 armyPlace = new(12.9f, 0f, 3f);

    /// <summary>
    /// The clips of the banner: two that turn it to one of its faces, and one for a skill. In these tests, each clip sets the x coordinate
    /// of the banner to the number of the clip. So the position of the banner tells which clip was played last.
    /// </summary>
    enum BannerClip { ArmyFace = 1, OfficerFace = 2, OfficerSkill = 3 }

    readonly BaseUnit army;
    readonly CombatTroopIns troop;

    /// <summary>Creates the templates for the parts of the sign, and an army of three soldiers that has a sign.</summary>
    public TroopSignTests()
    {
        // Each template has a list of "count" entries, in which the client finds a widget by its index. Most entries are images. The others
        // are given here with their index and a function that creates them. The function "itself" is for entries without a widget.
        const int Container = 0;
        Func<GameObject, EngineObject> itself = static part => part, label = static part => part.Add<UILabel>();
        AddTemplate("TroopHeadBarRoot", count: 3, (Container, itself), (MonsterLevel, label));
        AddTemplate(
            BannerPart, count: StarTable + 1, (Container, itself), (DamagePosition, itself), (ScaledPart, itself),
            (Turning, static part => part.Add<Animation>(static added => added.Clips =
            [
                Clip("Army", BannerClip.ArmyFace), Clip("Officer", BannerClip.OfficerFace), Clip("head", BannerClip.OfficerSkill),
            ])),
            (HitFlash, static part => part.Add<FadeTween>().Object.Add<UIImage>()),
            (Stars, static part => part.Add<UIStarObjCtrl>()),
            (StarTable, static part => part.Add<TableLayout>()));
        AddTemplate(SelectedPart, count: 5, (SelectedName, label), (SelectedPower, label));
        AddTemplate(CountdownPart, count: 2, (CountdownSeconds, label));
        AddTemplate(BunkerPart, count: 2);
        AddTemplate(RallyPart, count: 1);
        AddTemplate(NamePart, count: 2, (NameText, label));
        army = AddArmy(Own, Soldiers, 3, armyPlace);
        troop = army._bindedCombatTroop!;
        InitSign(name: "First");
        // The sign appears when the army is updated.
        Pass(0.05f, army);

        // Creates a clip that the client plays by its name, such as "head" for the skill of the main officer. The clip sets the x
        // coordinate of the banner to the number of the clip. By this coordinate, the tests recognise which clip was played last.
        static AnimationClip Clip(string name, BannerClip clip)
        {
            var x = Curve.Constant((float)clip);
            var track = new ClipTrack { Member = "position", Curves = [x, new(), new()] };
            return new() { Name = "An_ArmyHpBig_" + name, Length = 0.1f, Tracks = [track] };
        }
    }

    TroopHeadBarRoot Sign => (TroopHeadBarRoot)troop.m_troopHeadBarRoot!;

    /// <summary>The label with the name of an army that is not selected.</summary>
    UILabel NameLabel => Shown<UILabel>(TroopSigns, NamePart, NameText)!;

    /// <summary>Returns an image of the visible banner.</summary>
    UIImage BannerImage(int index) => Shown<UIImage>(TroopSigns, BannerPart, index)!;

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
        // A sign with a greater x coordinate is nearer to the camera. So the depth of an image is the whole part of the sign's x
        // coordinate, plus the index of the image in the template.
        Assert.Equal((int)armyPlace.X + HitPoints, BannerImage(HitPoints).depth);

        // A selected troop shows its name together with its power.
        troop.SetRelation(OwnSide, Color.Green);
        Sign.SetPower(950);
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, nothing with { HasBanner = true, IsSelected = true }), VisibleParts());
        Assert.Equal((Color.Green, Color.Green, "950"), NameAndPower());

        // The troop becomes an ally, and gets another name and another power.
        troop.SetRelation(AllySide, Color.Red);
        Sign.SetName("Renamed");
        Sign.SetPower(1);
        Assert.Equal((Color.Red, Color.Red, "1"), NameAndPower());
        var name = Shown<UILabel>(TroopSigns, SelectedPart, SelectedName)!;
        Assert.Equal(("Renamed", "UI_BGAlly"), (name.text, BannerImage(Side).spriteName));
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
        Assert.Equal(Color.Red, NameLabel.color);
        // HeadBarDepth logs an error for each widget that is missing in a template.
        Assert.DoesNotContain(Errors, error => error.Contains("HeadBarDepth"));

        // A troop in a garrison has no sign.
        troop.isInGarrison = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, nothing), VisibleParts());

        // Returns the colours of the name and the power of a selected troop, and the text of the power.
        (Color NameColor, Color PowerColor, string Power) NameAndPower()
        {
            var power = Shown<UILabel>(TroopSigns, SelectedPart, SelectedPower)!;
            return (Shown<UILabel>(TroopSigns, SelectedPart, SelectedName)!.color, power.color, power.text);
        }

        // Returns the state of the sign, and which of its parts are visible.
        (E_TroopHeadBarState State, (bool HasName, bool HasBanner, bool IsSelected) Parts) VisibleParts() =>
            (Sign.state, (Shown<UILabel>(TroopSigns, NamePart, NameText) is not null, IsShown(BannerPart), IsShown(SelectedPart)));
    }

    [Fact]
    public void Banner_shows_the_side_the_stars_the_officers_and_their_skills()
    {
        // The army belongs to an enemy. Its stars "7.2" mean seven stars, and two steps towards the next one. It has two officers, and half
        // of the cooldown of their skills is over.
        InitSign(army, "Foe", EnemySide, stars: "7.2");
        army.UpdateOfficer(
            index: 1, "anna", skillId: 0, (int)SkillType.SkillRun, startTime: 0, leftTime: 5000f, allTime: 10000f, icon: "Anna");
        army.UpdateOfficer(
            index: 2, "ben", skillId: 0, (int)SkillType.SkillRun, startTime: 0, leftTime: 5000f, allTime: 10000f, icon: "Ben");
        army.ChangeHeadBarType(BarShowType.Officer);
        army.SetIsBattle(true);
        Pass(0.1f, army);
        Assert.Equal("UI_BGEnemy", BannerImage(Side).spriteName);
        Assert.Equal(("Anna", "Ben"), (BannerImage(MainPortrait).spriteName, BannerImage(SecondPortrait).spriteName));
        Assert.True(Shown<UIStarObjCtrl>(TroopSigns, BannerPart, Stars)!.Object.ActiveSelf);
        // The cooldown is shown in steps of a fifth and rounded down, so half of it is shown as 0.4.
        Assert.Equal((true, 0.4f), (BannerImage(SkillBar).Object.ActiveSelf, BannerImage(Cooldown).fillAmount));

        // The banner has two faces, for the officer and for the army. It shows that of the officer, as requested above, and then turns to
        // the other one.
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

        // The banner is hidden after the battle. While it is hidden, select its face for the army, as opposed to that for the officer. The
        // banner has to show this face in the next battle.
        army.IsBattle = false;
        Pass(0.05f, army);
        army.ChangeHeadBarType(BarShowType.Army);
        army.IsBattle = true;
        Pass(0.05f, army);
        Assert.Equal(BannerClip.ArmyFace, LastClip());

        // A selected troop has a banner even without a battle, but no skill bar.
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

        // Returns the clip that was played last. Each clip of these tests sets the x coordinate of the banner to the number of the clip.
        BannerClip LastClip() => (BannerClip)Shown<Animation>(TroopSigns, BannerPart, Turning)!.Transform.LocalPosition.X;
    }

    [Fact]
    public void Reused_sign_shows_nothing_of_its_previous_troop()
    {
        // The first troop belongs to an enemy and has lost hit points. At the nearest zoom level, the banner does not show hit points.
        army.SetIsBattle(true);
        SetZoomLevel(1);
        troop.SetHp(10);
        troop.SetRelation(EnemySide, Color.Red);
        Pass(0.05f, army);
        Assert.False(BannerImage(HitPoints).Enabled);
        RemovePlayersArmy();
        Assert.Equal(0, TroopSigns.GetTransform().ChildCount);

        // The next troop gets the same object from the pool. All its parts must show the new values. The side does not depend on the owner,
        // so this troop can be shown as an ally.
        SetZoomLevel(2);
        var next = AddArmy(Foe, Soldiers, count: 2);
        InitSign(next, "Next", AllySide, soldierLevel: 7);
        next.SetIsBattle(true);
        Pass(0.05f, next);
        var fill = BannerImage(HitPoints);
        var level = BannerImage(Level);
        Assert.Equal((1f, BattleConst.ColHeadBarWell, true), (fill.fillAmount, fill.color, fill.Enabled));
        // Level 7 has no badge, so the badge of level 1 is used.
        Assert.Equal(("UI_BGAlly", "UI_Common3_Armylv01", true), (BannerImage(Side).spriteName, level.spriteName, level.Enabled));
        Assert.Equal("Next", NameLabel.text);

        // Changes of the troop reach the sign. The troop gets the level 3. It has two soldiers with a power of 10 each, and one of them
        // dies. Only half of the hit points are left, which are as many as one soldier has.
        next._bindedCombatTroop!.SetTroopSoldierLv(3);
        next._bindedCombatTroop.SetHp(Hp);
        next.SetSinglePower(10);
        Figures(next)[0].ChangeStateToDead(EKillType.eNormal);
        var sign = (TroopHeadBarRoot)next._bindedCombatTroop.m_troopHeadBarRoot!;
        Assert.Equal(("UI_Common3_Armylv03", 0.5f, 10), (level.spriteName, fill.fillAmount, sign.iPower));
    }

    [Fact]
    public void Sign_stays_above_its_troop_after_repeated_setup()
    {
        // The sign is above the army. Its depth, which decides the drawing order, is the whole part of its x coordinate.
        const float SignHeight = 4f;
        InitSign("Second");
        InitSign("Third");
        Pass(0.05f, army);
        Assert.Equal(armyPlace with { Y = SignHeight }, Sign.GetSelf()!.Position);
        Assert.Equal(((int)armyPlace.X, "Third"), (Sign.GetDepth(), NameLabel.text));

        // The camera settings of the scene define the scale of all signs.
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom => zoom.headBarCurveScale = Curve.Constant(2f));
        Pass(0.1f, army);
        Assert.Equal(new(2f), Sign.GetRoot()!.Transform.LocalScale);

        // Without updateDepth, the sign keeps its depth when the army moves.
        InitSign("Fourth", updateDepth: false);
        army.SetObjPos(new(40f, 0f, 0f));
        Pass(0.1f, army);
        Assert.Equal((int)armyPlace.X, Sign.GetDepth());

        // At zoom level 4, signs are hidden. A sign that was hidden while its troop moved appears at the new position.
        SetZoomLevel(4);
        Pass(0.1f, army);
        army.SetObjPos(new(50f, 0f, 0f));
        Pass(0.1f, army);
        SetZoomLevel(2);
        Pass(0.05f, army);
        Assert.Equal(new(50f, SignHeight, 0f), Sign.GetSelf()!.Position);
    }

    [Fact]
    public void Signs_make_room_for_the_own_troops_of_the_player_and_for_the_selected_one()
    {
        // The camera looks straight down at two armies in the same place. One belongs to the player, the other one to an enemy. The sign of
        // the player's army stays in its place, and the other one makes room.
        const float UnitsPerPixel = 0.03f;
        View.Transform.Position = armyPlace with { Y = 40f };
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        TroopSigns.Transform.LocalScale = new(UnitsPerPixel);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, armyPlace);
        InitSign(other, "Other", EnemySide, color: Color.Red, updateDepth: true);
        Assert.Equal((true, false), AreInPlaceAfter(1f));

        // The sign of the selected army stays in its place, and that of the player's army makes room.
        other.isArmySelected = true;
        Assert.Equal((false, true), AreInPlaceAfter(1f));

        // A touch finds each sign at its shifted position.
        Assert.Equal((army, other), (TouchSignOf(army), TouchSignOf(other)));
        // The sign is 100 pixels wide, and a touch may be 14 pixels beside it. So it may be 64 pixels from the middle, which is 1.92 units.
        Assert.Equal((army, null), (TouchSignOf(army, distance: 1.7f), TouchSignOf(army, distance: 2.3f)));

        // The armies are far apart, so both signs are in their places.
        army.SetObjPos(new(45f, 0f, 3f));
        Assert.Equal((true, true), AreInPlaceAfter(1f));

        // A hidden sign cannot be touched.
        other._bindedCombatTroop!.SetHeadBarEnable(false);
        Pass(0.1f, other);
        Assert.Null(TouchSignOf(other));

        // The name of a village is a widget on the map. A touch finds the widget, too, but not 10 units beside it.
        const float NameX = 20f, BesideName = NameX + 10f;
        var name = new GameObject("name").Add<UIImage>();
        name.Transform.Position = new(NameX, 0f, 3f);
        Assert.Equal((true, false), (IsMeant(NameX), IsMeant(BesideName)));

        // The sign of an army in the same place covers the widget. When the widget has to be kept clear, the sign makes room.
        army.SetObjPos(new(NameX, 0f, 3f));
        Assert.Equal((true, true), AreInPlaceAfter(1f));
        Manager.KeepClear(name);
        Assert.Equal((false, true), AreInPlaceAfter(1f));

        // The widget has the same scale as the signs, even while no sign is visible. When it is ten times as large, the touch that was
        // beside it is on it.
        troop.SetHeadBarEnable(false);
        Pass(0.1f, army);
        TroopSigns.Transform.LocalScale = new(10f * UnitsPerPixel);
        Assert.True(IsMeant(BesideName));

        // Returns true when a touch of the ground at this x coordinate is on or close to the widget.
        bool IsMeant(float x) => Manager.IsMeant(name, View.WorldToScreen(new(x, 0f, 3f)));

        // Touches the screen at the sign of an army, or at a distance beside it, and returns the army whose sign was touched.
        BaseUnit? TouchSignOf(BaseUnit army, float distance = 0f)
        {
            var sign = (TroopHeadBarRoot)army._bindedCombatTroop!.m_troopHeadBarRoot!;
            return Manager.GetUnitAt(View.WorldToScreen(sign.GetSelf()!.Position + Vector3.UnitX * distance));
        }

        // Lets some seconds pass, and returns for each army whether its sign is in its normal place.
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
        // Both troops are in the same place, so the sign of the enemy makes room. The camera is high above them. So that the signs can be
        // read from there, they are larger in world units than near the ground, and so is the distance that the sign moves aside.
        View.Transform.Position = armyPlace with { Y = 280f };
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        TroopSigns.Transform.LocalScale = new(0.2f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, armyPlace);
        InitSign(other, "Other", EnemySide, color: Color.Red, updateDepth: true);
        var sign = ((TroopHeadBarRoot)other._bindedCombatTroop!.m_troopHeadBarRoot!).GetSelf()!;
        Pass(1f, army, other);
        var shiftFromAfar = Shift();

        // At this zoom level, the signs are hidden.
        SetZoomLevel(4);
        Pass(0.1f, army, other);

        // The camera goes down, and the signs appear again. They are smaller now, so the sign of the enemy needs to move aside much less
        // than before. It has done so after a single short frame.
        SetZoomLevel(2);
        View.Transform.Position = armyPlace with { Y = 40f };
        TroopSigns.Transform.LocalScale = new(0.03f);
        army.Update();
        other.Update();
        GameLoop.Step(0.01f);
        var firstShift = Shift();
        Assert.InRange(firstShift, 1f, shiftFromAfar / 3f);
        // The sign does not move any further.
        Pass(1f, army, other);
        Assert.Equal(Shift(), firstShift, 0.1f);

        // Returns how far the sign of the enemy is from its normal position, which is 4 units above the army.
        float Shift() => Vector3.Distance(sign.Position, armyPlace with { Y = 4f });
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
        // Only figures whose mesh has a reloading type other than 0 have a countdown. All soldiers have the same mesh.
        Figures(army)[0].MeshDataProxy.iReloadingType = 1;
        // The countdown selects the figure that may open fire first, and follows it until it dies. It has selected figure 1 before the
        // waiting times below are set: at that time, no figure had to wait, so the first one was selected.
        StartFight(army, AddArmy(Foe, Soldiers, 1, new(12f, 0f, 6f)));
        army.InitUnitEnterTime(unitId: 1, enterTime: 9f);
        army.InitUnitEnterTime(unitId: 2, enterTime: 7f);
        army.InitUnitEnterTime(unitId: 3, enterTime: 4f);
        Pass(1f, army);
        Assert.Equal($"{9 - 1}", Seconds());
        Assert.Equal((9f - 1f) / 9f, Circle().fillAmount, 0.01f);
        Assert.Equal(HeightInBattle, Height());

        // Figure 1 dies. Now the countdown follows figure 3, which may open fire first. The army is also selected, and this moves the
        // countdown down a little.
        army.isArmySelected = true;
        Figures(army)[0].m_isDead = true;
        Pass(0.05f, army);
        Assert.Equal(($"{4 - 1}", HeightWhileSelected), (Seconds(), Height()));

        // When figure 3 may open fire, the countdown shows the reloading time of the troop instead, which starts with the last shot. The
        // figure has not fired yet, so the time since its creation counts. This is about 6 of the 20 seconds.
        army.SetTroopClipReloadTime(20f);
        Pass(5f, army);
        Assert.InRange(int.Parse(Seconds()), 10, 20);

        UIImage Circle() => Shown<UIImage>(TroopSigns, CountdownPart, CountdownFill)!;
        string Seconds() => Shown<UILabel>(TroopSigns, CountdownPart, CountdownSeconds)!.text;
        float Height() => Circle().Transform.LocalPosition.Y;
    }

    [Fact]
    public void Monster_always_shows_its_level_but_its_name_only_on_request()
    {
        // Remove the other army, so that the sign of the monster is the only one.
        RemovePlayersArmy();
        // Monsters have no owner, so they have the owner 0.
        var monster = AddArmy(owner: 0, Soldiers, count: 1);
        foreach (var isNamed in (bool[])[false, true])
        {
            InitSign(monster, "Wolves", EnemySide, monsterLevel: 7, isNamed);
            Pass(0.05f, monster);
            var level = Shown<UILabel>(TroopSigns, "TroopHeadBarRoot", MonsterLevel)!;
            Assert.Equal(("7", true, isNamed), (level.text, level.Object.ActiveSelf, IsShown(NamePart)));
        }
    }

    [Fact]
    public void Soldiers_in_a_bunker_share_one_bar_at_the_nearest_zoom_level()
    {
        // At zoom level 2, the bar is hidden.
        troop.isInfantryBunker = true;
        Pass(0.05f, army);
        Assert.False(IsShown(BunkerPart));

        // At zoom level 1, the bar shows the share of the hit points that is left.
        Sign.SetHp(50, 100);
        SetZoomLevel(1);
        Pass(0.05f, army);
        Assert.Equal(50f / 100f, Bar().fillAmount);
        Sign.SetHp(30, 100);
        Assert.Equal(30f / 100f, Bar().fillAmount);

        UIImage Bar() => Shown<UIImage>(TroopSigns, BunkerPart, BunkerFill)!;
    }

    [Fact]
    public void Rally_flag_is_placed_beside_the_name()
    {
        // RallyWait means that the army waits for others. Its sign then shows a flag. The middle of the name plate is at x = 0. The flag is
        // at the left edge of the plate, which it overlaps by 12 pixels.
        const float Overlap = 12f;
        NamePlate().width = 100;
        army.SetBitFlag(EObjBitFlag.Rally | EObjBitFlag.RallyWait);
        Pass(0.05f, army);
        Assert.Equal(-100f / 2f + Overlap, FlagX());
        // A new name can change the width of the plate, so the flag is then placed again.
        NamePlate().width = 140;
        Sign.SetName("A longer name");
        Assert.Equal(-140f / 2f + Overlap, FlagX());

        // While the army is selected, the flag is beside the banner, which is always equally wide.
        const float LeftOfBanner = -69f;
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal(LeftOfBanner, FlagX());

        // The new value replaces the old one, so RallyWait is no longer set. The army does not wait any more, and its sign has no flag.
        army.SetBitFlag(EObjBitFlag.Rally);
        Pass(0.05f, army);
        Assert.False(IsShown(RallyPart));

        // This army is selected from the beginning, so its sign first has a flag, but no name plate. The plate appears when the army is
        // deselected. The flag must then move to the edge of the plate.
        RemovePlayersArmy();
        var next = AddArmy(Foe, Soldiers, count: 2);
        InitSign(next, "Next", AllySide, soldierLevel: 7);
        next.SetBitFlag(EObjBitFlag.Rally | EObjBitFlag.RallyWait);
        next.isArmySelected = true;
        Pass(0.05f, next);
        next.isArmySelected = false;
        Pass(0.05f, next);
        Assert.Equal(-NamePlate().width / 2f + Overlap, FlagX());

        UIImage NamePlate() => Shown<UIImage>(TroopSigns, NamePart, NameBackground)!;
        float FlagX() => Shown<UIImage>(TroopSigns, RallyPart, RallyFlag)!.Transform.LocalPosition.X;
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
        // The scripts were called when the army was selected and when the battle began, but not after the death of the last figure. The
        // beginning of a battle is reported, too, but a selected army keeps the state "select" in battle. So both calls are the same.
        var call = $"{army.ownerId}{army.uniqueId}{(int)E_TroopHeadBarState.select} ";
        Assert.Equal(call + call, scripts.RunText<string>("return told"));
    }

    /// <summary>Returns true while the part of the sign with this template is visible.</summary>
    bool IsShown(string resId) =>
        TroopSigns.Object.GetAllBelow<HeadBarDepth>().Exists(sign => sign.Name.StartsWith(resId, StringComparison.Ordinal));

    /// <summary>Removes the army that exists at the start of each test. Its sign returns to the pool.</summary>
    static void RemovePlayersArmy() => MapUnitUtil.RemoveUnitFromLua(Own, uniqueId: 1);

    /// <summary>Gives the army of the player a sign with a blue name, or shows new values in it.</summary>
    void InitSign(string name, bool updateDepth = true) => InitSign(army, name, color: Color.Blue, updateDepth: updateDepth);
}
