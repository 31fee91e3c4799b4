using System.Buffers.Binary;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>The sample's war on a plain, as its messages tell it.</summary>
public sealed class WarTests : RunTest
{
    const int Width = 600, Height = 400;
    const float StepTime = 0.1f;

    readonly War war = new(Plain(), 100, "Anna");

    /// <summary>What a client knows that was only told of it: the hit points of each army's figures.</summary>
    readonly Dictionary<uint, uint[]> told = [];
    readonly Dictionary<MessageKind, int> counts = [];

    /// <param name="isOpen">Which nodes one gets over; all when left out.</param>
    internal static Ground Plain(Func<int, bool>? isOpen = null)
    {
        var kinds = new byte[Width * Height];
        for (var i = 0; i < kinds.Length; i++) kinds[i] = (byte)(isOpen?.Invoke(i) == false ? 0 : 1);
        var villages = new (int, int)[350];
        // none where an army is at home
        for (var i = 0; i < villages.Length; i++) villages[i] = (2 + i % 25 * 24 + (10 + i / 25 * 27) * Width, 1);
        return new(Width, kinds, villages);
    }

    void Watch()
    {
        war.Watcher = message => Hear(message.ToArray());
        war.Describe();
    }

    void Hear(byte[] message)
    {
        var kind = (MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message);
        counts[kind] = counts.GetValueOrDefault(kind) + 1;
        var rest = message.AsSpan(2);
        uint[] numbers = kind is MessageKind.Hit or MessageKind.Strike or MessageKind.Heal or MessageKind.Health or MessageKind.Gone ? Numbers(rest) : [];
        switch (kind)
        {
            case MessageKind.Army:
                // behind the name, which is the only text
                var name = BinaryPrimitives.ReadUInt16BigEndian(rest[8..]);
                told[BinaryPrimitives.ReadUInt32BigEndian(rest)] = Numbers(rest[(10 + name)..])[11..];
                break;
            case MessageKind.Health:
                told[numbers[0]] = numbers[2..];
                break;
            case MessageKind.Gone:
                Assert.All(told[numbers[0]], static hp => Assert.Equal(0u, hp));
                told.Remove(numbers[0]);
                break;
            case MessageKind.Strike:
                told[numbers[1]] = [.. told[numbers[1]].Select(hp => hp - Math.Min(hp, numbers[2]))];
                break;
            case MessageKind.Heal:
                var most = (uint)war.ArmyOf(numbers[1])!.Kind.Hp;
                told[numbers[1]] = [.. told[numbers[1]].Select(hp => hp == 0 ? 0 : Math.Min(most, hp + numbers[2]))];
                break;
            case MessageKind.Hit:
                var (hp, target, left, splash) = (told[numbers[3]], numbers[4] - 1, numbers[5], numbers[6]);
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

    static uint[] Numbers(ReadOnlySpan<byte> bytes)
    {
        var numbers = new uint[bytes.Length / 4];
        for (var i = 0; i < numbers.Length; i++) numbers[i] = BinaryPrimitives.ReadUInt32BigEndian(bytes[(i * 4)..]);
        return numbers;
    }

    void Pass(float seconds, Action? after = null)
    {
        for (var i = 0; i < seconds / StepTime; i++)
        {
            war.Step(StepTime);
            after?.Invoke();
        }
    }

    [Fact]
    public void Whoever_only_hears_of_the_war_knows_every_hit_point()
    {
        Watch();
        Pass(2f * Play.Length, () =>
        {
            foreach (var (id, hp) in told) Assert.Equal(war.ArmyOf(id)!.Hp, hp.Select(static each => (int)each));
        });
        foreach (var kind in (MessageKind[])[MessageKind.Fights, MessageKind.Hit, MessageKind.Reloading, MessageKind.Gone, MessageKind.Joined, MessageKind.Fog])
            Assert.True(counts.GetValueOrDefault(kind) > 0, $"Nothing was said of {kind}: {string.Join(' ', counts)}");
    }

    [Fact]
    public void First_reported_attack_comes_early_and_reaches_its_village()
    {
        var villages = Plain().Villages;
        villages[Theatre.Harrow - 1].Node = 270 + 117 * Width;
        var kinds = new byte[Width * Height];
        Array.Fill<byte>(kinds, 1);
        War war = new(new Ground(Width, kinds, villages), 100, "Anna");
        var harrow = war.VillageOf(Theatre.Harrow)!;
        for (var time = 0f; time < 15f && harrow.Attacker is null; time += StepTime) war.Step(StepTime);
        var attacker = harrow.Attacker!;
        while (harrow.Attacker == attacker && attacker.IsMoving) war.Step(StepTime);
        Assert.Equal(attacker, harrow.Attacker);
        Assert.Equal(Ground.VillageRadius + 1, war.Ground.Steps(attacker.Node, harrow.Node));
    }

    [Fact]
    public void Nobody_halts_on_a_bridge_or_in_another_army_or_passes_his_enemy_there()
    {
        const int river = 107, bridge = 256;
        var ground = Plain(node => node / Width is not (river or river + 1) || node % Width == bridge);
        War war = new(ground, 100, "Anna");
        Dictionary<uint, List<bool>> banks = [];
        for (var time = 0f; time < Play.Length; time += StepTime)
        {
            war.Step(StepTime);
            for (uint id = 1; id < 40; id++)
            {
                if (war.ArmyOf(id) is not { } army || army.Kind.Arm == Arm.Building) continue;
                Assert.True(army.IsMoving || ground.HasRoom(army.Node), $"{army.Name} stands at {army.Node % Width}, {army.Node / Width} after {time:0.0} s");
                for (var other = id + 1; other < 40 && !army.IsMoving; other++)
                    if (war.ArmyOf(other) is { IsMoving: false, Kind.Arm: not Arm.Building } near) Assert.True(ground.Distance(army.Node, near.Node) > 7f, $"{army.Name} and {near.Name} stand in each other after {time:0.0} s");
                if (!ground.HasRoom(army.Node)) continue;
                if (!banks.TryGetValue(id, out var seen)) banks[id] = seen = [];
                if (seen is not [.., var last] || last != army.Node / Width < river) seen.Add(army.Node / Width < river);
            }
        }
        // some go over it, and home again
        Assert.Equal(3, banks.Values.Max(static seen => seen.Count));
    }

    [Theory]
    [InlineData(nameof(MessageKind.March), 1, 255 + 120 * Width, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.March), 1, Width * Height, nameof(Refusal.NoWay))]       // no such node
    [InlineData(nameof(MessageKind.March), 1, uint.MaxValue, nameof(Refusal.NoWay))]
    [InlineData(nameof(MessageKind.March), 99, 5, nameof(Refusal.Impossible))]              // no such army
    [InlineData(nameof(MessageKind.March), 21, 5, nameof(Refusal.Impossible))]              // somebody else's
    [InlineData(nameof(MessageKind.Attack), 1, 21, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.Attack), 1, 2, nameof(Refusal.Impossible))]              // a friend
    [InlineData(nameof(MessageKind.Storm), 1, Theatre.Oxcombe, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.Storm), 1, Theatre.Harrow, nameof(Refusal.Impossible))]  // the player's already
    [InlineData(nameof(MessageKind.Storm), 1, 0, nameof(Refusal.Impossible))]
    [InlineData(nameof(MessageKind.Retreat), 1, 0, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.DigIn), 2, 0, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.DigIn), 1, 0, nameof(Refusal.Impossible))]               // tanks can't
    [InlineData(nameof(MessageKind.Scout), 7, 0, nameof(Refusal.None))]
    [InlineData(nameof(MessageKind.Scout), Theatre.Alderford, 0, nameof(Refusal.AllKnown))]
    [InlineData(nameof(MessageKind.Scout), 351, 0, nameof(Refusal.Impossible))]
    [InlineData(nameof(MessageKind.Welcome), 1, 1, nameof(Refusal.Impossible))]             // no order at all
    public void Orders_that_nobody_could_carry_out_are_refused_with_a_reason_and_change_nothing(string name, uint first, uint second, string answer)
    {
        war.Step(0.01f);
        List<MessageKind> said = [];
        war.Watcher = message => said.Add((MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message.ToArray()));
        var refusal = Refusal.None;
        var visit = new MapVisit(war, message =>
        {
            Assert.Equal(MessageKind.Refused, (MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message.ToArray()));
            refusal = (Refusal)Numbers(message.ToArray().AsSpan(2))[0];
        }, static fault => Assert.Fail(fault.Message));
        var kind = Enum.Parse<MessageKind>(name);
        visit.Answer(kind, new(new Message(kind).Add(first).Add(second).ToArray().AsSpan(2)));
        Assert.Equal(answer, refusal.ToString());
        Assert.Equal(refusal == Refusal.None && kind != MessageKind.Scout, said.Count > 0);
    }

    [Fact]
    public void The_war_keeps_its_pace_for_who_leaves_and_comes_again_and_says_when_it_fails()
    {
        war.Step(StepTime);
        var (army, isBroken) = (war.ArmyOf(11)!, false);
        war.March(army, army.Home + 50);
        var (begin, left) = (Environment.TickCount64, army.TimeLeft);
        Exception? failure = null;
        var visit = new MapVisit(war, _ => ObjectDisposedException.ThrowIf(isBroken, war), exception => failure = exception);
        for (var i = 0; i < 3; i++)
        {
            visit.Answer(MessageKind.LeaveMap, default);
            visit.Answer(MessageKind.EnterMap, default);
        }
        WaitFor(() => left - army.TimeLeft > 0.45f);
        lock (war) Assert.InRange(left - army.TimeLeft, 0f, (Environment.TickCount64 - begin) / 1000f + 0.01f);
        isBroken = true;
        WaitFor(() => failure is not null);
        Assert.IsType<ObjectDisposedException>(failure);
    }

    [Fact]
    public void A_village_that_is_taken_changes_hands_and_an_army_goes_where_it_is_sent()
    {
        Watch();
        war.Step(StepTime);
        var (army, village) = (war.ArmyOf(5)!, war.VillageOf(111)!);
        village.Owner = Theatre.Red;
        Assert.Equal(Refusal.None, war.Obey(army.Id, found => war.Storm(found, village)));
        // The attack begins when the army is near the village, not when it sets out.
        Assert.False(counts.ContainsKey(MessageKind.UnderAttack));
        Pass(15f);
        Assert.Equal((army, 1), (village.Attacker, counts[MessageKind.UnderAttack]));
        // another order ends the attack
        Assert.Equal(Refusal.None, war.Obey(army.Id, war.Retreat));
        Assert.Null(village.Attacker);
        war.Take(village, war.Own);
        Assert.Equal((1, 1), (counts[MessageKind.Left], counts[MessageKind.Joined]));
        Pass(30f);
        Assert.Equal((army.Home, ArmyState.Waiting), (army.Node, army.State));
    }

    [Fact]
    public void A_village_falls_although_one_of_its_attackers_is_called_off()
    {
        const uint Near = 112;
        foreach (var id in (uint[])[5, 1]) Assert.Equal(Refusal.None, war.Obey(id, army => war.Storm(army, war.VillageOf(Near)!)));
        Pass(2f);
        war.Obey(1, war.Retreat);
        Pass(30f);
        Assert.Equal((war.Own, null), (war.VillageOf(Near)!.Owner, war.VillageOf(Near)!.Attacker));
    }

    [Fact]
    public void Who_has_retreated_is_left_alone()
    {
        Pass(40f);
        var armour = war.ArmyOf(1)!;
        Assert.Equal(ArmyState.Fighting, armour.State);
        war.Obey(armour.Id, war.Retreat);
        Pass(10f);
        var left = armour.Hp.Sum();
        Pass(5f);
        Assert.Equal((armour.Home, ArmyState.Waiting), (armour.Node, armour.State));
        Assert.True(armour.Hp.Sum() >= left);
    }

    [Fact]
    public void Who_is_told_on_a_bridge_to_attack_stops_behind_it()
    {
        const int river = 107, bridge = 256;
        War war = new(Plain(node => node / Width is not (river or river + 1) || node % Width == bridge), 100, "Anna");
        var (howitzers, guard) = (war.ArmyOf(3)!, war.ArmyOf(21)!);
        // the enemy stays where he is
        foreach (var id in (uint[])[21, 22, 23]) war.ArmyOf(id)!.Ordered = Play.Length;
        war.Obey(howitzers.Id, army => war.March(army, bridge + 60 * Width));
        while (howitzers.Node / Width > river + 1) war.Step(StepTime);
        war.Attack(howitzers, guard);
        Assert.Equal(ArmyState.Marching, howitzers.State);
        Assert.InRange(war.Ground.Distance(howitzers.Way.Last(), guard.Node), 0f, howitzers.Kind.Weapon.Range);
    }

    [Fact]
    public void Whoever_is_attacked_answers_also_after_an_order_and_gets_no_better_meanwhile()
    {
        war.Step(StepTime);
        var (rifles, raiders) = (war.ArmyOf(2)!, war.ArmyOf(23)!);
        war.Obey(rifles.Id, war.Retreat);
        war.Obey(rifles.Id, war.DigIn);
        war.Attack(raiders, rifles);
        var left = rifles.Hp.Sum();
        Pass(60f, () =>
        {
            if (raiders.State != ArmyState.Fighting) return;
            Assert.True(rifles.Hp.Sum() <= left);
            left = rifles.Hp.Sum();
        });
        Assert.True(left < rifles.Hp.Length * rifles.Kind.Hp);
        Assert.True(raiders.Hp.Sum() < raiders.Hp.Length * raiders.Kind.Hp);
    }

    [Fact]
    public void Ways_go_around_water_and_along_roads()
    {
        // a river in column 2 with a bridge at the lower end, and a road there
        const string land = """
            ..#....
            ..#....
            ..#....
            =======
            """;
        var rows = land.Split('\n');
        var ground = new Ground(7, [.. rows.SelectMany(static row => row).Select(static sign => (byte)(sign switch { '#' => 0, '=' => 3, _ => 1 }))], []);
        var way = ground.FindWay(0, 6)!;
        Assert.Contains(2 + 3 * 7, way);
        Assert.Equal(6, way[^1]);
        Assert.DoesNotContain(way, node => !ground.IsOpen(node));
        Assert.Null(ground.FindWay(0, 2));
        Assert.Empty(ground.FindWay(3, 3)!);
    }

    [Fact]
    public void Ways_go_around_a_village_and_end_before_its_houses()
    {
        const int side = 15, middle = side / 2;
        const byte road = 3;
        int west = middle * side, square = west + middle, east = west + side - 1;
        var kinds = new byte[side * side];
        Array.Fill<byte>(kinds, 1);
        // its only road leads through it
        kinds.AsSpan(west, side).Fill(road);
        var ground = new Ground(side, kinds, [(square, 1)]);
        var (past, inside) = (ground.FindWay(west, east)!, ground.FindWay(west, square)!);
        Assert.Equal((east, Ground.VillageRadius + 1), (past[^1], ground.Steps(inside[^1], square)));
        Assert.All((int[])[.. past, .. inside], node => Assert.InRange(ground.Steps(node, square), Ground.VillageRadius + 1, side));
    }

    [Fact]
    public void Armies_march_around_who_stands_in_their_way()
    {
        war.Step(StepTime);
        var (armour, guard) = (war.ArmyOf(1)!, war.ArmyOf(21)!);
        var behind = guard.Node - 10 * Width;
        Assert.Equal(Refusal.None, war.Obey(armour.Id, found => war.March(found, behind)));
        Assert.Equal(behind, armour.Way.Last());
        Assert.All(armour.Way, node => Assert.InRange(war.Ground.Steps(node, guard.Node), 2, Width));
    }

    [Fact]
    public void Fog_opens_cell_by_cell()
    {
        var fog = new Fog(Plain());
        fog.Open(0);
        fog.Open(9 + Width);
        Assert.Equal([0, 1], fog.Known.Order());
        // behind kind, size of the land, size of a cell, count, number and length come the bits, the first node in the highest
        Assert.Equal([0x80, 0, 0, 0, 0, 0, 0, 0], fog.Tell(0).ToArray()[^8..]);
        Assert.Equal([0, 0x40, 0, 0, 0, 0, 0, 0], fog.Tell(1).ToArray()[^8..]);
        Assert.True(fog.IsOpen(9 + Width) && !fog.IsOpen(9));
    }
}
