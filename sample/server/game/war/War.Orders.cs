namespace Trelm.Sample.Server.Game;

// Orders for the armies. They come from the player and from the war plan.
sealed partial class War
{
    /// <summary>Sends an army to a node, or to the nearest free node if there are houses.</summary>
    public Refusal March(Army army, int node) => Send(army, Ground.HasHouses(node) ? FindRoom(army, node) : node, ArmyState.Marching);

    /// <summary>Sends an army to fight an enemy army. The fight begins when the enemy is in range.</summary>
    public Refusal Attack(Army army, Army target)
    {
        if (!army.Side.IsFoe(target.Side) || !target.IsPresent) return Refusal.Impossible;
        if (FindWay(army, target.Node) is null) return Refusal.NoWay;
        ClearOrders(army);
        army.Target = target;
        Approach(army);
        return Refusal.None;
    }

    /// <summary>Sends an army to take a village.</summary>
    public Refusal Storm(Army army, Village village)
    {
        if (village.Owner is { } owner && !army.Side.IsFoe(owner)) return Refusal.Impossible;
        var refusal = Send(army, village.Node, ArmyState.Marching);
        if (refusal != Refusal.None) return refusal;
        army.TargetVillage = village;
        return Refusal.None;
    }

    public Refusal Retreat(Army army) => Send(army, army.Home, ArmyState.Retreating);

    /// <summary>Lets an army dig in where it stands. Only infantry that is not marching can do so.</summary>
    public Refusal DigIn(Army army)
    {
        if (army.Kind.Arm != Arm.Infantry || army.IsMoving || army.State == ArmyState.DugIn) return Refusal.Impossible;
        army.State = ArmyState.DugIn;
        TellHalt(army);
        if (army.Target is { } target) TellFight(army, target);
        return Refusal.None;
    }

    /// <summary>
    /// Uses the skill of an army's officer against the army's target, or else against the weakest enemy nearby. Returns false if there is
    /// none.
    /// </summary>
    public bool Strike(Army army)
    {
        var target = army.Target ?? FindWeakestNearby(army, other => army.Side.IsFoe(other.Side) && other.Kind.Arm != Arm.Building);
        if (target is not { IsPresent: true }) return false;
        List<uint> deaths = [];
        DamageAll(target, StrikeDamage, deaths);
        Say(new Message(MessageKind.Strike).Add(army.Id).Add(target.Id).Add(StrikeDamage).Add(deaths));
        if (!target.IsAlive) RemoveDestroyed(target);
        return true;
    }

    /// <summary>
    /// Uses the skill of an army's officer to heal the weakest damaged army of the same side nearby. Returns false if there is none.
    /// </summary>
    public bool Heal(Army army)
    {
        var target = FindWeakestNearby(army, other => other.Side == army.Side && !other.IsWhole && other.Kind.Arm != Arm.Building);
        if (target is null) return false;
        for (var i = 0; i < target.Hp.Length; i++)
            if (target.Hp[i] > 0) target.Hp[i] = Math.Min(target.Kind.Hp, target.Hp[i] + (int)HealedHp);
        Say(new Message(MessageKind.Heal).Add(army.Id).Add(target.Id).Add(HealedHp));
        return true;
    }

    /// <summary>
    /// Sends a scout to a village. The land around it is uncovered in the next seconds, one cell of the fog after another. Refuses if the
    /// player knows all of this land.
    /// </summary>
    public Refusal Scout(Village village)
    {
        var before = scouted.Count;
        foreach (var node in Ground.Around(village.Node, Sight))
            if (!fog.IsOpen(node)) scouted.Enqueue(node);
        return scouted.Count > before ? Refusal.None : Refusal.AllKnown;
    }

    /// <summary>Gives a village to a side, or to nobody if the side is null. The city of a side can't be taken.</summary>
    public void SetOwner(Village village, Side? side)
    {
        if (village.IsBase || village.Owner == side) return;
        if (village.Owner is { } before) Say(new Message(MessageKind.Left).Add(before.Id).Add(village.Id));
        village.Owner = side;
        if (side is not null) Say(new Message(MessageKind.Joined).Add(side.Id).Add(village.Id));
    }

    /// <summary>Shows the trenches at the front for the given number of seconds.</summary>
    public void Entrench(uint seconds)
    {
        entrenchedUntil = (uint)DateTimeOffset.UtcNow.ToUnixTimeSeconds() + seconds;
        TellTrenches();
    }

    /// <summary>
    /// Gives an order of the player to one of the player's armies. For a while, the war plan then leaves the army alone.
    /// </summary>
    public Refusal Obey(uint army, Func<Army, Refusal> order)
    {
        if (ArmyOf(army) is not { } found || found.Side != Own) return Refusal.Impossible;
        // While this time is running, the paths of the army avoid enemies. So set it before giving the order, which finds a path. A refused
        // order changes nothing.
        var timeLeftBefore = found.OrderTimeLeft;
        found.OrderTimeLeft = OrderPriorityTime;
        var refusal = order(found);
        if (refusal != Refusal.None) found.OrderTimeLeft = timeLeftBefore;
        return refusal;
    }
}
