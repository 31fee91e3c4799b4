using Trelm.Battle;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests which calls a battle makes to the classes that show bars and numbers and play sounds. Each of these classes is replaced by one
/// that records its calls as text.
/// </summary>
public sealed class ReportTests : BattleFixture
{
    /// <summary>Id of the officers' skill.</summary>
    const uint Skill = 9;

    readonly List<string> calls = [];
    readonly List<RecordingUnitSign> unitSigns = [];

    /// <summary>Makes the pools create objects that record their calls instead of showing bars and numbers and playing sounds.</summary>
    public ReportTests()
    {
        Admin.objCache.RegisterCustomObjPool(new ObjPool<TroopSign>(() => new RecordingTroopSign(calls)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<UnitSign>(() =>
        {
            unitSigns.Add(new(calls));
            return unitSigns[^1];
        }));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<TroopNumbers>(() => new RecordingTroopNumbers(calls)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<BuildingSign>(() => new RecordingBuildingSign(calls)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<BuildingNumbers>(() => new RecordingBuildingNumbers(calls)));
        Admin.objCache.RegisterCustomObjPool(new ObjPool<TroopSounds>(() => new RecordingTroopSounds(calls)));
    }

    [Fact]
    public void Bar_of_a_troop_shows_its_power_and_its_officers()
    {
        var army = AddArmy(Own, Soldiers, count: 3);
        AddBar(army);
        // The power of a troop is that of one figure, multiplied by the number of living figures. The server's new list lacks the third
        // figure, so this figure dies.
        army.SetSinglePower(10);
        army.UpdateCombatTroop(unitLv: 1, unitIds: [1, 2], serverHps: null, isBattle: false, recoverTs: 0, mainBaseDoor: default);
        Assert.Equal("power 30, power 20", TakeCalls());

        AddOfficer(army, Skill, index: 2);
        army._bindedCombatTroop!.SetEnableDraw(false);
        Assert.Equal("icon of the second officer, hidden", TakeCalls());
    }

    [Fact]
    public void Damage_numbers_appear_above_the_figures_that_are_hit()
    {
        // In the recorded calls, "all: 30" is a number above the troop, and "1: 30" is a number above figure 1. The style of special
        // numbers follows in brackets. TakeCalls returns equal calls only once.
        Admin.dataCacheComp.officerSkillDatas[Skill] = new()
        {
            Id = Skill,
            MeshData =
            {
                ["mortar"] = new()
                {
                    DamagePercent = 1f, DamageDelay = 0.1f,
                    weaponData = new() { EDamageNumType = (int)BattleConst.DamageNumType.eSkillDamage },
                },
            },
        };
        var army = AddArmy(Own, Tanks, count: 1);
        var foe = AddArmy(Foe, Soldiers, count: 2, new(0f, 0f, 6f));
        AddBar(army);
        AddBar(foe);
        army.AddBattleTarget(Foe, DefaultArmyId);
        foreach (var fighter in (BaseUnit[])[army, foe]) fighter.SetIsBattle(true);

        // The shot takes 30 of the 100 hit points of figure 1. Its splash damage takes 10 from each of the two figures, so the number 10
        // appears twice above the troop. These are equal calls, so TakeCalls returns a single "all: 10".
        Shoot(hpLeft: 70, splashDamage: 10);
        Assert.Equal("all: 30, 1: 30, all: 10, 1: 10 (eDamageNumAoe), 2: 10 (eDamageNumAoe)", TakeCalls());
        Shoot(hpLeft: 50, splashDamage: 0, isBreakDown: true);
        Assert.Equal("all: 10, 1: 10 (eDamageNumBreak)", TakeCalls());

        // A skill changes the hit points of both figures. The number above the troop is the sum.
        AddOfficer(army, Skill);
        army.AddOfficerSkillDamage(OfficerName, foe, damage: 10, deathIds: []);
        Pass(0.5f, army, foe);
        Assert.Equal("target effect, 1: 10 (eDamageNumSkill), 2: 10 (eDamageNumSkill), a skill changes -20, hit effect", TakeCalls());
        army.AddOfficerSkillHpChange(OfficerName, foe, hpChange: 5);
        Pass(0.5f, army, foe);
        Assert.Equal("a skill changes 10, 1: 5 (eDamageNumSkill), 2: 5 (eDamageNumSkill)", TakeCalls());

        // The soldiers in a bunker are hidden, so there is only one number for all of them, above figure 1.
        foe._bindedCombatTroop!.ChangeStateToBunkerIn();
        Assert.Equal("1 is hidden, 2 is hidden", TakeCalls());
        army.AddOfficerSkillHpChange(OfficerName, foe, hpChange: 5);
        Pass(0.5f, army, foe);
        Assert.Contains("a skill changes 10, 1: 10 (eDamageNumSkill)", TakeCalls());
        // By now, figure 1 has 100 - 40 - 10 - 10 + 5 + 5 = 50 hit points. The shot takes 30 of them, and 5 from each of the two figures.
        // So the number above figure 1, which stands for all soldiers in the bunker, is 30 + 5 + 5 = 40.
        Shoot(hpLeft: 20, splashDamage: 5);
        Assert.Equal("all: 30, all: 5, 1: 40", TakeCalls());
        foe._bindedCombatTroop.ChangeStateToBunkerOut();
        Assert.Equal("1 is shown, 2 is shown", TakeCalls());

        void Shoot(int hpLeft, int splashDamage, bool isBreakDown = false)
        {
            ReportHit(army, Gun, Foe, targetHp: hpLeft, aoeDamage: splashDamage, isBreakDown: isBreakDown);
            Figures(army)[0].MainWeapon.Fire(Figures(foe)[0]);
        }
    }

    [Theory]
    [InlineData(Tanks)]
    [InlineData(Soldiers)]
    [InlineData(Guns)]
    public void Troop_plays_sounds_while_it_moves_and_while_it_fires(uint kind)
    {
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values) mesh.strAudioMove = "drive";
        foreach (var weapon in (uint[])[Gun, Rifle]) Admin.dataCacheComp.weaponDatas[weapon].AudioGroupFire = "salvo";
        var army = AddArmy(Own, kind, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 6f));
        Pass(1f, army);
        TakeCalls();
        // The first call only stores the speeds, and the second one selects the normal speed.
        army._bindedCombatTroop!.SetServerMoveSpeed(normal: 3f, slow: 3f);
        army._bindedCombatTroop.SetDefaultMoveSpeed();
        // The troop gets a place in a garrison at x = 3, and has to drive there.
        army._bindedCombatTroop.ChangeStateToGarrison(inPos: [3f, 0f, 0f], inRot: [1f, 0f, 0f], isTeleport: false);
        Pass(5f, army);
        // The text begins with the id of the figure. The sign above the figure has moved with it.
        Assert.Equal("1 moves with the sound drive, 1 stops", TakeCalls());
        Assert.Equal(Figures(army)[0].position, unitSigns[0].Position);

        // The troop fires one shot at x = 3, and stops firing after the battle. "1: 30" is the damage number above the target.
        army.SetObjPos(new(3f, 0f, 0f));
        StartFight(army, target);
        ReportHit(army, kind == Soldiers ? Rifle : Gun, Foe, targetHp: 70);
        Pass(5f, army, target);
        army.SetIsBattle(false);
        Pass(1f, army, target);
        Assert.Contains("1 fires with the sound salvo at 3, 1: 30, 1 stops firing", TakeCalls());

        MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        Assert.EndsWith("sounds end", TakeCalls());
    }

    [Fact]
    public void Building_shows_damage_numbers_only_during_a_battle()
    {
        var army = AddArmy(Own, Tanks, count: 1);
        var depot = AddBuilding(Foe, id: 5);
        TakeCalls();
        // The first shot leaves the building 70 hit points. The second one comes after the battle and leaves 50.
        foreach (var isBattle in (bool[])[true, false])
        {
            depot.SetIsBattle(isBattle);
            ReportHit(army, Gun, Foe, targetArmy: 5, targetFigure: BuildingFigure, targetHp: isBattle ? 70 : 50);
            Figures(army)[0].MainWeapon.Fire(depot._bindedCombatBuilding);
        }
        Assert.Equal("bar shows 70, damage 30, bar shows 50", TakeCalls());
        Pass(0.2f, depot);
        Assert.Equal("numbers are updated", TakeCalls());

        // The annex is another model of the building. When it is added, all models are updated, so that they look equally damaged.
        depot._bindedCombatBuilding!.SetBuildingExtraRenderCtrl(new GameObject("annex").Add<ProduceBuildingAnimCtrl>(), isAdd: true);
        MapUnitUtil.RemoveUnitFromLua(Foe, uniqueId: 5);
        // The first of these calls comes from the new annex, and the second one from the end of the building.
        Assert.Equal("models show the damage, bar is destroyed", TakeCalls());
    }

    /// <summary>Creates the bar above a troop.</summary>
    static void AddBar(BaseUnit army) =>
        army._bindedCombatTroop!.InitHeadBar(
            name: "", monsterLv: 0, military: "", relation: 0, isDisplayName: false, soldierLv: 1, star: "", nameColor: default,
            updateDepth: false);

    /// <summary>Returns the recorded calls as text, and forgets them. Calls that were made several times appear only once.</summary>
    string TakeCalls()
    {
        var text = string.Join(", ", calls.Distinct());
        calls.Clear();
        return text;
    }

    sealed class RecordingTroopSign(List<string> calls) : TroopSign
    {
        public override void SetPower(int power) => calls.Add($"power {power}");
        public override void SetEnable(bool enable) => calls.Add(enable ? "shown" : "hidden");
        public override void UpdateSubOfficerIcon() => calls.Add("icon of the second officer");
        public override void PlayOfficerSkillTargetFx() => calls.Add("target effect");
        public override void PlayOfficerSkillHintFx() => calls.Add("hit effect");
    }

    sealed class RecordingUnitSign(List<string> calls) : UnitSign
    {
        InstancedCombatUnit figure = null!;
        uint id;

        public Vector3 Position { get; private set; }

        public override void Init(InstancedCombatUnit unit, int hp, int maxHp, int level)
        {
            figure = unit;
            id = unit.id;
        }

        public override void UpdatePos() => Position = figure.position;
        public override void SetEnable(bool enable) => calls.Add($"{id} is {(enable ? "shown" : "hidden")}");

        public override void DamageNum(EKillType killType, int number)
        {
            const EKillType SpecialStyles = EKillType.eDamageNumBreak | EKillType.eDamageNumAoe | EKillType.eDamageNumSkill;
            var specialStyle = killType & SpecialStyles;
            if (specialStyle != 0) calls.Add($"{id}: {number} ({specialStyle})");
            else if ((killType & EKillType.eDamageNumNormal) != 0) calls.Add($"{id}: {number}");
        }
    }

    sealed class RecordingTroopNumbers(List<string> calls) : TroopNumbers
    {
        public override void AddDamage(int damage) => calls.Add($"all: {damage}");
        public override void ShowTroopSkillNum(int change, EKillType killType) => calls.Add($"a skill changes {change}");
    }

    sealed class RecordingBuildingSign(List<string> calls) : BuildingSign
    {
        public override void SetHp(int curHp, int maxHp, bool isActive) => calls.Add($"bar shows {curHp}");
        public override void RefreshBuildingDestroyFactor() => calls.Add("models show the damage");
        public override void Destroy() => calls.Add("bar is destroyed");
    }

    sealed class RecordingBuildingNumbers(List<string> calls) : BuildingNumbers
    {
        public override void AddDamage(int damage) => calls.Add($"damage {damage}");
        public override void Update() => calls.Add("numbers are updated");
    }

    sealed class RecordingTroopSounds(List<string> calls) : TroopSounds
    {
        Vector3 troopPosition;

        public override void UpdatePos(Vector3 position) => troopPosition = position;
        public override void AddMoving(string evt, uint unitId) => calls.Add($"{unitId} moves with the sound {evt}");
        public override void RemoveMoving(uint unitId) => calls.Add($"{unitId} stops");
        public override void AddAttack(string evt, uint unitId) => calls.Add($"{unitId} fires with the sound {evt} at {troopPosition.X}");
        public override void RemoveAttack(uint unitId) => calls.Add($"{unitId} stops firing");
        public override void Destroy() => calls.Add("sounds end");
    }
}
