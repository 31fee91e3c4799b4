namespace Trelm.Sample.Server.Game;

/// <summary>Simulates the fire of an army at its target. Each figure aims, hits and reloads by itself.</summary>
static class Fire
{
    /// <summary>Shortest and longest time in seconds from aiming at a figure to the first hit.</summary>
    const float ShortestAim = 0.4f, LongestAim = 2.4f;

    /// <summary>Greatest random deviation of a hit from its usual damage, as a share of that damage.</summary>
    const float Spread = 0.25f;

    /// <summary>Prepares the weapons of an army for a new fight: their clips are full, and they have no targets yet.</summary>
    public static void Begin(Army army)
    {
        foreach (var gun in army.Guns) (gun.Target, gun.Clip, gun.IsReloading, gun.Wait) = (0, army.Kind.Weapon.Clip, false, army.Kind.Ready);
    }

    public static void Step(Army army, Army target, float seconds, Random random, Action<Message> say)
    {
        for (var figure = 0; figure < army.Guns.Length && target.IsAlive; figure++)
        {
            if (army.Hp[figure] == 0) continue;
            var gun = army.Guns[figure];
            gun.Wait -= seconds;
            if (gun.Target == 0 || target.Hp[gun.Target - 1] == 0) Aim(army, figure, target, random, say);
            if (gun.Wait > 0f) continue;
            if (gun.IsReloading) TellReloading(army, figure, gun, isReloading: false, say);
            Hit(army, figure, target, random, say);
            gun.Wait = army.Kind.Weapon.Interval;
            if (--gun.Clip > 0) continue;
            gun.Clip = army.Kind.Weapon.Clip;
            if (army.Kind.Weapon.Reload == 0f) continue;
            gun.Wait += army.Kind.Weapon.Reload;
            TellReloading(army, figure, gun, isReloading: true, say);
        }
    }

    static void Aim(Army army, int figure, Army target, Random random, Action<Message> say)
    {
        uint[] living = [.. Enumerable.Range(1, target.Hp.Length).Where(number => target.Hp[number - 1] > 0).Select(static number => (uint)number)];
        var gun = army.Guns[figure];
        // Take the weaker one of two random figures, so that the first figure falls early in the fight.
        var (one, other) = (living[random.Next(living.Length)], living[random.Next(living.Length)]);
        gun.Target = target.Hp[one - 1] <= target.Hp[other - 1] ? one : other;
        gun.Wait = MathF.Max(gun.Wait, ShortestAim + random.NextSingle() * (LongestAim - ShortestAim));
        TellAim(army, figure, target, say);
    }

    /// <summary>
    /// Reports which figures aim at which and who is reloading, for a client that begins to watch in the middle of a fight.
    /// </summary>
    public static void TellAims(Army army, Army target, Action<Message> say)
    {
        for (var figure = 0; figure < army.Guns.Length; figure++)
        {
            if (army.Hp[figure] == 0 || army.Guns[figure].Target == 0) continue;
            TellAim(army, figure, target, say);
            if (army.Guns[figure].IsReloading) TellReloading(army, figure, army.Guns[figure], isReloading: true, say);
        }
    }

    static void TellAim(Army army, int figure, Army target, Action<Message> say) =>
        say(new Message(MessageKind.Target).Add(army.Id).Add((uint)figure + 1).Add(target.Id).Add(army.Guns[figure].Target));

    static void Hit(Army army, int figure, Army target, Random random, Action<Message> say)
    {
        var (weapon, aim) = (army.Kind.Weapon, army.Guns[figure].Target);
        var share = (target.State == ArmyState.DugIn ? 0.5f : 1f) * (1f + (random.NextSingle() * 2f - 1f) * Spread);
        var left = target.Hp[aim - 1] = Math.Max(0, target.Hp[aim - 1] - (int)(army.Kind.DamageTo(target.Kind) * share));
        List<uint> deaths = [];
        var splash = (int)(weapon.Splash * share);
        War.Hurt(target, (uint)splash, deaths);
        say(new Message(MessageKind.Hit).Add(army.Id).Add((uint)figure + 1).Add(weapon.Id).Add(target.Id).Add(aim).Add((uint)left).Add((uint)splash).Add(left == 0).Add(deaths));
    }

    static void TellReloading(Army army, int figure, Gun gun, bool isReloading, Action<Message> say)
    {
        gun.IsReloading = isReloading;
        say(new Message(MessageKind.Reloading).Add(army.Id).Add((uint)figure + 1).Add(army.Kind.Weapon.Id).Add(isReloading));
    }
}
