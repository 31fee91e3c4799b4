using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>
/// Plays random battles and compares the figures with their expected state. The tests play the role of the server: they choose random
/// events, apply them to the expected state, and send the messages about them to the client.
/// </summary>
public sealed class RandomBattleTests : BattleFixture
{
    const int RoundCount = 60, MaxMessagesPerRound = 4, MaxFigureCount = 8, MaxForceCount = 5;

    /// <summary>Seconds of one round, and of the time after the last round in which the last shots land.</summary>
    const float RoundTime = 0.3f, FinalTime = 20f;

    /// <summary>Ids of weapons. No army has the foreign weapon.</summary>
    const uint Rapid = 102, Shell = 103, Foreign = 104;

    /// <summary>Id of a kind of army.</summary>
    const uint Destroyers = 14;

    /// <summary>Id of the skill that the officers have.</summary>
    const uint Skill = 9;

    /// <summary>Unit id of the only building.</summary>
    const uint Fort = 1;

    readonly List<Force> forces = [];
    Random random = new();

    /// <summary>Adds more weapons, meshes and a skill, and a script that removes and replaces armies when they die.</summary>
    public RandomBattleTests()
    {
        AddWeapon(Rapid, static weapon =>
        {
            weapon.clipCapacity = 5;
            weapon.shootInterval = 0.2f;
        });
        AddWeapon(Shell, static weapon =>
        {
            weapon.BulletType = (int)BaseBullet.BulletType.eParabola;
            weapon.BulletTrailResId = "shell";
        });
        // The projectile of this weapon has no game object.
        AddWeapon(Foreign, weapon => weapon.BulletType = (int)BaseBullet.BulletType.eStraight);
        Admin.dataCacheComp.gameResources["shell"] = new() { resPath = "shell" };
        // Armies can get another mesh during the battle. So besides their first meshes, 1 to 3, there are the meshes 5 to 7. The script
        // below selects them.
        AddKind(Destroyers, mesh: 5, ECombatUnitType.TankDestroyer, Shell);
        AddMesh(mesh: 6, ECombatUnitType.Humanoid);
        AddMesh(mesh: 7, ECombatUnitType.TowedArtillery);
        OfficerSkillData skill = new() { Id = Skill };
        foreach (var figure in (string[])["a", "b"])
            skill.MeshData[figure] = new() { DamagePercent = 0.5f, DamageDelay = 1f, DisAppearEndTime = 2f };
        Admin.dataCacheComp.officerSkillDatas[Skill] = skill;
        // The first function selects the next mesh of an army, which is one of the two meshes of its kind. Soldiers stay soldiers, but
        // tanks can become tank destroyers. The last function is called when a troop dies, in the middle of an update. It removes and adds
        // armies there, to find code that goes on with an object after it was released.
        Admin.luaMgr.Open().RunText($$"""
            -- The two meshes of each kind of army.
            local meshes = {
                ['{{Tanks}}'] = { 1, 5 }, ['{{Soldiers}}'] = { 2, 6 }, ['{{Guns}}'] = { 3, 7 }, ['{{Destroyers}}'] = { 5, 1 },
            }
            local turn, losses = 0, 0
            luaEntityAdminInst = {
                DataConfigUtil = { GetConfigDataCombatUnitArmyMeshId = function(army)
                    turn = turn + 1
                    return meshes[army][turn % 2 + 1]
                end },
                SelfPlayerDataUtil = { GetSelfPlayerId = function() return {{Own}} end },
                ClientMsgUtil = { TrigCSharpTroopDeadNotify = function(owner, id)
                    losses = losses + 1
                    MapUnitUtil.RemoveUnitFromLua(owner, id)
                    -- After every fifth loss, remove all enemies, too. The owners have the ids 1 and 2, and their units the ids 1 to 5.
                    if losses % 5 == 0 then
                        for foe = 1, 5 do MapUnitUtil.RemoveUnitFromLua(3 - owner, foe) end
                    end
                    -- In two of three cases, create another army with the same ids, of tanks or of soldiers.
                    if losses % 3 == 0 then return end
                    local isTank = losses % 2 == 0
                    local kind = isTank and {{Tanks}} or {{Soldiers}}
                    local figureType = isTank and {{(int)ECombatUnitType.Tank}} or {{(int)ECombatUnitType.Humanoid}}
                    local next = DataCacheUtil.CreateBaseUnit({{BaseUnit.Army}})
                    next:SetOwnerIdAndUniqueId(owner, id)
                    MapUnitUtil.AddUnitFromLua(owner, id, next)
                    next:SetGuild(owner)
                    next:CreateArmyCombatTroop(Vector3.New())
                    local attackRange, level, isBattle, recoverTime, door = 0, 1, false, 0, Vector3.New()
                    next:GetBindedTroop():InitCreateUnits(attackRange, '', {{MaxFigureCount}}, {{Hp}}, kind, figureType)
                    -- The army has the figures 1 to 3. The list of hit points is empty, so they have all of theirs.
                    next:UpdateCombatTroop(level, { 1, 2, 3 }, {}, isBattle, recoverTime, door)
                    next:SetDeadNotify(true)
                end },
            }
            """);
    }

    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 40)];

    [Theory, MemberData(nameof(Seeds))]
    public void Figures_match_the_state_of_the_server_during_and_after_a_random_battle(int seed)
    {
        random = new(seed);
        RandTool.Seed(seed);
        AddMissingForces();
        Pass();
        // In each round, send some messages, let the battle go on, and sometimes remove or add units or move the camera.
        for (var round = 0; round < RoundCount; round++)
        {
            for (var messages = random.Next(MaxMessagesPerRound); messages >= 0; messages--) SendMessage();
            Pass();
            if (forces.Count > 0 && random.Next(20) == 0) RemoveForce();
            if (forces.Count == 0 || random.Next(10) == 0) AddMissingForces();
            if (random.Next(10) == 0) ChangeView();
            foreach (var force in forces) force.CheckHitPoints();
        }

        // End the battle. After a while, players have to see exactly what the server has reported.
        foreach (var force in forces)
        {
            force.Unit.SetState(EArmyState.Idle, isBattle: false);
            // Half of the troops get the order to stop. The others have to stop by themselves, because their battle is over.
            if (random.Next(2) == 0) force.Unit._bindedCombatTroop?.ChangeStateToIdle();
        }
        for (var time = 0f; time < FinalTime; time += RoundTime) Pass();
        foreach (var force in forces) force.CheckEnd();
        // Figures return to their pools at the end of the frame, so run one more frame before checking the pools.
        Admin.OnRestartGame();
        GameLoop.Step(0f);
        CheckPools();
    }

    /// <summary>
    /// Checks that no object was returned to its pool twice, because it would then get two users, and that all figures were returned.
    /// </summary>
    void CheckPools()
    {
        foreach (var (type, pool) in Admin.objCache.pools)
        {
            // The type of the pools is generic, so call their method Get by its name.
            var get = pool.GetType().GetMethod("Get")!;
            var unused = new HashSet<object?>(ReferenceEqualityComparer.Instance);
            if (type.IsAssignableTo(typeof(InstancedFighter))) Assert.Equal(pool.totalCount, pool.freeCount);
            for (var left = pool.freeCount; left > 0; left--)
            {
                var isNewObject = unused.Add(get.Invoke(pool, null));
                Assert.True(isNewObject, $"The pool contains an object of type {type} twice.");
            }
        }
    }

    /// <summary>Advances the time by one round.</summary>
    void Pass()
    {
        Pass(RoundTime, [.. forces.Select(static force => force.Unit)]);
        UpdateForces();
    }

    /// <summary>Changes the zoom level and which units are in view.</summary>
    void ChangeView()
    {
        Admin.dataCacheComp.zoomLv = 1 + random.Next(5);
        foreach (var force in forces)
            if (random.Next(3) == 0) force.Unit.Deactivate();
            else force.Unit.Activate();
    }

    /// <summary>Adds new units until the largest number is reached. The new units get ids that earlier units had.</summary>
    void AddMissingForces()
    {
        // The building has the lowest id, and the armies have the following ones.
        for (var id = Fort; forces.Count < MaxForceCount; id++)
            if (!forces.Exists(force => force.Id == id)) AddForce(id);
    }

    /// <summary>Adds a random army, or the building.</summary>
    void AddForce(uint id)
    {
        var unit = id == Fort ? AddBuilding(Foe, id) : AddRandomArmy(id);
        unit.SetTroopMaxHp(unitCount: MaxFigureCount, singleHp: Hp);
        unit.SetDeadNotify(random.Next(2) == 0);
        // Units with a tick group are updated less often when they are out of view.
        if (random.Next(2) == 0) unit.CreateTickGroup();
        forces.Add(new(unit, Hp));
        Report(forces[^1], "appears");
    }

    /// <summary>Adds an army of a random kind and size at a random place. Armies with even ids belong to the player.</summary>
    BaseUnit AddRandomArmy(uint id)
    {
        var owner = id % 2 == 0 ? Own : Foe;
        var kind = Pick<uint>([Tanks, Soldiers, Guns, Destroyers]);
        var figureCount = 1 + random.Next(6);
        return AddArmy(owner, kind, figureCount, new(random.Next(12), 0f, random.Next(12)), id);
    }

    /// <summary>Removes a random unit in the middle of the battle, or replaces it by a new one. Sometimes removes all units.</summary>
    void RemoveForce()
    {
        var force = Pick(forces);
        Report(force, "leaves");
        switch (random.Next(5))
        {
            // A change of the map removes all units.
            case 0: Admin.OnChangeMap(); break;
            // The new unit has the same ids, so it replaces the old one.
            case 1 or 2: AddForce(force.Id); break;
            default: MapUnitUtil.RemoveUnitFromLua(force.Owner, force.Id); break;
        }
        UpdateForces();
    }

    /// <summary>Updates the list of units, because scripts may have removed some and added others.</summary>
    void UpdateForces()
    {
        forces.RemoveAll(static force => MapUnitUtil.GetUnit(force.Owner, force.Id) != force.Unit);
        foreach (var unit in Admin.mapUnits.Values.SelectMany(static owned => owned.Values))
            if (!forces.Exists(force => force.Unit == unit)) forces.Add(new(unit, Hp));
    }

    T Pick<T>(IReadOnlyList<T> items) => items[random.Next(items.Count)];

    /// <summary>Chooses a random event, applies it to the expected state, and sends the message about it to the client.</summary>
    void SendMessage()
    {
        UpdateForces();
        if (forces.Count == 0) return;
        var force = Pick(forces);
        // A unit without living figures gets no messages.
        if (force.Hp.Count == 0) return;
        var foes = forces.FindAll(other => other.Owner != force.Owner && other.Hp.Count > 0);
        var target = foes.Count > 0 ? Pick(foes) : null;
        // Hits are the most frequent event: 9 of 20 messages.
        switch (random.Next(20))
        {
            case < 9:
                if (target is not null) Hit(force, target);
                break;
            case 9:
                if (target is not null) UseDamageSkill(force, target);
                break;
            case 10: UseHealingSkill(force, Pick(forces.FindAll(other => other.Owner == force.Owner))); break;
            case 11: HitAtOnce(force); break;
            case 12: SendFigures(force); break;
            case 13 or 14 or 15:
                if (target is not null) Attack(force, target);
                break;
            case 16 or 17: ChangeState(force); break;
            default: ChangeSettings(force); break;
        }
    }

    /// <summary>Writes an event to the output of the test. The list of all events helps to find the cause of a failure.</summary>
    static void Report(Force force, string what) => TestContext.Current.TestOutputHelper!.WriteLine($"{force} {what}");

    /// <summary>Hits another unit, sometimes with splash damage only.</summary>
    void Hit(Force force, Force target)
    {
        var figure = Pick(force.Hp.Keys.ToArray());
        var victim = Pick(target.Hp.Keys.ToArray());
        // The server can also report a hit of a weapon that the figure does not have.
        var weapon = random.Next(8) == 0 ? Foreign : force.Weapon;
        var splash = random.Next(3) == 0 ? random.Next(30) : 0;
        var isSplashOnly = splash > 0 && random.Next(3) == 0;
        if (isSplashOnly)
        {
            var killed = target.Splash(splash);
            Report(force, $"{figure} splashes {splash} beside {target} {victim} by {weapon}, kills {string.Join(' ', killed)}");
            force.Unit.AddBattleAoe(figure, weapon, target.Owner, target.Id, victim, splash, killed);
            return;
        }
        var left = Math.Max(0, target.Hp[victim] - random.Next(60));
        target.Hp[victim] = left;
        var isKill = left == 0;
        if (isKill) target.Hp.Remove(victim);
        var deaths = target.Splash(splash);
        Report(force, $"{figure} hits {target} {victim} by {weapon}: {left} left, splash {splash}, kills {string.Join(' ', deaths)}");
        // A heavy hit (isBreakDown) looks different, but does the same damage.
        var isBreakDown = random.Next(4) == 0;
        force.Unit.AddBattleDamage(figure, weapon, target.Owner, target.Id, victim, left, splash, isKill, isBreakDown, deaths);
    }

    /// <summary>Damages a troop by the skill of an officer.</summary>
    void UseDamageSkill(Force force, Force target)
    {
        if (force.Unit._bindedCombatTroop is null || target.Unit.IsBuilding()) return;
        // Changing the officer can end a running skill. Its damage is then applied, and scripts may remove the army or the target.
        if (!UpdateOfficer(force, "anna") || !forces.Contains(target)) return;
        // Two figures show the skill and share the damage, so it has to be an even number.
        var damage = random.Next(20) * 2;
        var deaths = target.Splash(damage);
        Report(force, $"strikes {target} for {damage}, kills {string.Join(' ', deaths)}");
        force.Unit.AddOfficerSkillDamage("anna", target.Unit, damage, deaths);
    }

    /// <summary>Heals a unit by the skill of an officer.</summary>
    void UseHealingSkill(Force force, Force friend)
    {
        if (force.Unit._bindedCombatTroop is null) return;
        // Changing the officer can end a running skill. Its damage is then applied, and scripts may remove the army or its friend.
        if (!UpdateOfficer(force, "vera") || !forces.Contains(friend)) return;
        var healing = random.Next(40);
        friend.Heal(healing);
        Report(force, $"heals {friend} by {healing}");
        force.Unit.AddOfficerSkillHpChange("vera", friend.Unit, healing);
    }

    /// <summary>
    /// Adds, removes or keeps the officer of an army. This can end a running skill, which applies its damage at once. Returns false if the
    /// army was removed because of that.
    /// </summary>
    bool UpdateOfficer(Force force, string officer)
    {
        // The skill with this id is missing in the configuration. Such a skill takes effect at once.
        const uint MissingSkill = 999;
        if (random.Next(6) == 0) force.Unit.ClearOfficer();
        else if (force.Unit._bindedCombatTroop?.GetOfficer(officer) is null || random.Next(3) == 0)
        {
            var skill = random.Next(2) == 0 ? Skill : MissingSkill;
            AddOfficer(force.Unit, skill, officer);
        }
        UpdateForces();
        return forces.Contains(force);
    }

    /// <summary>Sends damage that the client has to show at once, without a shot.</summary>
    void HitAtOnce(Force force)
    {
        var victim = Pick(force.Hp.Keys.ToArray());
        var splash = random.Next(20);
        // Leave the victim at least one hit point. In this message, 0 would mean that nobody is hit directly. Only the list of deaths can
        // tell that a figure dies.
        var left = Math.Max(1, force.Hp[victim] - random.Next(30));
        force.Hp[victim] = left;
        var deaths = force.Splash(splash);
        Report(force, $"at once: {victim} has {left}, splash {splash}, kills {string.Join(' ', deaths)}");
        force.Unit.SetBattleMsgImmediate(victim, left, splash, deaths);
    }

    /// <summary>Sends the complete list of figures with their hit points, sometimes with a new figure.</summary>
    void SendFigures(Force force)
    {
        var isBattle = force.Unit.IsBattle;
        if (force.Unit.IsBuilding())
        {
            Report(force, "is told");
            force.Unit.UpdateCombatBuilding(serverHp: force.Hp[BuildingFigure], recoverTs: 0, maxHp: Hp, isBattle);
            return;
        }
        if (force.Hp.Count < MaxFigureCount && random.Next(2) == 0) force.Hp[force.FreeId()] = Hp;
        Report(force, $"is told: {string.Join(' ', force.Hp)}");
        force.Unit.UpdateCombatTroop(
            unitLv: 1, unitIds: [.. force.Hp.Keys], serverHps: [.. force.Hp.Values], isBattle, recoverTs: 0, mainBaseDoor: default);
    }

    /// <summary>Makes a unit attack another one.</summary>
    void Attack(Force force, Force target)
    {
        Report(force, $"fights {target}");
        force.Unit.SetState(EArmyState.Attack, isBattle: true);
        force.Unit.AddBattleTarget(target.Owner, target.Id);
        if (force.Unit._bindedCombatTroop is not { } troop)
        {
            force.Unit._bindedCombatBuilding!.ChangeStateToAttack();
            return;
        }
        // Soldiers sometimes fight from a bunker, and all troops sometimes from a garrison.
        if (troop.CombatUnitTypeId == (int)ECombatUnitType.Humanoid && random.Next(3) == 0) troop.ChangeStateToBunkerAttack();
        else if (random.Next(4) == 0) troop.ChangeStateToGarrionAttack(troop.GetPosition());
        else troop.ChangeStateToAttack();
        foreach (var figure in force.Hp.Keys) force.Unit.AttackSwitchTarget(figure, target.Owner, target.Id, target.Hp.Keys[0]);
    }

    /// <summary>Gives a unit a random order, for instance to move or to go into a garrison.</summary>
    void ChangeState(Force force)
    {
        var order = random.Next(10);
        Report(force, $"order {order}");
        if (force.Unit._bindedCombatTroop is not { } troop)
        {
            if (order < 5) force.Unit.SetIsBattle(false);
            else force.Unit._bindedCombatBuilding!.ChangeStateToIdle();
            return;
        }
        var place = random.Next(3) == 0 ? new(random.Next(12), 0f, random.Next(12)) : troop.GetPosition();
        // All orders but the first one end the battle.
        var isBattle = order == 0 && force.Unit.IsBattle;
        force.Unit.SetState(EArmyState.Idle, isBattle);
        switch (order)
        {
            case 0 or 1: troop.ChangeStateToIdle(); break;
            case 2: troop.ChangeStateToMove(inPathIds: [AnyNode], inIsStart: true); break;
            case 3: troop.Teleport(place, showEffect: true); break;
            case 4: troop.ChangeStateToEntrenchment(inTimeRemaining: 1f, inTimeTotal: 1f, inIsCreate: false); break;
            case 5: troop.ChangeStateToGarrison([place.X, 0f, place.Z], [0f, 0f, 1f], isTeleport: true); break;
            case 6: troop.ChangeStateToGarrionWait(place); break;
            case 7 when troop.CombatUnitTypeId == (int)ECombatUnitType.Humanoid: troop.ChangeStateToBunkerIn(); break;
            case 8 when troop.isInfantryBunker: troop.ChangeStateToBunkerOut(); break;
            // The figures get no new order: the troop is only moved to another position.
            default: force.Unit.SetObjPos(place); break;
        }
    }

    /// <summary>Changes the guild, the mesh or the weapon of an army.</summary>
    void ChangeSettings(Force force)
    {
        if (force.Unit._bindedCombatTroop is null) return;
        if (random.Next(6) == 0)
        {
            // Allies do not shoot at each other, but hits that were reported before still count.
            Report(force, "has another guild");
            force.Unit.SetGuild(force.Unit.GetGuild() == Own ? Foe : Own);
            return;
        }
        if (random.Next(2) == 0)
        {
            // A script of this class selects the new meshes. The parameter isEnemy only selects their colour.
            Report(force, "has other meshes");
            force.Unit.ChangeTroopMesh(isEnemy: false);
            return;
        }
        force.Weapon = Pick<uint>([Gun, Rifle, Rapid, Shell]);
        Report(force, $"has weapon {force.Weapon}");
        force.Unit.SetTroopWeapons(force.Weapon, secondaryWeaponId: 0);
    }

    void AddWeapon(uint id, Action<WeaponData>? change = null)
    {
        WeaponData weapon = new()
        {
            id = id, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f,
            EDamageNumType = (int)BattleConst.DamageNumType.eNormal,
        };
        change?.Invoke(weapon);
        Admin.dataCacheComp.weaponDatas[id] = weapon;
    }

    /// <summary>The expected state of an army or a building, as the server has it.</summary>
    sealed class Force
    {
        readonly int maxHp;

        /// <summary>Creates the expected state of a new unit: its figures have all their hit points.</summary>
        public Force(BaseUnit unit, int maxHp)
        {
            Unit = unit;
            Owner = unit.ownerId;
            Id = unit.uniqueId;
            this.maxHp = maxHp;
            foreach (var figure in unit._bindedCombatTroop?.m_units ?? [unit._bindedCombatBuilding!]) Hp[figure.id] = maxHp;
            Weapon = (unit._bindedCombatTroop?.m_units![0] ?? unit._bindedCombatBuilding!).MainWeapon.m_data.id;
        }

        public BaseUnit Unit { get; }
        public uint Owner { get; }
        public uint Id { get; }

        public override string ToString() => $"{Owner}/{Id}";

        /// <summary>Hit points of the living figures, by their ids.</summary>
        public SortedList<uint, int> Hp { get; } = [];
        public uint Weapon { get; set; }

        /// <summary>Returns an id for a new figure. It can be that of a dead figure.</summary>
        public uint FreeId()
        {
            var id = 1u;
            while (Hp.ContainsKey(id)) id++;
            return id;
        }

        /// <summary>Subtracts splash damage from all figures and returns the ids of those that die.</summary>
        public List<uint> Splash(int damage)
        {
            foreach (var id in Hp.Keys.ToArray()) Hp[id] = Math.Max(0, Hp[id] - damage);
            List<uint> deaths = [.. Hp.Keys.Where(id => Hp[id] == 0)];
            foreach (var id in deaths) Hp.Remove(id);
            return deaths;
        }

        public void Heal(int healing)
        {
            foreach (var id in Hp.Keys.ToArray()) Hp[id] = Math.Min(maxHp, Hp[id] + healing);
        }

        /// <summary>
        /// Checks that the figures have the hit points that the server has reported. The hit points that players see may differ, but must
        /// be possible, and their sum must be that of the troop's bar.
        /// </summary>
        public void CheckHitPoints()
        {
            foreach (var (id, hp) in Hp)
            {
                var figure = MapUnitUtil.GetInstancedCombatById(Owner, Id, id);
                Assert.True(figure?.LogicHp == hp, $"Figure {id} of {this} has {figure?.LogicHp} hit points instead of {hp}.");
                Assert.True(figure!.UIHp >= 0 && figure.UIHp <= maxHp, $"Figure {id} of {this} shows {figure.UIHp} hit points.");
            }
            if (Unit._bindedCombatTroop is not { } troop) return;
            var shown = troop.m_units!.Sum(static figure => figure.UIHp);
            Assert.True(troop.TroopCurHp == shown, $"The bar of {this} shows {troop.TroopCurHp} hit points, but its figures show {shown}.");
        }

        /// <summary>Checks that players see exactly the state of the server, now that the battle is over.</summary>
        public void CheckEnd()
        {
            CheckHitPoints();
            var figures = Unit._bindedCombatTroop?.m_units ?? [Unit._bindedCombatBuilding!];
            // Both texts contain the id and the hit points of each living figure, as in "[1, 100] [2, 70]".
            var expected = string.Join(' ', Hp);
            var livingFigures = figures.Where(static figure => figure.IsAlive).OrderBy(static figure => figure.id);
            var shown = string.Join(' ', livingFigures.Select(static figure => $"[{figure.id}, {figure.UIHp}]"));
            Assert.True(expected == shown, $"{this} should show the figures {expected}, but shows {shown}.");
            var haveAllHitsLanded = figures.TrueForAll(static figure => figure.m_damageMgr.Count == 0);
            Assert.True(haveAllHitsLanded, $"{this} has hits left in the state {Unit._bindedCombatTroop?.combatTroopFSM.State}.");
            Assert.NotEqual(CombatTroopFSM.E_State.Attack, Unit._bindedCombatTroop?.combatTroopFSM.State);
            if (Unit._bindedCombatTroop is { } troop) Assert.Equal(Hp.Count, troop.AliveUnitNum);
        }
    }
}
