using System.Buffers.Binary;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>The sample's war on a plain, as its messages tell it.</summary>
public sealed class WarTests
{
    const int Width = 600, Height = 400;
    const float StepTime = 0.1f;

    readonly War war = new(Plain(), 100, "Anna");

    /// <summary>What a client knows that was only told of it: the hit points of each army's figures.</summary>
    readonly Dictionary<uint, uint[]> told = [];
    readonly Dictionary<MessageKind, int> counts = [];

    static Ground Plain()
    {
        var kinds = new byte[Width * Height];
        Array.Fill(kinds, (byte)1);
        var villages = new (int, int)[350];
        for (var i = 0; i < villages.Length; i++) villages[i] = (10 + i % 25 * 24 + (10 + i / 25 * 27) * Width, 1);
        return new(Width, kinds, villages);
    }

    void Watch() => war.Watcher = message => Hear(message.ToArray());

    void Hear(byte[] message)
    {
        var kind = (MessageKind)BinaryPrimitives.ReadUInt16BigEndian(message);
        counts[kind] = counts.GetValueOrDefault(kind) + 1;
        var rest = message.AsSpan(2);
        uint[] numbers = kind is MessageKind.Hit or MessageKind.Health or MessageKind.Gone ? Numbers(rest) : [];
        switch (kind)
        {
            case MessageKind.Army:
                // behind the name, which is the only text
                var name = BinaryPrimitives.ReadUInt16BigEndian(rest[8..]);
                told[BinaryPrimitives.ReadUInt32BigEndian(rest)] = Numbers(rest[(10 + name)..])[6..];
                break;
            case MessageKind.Health:
                told[numbers[0]] = numbers[2..];
                break;
            case MessageKind.Gone:
                Assert.All(told[numbers[0]], static hp => Assert.Equal(0u, hp));
                told.Remove(numbers[0]);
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
        foreach (var kind in (MessageKind[])[MessageKind.Fights, MessageKind.Hit, MessageKind.Reloading, MessageKind.Gone, MessageKind.Joined, MessageKind.UnderAttack, MessageKind.Fog])
            Assert.True(counts.GetValueOrDefault(kind) > 0, $"Nothing was said of {kind}: {string.Join(' ', counts)}");
    }
}
