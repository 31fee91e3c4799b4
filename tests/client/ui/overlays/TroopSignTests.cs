using Trelm.Battle;
using Trelm.Map;
using Trelm.UI;
using static Trelm.UI.TroopHeadBarRoot;

namespace Trelm.Tests;

public sealed class TroopSignTests : SignFixture
{
    const string Battle = "TroopHeadBarBattle", Selected = "TroopHeadBarSelected", Name = "TroopHeadBarName", Rally = "TroopHeadBarRally",
        Clock = "TroopHeadBarReloading", Bunker = "TroopHeadBarBunkerHp";

    readonly BaseUnit army;
    readonly CombatTroopIns troop;

    public TroopSignTests()
    {
        Func<GameObject, EngineObject> itself = static part => part, label = static part => part.Add<UILabel>();
        AddTemplate("TroopHeadBarRoot", 3, (0, itself), (2, label));
        AddTemplate(Battle, 44, (0, itself), (19, itself), (22, itself), (32, static part => part.Add<FadeTween>().Object.Add<UIImage>()), (42, static part => part.Add<UIStarObjCtrl>()), (43, static part => part.Add<TableLayout>()),
            (21, static part => part.Add<Animation>(clips => clips.Clips = [Clip("Army", 1f), Clip("Officer", 2f), Clip("head", 3f)])));
        AddTemplate(Selected, 5, (2, label), (3, label));
        AddTemplate(Clock, 2, (1, label));
        AddTemplate(Bunker, 2);
        AddTemplate(Rally, 1);
        AddTemplate(Name, 2, (0, label));
        army = AddArmy(Own, Soldiers, 3, new(12.9f, 0f, 3f));
        troop = army._bindedCombatTroop!;
        InitSign("First");
        Pass(0.05f, army);

        static AnimationClip Clip(string name, float place) =>
            new() { Name = "An_ArmyHpBig_" + name, Length = 0.1f, Tracks = [new() { Member = "position", Curves = [Curve.Constant(place), new(), new()] }] };
    }

    TroopHeadBarRoot Sign => (TroopHeadBarRoot)troop.m_troopHeadBarRoot!;

    [Fact]
    public void What_the_troop_does_decides_what_is_seen()
    {
        Assert.Equal((E_TroopHeadBarState.idle, true, false, false), Seen());
        Assert.Equal((Color.Blue, 17f), (Shown<UILabel>(Troops, Name, 0)!.color, Shown<UILabel>(Troops, Name, 0)!.Transform.LocalPosition.Y));
        army.SetIsBattle(true);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.battle, true, true, false), Seen());
        // above the banner, which lies where the sign does
        Assert.Equal((90f, 12 + 16), (Shown<UILabel>(Troops, Name, 0)!.Transform.LocalPosition.Y, Shown<UIImage>(Troops, Battle, 16)!.depth));
        troop.SetRelation(0, Color.Green);
        Sign.SetPower(950);
        army.isArmySelected = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, false, true, true), Seen());
        Assert.Equal((Color.Green, Color.Green, "950"), Chosen());
        troop.SetRelation(2, Color.Red);
        Sign.SetName("Renamed");
        Sign.SetPower(1);
        Assert.Equal((Color.Red, Color.Red, "1"), Chosen());
        Assert.Equal(("Renamed", "UI_BGAlly"), (Shown<UILabel>(Troops, Selected, 2)!.text, Shown<UIImage>(Troops, Battle, 18)!.spriteName));
        // without an officer there is no skill to wait for
        Assert.False(Shown<UIImage>(Troops, Battle, 9)!.Object.ActiveSelf);

        SetLevel(4);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.select, false, false, false), Seen());
        SetLevel(2);
        (army.isArmySelected, army.IsBattle) = (false, false);
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, true, false, false), Seen());
        Assert.DoesNotContain(Errors, error => error.Contains("HeadBarDepth"));

        Assert.Equal(Color.Red, Shown<UILabel>(Troops, Name, 0)!.color);
        troop.isInGarrison = true;
        Pass(0.05f, army);
        Assert.Equal((E_TroopHeadBarState.idle, false, false, false), Seen());

        (Color, Color, string) Chosen() => (Shown<UILabel>(Troops, Selected, 2)!.color, Shown<UILabel>(Troops, Selected, 3)!.color, Shown<UILabel>(Troops, Selected, 3)!.text);
        (E_TroopHeadBarState, bool, bool, bool) Seen() => (Sign.state, Shown<UILabel>(Troops, Name, 0) is not null, IsShown(Battle), IsShown(Selected));
    }

    [Fact]
    public void The_banner_tells_side_rank_officers_and_their_skills()
    {
        troop.InitHeadBar("Foe", 0, "Kind", 1, false, 1, "7.2", Color.White, false);
        army.UpdateOfficer(1, "anna", 0, (int)SkillType.SkillRun, 0, 5000f, 10000f, "Anna");
        army.UpdateOfficer(2, "ben", 0, (int)SkillType.SkillRun, 0, 5000f, 10000f, "Ben");
        army.ChangeHeadBarType(BarShowType.Officer);
        army.SetIsBattle(true);
        Pass(0.1f, army);
        Assert.Equal(("UI_BGEnemy", "Anna", "Ben"), (Entry(18).spriteName, Entry(8).spriteName, Entry(4).spriteName));
        // its stars, a skill that has half recovered, and the officers' side of the banner
        Assert.Equal((true, true, 0.4f), (Shown<UIStarObjCtrl>(Troops, Battle, 42)!.Object.ActiveSelf, Entry(41).Object.ActiveSelf, Entry(10).fillAmount));
        Assert.Equal(2f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);
        army.ChangeHeadBarType(BarShowType.Army);
        Pass(0.2f, army);
        Assert.Equal(1f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);

        // the second officer's, one on this troop, and one that it may use
        Assert.False(Entry(2).Object.ActiveSelf);
        troop.PlayOfficerSkillDamage("ben", null, 0, null);
        Sign.PlayOfficerSkillTargetFx();
        Sign.PlayOfficerSkillHintFx();
        Assert.Equal((true, true, true), Skills());
        Pass(1.1f, army);
        Assert.Equal((true, true, false), Skills());
        Pass(1f, army);
        Assert.Equal((false, false, false), Skills());
        Sign.PlayOfficerSkillAnim(isMainOfficer: true);
        Pass(0.2f, army);
        Assert.Equal(3f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);

        // a banner that turns while it is hidden shows that side when it comes back
        army.IsBattle = false;
        Pass(0.05f, army);
        army.ChangeHeadBarType(BarShowType.Army);
        army.IsBattle = true;
        Pass(0.05f, army);
        Assert.Equal(1f, Shown<Animation>(Troops, Battle, 21)!.Transform.LocalPosition.X);

        (army.isArmySelected, army.IsBattle) = (true, false);
        Pass(0.05f, army);
        Assert.False(Entry(41).Object.ActiveSelf);

        AddTemplate("FX_HeadBarBurn", GameObject.Template("FX_HeadBarBurn"));
        MapMgr.Instance.UI3DCommonRoot = Numbers;
        Sign.PlayHeadBarDestroyFX();
        Assert.Equal(1, Numbers.GetTransform().ChildCount);

        (bool, bool, bool) Skills() => (Entry(2).Object.ActiveSelf, Entry(31).Object.ActiveSelf, Entry(32).Object.ActiveSelf);
        UIImage Entry(int index) => Shown<UIImage>(Troops, Battle, index)!;
    }

    [Fact]
    public void A_used_sign_shows_nothing_of_its_last_troop()
    {
        army.SetIsBattle(true);
        SetLevel(1);
        troop.SetHp(10);
        troop.SetRelation(1, Color.Red);
        Pass(0.05f, army);
        Assert.False(Shown<UIImage>(Troops, Battle, 16)!.Enabled);
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.Equal(0, Troops.GetTransform().ChildCount);

        SetLevel(2);
        var next = AddArmy(Foe, Soldiers, 2, default);
        next._bindedCombatTroop!.InitHeadBar("Next", 0, "Kind", 2, false, 7, "", Color.White, false);
        next.SetIsBattle(true);
        Pass(0.05f, next);
        var (fill, side, level) = (Shown<UIImage>(Troops, Battle, 16)!, Shown<UIImage>(Troops, Battle, 18)!, Shown<UIImage>(Troops, Battle, 15)!);
        Assert.Equal((1f, BattleConst.ColHeadBarWell, true), (fill.fillAmount, fill.color, fill.Enabled));
        Assert.Equal(("UI_BGAlly", "UI_Common3_Armylv01", true), (side.spriteName, level.spriteName, level.Enabled));
        Assert.Equal("Next", Shown<UILabel>(Troops, Name, 0)!.text);
        next._bindedCombatTroop.SetTroopSoldierLv(3);
        next._bindedCombatTroop.SetHp(100);
        next.SetSinglePower(10);
        Figures(next)[0].ChangeStateToDead(EKillType.eNormal);
        Assert.Equal(("UI_Common3_Armylv03", 0.5f, 10), (level.spriteName, fill.fillAmount, ((TroopHeadBarRoot)next._bindedCombatTroop.m_troopHeadBarRoot!).iPower));
    }

    [Fact]
    public void It_hangs_over_its_troop_and_is_stepped_once_however_often_it_is_set_up()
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

        // one that was hidden on the way is seen where its troop is now
        SetLevel(4);
        Pass(0.1f, army);
        army.SetObjPos(new(50f, 0f, 0f));
        Pass(0.1f, army);
        SetLevel(2);
        Pass(0.05f, army);
        Assert.Equal(new(50f, 4f, 0f), Sign.GetSelf()!.Position);
    }

    [Fact]
    public void Signs_of_close_troops_make_room_for_the_players_own_and_all_for_the_chosen_one()
    {
        View.Transform.Position = new(12.9f, 40f, 3f);
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        Troops.Transform.LocalScale = new(0.03f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, new(12.9f, 0f, 3f));
        other._bindedCombatTroop!.InitHeadBar("Other", 0, "Kind", 1, false, 1, "", Color.Red, true);
        Assert.Equal((true, false), StayAfter(1f));
        other.isArmySelected = true;
        Assert.Equal((false, true), StayAfter(1f));
        // a finger finds each where it is now, also a little beside it
        Assert.Equal((army, other), (At(army), At(other)));
        Assert.Equal((army, null), (At(army, 1.7f), At(army, 2.3f)));
        army.SetObjPos(new(45f, 0f, 3f));
        Assert.Equal((true, true), StayAfter(1f));
        other._bindedCombatTroop.SetHeadBarEnable(false);
        Pass(0.1f, other);
        Assert.Null(At(other));

        var name = new GameObject("name").Add<UIImage>();
        name.Transform.Position = new(20f, 0f, 3f);
        Assert.Equal((true, false), (IsMeant(20f), IsMeant(30f)));
        // and no sign covers it
        army.SetObjPos(new(20f, 0f, 3f));
        Assert.Equal((true, true), StayAfter(1f));
        Manager.KeepClear(name);
        Assert.Equal((false, true), StayAfter(1f));
        // it keeps the size of the signs where there is none
        troop.SetHeadBarEnable(false);
        Pass(0.1f, army);
        Troops.Transform.LocalScale = new(0.3f);
        Assert.True(IsMeant(30f));

        bool IsMeant(float x) => Manager.IsMeant(name, View.WorldToScreen(new(x, 0f, 3f)));

        BaseUnit? At(BaseUnit army, float beside = 0f) =>
            Manager.GetUnitAt(View.WorldToScreen(((TroopHeadBarRoot)army._bindedCombatTroop!.m_troopHeadBarRoot!).GetSelf()!.Position + Vector3.UnitX * beside));

        (bool Own, bool Other) StayAfter(float seconds)
        {
            Pass(seconds, army, other);
            return (Stays(army), Stays(other));
        }

        static bool Stays(BaseUnit army)
        {
            var sign = (TroopHeadBarRoot)army._bindedCombatTroop!.m_troopHeadBarRoot!;
            return Vector3.Distance(sign.GetSelf()!.Position, army._bindedCombatTroop.GetPosition() with { Y = 4f }) < 0.1f;
        }
    }

    [Fact]
    public void A_sign_that_appears_stands_at_once_where_it_will_stay()
    {
        View.Transform.Position = new(12.9f, 280f, 3f);
        View.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        Troops.Transform.LocalScale = new(0.2f);
        InitSign("Own");
        var other = AddArmy(Foe, Soldiers, 3, new(12.9f, 0f, 3f));
        other._bindedCombatTroop!.InitHeadBar("Other", 0, "Kind", 1, false, 1, "", Color.Red, true);
        var sign = ((TroopHeadBarRoot)other._bindedCombatTroop.m_troopHeadBarRoot!).GetSelf()!;
        Pass(1f, army, other);
        var fromAfar = Aside();
        SetLevel(4);
        Pass(0.1f, army, other);

        SetLevel(2);
        View.Transform.Position = new(12.9f, 40f, 3f);
        Troops.Transform.LocalScale = new(0.03f);
        army.Update();
        other.Update();
        GameLoop.Step(0.01f);
        var atOnce = Aside();
        Assert.InRange(atOnce, 1f, fromAfar / 3f);
        Pass(1f, army, other);
        Assert.Equal(Aside(), atOnce, 0.1f);

        float Aside() => Vector3.Distance(sign.Position, new(12.9f, 4f, 3f));
    }

    [Theory]
    [InlineData("7.2", 7, 2)]
    [InlineData("5", 5, 0)]
    [InlineData("", 0, 0)]
    [InlineData("many.x", 0, 0)]
    public void Stars_come_as_text(string text, int stars, int steps)
    {
        Sign.SetStar(text);
        Assert.Equal((stars, steps), (Sign.iStarCount, Sign.iSmallStar));
    }

    [Fact]
    public void The_clock_follows_one_figure_and_then_the_next_that_is_ready()
    {
        Figures(army)[0].MeshDataProxy.iReloadingType = 1;
        Meet(army, AddArmy(Foe, Soldiers, 1, new(12f, 0f, 6f)));
        army.InitUnitEnterTime(1, 9f);
        army.InitUnitEnterTime(2, 7f);
        army.InitUnitEnterTime(3, 4f);
        Pass(1f, army);
        Assert.Equal("8", Shown<UILabel>(Troops, Clock, 1)!.text);
        Assert.Equal(8f / 9f, Shown<UIImage>(Troops, Clock, 0)!.fillAmount, 0.01f);
        Assert.Equal(120f, Height());
        army.isArmySelected = true;
        Figures(army)[0].m_isDead = true;
        Pass(0.05f, army);
        Assert.Equal(("3", 100f), (Shown<UILabel>(Troops, Clock, 1)!.text, Height()));
        army.SetTroopClipReloadTime(20f);
        Pass(5f, army);
        Assert.InRange(int.Parse(Shown<UILabel>(Troops, Clock, 1)!.text), 10, 20);

        float Height() => Shown<UIImage>(Troops, Clock, 0)!.Transform.LocalPosition.Y;
    }

    [Fact]
    public void A_monster_shows_its_level_and_its_name_where_the_scripts_want_it()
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
    public void Soldiers_in_a_bunker_share_a_bar_in_the_nearest_view()
    {
        troop.isInfantryBunker = true;
        Pass(0.05f, army);
        Assert.False(IsShown(Bunker));
        Sign.SetHp(50, 100);
        SetLevel(1);
        Pass(0.05f, army);
        Assert.Equal(0.5f, Shown<UIImage>(Troops, Bunker, 1)!.fillAmount);
        Sign.SetHp(30, 100);
        Assert.Equal(0.3f, Shown<UIImage>(Troops, Bunker, 1)!.fillAmount);
    }

    [Fact]
    public void A_flag_waits_beside_the_name()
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

        // also where the name comes only after the flag, as with an army that was selected before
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
    public void The_scripts_hear_of_each_change_while_somebody_lives()
    {
        Admin.luaMgr.Open();
        var scripts = Admin.luaMgr.luaState!;
        scripts.RunText("told = ''; luaEntityAdminInst = { MapArmyUtil = { OnMapArmyHeadBarStatusChanged = function(owner, id, state) told = told .. owner .. id .. state .. ' ' end } }");
        army.isArmySelected = true;
        Pass(0.1f, army);
        army.SetIsBattle(true);
        Pass(0.1f, army);
        foreach (var figure in Figures(army)) figure.m_isDead = true;
        army.isArmySelected = false;
        Pass(0.1f, army);
        Assert.Equal("113 113 ", scripts.RunText<string>("return told"));
    }

    bool IsShown(string resId) => Troops.Object.GetAllBelow<HeadBarDepth>().Exists(sign => sign.Name.StartsWith(resId, StringComparison.Ordinal));
    void InitSign(string name, bool updateDepth = true) => troop.InitHeadBar(name, 0, "Kind", 0, false, 1, "", Color.Blue, updateDepth);
}
