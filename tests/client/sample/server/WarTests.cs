using System.Buffers.Binary;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>Tests the war of the sample's server, mostly on a plain without obstacles.</summary>
public sealed class WarTests : RunTest
{
    const int Width = 600, Height = 400;

    /// <summary>Length of a step of the war in seconds.</summary>
    const float StepTime = 0.1f;

    /// <summary>Ids of armies of the player.</summary>
    const uint Tanks = ArmyId.FirstArmour, Rifles = ArmyId.Rifles, Howitzers = ArmyId.Howitzers, Destroyers = ArmyId.SecondArmour;

    /// <summary>Id of an army of the player's ally.</summary>
    const uint Northmen = ArmyId.Northmen;

    /// <summary>Ids of armies of the enemy.</summary>
    const uint RedGuard = ArmyId.RedGuard, Militia = ArmyId.Militia, Raiders = ArmyId.Raiders;

    readonly War war = new(Plain(), player: 100, "Anna");

    /// <summary>The hit points of the figures of each army, as a client can calculate them from the messages.</summary>
    readonly Dictionary<uint, uint[]> reportedHp = [];

    /// <summary>Number of messages of each kind.</summary>
    readonly Dictionary<MessageKind, int> counts = [];

    /// <summary>Creates open land with 350 villages.</summary>
    /// <param name="isOpen">Returns true for passable nodes. All nodes are passable if it is null.</param>
    internal static Ground Plain(Func<int, bool>? isOpen = null)
    {
        const byte closed = 0, openLand = 1;
        var kinds = new byte[Width * Height];
        for (var i = 0; i < kinds.Length; i++) kinds[i] = isOpen?.Invoke(i) == false ? closed : openLand;
        var villages = new (int, int)[350];
        // Place 25 villages of level 1 in each row, 24 columns and 27 rows apart. This keeps them away from the homes of the armies.
        for (var i = 0; i < villages.Length; i++)
        {
            const int level = 1;
            var column = 2 + i % 25 * 24;
            var row = 10 + i / 25 * 27;
            villages[i] = (column + row * Width, level);
        }
        return new(Width, kinds, villages);
    }

    /// <summary>Follows the messages of the war as a client does.</summary>
    void Watch()
    {
        war.Watcher = message => Hear(message.ToArray());
        war.Describe();
    }

    /// <summary>
    /// Counts a message, and applies its changes to <see cref="reportedHp"/>. Also checks that the message reports exactly the figures that
    /// a hit has killed.
    /// </summary>
    void Hear(byte[] message)
    {
        var kind = (MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message);
        counts[kind] = counts.GetValueOrDefault(kind) + 1;
        var rest = message.AsSpan(2);
        var hasOnlyNumbers = kind is MessageKind.Hit or MessageKind.Strike or MessageKind.Heal or MessageKind.Health or MessageKind.Gone;
        uint[] numbers = hasOnlyNumbers ? Numbers(rest) : [];
        switch (kind)
        {
            case MessageKind.Army:
                // The army's number and side (8 bytes) come first, then the name with its length (2 bytes). Ten other numbers and the
                // number of figures come before the hit points.
                var nameLength = BinaryPrimitives.ReadUInt16BigEndian(rest[8..]);
                reportedHp[BinaryPrimitives.ReadUInt32BigEndian(rest)] = Numbers(rest[(10 + nameLength)..])[11..];
                break;
            case MessageKind.Health:
                // The numbers are the army, the number of its figures, and the hit points of each.
                reportedHp[numbers[0]] = numbers[2..];
                break;
            case MessageKind.Gone:
                // An army disappears only after all of its figures were reported dead.
                Assert.All(reportedHp[numbers[0]], static hp => Assert.Equal(0u, hp));
                reportedHp.Remove(numbers[0]);
                break;
            case MessageKind.Strike:
                // The numbers are the attacker, the target, and the damage to each figure.
                reportedHp[numbers[1]] = [.. reportedHp[numbers[1]].Select(hp => hp - Math.Min(hp, numbers[2]))];
                break;
            case MessageKind.Heal:
                // The numbers are the healer, the healed army, and the hit points that each living figure gains.
                var fullHp = (uint)war.ArmyOf(numbers[1])!.Kind.Hp;
                reportedHp[numbers[1]] = [.. reportedHp[numbers[1]].Select(hp => hp == 0 ? 0 : Math.Min(fullHp, hp + numbers[2]))];
                break;
            case MessageKind.Hit:
                // Indices 3 to 6 contain the army that was hit, its figure (counted from 1), the hit points that this figure has left, and
                // the damage to all figures of the army. From index 9 on come the figures that the damage to all has killed.
                var (hp, target, left, splash) = (reportedHp[numbers[3]], numbers[4] - 1, numbers[5], numbers[6]);
                Assert.NotEqual(0u, hp[target]);
                hp[target] = left;
                for (var i = 0; i < hp.Length; i++)
                {
                    var before = hp[i];
                    hp[i] -= Math.Min(splash, before);
                    Assert.Equal(before > 0 && hp[i] == 0, numbers[9..].Contains((uint)i + 1));
                }
                break;
        }
    }

    /// <summary>Reads the numbers of a message, which have four bytes each.</summary>
    static uint[] Numbers(ReadOnlySpan<byte> bytes)
    {
        var numbers = new uint[bytes.Length / 4];
        for (var i = 0; i < numbers.Length; i++) numbers[i] = BinaryPrimitives.ReadUInt32BigEndian(bytes[(i * 4)..]);
        return numbers;
    }

    /// <summary>Lets the war go on for some seconds, and calls the action after each step.</summary>
    void Pass(float seconds, Action? after = null)
    {
        for (var i = 0; i < seconds / StepTime; i++)
        {
            war.Step(StepTime);
            after?.Invoke();
        }
    }

    [Fact]
    public void Messages_report_all_changes_of_hit_points()
    {
        // Run the whole war plan twice. After each step, the hit points from the messages must be those of the armies.
        Watch();
        Pass(2f * WarPlan.Length, () =>
        {
            foreach (var (id, hp) in reportedHp) Assert.Equal(war.ArmyOf(id)!.Hp, hp.Select(static each => (int)each));
        });

        // The comparison proves something only if the plan was really carried out, so messages of all these kinds must have been sent.
        MessageKind[] expectedKinds =
            [MessageKind.Fights, MessageKind.Hit, MessageKind.Reloading, MessageKind.Gone, MessageKind.Joined, MessageKind.Fog];
        foreach (var kind in expectedKinds)
        {
            var wasSent = counts.GetValueOrDefault(kind) > 0;
            Assert.True(wasSent, $"No message of the kind {kind} was sent, but only these: {string.Join(' ', counts)}");
        }
    }

    [Fact]
    public void First_reported_attack_comes_early_and_reaches_its_village()
    {
        // The war plan begins with an attack on the village of Harrow. Plain() puts all villages far away from the armies, so move this one
        // near them.
        const int column = 270, row = 117;
        const byte openLand = 1;
        var villages = Plain().Villages;
        // The ids of villages begin at 1, but the indices of the array at 0.
        villages[Theatre.Harrow - 1].Node = column + row * Width;
        var kinds = new byte[Width * Height];
        Array.Fill(kinds, openLand);
        War war = new(new Ground(Width, kinds, villages), player: 100, "Anna");

        // When an army comes near the village, it becomes the attacker of the village, and the war reports this to the client. This has to
        // happen within 15 seconds.
        var harrow = war.VillageOf(Theatre.Harrow)!;
        for (var time = 0f; time < 15f && harrow.Attacker is null; time += StepTime) war.Step(StepTime);
        var attacker = harrow.Attacker!;

        // The attacker stops one step away from the outermost houses.
        while (harrow.Attacker == attacker && attacker.IsMoving) war.Step(StepTime);
        Assert.Equal(attacker, harrow.Attacker);
        Assert.Equal(Ground.VillageRadius + 1, war.Ground.Steps(attacker.Node, harrow.Node));
    }

    [Fact]
    public void Armies_never_halt_on_a_bridge_or_inside_another_army()
    {
        // The river covers two rows of nodes. The bridge crosses it in a single column.
        const int riverRow = 107, bridgeColumn = 256;
        var ground = Plain(node => node / Width is not (riverRow or riverRow + 1) || node % Width == bridgeColumn);
        War war = new(ground, player: 100, "Anna");

        // The banks of the river on which each army has been, in the order of its visits. True stands for the bank of the enemy.
        Dictionary<uint, List<bool>> banks = [];
        for (var time = 0f; time < WarPlan.Length; time += StepTime)
        {
            war.Step(StepTime);

            // The ids of all armies are below this one.
            const uint IdLimit = 40;
            for (uint id = 1; id < IdLimit; id++)
            {
                if (war.ArmyOf(id) is not { } army || army.Kind.Arm == Arm.Building) continue;
                var column = army.Node % Width;
                var row = army.Node / Width;
                Assert.True(army.IsMoving || ground.HasRoom(army.Node), $"{army.Name} stands at {column}, {row} after {time:0.0} s");
                for (var otherId = id + 1; otherId < IdLimit && !army.IsMoving; otherId++)
                {
                    if (war.ArmyOf(otherId) is not { IsMoving: false, Kind.Arm: not Arm.Building } other) continue;
                    var distance = ground.Distance(army.Node, other.Node);

                    // Two armies must not halt on neighbouring nodes. These are 5 units apart, and all other nodes at least 8.6, so the
                    // limit can be any distance between these two.
                    Assert.True(distance > 7f, $"{army.Name} and {other.Name} stand too close to each other after {time:0.0} s");
                }

                // An army is on a bank only where it has room to halt. On the bridge and directly beside the water, there is none.
                if (!ground.HasRoom(army.Node)) continue;
                if (!banks.TryGetValue(id, out var visited)) banks[id] = visited = [];
                var isEnemyBank = row < riverRow;
                if (visited.Count == 0 || visited[^1] != isEnemyBank) visited.Add(isEnemyBank);
            }
        }

        // Some armies cross the bridge and later return home, so they were on their own bank, on the other one, and on their own again.
        Assert.Equal(3, banks.Values.Max(static visited => visited.Count));
    }

    /// <summary>
    /// The two numbers of an order are the army and its target: a node, an army or a village. An order to retreat or to dig in has no
    /// target, and an order to scout has only the village. A missing number is 0 here.
    /// </summary>
    [Theory]
    [InlineData(nameof(MessageKind.March), Tanks, 255 + 120 * Width, nameof(Refusal.None))]     // To column 255 and row 120.
    [InlineData(nameof(MessageKind.March), Tanks, Width * Height, nameof(Refusal.NoWay))]       // This node does not exist.
    [InlineData(nameof(MessageKind.March), Tanks, uint.MaxValue, nameof(Refusal.NoWay))]
    [InlineData(nameof(MessageKind.March), 99, 5, nameof(Refusal.Impossible))]                  // This army does not exist.
    [InlineData(nameof(MessageKind.March), RedGuard, 5, nameof(Refusal.Impossible))]            // This army belongs to the enemy.
    [InlineData(nameof(MessageKind.Attack), Tanks, RedGuard, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.Attack), Tanks, Rifles, nameof(Refusal.Impossible))]         // The target is on the same side.
    [InlineData(nameof(MessageKind.Storm), Tanks, Theatre.Oxcombe, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.Storm), Tanks, Theatre.Harrow, nameof(Refusal.Impossible))]  // The player owns this village.
    [InlineData(nameof(MessageKind.Storm), Tanks, 0, nameof(Refusal.Impossible))]               // The ids of villages begin at 1.
    [InlineData(nameof(MessageKind.Retreat), Tanks, 0, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.DigIn), Rifles, 0, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.DigIn), Tanks, 0, nameof(Refusal.Impossible))]               // Only infantry can dig in.
    [InlineData(nameof(MessageKind.Scout), 7, 0, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.Scout), Theatre.Alderford, 0, nameof(Refusal.AllKnown))]     // This is the player's city.
    [InlineData(nameof(MessageKind.Scout), 351, 0, nameof(Refusal.Impossible))]                 // There are only 350 villages.
    [InlineData(nameof(MessageKind.Welcome), 1, 1, nameof(Refusal.Impossible))]                 // This message is not an order.
    public void Impossible_orders_are_refused_with_a_reason_and_change_nothing(string name, uint first, uint second, string answer)
    {
        // The war begins, but its plan has not given any orders yet.
        war.Step(0.01f);
        List<MessageKind> reportedChanges = [];
        war.Watcher = message => reportedChanges.Add((MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message.ToArray()));
        var refusal = Refusal.None;
        var visit = new MapVisit(war, message =>
        {
            Assert.Equal(MessageKind.Refused, (MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message.ToArray()));
            refusal = (Refusal)Numbers(message.ToArray().AsSpan(2))[0];
        }, static fault => Assert.Fail(fault.Message));

        // The reader of an order begins after the two bytes for the kind of the message.
        var kind = Enum.Parse<MessageKind>(name);
        visit.Answer(kind, new(new Message(kind).Add(first).Add(second).ToArray().AsSpan(2)));
        Assert.Equal(answer, refusal.ToString());

        // The war reports a change at once if the order is carried out. Only scouts uncover the land later, in the next steps of the war.
        Assert.Equal(refusal == Refusal.None && kind != MessageKind.Scout, reportedChanges.Count > 0);
    }

    [Fact]
    public void War_keeps_its_speed_when_a_player_returns_and_reports_errors()
    {
        // Send an army on a long march, 50 columns from its home. The remaining time of the march shows how fast the war runs.
        war.Step(StepTime);
        var army = war.ArmyOf(Northmen)!;
        war.March(army, army.Home + 50);
        var startMilliseconds = Environment.TickCount64;
        var timeLeftAtStart = army.TimeLeft;

        // While isBroken is true, sending a message to the player fails.
        var isBroken = false;
        Exception? failure = null;
        var visit = new MapVisit(war, _ => ObjectDisposedException.ThrowIf(isBroken, war), exception => failure = exception);

        // The war runs while the player is on the map. Returning three times must not make it run three times as fast.
        for (var i = 0; i < 3; i++)
        {
            visit.Answer(MessageKind.LeaveMap, default);
            visit.Answer(MessageKind.EnterMap, default);
        }

        // Let the army march for almost half a second. It must not have marched for longer than the time that has really passed.
        WaitFor(() => timeLeftAtStart - army.TimeLeft > 0.45f);
        lock (war)
        {
            const float tolerance = 0.01f;
            var marchedSeconds = timeLeftAtStart - army.TimeLeft;
            var realSeconds = (Environment.TickCount64 - startMilliseconds) / 1000f;
            Assert.InRange(marchedSeconds, 0f, realSeconds + tolerance);
        }

        // The next message to the player fails. This error stops the war and is reported.
        isBroken = true;
        WaitFor(() => failure is not null);
        Assert.IsType<ObjectDisposedException>(failure);
    }

    [Fact]
    public void Village_changes_its_owner_and_an_order_to_retreat_ends_an_attack()
    {
        // An army of the player attacks an enemy village near its home.
        const uint NearVillage = 111;
        Watch();
        war.Step(StepTime);
        var (army, village) = (war.ArmyOf(Destroyers)!, war.VillageOf(NearVillage)!);
        village.Owner = Theatre.Red;
        Assert.Equal(Refusal.None, war.Obey(army.Id, found => war.Storm(found, village)));

        // The attack begins when the army is near the village, not when it sets out.
        Assert.False(counts.ContainsKey(MessageKind.UnderAttack));
        Pass(15f);
        Assert.Equal((army, 1), (village.Attacker, counts[MessageKind.UnderAttack]));

        // Another order ends the attack.
        Assert.Equal(Refusal.None, war.Obey(army.Id, war.Retreat));
        Assert.Null(village.Attacker);

        // When a village changes its owner, one message reports that it leaves the enemy, and another one that it joins the player.
        war.SetOwner(village, war.Own);
        Assert.Equal((1, 1), (counts[MessageKind.Left], counts[MessageKind.Joined]));

        // By now, the army is back at home.
        Pass(30f);
        Assert.Equal((army.Home, ArmyState.Waiting), (army.Node, army.State));
    }

    [Fact]
    public void Village_falls_when_one_of_two_attackers_retreats()
    {
        // Two armies of the player are sent to a village near their homes. One of them turns back after two seconds.
        const uint NearVillage = 112;
        foreach (var id in (uint[])[Destroyers, Tanks])
            Assert.Equal(Refusal.None, war.Obey(id, army => war.Storm(army, war.VillageOf(NearVillage)!)));
        Pass(2f);
        war.Obey(Tanks, war.Retreat);

        // The other army takes the village alone. Now the village belongs to the player, and nobody attacks it any more.
        Pass(30f);
        Assert.Equal((war.Own, null), (war.VillageOf(NearVillage)!.Owner, war.VillageOf(NearVillage)!.Attacker));
    }

    [Fact]
    public void Army_is_not_attacked_any_more_after_its_retreat()
    {
        // After 40 seconds, the war plan has led the tanks of the player into a fight.
        Pass(40f);
        var armour = war.ArmyOf(Tanks)!;
        Assert.Equal(ArmyState.Fighting, armour.State);

        // The army gets home within ten seconds. After that, it recovers, and loses no more hit points.
        war.Obey(armour.Id, war.Retreat);
        Pass(10f);
        var hpAtHome = armour.Hp.Sum();
        Pass(5f);
        Assert.Equal((armour.Home, ArmyState.Waiting), (armour.Node, armour.State));
        Assert.True(armour.Hp.Sum() >= hpAtHome);
    }

    [Fact]
    public void Army_that_gets_an_order_to_attack_on_a_bridge_first_crosses_it()
    {
        // The river covers two rows of nodes. The bridge crosses it in a single column.
        const int riverRow = 107, bridgeColumn = 256;
        War war = new(Plain(node => node / Width is not (riverRow or riverRow + 1) || node % Width == bridgeColumn), player: 100, "Anna");
        var (howitzers, guard) = (war.ArmyOf(Howitzers)!, war.ArmyOf(RedGuard)!);
        // Keep the enemy armies at home: the war plan skips armies that follow an order of a player.
        foreach (var id in (uint[])[RedGuard, Militia, Raiders]) war.ArmyOf(id)!.OrderTimeLeft = WarPlan.Length;

        // Send the howitzers across the river to row 60, and wait until they are on the bridge.
        war.Obey(howitzers.Id, army => war.March(army, bridgeColumn + 60 * Width));
        while (howitzers.Node / Width > riverRow + 1) war.Step(StepTime);

        // The target is in range already, but there is no room on the bridge. So the howitzers march on to a place in range.
        war.Attack(howitzers, guard);
        Assert.Equal(ArmyState.Marching, howitzers.State);
        Assert.InRange(war.Ground.Distance(howitzers.Way.Last(), guard.Node), 0f, howitzers.Kind.Weapon.Range);
    }

    [Fact]
    public void Army_that_is_attacked_fights_back_after_an_order_and_does_not_recover_meanwhile()
    {
        // After an order of the player, an army does not look for enemies on its own. But it must defend itself. Neither order moves the
        // rifles away: they are at home already, so they have no way to retreat, and then they dig in.
        war.Step(StepTime);
        var (rifles, raiders) = (war.ArmyOf(Rifles)!, war.ArmyOf(Raiders)!);
        war.Obey(rifles.Id, war.Retreat);
        war.Obey(rifles.Id, war.DigIn);
        war.Attack(raiders, rifles);

        // During the fight, the rifles never gain hit points.
        var lastHp = rifles.Hp.Sum();
        Pass(60f, () =>
        {
            if (raiders.State != ArmyState.Fighting) return;
            Assert.True(rifles.Hp.Sum() <= lastHp);
            lastHp = rifles.Hp.Sum();
        });

        // Both armies have fired: neither has its full hit points.
        Assert.True(lastHp < rifles.Hp.Length * rifles.Kind.Hp);
        Assert.True(raiders.Hp.Sum() < raiders.Hp.Length * raiders.Kind.Hp);
    }

    [Fact]
    public void Paths_lead_around_water_and_along_roads()
    {
        // A river (#) flows through column 2. The road (=) in the last row leads over a bridge.
        const string land = """
            ..#....
            ..#....
            ..#....
            =======
            """;

        const int width = 7;
        const byte closed = 0, openLand = 1, road = 3;
        var rows = land.Split('\n');
        var kinds = rows.SelectMany(static row => row).Select(static sign => sign switch { '#' => closed, '=' => road, _ => openLand });
        var ground = new Ground(width, [.. kinds], villages: []);

        // The path from the west to the east end of the first row leads over the bridge, which is in column 2 and row 3.
        const int west = 0, river = 2, east = width - 1, bridge = 2 + 3 * width;
        var way = ground.FindWay(west, east)!;
        Assert.Contains(bridge, way);
        Assert.Equal(east, way[^1]);
        Assert.DoesNotContain(way, node => !ground.IsOpen(node));

        // No path leads into the river, and a path to the same node has no steps.
        Assert.Null(ground.FindWay(west, river));
        Assert.Empty(ground.FindWay(3, 3)!);
    }

    [Fact]
    public void Paths_lead_around_a_village_and_end_in_front_of_its_houses()
    {
        // The land has 15 x 15 nodes. The village is in its middle, and the only road leads through the village from west to east.
        const int side = 15, middle = side / 2, villageLevel = 1;
        const byte openLand = 1, road = 3;
        int west = middle * side, square = west + middle, east = west + side - 1;
        var kinds = new byte[side * side];
        Array.Fill(kinds, openLand);
        kinds.AsSpan(west, side).Fill(road);
        var ground = new Ground(side, kinds, [(square, villageLevel)]);

        // The path "past" leads to the other end of the road. The path "inside" should lead to the square in the middle of the village, but
        // ends one step away from the outermost houses.
        const int stepsToHouses = Ground.VillageRadius;
        var (past, inside) = (ground.FindWay(west, east)!, ground.FindWay(west, square)!);
        Assert.Equal((east, stepsToHouses + 1), (past[^1], ground.Steps(inside[^1], square)));

        // No node of the two paths lies among the houses.
        Assert.All((int[])[.. past, .. inside], node => Assert.True(ground.Steps(node, square) > stepsToHouses));
    }

    [Fact]
    public void Armies_march_around_other_armies()
    {
        war.Step(StepTime);
        var (armour, guard) = (war.ArmyOf(Tanks)!, war.ArmyOf(RedGuard)!);

        // The destination lies ten rows behind an enemy army. The path keeps at least two steps away from the enemy's node.
        var behind = guard.Node - 10 * Width;
        Assert.Equal(Refusal.None, war.Obey(armour.Id, found => war.March(found, behind)));
        Assert.Equal(behind, armour.Way.Last());
        Assert.All(armour.Way, node => Assert.True(war.Ground.Steps(node, guard.Node) >= 2));
    }

    [Fact]
    public void Fog_is_reported_cell_by_cell()
    {
        // Cells have 8 x 8 nodes. Uncover the first node of cell 0, and a node of cell 1: the second one in the cell's second row.
        var fog = new Fog(Plain());
        const int inSecondCell = 9 + Width;     // Column 9 of row 1.
        fog.Open(0);
        fog.Open(inSecondCell);
        Assert.Equal([0, 1], fog.Known.Order());

        // The message ends with the bits of the cell. The highest bit of the first byte is the first node.
        Assert.Equal([0x80, 0, 0, 0, 0, 0, 0, 0], fog.Tell(0).ToArray()[^8..]);
        Assert.Equal([0, 0x40, 0, 0, 0, 0, 0, 0], fog.Tell(1).ToArray()[^8..]);
        // The node in the same column, one row before, is still covered.
        Assert.True(fog.IsOpen(inSecondCell) && !fog.IsOpen(inSecondCell - Width));
    }
}
