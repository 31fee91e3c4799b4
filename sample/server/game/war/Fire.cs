namespace Trelm.Sample.Server.Game;

/// <summary>Simulates the fire of an army at its target. Each figure aims, hits and reloads by itself.</summary>
static class Fire
{
    /// <summary>Shortest time in seconds from aiming at a figure to the first hit.</summary>
    const float ShortestAim = 0.4f;

    /// <summary>Longest time in seconds from aiming at a figure to the first hit, if the weapon is ready by then.</summary>
    const float LongestAim = 2.4f;

    /// <summary>Greatest random deviation of a hit from its usual damage, as a share of that damage.</summary>
    const float Spread = 0.25f;

    /// <summary>Prepares the weapons of an army for a new fight: their clips are full, and they have no targets yet.</summary>
    public static void Begin(Army army)
    {
        foreach (var gun in army.Guns)
        {
            gun.Target = 0;
            gun.Clip = army.Kind.Weapon.Clip;
            gun.IsReloading = false;
            // Some kinds of armies need time to get ready before their first shot.
            gun.Wait = army.Kind.Ready;
        }
    }

    /// <summary>Lets all living figures of an army aim and fire at another army for a number of seconds.</summary>
    /// <param name="say">Reports each shot to the client.</param>
    public static void Step(Army army, Army target, float seconds, Random random, Action<Message> say)
    {
        for (var figure = 0; figure < army.Guns.Length && target.IsAlive; figure++)
            if (army.Hp[figure] > 0) StepFigure(army, figure, target, seconds, random, say);
    }

    /// <summary>Lets one figure aim, and fire when its weapon is ready.</summary>
    /// <param name="figure">Index of the figure that fires.</param>
    static void StepFigure(Army army, int figure, Army target, float seconds, Random random, Action<Message> say)
    {
        var weapon = army.Kind.Weapon;
        var gun = army.Guns[figure];
        gun.Wait -= seconds;
        // The figures of the target are numbered from 1, and 0 means that the weapon has no target yet.
        var needsTarget = gun.Target == 0 || target.Hp[gun.Target - 1] == 0;
        if (needsTarget) Aim(army, figure, target, random, say);
        if (gun.Wait > 0f) return;
        if (gun.IsReloading) SetReloading(army, figure, gun, isReloading: false, say);
        Hit(army, figure, target, random, say);
        gun.Wait = weapon.Interval;
        gun.Clip--;
        if (gun.Clip > 0) return;
        gun.Clip = weapon.Clip;
        if (weapon.Reload == 0f) return;
        gun.Wait += weapon.Reload;
        SetReloading(army, figure, gun, isReloading: true, say);
    }

    /// <summary>Chooses the enemy figure at which a figure fires next, and delays the next hit by the time that aiming takes.</summary>
    static void Aim(Army army, int figure, Army target, Random random, Action<Message> say)
    {
        var numbers = Enumerable.Range(1, target.Hp.Length);
        uint[] living = [.. numbers.Where(number => target.Hp[number - 1] > 0).Select(static number => (uint)number)];
        // Take the weaker one of two random figures. This concentrates the fire, so players soon see a figure fall.
        var first = living[random.Next(living.Length)];
        var second = living[random.Next(living.Length)];
        var gun = army.Guns[figure];
        gun.Target = target.Hp[first - 1] <= target.Hp[second - 1] ? first : second;
        var aimTime = ShortestAim + random.NextSingle() * (LongestAim - ShortestAim);
        gun.Wait = MathF.Max(gun.Wait, aimTime);
        TellAim(army, figure, target, say);
    }

    /// <summary>
    /// Reports which figures aim at which and who is reloading, for a client that begins to watch in the middle of a fight.
    /// </summary>
    public static void TellAims(Army army, Army target, Action<Message> say)
    {
        for (var figure = 0; figure < army.Guns.Length; figure++)
        {
            var gun = army.Guns[figure];
            if (army.Hp[figure] == 0 || gun.Target == 0) continue;
            TellAim(army, figure, target, say);
            if (gun.IsReloading) SetReloading(army, figure, gun, isReloading: true, say);
        }
    }

    static void TellAim(Army army, int figure, Army target, Action<Message> say) =>
        say(new Message(MessageKind.Target).Add(army.Id).Add((uint)figure + 1).Add(target.Id).Add(army.Guns[figure].Target));

    /// <summary>Takes hit points from the enemy figure that is aimed at, and fewer from all figures of its army.</summary>
    static void Hit(Army army, int figure, Army target, Random random, Action<Message> say)
    {
        var weapon = army.Kind.Weapon;
        var aimedAt = army.Guns[figure].Target;
        // An army that has dug in takes half of the damage.
        var coverFactor = target.State == ArmyState.DugIn ? 0.5f : 1f;
        var randomFactor = 1f + (random.NextSingle() * 2f - 1f) * Spread;
        var damageFactor = coverFactor * randomFactor;
        var damage = (int)(army.Kind.DamageTo(target.Kind) * damageFactor);
        var hpLeft = Math.Max(0, target.Hp[aimedAt - 1] - damage);
        target.Hp[aimedAt - 1] = hpLeft;

        // The splash also hits the figure that was aimed at. The message contains its hit points before that, because the client subtracts
        // the splash from all figures itself.
        List<uint> deaths = [];
        var splash = (int)(weapon.Splash * damageFactor);
        War.DamageAll(target, (uint)splash, deaths);
        say(new Message(MessageKind.Hit)
            .Add(army.Id).Add((uint)figure + 1).Add(weapon.Id)
            .Add(target.Id).Add(aimedAt).Add((uint)hpLeft)
            .Add((uint)splash).Add(hpLeft == 0).Add(deaths));
    }

    static void SetReloading(Army army, int figure, Gun gun, bool isReloading, Action<Message> say)
    {
        gun.IsReloading = isReloading;
        say(new Message(MessageKind.Reloading).Add(army.Id).Add((uint)figure + 1).Add(army.Kind.Weapon.Id).Add(isReloading));
    }
}
