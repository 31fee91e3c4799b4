using Trelm.Battle;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>What a battle tells those who show its signs and play its sounds.</summary>
public sealed class ReportTests : BattleFixture
{
    readonly List<string> told = [];
    readonly List<Badge> badges = [];

    public ReportTests()
    {
        Admin.objCache.RegisterCustomObjPool(new ObjPool<TroopSign>(() => new Bar(told)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<UnitSign>(() =>
        {
            badges.Add(new(told));
            return badges[^1];
        }));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<TroopNumbers>(() => new Sum(told)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<BuildingSign>(() => new Front(told)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<BuildingNumbers>(() => new Rubble(told)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<TroopSounds>(() => new Noise(told)));
    }

    [Fact]
    public void The_bar_of_a_troop_shows_how_strong_it_is_and_what_its_officers_do()
    {
        var army = AddArmy(Own, Soldiers, 3, default);
        Show(army);
        army.SetSinglePower(10);
        army.UpdateCombatTroop(1, [1, 2], null, isBattle: false, 0, default);
        Assert.Equal("power 30, power 20", Told());
        army.UpdateOfficer(2, "anna", 9, (int)SkillType.SkillRun, 0, 0f, 10000f, "");
        army._bindedCombatTroop!.SetEnableDraw(false);
        Assert.Equal("second officer, hidden", Told());
    }

    [Fact]
    public void Numbers_rise_where_somebody_is_hit()
    {
        Admin.dataCacheComp.officerSkillDatas[9] = new() { Id = 9, MeshData = { ["mortar"] = new() { DamagePercent = 1f, DamageDelay = 0.1f, weaponData = new() { EDamageNumType = 3 } } } };
        var (army, foe) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 2, new(0f, 0f, 6f)));
        Show(army);
        Show(foe);
        army.AddBattleTarget(Foe, 1);
        foreach (var fighter in (BaseUnit[])[army, foe]) fighter.SetIsBattle(true);
        Shoot(70, 10);
        Assert.Equal("all: 30, 1: 30, all: 10, 1: 10 (eDamageNumAoe), 2: 10 (eDamageNumAoe)", Told());
        Shoot(50, 0, isBreakDown: true);
        Assert.Equal("all: 10, 1: 10 (eDamageNumBreak)", Told());
        army.UpdateOfficer(1, "anna", 9, (int)SkillType.SkillRun, 0, 0f, 10000f, "");
        army.AddOfficerSkillDamage("anna", foe, 10, []);
        Pass(0.5f, army, foe);
        Assert.Equal("targeted, 1: 10 (eDamageNumSkill), 2: 10 (eDamageNumSkill), a skill changes -20, struck", Told());
        army.AddOfficerSkillHpChange("anna", foe, 5);
        Pass(0.5f, army, foe);
        Assert.Equal("a skill changes 10, 1: 5 (eDamageNumSkill), 2: 5 (eDamageNumSkill)", Told());
        // nobody sees who is hit in a bunker
        foe._bindedCombatTroop!.ChangeStateToBunkerIn();
        Assert.Equal("1 is hidden, 2 is hidden", Told());
        army.AddOfficerSkillHpChange("anna", foe, 5);
        Pass(0.5f, army, foe);
        Assert.Contains("a skill changes 10, 1: 10 (eDamageNumSkill)", Told());
        Shoot(20, 5);
        Assert.Equal("all: 30, all: 5, 1: 40", Told());
        foe._bindedCombatTroop.ChangeStateToBunkerOut();
        Assert.Equal("1 is shown, 2 is shown", Told());

        void Shoot(int left, int splash, bool isBreakDown = false)
        {
            army.AddBattleDamage(1, Gun, Foe, 1, 1, left, splash, isKill: false, isBreakDown, []);
            Figures(army)[0].MainWeapon.Fire(Figures(foe)[0]);
        }
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    [InlineData(Guns)]
    public void A_troop_is_heard_while_it_drives_and_while_it_fires(uint kind)
    {
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values) mesh.strAudioMove = "drive";
        foreach (var weapon in (uint[])[Gun, Rifle]) Admin.dataCacheComp.weaponDatas[weapon].AudioGroupFire = "salvo";
        var (army, target) = (AddArmy(Own, kind, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 6f)));
        Pass(1f, army);
        Told();
        army._bindedCombatTroop!.SetServerMoveSpeed(3f, 3f);
        army._bindedCombatTroop.SetDefaultMoveSpeed();
        army._bindedCombatTroop.ChangeStateToGarrison([3f, 0f, 0f], [1f, 0f, 0f], isTeleport: false);
        Pass(5f, army);
        Assert.Equal("1 drives, 1 stops", Told());
        Assert.Equal(Figures(army)[0].position, badges[0].Place);
        army.SetObjPos(new(3f, 0f, 0f));
        Meet(army, target);
        army.AddBattleDamage(1, kind == Soldiers ? Rifle : Gun, Foe, 1, 1, 70, 0, isKill: false, isBreakDown: false, []);
        Pass(5f, army, target);
        army.SetIsBattle(false);
        Pass(1f, army, target);
        Assert.Contains("1 fires a salvo at 3, 1: 30, 1 holds fire", Told());
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.EndsWith("silence", Told());
    }

    [Fact]
    public void A_building_shows_what_it_loses_as_long_as_there_is_a_battle()
    {
        var (army, depot) = (AddArmy(Own, Tanks, 1, default), AddBuilding(Foe, 5));
        Told();
        foreach (var isBattle in (bool[])[true, false])
        {
            depot.SetIsBattle(isBattle);
            army.AddBattleDamage(1, Gun, Foe, 5, 0, isBattle ? 70 : 50, 0, isKill: false, isBreakDown: false, []);
            Figures(army)[0].MainWeapon.Fire(depot._bindedCombatBuilding);
        }
        Assert.Equal("70 are left, 30 crumble, 50 are left", Told());
        Pass(0.2f, depot);
        Assert.Equal("summed up", Told());
        depot._bindedCombatBuilding!.SetBuildingExtraRenderCtrl(new GameObject("annex").Add<ProduceBuildingAnimCtrl>(), isAdd: true);
        MapUnitUtil.RemoveUnitFromLua(Foe, 5);
        Assert.Equal("looks so, gone", Told());
    }

    static void Show(BaseUnit army) => army._bindedCombatTroop!.InitHeadBar("", 0, "", 0, isDisplayName: false, 1, "", default, updateDepth: false);

    /// <summary>Since it was last asked.</summary>
    string Told()
    {
        var all = string.Join(", ", told.Distinct());
        told.Clear();
        return all;
    }

    sealed class Bar(List<string> told) : TroopSign
    {
        public override void SetPower(int power) => told.Add($"power {power}");
        public override void SetEnable(bool enable) => told.Add(enable ? "shown" : "hidden");
        public override void UpdateSubOfficerIcon() => told.Add("second officer");
        public override void PlayOfficerSkillTargetFx() => told.Add("targeted");
        public override void PlayOfficerSkillHintFx() => told.Add("struck");
    }

    sealed class Badge(List<string> told) : UnitSign
    {
        InstancedCombatUnit figure = null!;
        uint id;

        public Vector3 Place { get; private set; }

        public override void Init(InstancedCombatUnit unit, int hp, int maxHp, int level) => (figure, id) = (unit, unit.id);
        public override void UpdatePos() => Place = figure.position;
        public override void SetEnable(bool enable) => told.Add($"{id} is {(enable ? "shown" : "hidden")}");

        public override void DamageNum(EKillType killType, int number)
        {
            const EKillType Usual = EKillType.eDamageNumNormal, Special = EKillType.eDamageNumBreak | EKillType.eDamageNumAoe | EKillType.eDamageNumSkill;
            if ((killType & Special) != 0) told.Add($"{id}: {number} ({killType & Special})");
            else if ((killType & Usual) != 0) told.Add($"{id}: {number}");
        }
    }

    sealed class Sum(List<string> told) : TroopNumbers
    {
        public override void AddDamage(int damage) => told.Add($"all: {damage}");
        public override void ShowTroopSkillNum(int change, EKillType killType) => told.Add($"a skill changes {change}");
    }

    sealed class Front(List<string> told) : BuildingSign
    {
        public override void SetHp(int curHp, int maxHp, bool isActive) => told.Add($"{curHp} are left");
        public override void RefreshBuildingDestroyFactor() => told.Add("looks so");
        public override void Destroy() => told.Add("gone");
    }

    sealed class Rubble(List<string> told) : BuildingNumbers
    {
        public override void AddDamage(int damage) => told.Add($"{damage} crumble");
        public override void Update() => told.Add("summed up");
    }

    sealed class Noise(List<string> told) : TroopSounds
    {
        Vector3 place;

        public override void UpdatePos(Vector3 position) => place = position;
        public override void AddMoving(string evt, uint unitId) => told.Add($"{unitId} {evt}s");
        public override void RemoveMoving(uint unitId) => told.Add($"{unitId} stops");
        public override void AddAttack(string evt, uint unitId) => told.Add($"{unitId} fires a {evt} at {place.X}");
        public override void RemoveAttack(uint unitId) => told.Add($"{unitId} holds fire");
        public override void Destroy() => told.Add("silence");
    }
}
