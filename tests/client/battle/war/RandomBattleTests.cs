using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>Battles that nobody has thought of, against a plain reckoning of what the server says in them.</summary>
public sealed class RandomBattleTests : BattleFixture
{
    const int Rounds = 60, MostOrders = 4, MostFigures = 8, MostForces = 5;
    const float RoundTime = 0.3f, LastShots = 20f;
    const uint Rapid = 102, Shell = 103, Foreign = 104, Destroyers = 14, Fort = 1;

    readonly List<Force> forces = [];
    Random random = new();

    public RandomBattleTests()
    {
        AddWeapon(Rapid, weapon => (weapon.clipCapacity, weapon.shootInterval) = (5, 0.2f));
        AddWeapon(Shell, weapon => (weapon.BulletType, weapon.BulletTrailResId) = ((int)BaseBullet.BulletType.eParabola, "shell"));
        // its projectile has no object
        AddWeapon(Foreign, weapon => weapon.BulletType = (int)BaseBullet.BulletType.eStraight);
        Admin.dataCacheComp.gameResources["shell"] = new() { resPath = "shell" };
        AddKind(Destroyers, 5, ECombatUnitType.TankDestroyer, Shell);
        AddMesh(6, ECombatUnitType.Humanoid);
        AddMesh(7, ECombatUnitType.TowedArtillery);
        OfficerSkillData skill = new() { Id = 9 };
        foreach (var figure in (string[])["a", "b"]) skill.MeshData[figure] = new() { DamagePercent = 0.5f, DamageDelay = 1f, DisAppearEndTime = 2f };
        Admin.dataCacheComp.officerSkillDatas[9] = skill;
        // a change of mesh: soldiers stay soldiers, tanks become destroyers; and a troop that is dead leaves in the middle of whatever killed it,
        // sometimes with all its foes, and another may come at once
        Admin.luaMgr.Open().RunText("""
            local meshes, turn, losses = { ['10'] = { 1, 5 }, ['11'] = { 2, 6 }, ['12'] = { 3, 7 }, ['14'] = { 5, 1 } }, 0, 0
            luaEntityAdminInst = {
                DataConfigUtil = { GetConfigDataCombatUnitArmyMeshId = function(army) turn = turn + 1 return meshes[army][turn % 2 + 1] end },
                SelfPlayerDataUtil = { GetSelfPlayerId = function() return 1 end },
                ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id)
                    losses = losses + 1
                    MapUnitUtil.RemoveUnitFromLua(owner, id)
                    for foe = 1, losses % 5 == 0 and 5 or 0 do MapUnitUtil.RemoveUnitFromLua(3 - owner, foe) end
                    if losses % 3 == 0 then return end
                    local next, kind = DataCacheUtil.CreateBaseUnit(2), losses % 2 + 10
                    next:SetOwnerIdAndUniqueId(owner, id)
                    MapUnitUtil.AddUnitFromLua(owner, id, next)
                    next:SetGuild(owner)
                    next:CreateArmyCombatTroop(Vector3.New())
                    next:GetBindedTroop():InitCreateUnits(0, '', 8, 100, kind, 12 - kind)
                    next:UpdateCombatTroop(1, { 1, 2, 3 }, {}, false, 0, Vector3.New())
                    next:SetDeadNotify(true)
                end },
            }
            """);
    }

    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 40)];

    [Theory, MemberData(nameof(Seeds))]
    public void The_figures_end_as_the_server_has_them(int seed)
    {
        random = new(seed);
        RandTool.Seed(seed);
        Reinforce();
        Pass();
        for (var round = 0; round < Rounds; round++)
        {
            for (var orders = random.Next(MostOrders); orders >= 0; orders--) Say();
            Pass();
            if (forces.Count > 0 && random.Next(20) == 0) TakeAway();
            if (forces.Count == 0 || random.Next(10) == 0) Reinforce();
            if (random.Next(10) == 0) Look();
            foreach (var force in forces) force.CheckBelief();
        }
        foreach (var force in forces)
        {
            force.Unit.SetState(EArmyState.Idle, isBattle: false);
            if (random.Next(2) == 0) force.Unit._bindedCombatTroop?.ChangeStateToIdle();
        }
        for (var time = 0f; time < LastShots; time += RoundTime) Pass();
        foreach (var force in forces) force.CheckEnd();
        Admin.OnRestartGame();
        GameLoop.Step(0f);
        CheckPools();
    }

    /// <summary>What was given back twice would serve two masters, and who wasn't given back stands on the next map.</summary>
    void CheckPools()
    {
        foreach (var (type, pool) in Admin.objCache.pools)
        {
            var (get, free) = (pool.GetType().GetMethod("Get")!, new HashSet<object?>(ReferenceEqualityComparer.Instance));
            if (type.IsAssignableTo(typeof(InstancedFighter))) Assert.Equal(pool.totalCount, pool.freeCount);
            for (var left = pool.freeCount; left > 0; left--) Assert.True(free.Add(get.Invoke(pool, null)), $"{type} is free twice");
        }
    }

    void Pass()
    {
        Pass(RoundTime, [.. forces.Select(static force => force.Unit)]);
        LookAround();
    }

    /// <summary>From another height, at some of them.</summary>
    void Look()
    {
        Admin.dataCacheComp.zoomLv = 1 + random.Next(5);
        foreach (var force in forces)
            if (random.Next(3) == 0) force.Unit.Deactivate();
            else force.Unit.Activate();
    }

    /// <summary>Others come in the place of those who have left, also under their numbers.</summary>
    void Reinforce()
    {
        for (var id = Fort; forces.Count < MostForces; id++)
            if (!forces.Exists(force => force.Id == id)) Appear(id);
    }

    void Appear(uint id)
    {
        var unit = id == Fort ? AddBuilding(Foe, id)
            : AddArmy(1 + id % 2, Pick<uint>([Tanks, Soldiers, Guns, Destroyers]), 1 + random.Next(6), new(random.Next(12), 0f, random.Next(12)), id);
        unit.SetTroopMaxHp(MostFigures, Hp);
        unit.SetDeadNotify(random.Next(2) == 0);
        if (random.Next(2) == 0) unit.CreateTickGroup();
        forces.Add(new(unit, Hp));
        Tell(forces[^1], "appears");
    }

    /// <summary>One of them is gone in the middle of whatever it does, or another has its place already; or another map is shown.</summary>
    void TakeAway()
    {
        var force = Pick(forces);
        Tell(force, "leaves");
        switch (random.Next(5))
        {
            case 0: Admin.OnChangeMap(); break;
            case 1 or 2: Appear(force.Id); break;
            default: MapUnitUtil.RemoveUnitFromLua(force.Owner, force.Id); break;
        }
        LookAround();
    }

    /// <summary>Some have gone, and others have come.</summary>
    void LookAround()
    {
        forces.RemoveAll(static force => MapUnitUtil.GetUnit(force.Owner, force.Id) != force.Unit);
        foreach (var unit in Admin.mapUnits.Values.SelectMany(static owned => owned.Values))
            if (!forces.Exists(force => force.Unit == unit)) forces.Add(new(unit, Hp));
    }

    T Pick<T>(IReadOnlyList<T> items) => items[random.Next(items.Count)];

    /// <summary>The server decides something, and tells it.</summary>
    void Say()
    {
        LookAround();
        if (forces.Count == 0) return;
        var force = Pick(forces);
        if (force.Hp.Count == 0) return;
        var foes = forces.FindAll(other => other.Owner != force.Owner && other.Hp.Count > 0);
        var target = foes.Count > 0 ? Pick(foes) : null;
        switch (random.Next(20))
        {
            case < 9:
                if (target is not null) Hit(force, target);
                break;
            case 9:
                if (target is not null) Strike(force, target);
                break;
            case 10: Heal(force, Pick(forces.FindAll(other => other.Owner == force.Owner))); break;
            case 11: HitAtOnce(force); break;
            case 12: List(force); break;
            case 13 or 14 or 15:
                if (target is not null) Fight(force, target);
                break;
            case 16 or 17: Order(force); break;
            default: Change(force); break;
        }
    }

    /// <summary>Who looks for a fault needs the whole story.</summary>
    static void Tell(Force force, string what) => TestContext.Current.TestOutputHelper!.WriteLine($"{force} {what}");

    void Hit(Force force, Force target)
    {
        var (figure, victim, weapon) = (Pick(force.Hp.Keys.ToArray()), Pick(target.Hp.Keys.ToArray()), random.Next(8) == 0 ? Foreign : force.Weapon);
        var splash = random.Next(3) == 0 ? random.Next(30) : 0;
        if (splash > 0 && random.Next(3) == 0)
        {
            var killed = target.Splash(splash);
            Tell(force, $"{figure} splashes {splash} beside {target} {victim} by {weapon}, kills {string.Join(' ', killed)}");
            force.Unit.AddBattleAoe(figure, weapon, target.Owner, target.Id, victim, splash, killed);
            return;
        }
        var left = target.Hp[victim] = Math.Max(0, target.Hp[victim] - random.Next(60));
        if (left == 0) target.Hp.Remove(victim);
        var deaths = target.Splash(splash);
        Tell(force, $"{figure} hits {target} {victim} by {weapon}: {left} left, splash {splash}, kills {string.Join(' ', deaths)}");
        force.Unit.AddBattleDamage(figure, weapon, target.Owner, target.Id, victim, left, splash, left == 0, random.Next(4) == 0, deaths);
    }

    void Strike(Force force, Force target)
    {
        if (force.Unit._bindedCombatTroop is null || target.Unit.IsBuilding()) return;
        if (!Call(force, "anna") || !forces.Contains(target)) return;
        // its figures share it
        var damage = random.Next(20) * 2;
        var deaths = target.Splash(damage);
        Tell(force, $"strikes {target} for {damage}, kills {string.Join(' ', deaths)}");
        force.Unit.AddOfficerSkillDamage("anna", target.Unit, damage, deaths);
    }

    void Heal(Force force, Force friend)
    {
        if (force.Unit._bindedCombatTroop is null) return;
        if (!Call(force, "vera") || !forces.Contains(friend)) return;
        var healing = random.Next(40);
        friend.Heal(healing);
        Tell(force, $"heals {friend} by {healing}");
        force.Unit.AddOfficerSkillHpChange("vera", friend.Unit, healing);
    }

    /// <summary>An officer comes, goes or is still there; false where that has ended the army: what is left of an earlier skill is done at once.</summary>
    bool Call(Force force, string officer)
    {
        if (random.Next(6) == 0) force.Unit.ClearOfficer();
        else if (force.Unit._bindedCombatTroop?.GetOfficer(officer) is null || random.Next(3) == 0)
            force.Unit.UpdateOfficer(1, officer, random.Next(2) == 0 ? 9u : 999u, (int)SkillType.SkillRun, 0, 0f, 10000f, "");
        LookAround();
        return forces.Contains(force);
    }

    void HitAtOnce(Force force)
    {
        var (victim, splash) = (Pick(force.Hp.Keys.ToArray()), random.Next(20));
        var left = force.Hp[victim] = Math.Max(1, force.Hp[victim] - random.Next(30));
        var deaths = force.Splash(splash);
        Tell(force, $"at once: {victim} has {left}, splash {splash}, kills {string.Join(' ', deaths)}");
        force.Unit.SetBattleMsgImmediate(victim, left, splash, deaths);
    }

    void List(Force force)
    {
        var isBattle = force.Unit.IsBattle;
        if (force.Unit.IsBuilding())
        {
            Tell(force, "is told");
            force.Unit.UpdateCombatBuilding(force.Hp[0], 0, Hp, isBattle);
            return;
        }
        if (force.Hp.Count < MostFigures && random.Next(2) == 0) force.Hp[force.FreeId()] = Hp;
        Tell(force, $"is told: {string.Join(' ', force.Hp)}");
        force.Unit.UpdateCombatTroop(1, [.. force.Hp.Keys], [.. force.Hp.Values], isBattle, 0, default);
    }

    void Fight(Force force, Force target)
    {
        Tell(force, $"fights {target}");
        force.Unit.SetState(EArmyState.Attack, isBattle: true);
        force.Unit.AddBattleTarget(target.Owner, target.Id);
        if (force.Unit._bindedCombatTroop is not { } troop)
        {
            force.Unit._bindedCombatBuilding!.ChangeStateToAttack();
            return;
        }
        if (troop.CombatUnitTypeId == (int)ECombatUnitType.Humanoid && random.Next(3) == 0) troop.ChangeStateToBunkerAttack();
        else if (random.Next(4) == 0) troop.ChangeStateToGarrionAttack(troop.GetPosition());
        else troop.ChangeStateToAttack();
        foreach (var figure in force.Hp.Keys) force.Unit.AttackSwitchTarget(figure, target.Owner, target.Id, target.Hp.Keys[0]);
    }

    void Order(Force force)
    {
        var order = random.Next(10);
        Tell(force, $"order {order}");
        if (force.Unit._bindedCombatTroop is not { } troop)
        {
            if (order < 5) force.Unit.SetIsBattle(false);
            else force.Unit._bindedCombatBuilding!.ChangeStateToIdle();
            return;
        }
        var place = random.Next(3) == 0 ? new(random.Next(12), 0f, random.Next(12)) : troop.GetPosition();
        force.Unit.SetState(EArmyState.Idle, order == 0 && force.Unit.IsBattle);
        switch (order)
        {
            case 0 or 1: troop.ChangeStateToIdle(); break;
            case 2: troop.ChangeStateToMove([1], inIsStart: true); break;
            case 3: troop.Teleport(place, showEffect: true); break;
            case 4: troop.ChangeStateToEntrenchment(1f, 1f, inIsCreate: false); break;
            case 5: troop.ChangeStateToGarrison([place.X, 0f, place.Z], [0f, 0f, 1f], isTeleport: true); break;
            case 6: troop.ChangeStateToGarrionWait(place); break;
            case 7 when troop.CombatUnitTypeId == (int)ECombatUnitType.Humanoid: troop.ChangeStateToBunkerIn(); break;
            case 8 when troop.isInfantryBunker: troop.ChangeStateToBunkerOut(); break;
            // the fight is over, and what was reported is still shown
            default: force.Unit.SetObjPos(place); break;
        }
    }

    void Change(Force force)
    {
        if (force.Unit._bindedCombatTroop is null) return;
        if (random.Next(6) == 0)
        {
            // allies don't shoot each other, but what was reported before counts
            Tell(force, "has another guild");
            force.Unit.SetGuild(Own + Foe - force.Unit.GetGuild());
            return;
        }
        if (random.Next(2) == 0)
        {
            Tell(force, "has other meshes");
            force.Unit.ChangeTroopMesh(isEnemy: false);
            return;
        }
        force.Weapon = Pick<uint>([Gun, Rifle, Rapid, Shell]);
        Tell(force, $"has weapon {force.Weapon}");
        force.Unit.SetTroopWeapons(force.Weapon, 0);
    }

    void AddWeapon(uint id, Action<WeaponData>? change = null)
    {
        WeaponData weapon = new() { id = id, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f, EDamageNumType = 1 };
        change?.Invoke(weapon);
        Admin.dataCacheComp.weaponDatas[id] = weapon;
    }

    /// <summary>An army or a building as the server has it.</summary>
    sealed class Force
    {
        readonly int most;

        public Force(BaseUnit unit, int most)
        {
            (Unit, Owner, Id, this.most) = (unit, unit.ownerId, unit.uniqueId, most);
            foreach (var figure in unit._bindedCombatTroop?.m_units ?? [unit._bindedCombatBuilding!]) Hp[figure.id] = most;
            Weapon = (unit._bindedCombatTroop?.m_units![0] ?? unit._bindedCombatBuilding!).MainWeapon.m_data.id;
        }

        public BaseUnit Unit { get; }
        public uint Owner { get; }
        public uint Id { get; }

        public override string ToString() => $"{Owner}/{Id}";

        /// <summary>Of those who live, by their ids.</summary>
        public SortedList<uint, int> Hp { get; } = [];
        public uint Weapon { get; set; }

        /// <summary>The dead pass their numbers on.</summary>
        public uint FreeId()
        {
            var id = 1u;
            while (Hp.ContainsKey(id)) id++;
            return id;
        }

        /// <summary>Gives those who die of it.</summary>
        public List<uint> Splash(int damage)
        {
            foreach (var id in Hp.Keys.ToArray()) Hp[id] = Math.Max(0, Hp[id] - damage);
            List<uint> deaths = [.. Hp.Keys.Where(id => Hp[id] == 0)];
            foreach (var id in deaths) Hp.Remove(id);
            return deaths;
        }

        public void Heal(int healing)
        {
            foreach (var id in Hp.Keys.ToArray()) Hp[id] = Math.Min(most, Hp[id] + healing);
        }

        /// <summary>What the server says is believed at once, and nobody shows what can't be.</summary>
        public void CheckBelief()
        {
            foreach (var (id, hp) in Hp)
            {
                var figure = MapUnitUtil.GetInstancedCombatById(Owner, Id, id);
                Assert.True(figure?.LogicHp == hp, $"{this} {id}: believed {figure?.LogicHp} of {hp}");
                Assert.True(figure!.UIHp >= 0 && figure.UIHp <= most, $"{this} {id}: shown {figure.UIHp}");
            }
            if (Unit._bindedCombatTroop is not { } troop) return;
            var shown = troop.m_units!.Sum(static figure => figure.UIHp);
            Assert.True(troop.TroopCurHp == shown, $"{this}: bar {troop.TroopCurHp}, figures {shown}");
        }

        public void CheckEnd()
        {
            CheckBelief();
            var figures = Unit._bindedCombatTroop?.m_units ?? [Unit._bindedCombatBuilding!];
            var (told, shown) = (string.Join(' ', Hp), string.Join(' ', figures.Where(static figure => figure.IsAlive).OrderBy(static figure => figure.id).Select(static figure => $"[{figure.id}, {figure.UIHp}]")));
            Assert.True(told == shown, $"{this}: told {told}, shown {shown}");
            Assert.True(figures.TrueForAll(static figure => figure.m_damageMgr.Count == 0), $"{this}: hits wait in {Unit._bindedCombatTroop?.combatTroopFSM.State}");
            Assert.NotEqual(CombatTroopFSM.E_State.Attack, Unit._bindedCombatTroop?.combatTroopFSM.State);
            if (Unit._bindedCombatTroop is { } troop) Assert.Equal(Hp.Count, troop.AliveUnitNum);
        }
    }
}
